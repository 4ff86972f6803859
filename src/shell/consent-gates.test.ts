/*
 * Drives the consent popups through the whole app against a test server: terms of use first, then
 * the use of driver information. The user given to `openGate` decides which consent is demanded.
 * The tests follow the popup's answers from refusal to acceptance, and check when the gate asks
 * again, when it stays silent and when it ends the session.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogService } from '@/services/dialogs/dialog.service'
import { mgr } from '@/services/session/sign-in-client'
import { openApp } from '../../tests/open-app'
import { startConsentGate } from './consent-gates'

const home = () => screen.findByText('Lệnh mới', { selector: 'header h1' })
/**
 * Stands in for `window.open`, so that opened links are counted and no window appears.
 */
const opened = vi.fn()
beforeEach(() => {
  opened.mockClear()
  vi.stubGlobal('open', opened)
  // The fake clock also moves on with real time; without that, the `findBy` queries and other
  // timers would stall between the explicit advances.
  vi.useFakeTimers({ shouldAdvanceTime: true })
})

/** The gate waits for a moment before it asks. */
async function openGate(as: string) {
  const app = await openApp('main', { as, prepare: (_, server) => server.answer('Distribution_MasterList', () => []) })
  await home()
  // Matches the 2000 ms that the terms gate waits before it asks the server.
  await vi.advanceTimersByTimeAsync(2000)
  const press = (name: string) => app.user.click(screen.getByRole('button', { name }))
  return { ...app, press }
}

test('the terms are accepted once every link is open and the box is ticked; the driver information follows', async () => {
  const { tenant, user, press } = await openGate('terms')
  await screen.findByRole('link', { name: 'Nội quy kho' })
  expect(document.querySelector('[onload], [onclick], [href^="javascript"]')).toBeNull()

  await press('Tiếp tục')
  await screen.findByText(
    'Bạn cần nhấn vào tất cả các link điều khoản và điều kiện (0/4 đã đọc) và chọn vào ô "Tôi đã đọc và đồng ý với các điều khoản và điều kiện sử dụng hệ thống" để tiếp tục.',
  )
  await press('OK')
  await user.click(screen.getByText(/^Tôi đã đọc/))
  // Two of the four links lead to the same address. Opening one marks both as read, so the count
  // goes from 0/4 to 2/4, and three openings are enough for all four.
  await user.click(screen.getByRole('link', { name: 'Nội quy kho' }))
  expect(screen.getByRole('link', { name: 'nội quy' }).title).toBe('Đã đọc')
  await press('Tiếp tục')
  await screen.findByText('Bạn cần nhấn vào tất cả các link điều khoản và điều kiện (2/4 đã đọc) để tiếp tục.')
  await press('OK')
  await user.click(screen.getByRole('link', { name: 'An toàn lái xe' }))
  await user.click(screen.getByRole('link', { name: 'Bảo mật thông tin' }))
  expect(opened).toHaveBeenCalledTimes(3)
  // Neither of the refused attempts may have reached the server.
  expect(tenant.calls('SYSTermCondition_User_Accept')).toEqual([])

  // A failed acceptance must leave the popup open with its links and tick kept, since the next
  // press succeeds without repeating them.
  tenant.answer('SYSTermCondition_User_Accept', () => ({ Error: 'Chưa ghi nhận được' }))
  await press('Tiếp tục')
  await screen.findByText('Chưa ghi nhận được')
  await press('OK')
  tenant.instead.delete('SYSTermCondition_User_Accept')
  await press('Tiếp tục')
  await screen.findByText('Xác nhận cho phép sử dụng thông tin')
  expect(screen.queryByText('An toàn lái xe')).toBeNull()

  await press('Tiếp tục')
  await screen.findByText(
    'Chọn vào ô "Tôi đã đọc và đồng ý cung cấp thông tin cá nhân cho vận hành hệ thống" để tiếp tục.',
  )
  await press('OK')
  await user.click(screen.getByText(/^Tôi đã đọc/))
  await press('Tiếp tục')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(tenant.calls('Mobile_TermCondition_AcceptUseDriverInfo')).toHaveLength(1)

  // The gate asks the server again, hence the second call, but shows nothing because the terms are
  // now accepted.
  startConsentGate()
  await vi.advanceTimersByTimeAsync(2500)
  expect(tenant.calls('SYSTermCondition_User_CheckAccept')).toHaveLength(2)
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('terms in a file name it; terms without a link need only the box', async () => {
  const { user, press } = await openGate('Kho Miền Trung terms')
  await user.click(await screen.findByRole('link', { name: 'Điều khoản sử dụng.pdf' }))
  await press('Tiếp tục')
  // With the file opened nothing is unread, so the message starts with the box instead of
  // continuing a sentence about links.
  await screen.findByText(/^Chọn vào ô "Tôi đã đọc và đồng ý với/)
  await press('OK')
  // The new login replaces the session object. The gate compares by that object, so the question
  // still noted for the former session doesn't block this one.
  await mgr.auth4.login('Bưu Chính terms', 'demo')
  dialogService.closeAllPopup()

  // Another session, and a popup that something else has closed: the gate asks again, and once.
  startConsentGate()
  // This call falls into the first one's two-second wait. The question is already noted for this
  // session, so it returns at once and only one dialog appears.
  startConsentGate()
  await vi.advanceTimersByTimeAsync(2000)
  await screen.findByText(/Bưu tá giữ bưu gửi/)
  expect(screen.getAllByRole('dialog')).toHaveLength(1)
  await user.click(screen.getByText(/^Tôi đã đọc/))
  await press('Tiếp tục')
  await screen.findByText('Xác nhận cho phép sử dụng thông tin')
})

test('whoever refuses the use of driver information is signed out', async () => {
  const { tenant, press } = await openGate('consent')
  await screen.findByText('Xác nhận cho phép sử dụng thông tin')
  await press('Hủy')
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  // Refusing has to end the session itself, not just close the popup.
  expect(mgr.getUser()).toBeUndefined()
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(tenant.calls('App_ClearAuthorization')).toHaveLength(1)
})
