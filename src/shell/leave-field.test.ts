import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { enterQuantities } from '@/flows/quantities/enter-quantities'
import { openApp } from '../../tests/open-app'

test('a figure is brought within its limit before it is saved, also on a phone that stays in the field', async () => {
  await openApp('KPI', { as: 'driver' })
  const user = userEvent.setup()
  const save = vi.fn(async () => true)
  const limit = (line: { count: number }) => void (line.count = Math.min(line.count, 8))
  void enterQuantities([{ count: 8 }], {
    title: 'Sản lượng',
    view: { columns: [{ caption: 'Hàng hóa' }, { caption: 'SL giao', edit: 'count', limit }] },
    save,
  })
  const field = await screen.findByLabelText<HTMLInputElement>('SL giao')
  await user.type(field, '75')
  const agree = screen.getByRole('button', { name: 'Lưu' })
  agree.click()
  await expect.poll(() => field.value).toBe('8')
  expect(save).not.toHaveBeenCalled()
  await user.click(agree)
  await expect.poll(() => save.mock.calls).toEqual([[[{ count: 8 }]]])
})
