/*
 * Drives the form for extra bags through the screen and checks that a fault on the way leads
 * neither to a second list nor to lost photos. Each test gets a filled-in form from
 * `photographed`, sets one fault on the tenant, taps on as a driver would and then compares
 * counts: actions posted, photo calls made. The three faults are an ended session, a refused photo
 * call and a lost answer to the making of the list.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openStop } from '../../../../../../tests/open-stop'
import { waiting } from '../../../../../../tests/photo-store'
import { postedActions } from '../../../../../../tests/delivery'

Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

/** Fills in a list of three bags and photographs them. */
async function photographed() {
  const { user, tenant } = await openStop('THU-3BC', 1)
  const tap = async (...names: (string | RegExp)[]) => {
    // Dialogs lie on top of each other and can share a button name such as 'OK', so the last match
    // in the document is tapped.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const choose = async (field: RegExp, row: string) => {
    await tap(field)
    await user.click(await screen.findByRole('option', { name: row }))
  }
  await tap('NHẬP SẢN LƯỢNG BỔ SUNG')
  await choose(/Mã bưu cục nhận/, '850000')
  await choose(/Loại dịch vụ túi/, 'Phát hành báo chí')
  await user.type(screen.getByPlaceholderText('Nhập số lượng'), '3')
  await user.type(screen.getByPlaceholderText('Nhập khối lượng'), '12')
  const photos = () => tenant.calls('Distribution_DITOPackage_FileAction')
  // Both counts are functions, so that a test reads them after its taps and not as they stood
  // here.
  return { user, tenant, tap, photos, lists: () => postedActions(tenant).length }
}

test('the session ends when the list is there: after the sign-in it gets its photos', async () => {
  const { user, tenant, tap, photos, lists } = await photographed()
  // Only the first photo call is refused. The final counts are one list, two photo calls (the
  // refused one and its repeat) and nothing left waiting.
  tenant.answer('Distribution_DITOPackage_FileAction', { fault: 401, times: 1 })
  await tap('Tiếp theo', 'Chụp hình')
  await screen.findByText(/Phiên đăng nhập đã hết hạn/)
  expect(waiting).toHaveLength(1)
  await tap('OK')
  await user.type(await screen.findByPlaceholderText('Tài khoản'), 'bags')
  await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
  await tap('ĐĂNG NHẬP')
  await screen.findByText('Tạo mã BD10 thành công')
  expect([lists(), photos().length, waiting.length]).toEqual([1, 2, 0])
})

test('a photo that fails to be attached leaves the list as it is, and is sent to it by the next tap', async () => {
  const { tenant, tap, photos, lists } = await photographed()
  tenant.answer('Distribution_DITOPackage_FileAction', { fault: 500, times: 1 })
  await tap('Tiếp theo', 'Chụp hình', 'OK', 'Hủy')
  // From here the form holds the number of the made list, so the next tap skips making and
  // photographing and only attaches: one list, two photo calls.
  await waitFor(() => expect(screen.getByPlaceholderText('Nhập số lượng')).toHaveProperty('readOnly', true))
  await tap('Tiếp theo')
  await screen.findByText('Tạo mã BD10 thành công')
  expect([lists(), photos().length]).toEqual([1, 2])
})

test('a list whose answer was lost gets its photo, though the form has closed', async () => {
  const { tenant, tap, photos, lists } = await photographed()
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Tiếp theo', 'Chụp hình', 'OK', 'Đóng')
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  // The form is closed by now, so the photo is attached through the `late` handler given to
  // `listMaker`. That goes on after the message, hence the wait.
  await waitFor(() => expect([lists(), photos().length]).toEqual([1, 1]))
})
