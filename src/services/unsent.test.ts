import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../tests/open-app'
import { askText } from '@/flows/ask'
import { apiService } from './api/api.service'
import { holdsUnsent } from './unsent'
import { write } from './api/write'

test('what a popup sends leaves open what was typed into the screen below it', async () => {
  const { user } = await openApp('change_password', { as: 'driver' })
  const send = () => write(apiService.url.DOD.App_SaveLoginHistory, {})
  await user.type(await screen.findByPlaceholderText('Nhập mật khẩu hiện tại'), 'x')
  void askText({ title: 'Ghi chú', save: send })
  await user.click(await screen.findByText('Đồng ý'))
  await waitFor(() => expect(screen.queryByText('Đồng ý')).toBeNull())
  expect(holdsUnsent()).toBe(true)

  await send()
  expect(holdsUnsent()).toBe(false)
})
