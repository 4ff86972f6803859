/*
 * Drives the stop page through its DOM, with `tenant` supplying the server's answers and faults.
 * The first test is one long walk: every step builds on the ticks, the search text and the form
 * left by the step before, so the order matters. Two shorter tests cover the refusals before the
 * list opens and the taking back of points.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { postedActions } from '../../../../../../tests/delivery'
import { openStop } from '../../../../../../tests/open-stop'

type User = Awaited<ReturnType<typeof openStop>>['user']
/**
 * Of several matches the last in document order is clicked. Matching is case-sensitive, so 'Đồng
 * ý' and 'ĐỒNG Ý' are different buttons.
 */
const tap = async (user: User, name: string | RegExp) => user.click((await screen.findAllByText(name)).at(-1)!)
const told = async (user: User, text: string) => {
  await screen.findByText(text)
  await tap(user, 'OK')
}
/**
 * Finding this search field is the proof that the stop was left.
 */
const onBoard = () => screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao')

test('goods of a distributor go to points that the driver ticks or makes', async () => {
  const { tenant, user } = await openStop('DIEM-1', 4)
  await tap(user, 'THÊM ĐIỂM GIAO CỤ THỂ')
  await tap(user, 'ĐỒNG Ý')
  await told(user, 'Vui lòng chọn điểm giao cụ thể trước.')
  await tap(user, 'Thêm mới')
  await told(user, 'Chỉ được tạo mới nếu tìm theo địa chỉ trước!')
  await tap(user, /Hồng Phúc/)
  const search = screen.getByPlaceholderText('Tìm theo địa chỉ')
  // Names are not looked through.
  await user.type(search, 'thanh')
  expect(screen.queryByText(/Thanh Hà/)).toBeNull()
  await user.clear(search)
  // The spaces around the address must not reach the server: the creation below expects it without
  // them.
  await user.type(search, ' 12 Lý Tự Trọng ')

  // The line breaks while the provinces are fetched; the next try fetches them.
  tenant.answer('App_District_List', { fault: 'cut', times: 1 })
  await tap(user, 'Thêm mới')
  await tap(user, 'Đồng ý')
  await told(user, 'Lỗi: "Mất kết nối Internet !!!"')
  await tap(user, 'Thêm mới')
  // The first tap agrees to make a point, the second saves the form while it is still empty. The
  // name is checked first, so its message comes up.
  await tap(user, 'Đồng ý')
  await tap(user, 'Đồng ý')
  await told(user, 'Vui lòng nhập tên điểm')
  await user.type(screen.getByPlaceholderText('Nhập tên điểm'), 'Kho phụ ')
  await tap(user, 'Chọn tỉnh thành')
  await tap(user, 'Long An')
  await tap(user, 'Chọn quận huyện')
  await tap(user, 'Bến Lức')
  // Another province has other districts.
  await tap(user, 'Chọn tỉnh thành')
  await tap(user, 'Cần Thơ')
  // The district picked under the former province is gone by now, so saving is refused.
  await tap(user, 'Đồng ý')
  await told(user, 'Vui lòng chọn quận huyện')
  await tap(user, 'Chọn quận huyện')
  await tap(user, 'Ninh Kiều')
  // The answer is lost, the point is made: the next try finds it.
  tenant.answer('App_CUSLocationByPartner_Create', { fault: 'lost', times: 1 })
  await tap(user, 'Đồng ý')
  await told(user, 'Lỗi: "Mất kết nối Internet !!!"')
  await tap(user, 'Đồng ý')

  expect((await screen.findByRole('option', { name: /Kho phụ/ })).getAttribute('aria-selected')).toBe('true')
  // Exactly one creation in spite of two saves: the second one found the point instead of posting
  // it again.
  expect(tenant.calls('App_CUSLocationByPartner_Create')).toEqual([
    {
      data: {
        LocationName: 'Kho phụ',
        LocationAddress: '12 Lý Tự Trọng',
        CusPartID: 31,
        ProvinceID: 5,
        DistrictID: 500,
      },
    },
  ])
  // A refusal leaves the list open with its ticks, so the same button works on the next try.
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Điểm đã có', times: 1 })
  await tap(user, 'ĐỒNG Ý')
  await told(user, 'Điểm đã có')
  await tap(user, 'ĐỒNG Ý')
  await onBoard()
  // The one that the search had hidden goes along.
  expect(postedActions(tenant).at(-1)).toMatchObject({ ActionType: 'addLocationTo', ListID: [512, 800] })
  await waitFor(() => screen.getByText('Kho phụ'))
})

// Each row spoils one condition. A `PartnerID` of 0 counts as no distributor.
test.each([
  ['without a distributor', { lines: { PartnerID: 0 } }, 'Điểm giao không phải nhà phân phối!!'],
  ['without goods', { trip: { ListGroupProduct: [] } }, 'Điểm giao không có hàng hóa!!'],
])('a delivery %s has no further points', async (_, change, text) => {
  const { user } = await openStop('DIEM-1', 4, change)
  await tap(user, 'THÊM ĐIỂM GIAO CỤ THỂ')
  await screen.findByText(text)
})

test('the points of a delivery are taken back at once', async () => {
  const { tenant, user } = await openStop('DIEM-1', 4)
  await tap(user, 'HỦY ĐIỂM GIAO CỤ THỂ')
  await onBoard()
  // The array must match in length too, so nothing else was posted.
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'cancel_addLocationTo' }])
})
