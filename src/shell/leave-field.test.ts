/*
 * Covers what happens to an entry when a button is pressed while its field still has the focus. A
 * quantity must be corrected before it is saved, an abandoned number must raise no question, and
 * the chat field must keep the focus after sending.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { askNumber } from '@/flows/ask'
import { enterQuantities } from '@/flows/quantities/enter-quantities'
import { openApp } from '../../tests/open-app'

test('a figure is brought within its limit before it is saved, also on a phone that stays in the field', async () => {
  await openApp('KPI', { as: 'driver' })
  const user = userEvent.setup()
  // Records the lines that would be saved and reports success.
  const save = vi.fn(async (_: { count: number }[]) => true)
  const limit = (line: { count: number }) => void (line.count = Math.min(line.count, 8))
  void enterQuantities([{ count: 8 }], {
    title: 'Sản lượng',
    view: { columns: [{ caption: 'Hàng hóa' }, { caption: 'SL giao', edit: 'count', limit }] },
    save: lines => save(lines),
  })
  const field = await screen.findByLabelText<HTMLInputElement>('SL giao')
  await user.type(field, '75')
  const agree = screen.getByRole('button', { name: 'Lưu' })
  // A bare `click()` moves no focus, unlike `user.click`, so the field is not left first. This
  // press only brings the figure down to 8; saving takes a second one.
  agree.click()
  await expect.poll(() => field.value).toBe('8')
  expect(save).not.toHaveBeenCalled()
  // Now the field shows the figure that will be saved, so this press goes through with 8.
  await user.click(agree)
  await expect.poll(() => save.mock.calls).toEqual([[[{ count: 8 }]]])
})

test('who gives up a figure is not asked what he means by it', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  void askNumber({ title: 'Số lượng', save: async () => true })
  // The comma can be read as a decimal or a thousands separator, which makes this a figure that
  // could call for a question.
  await user.type(await screen.findByRole('textbox'), '11,500')
  await user.click(screen.getByRole('button', { name: 'Hủy bỏ' }))
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('who sends a message by Enter can type the next one', async () => {
  const { user } = await openApp('chat_list', { as: 'driver' })
  await user.click(await screen.findByRole('button', { name: /Trần Quốc Bảo/ }))
  const field = await screen.findByRole('textbox', { name: 'Tin nhắn' })
  await user.type(field, 'Em tới rồi')
  // A browser does this by itself when Enter is pressed in the field.
  screen.getByRole('button', { name: 'Send' }).click()
  await screen.findByText('Em tới rồi')
  // Without the focus in the field, the user would have to tap it again before each message.
  expect(document.activeElement).toBe(field)
})
