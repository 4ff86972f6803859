/*
 * Works through the tools of a stop and the checks before arrival and departure as a driver would,
 * and compares the posted actions with what was entered. Several tests first give an empty or
 * wrong answer, put the message away and go on in the same popup, so the order of taps is part of
 * what they prove. Spies stand in for the scanner, the position and the phone call, and the
 * tenant's answers are overridden where a refusal or a short list is needed.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { scanner } from '@/device/scanner'
import { stopStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { chooseTime } from '../../../../../../tests/choose-time'
import { postedActions } from '../../../../../../tests/delivery'
import { openStop } from '../../../../../../tests/open-stop'

type User = Awaited<ReturnType<typeof openStop>>['user']
/**
 * Waits until the caption is there. If it occurs more than once, the last button in the document
 * is tapped.
 */
const tap = async (user: User, name: string | RegExp) =>
  user.click((await screen.findAllByRole('button', { name })).at(-1)!)
/**
 * Puts the message away as well, so that the next tap meets the popup beneath it.
 */
const told = async (user: User, text: string | RegExp) => {
  await screen.findByText(text)
  await tap(user, 'OK')
}
const onBoard = () => screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao')
const types = (tenant: Parameters<typeof postedActions>[0]) => postedActions(tenant).map(({ ActionType }) => ActionType)

/** The sample trip's stops, as they lie on the road. */
const [late, coded, confirmed, yard] = [3, 4, 5, 7]
const arrived = { DITOLocationStatusID: stopStatus.arrived }

test('a note stays in its popup until the server has it', async () => {
  const { tenant, user } = await openStop('DIEM-1', coded, { stop: { DriverNote: 'Giao cửa sau' } })
  await tap(user, 'Sửa ghi chú')
  await tap(user, 'Lưu')
  await told(user, 'Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.')
  tenant.answer('writes', { fault: 'refused', text: 'Chuyến đã khóa', times: 1 })
  // One space at the end is enough to count as a change, and it is posted untrimmed, as the list
  // of notes below shows.
  await user.type(screen.getByRole('textbox', { name: 'Ghi chú' }), ' ')
  await tap(user, 'Lưu')
  await told(user, 'Chuyến đã khóa')

  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  vi.spyOn(scanner, 'scan').mockResolvedValue('SO-77')
  await tap(user, 'Quét barcode')
  await tap(user, 'Quét bằng camera')
  // The scanned code replaces the text in the field; it is not added to it.
  await waitFor(() => expect(screen.getByRole('textbox', { name: 'Ghi chú' })).toHaveProperty('value', 'SO-77'))
  await tap(user, 'Lưu')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The refused note is listed too: these are the actions that were sent, not those that were
  // accepted.
  expect(postedActions(tenant).map(({ Note }) => Note)).toEqual(['Giao cửa sau ', 'SO-77'])
  // The note itself, once shown on the page, opens the popup as well as the button does.
  await user.click(screen.getByText('SO-77'))
  await screen.findByRole('textbox', { name: 'Ghi chú' })
})

test('all of a debt may be collected, and no more', async () => {
  const { tenant, user } = await openStop('DIEM-1', coded)
  await tap(user, 'Nợ kỳ trước')
  const field = await screen.findByRole('textbox', { name: 'Số tiền thu nợ' })
  await user.clear(field)
  // One more than the debt is refused, while exactly 2500000 goes through below. The limit itself
  // is allowed.
  await user.type(field, '2500001')
  await tap(user, 'Lưu')
  await told(user, /^Số tiền thu nợ phải lớn hơn 0 và nhỏ hơn/)
  await user.clear(field)
  await user.type(field, '2500000')
  await tap(user, 'Lưu')
  await screen.findByText('2,500,000')
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'paymentcollectlocation', PaymentCollected: 2_500_000 }])
})

test('the driver says on which day and when he will be there', async () => {
  // The earlier estimate of 5 January 2027 decides which month the calendar opens at, so a tap on
  // 12 means 12 January 2027.
  const { tenant, user } = await openStop('DIEM-1', coded, {
    stop: { DateComeEstimateDriver: new Date(2027, 0, 5, 8, 30).toISOString() },
  })
  await tap(user, 'Chọn ngày dự kiến')
  await tap(user, '12')
  await chooseTime(user, 'Giờ', '14:15')
  await tap(user, 'Đồng ý')
  await screen.findByText('12/01/2027 lúc 14:15')
  // Both dates are built from local time and compared in ISO form, so the test does not depend on
  // the time zone.
  expect(postedActions(tenant)).toMatchObject([
    { ActionType: 'datecomedriverlocation', OPSLocationDate: new Date(2027, 0, 12, 14, 15).toISOString() },
  ])
})

test('a place is set where the phone is, and nowhere without a position', async () => {
  const { tenant, user } = await openStop('DIEM-1', coded)
  await tap(user, 'Cập nhật vị trí')
  await tap(user, 'Đồng ý')
  await told(user, 'Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  // A longitude of 0 is a valid position. A check for a truthy value would take it for a missing
  // one.
  vi.spyOn(apiService, 'getGPS').mockReturnValue({ Lat: 10.5, Lng: 0, GPSDate: new Date() })
  await tap(user, 'Cập nhật vị trí')
  await tap(user, 'Đồng ý')
  await screen.findByText('Cập nhật vị trí thành công !!!')
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'locationupdate', Lat: 10.5, Lng: 0 }])
})

test('the trip ends at another yard, if there is one', async () => {
  const { tenant, user } = await openStop('DIEM-1', yard)
  // With a single yard in the list there is nothing to change to, and the popup gives way to a
  // message.
  tenant.answer('App_Stand_List', () => [{ LocationID: 505, Name: 'An Sương', SortOrder: 1 }])
  await tap(user, 'Đổi bãi')
  await told(user, 'Không thể đổi vì bãi này là duy nhất')
  // Drops the answer set above, so that the tenant lists its own yards again.
  tenant.instead.delete('App_Stand_List')
  await tap(user, 'Đổi bãi')
  await user.click(await screen.findByRole('option', { name: /Hưng Phú/ }))
  await tap(user, 'Đồng ý')
  await onBoard()
  // Compared with toEqual, so a further field with a value, such as a position, would fail the
  // test.
  expect(postedActions(tenant)).toEqual([
    { ActionType: 'changeHub', DITOMasterID: expect.any(Number), OPSLocationID: expect.any(Number), HubID: 507 },
  ])
})

/**
 * The first contact has no number and is not offered: of three contacts two options remain, as
 * counted at the end of the test.
 */
const contacts = [
  { ContactName: 'Chị Tư' },
  { ContactName: 'Anh Ba', ContactTelNo: '0901' },
  { ContactName: 'Anh Năm', ContactTelNo: '0902' },
]
test.each([
  ['the receiver', 'DIEM-1', coded, /^GỌI ĐIỆN/, 'callCus', { stop: { ListCellPhone: ['', '0901', '0902'] } }],
  [
    'the salesman',
    'TIEN-7PK',
    2,
    'Gọi Salesman',
    'callSalesman',
    {
      stop: { ListContact: contacts },
      trip: { IsMobileUsingContactOrder: true },
      settings: { IsMobileTruckShowOrderGroupContact: true },
    },
  ],
])(
  '%s is called where there is a number, and the server notes it',
  async (_, code, place, caption, ActionType, change) => {
    // Keeps the test from really opening the tel: address, and records it for the check below.
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    const { tenant, user } = await openStop(code, place, change)
    await tap(user, caption)
    await user.click(await screen.findByRole('option', { name: /^0901/ }))
    expect(open.mock.calls[0][0]).toBe('tel:0901')
    await waitFor(() => expect(postedActions(tenant)).toMatchObject([{ ActionType, InputString: '0901' }]))
    // It may be busy: the next one is at hand.
    expect(screen.getAllByRole('option')).toHaveLength(2)
  },
)

test('a place with a code lets in who has scanned it', async () => {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  const scan = vi.spyOn(scanner, 'scan').mockResolvedValue('D09')
  const { tenant, user } = await openStop('DIEM-1', coded)
  await tap(user, 'VÀO')
  await told(user, 'Mã QR không đúng với điểm này.')
  // A blank scan is dropped before it reaches the server: three scans lead to two
  // checkQRCodeLocation actions, and the last of them is followed by the arrival.
  scan.mockResolvedValue(' ')
  await tap(user, 'VÀO')
  scan.mockResolvedValue('D02')
  await tap(user, 'VÀO')
  await screen.findByText('Đã đến điểm')
  expect(types(tenant)).toEqual(['checkQRCodeLocation', 'checkQRCodeLocation', 'locationcome'])
})

test('the code of one stop opens no other', async () => {
  const { user } = await openStop('DIEM-1', confirmed, { stop: arrived })
  // Stores a confirmation for 1, which is not this stop, so RA still has to ask for the code.
  apiService.setConfirmCode(1)
  await tap(user, 'RA')
  await told(user, 'Vui lòng nhập mã xác nhận trước khi rời điểm.')
  const field = await screen.findByLabelText('Nhập mã xác nhận', { selector: 'input' })
  // The space at the end makes the code wrong, since it is compared as typed. Backspace removes
  // it, and the rest is accepted.
  await user.type(field, '2468 ')
  await tap(user, 'Đồng ý')
  await told(user, 'Mã xác nhận không đúng')
  await user.type(field, '{Backspace}')
  await tap(user, 'Đồng ý')
  // An accepted code does not leave the stop by itself. RA is tapped again and now gets as far as
  // the question.
  await tap(user, 'RA')
  await screen.findByText('Xác nhận rời điểm?')
})

test('a late delivery is explained once', async () => {
  const { tenant, user } = await openStop('DIEM-1', late)
  await tap(user, 'VÀO')
  await tap(user, 'Lưu')
  await told(user, 'Vui lòng chọn loại lý do giao hàng trễ trước.')
  await user.click(screen.getByRole('option', { name: 'Lý do khác' }))
  await tap(user, 'Lưu')
  await told(user, 'Vui lòng nhập ghi chú lý do giao hàng trễ.')
  // Without a reason the arrival goes no further: the driver is told that he is late, and the
  // question does not come up.
  await tap(user, 'Hủy bỏ')
  await told(user, /^Điểm giao hàng trễ so với thời gian dự kiến/)
  expect(screen.queryByText('Xác nhận đến điểm?')).toBeNull()

  await tap(user, 'VÀO')
  // This reason needs no note, unlike the one tried above, and is posted with an empty one.
  await user.click(await screen.findByRole('option', { name: 'Kẹt xe' }))
  await tap(user, 'Lưu')
  await screen.findByText('Xác nhận đến điểm?')
  // Only the arrival is called off. The reason has been stored, so the next VÀO goes straight to
  // the question and no second reason is posted.
  await tap(user, 'Hủy')
  await tap(user, 'VÀO')
  await screen.findByText('Xác nhận đến điểm?')
  expect(postedActions(tenant)).toMatchObject([
    { ActionType: 'addReasonDeliveryLate', ReasonID: expect.any(Number), ReasonNote: '' },
  ])
})

// Each row changes one thing about the stop that asked for a reason in the test above, and that
// alone is enough to skip the popup.
test.each([
  ['with photos of its papers', { stop: { IsPODUploaded: true } }],
  ['without a time to be late for', { stop: { OrderETARequest: null } }],
  ['whose delivery note names no time', { trip: { IsTruckMonitorReasonDeliveryByDateComeAndLatestDateDN: true } }],
  ['that the server does not ask about', { stop: { ActionConfigs: [] } }],
])('a delivery %s needs no reason', async (_, change) => {
  const { user } = await openStop('DIEM-1', late, change)
  await tap(user, 'VÀO')
  await screen.findByText('Xác nhận đến điểm?')
})

test('a rented truck ends its trip with shift and count', async () => {
  const { tenant, user } = await openStop('DIEM-4', 2)
  await tap(user, 'RA')
  // The form is open beneath this message, so the taps that follow go on in it without another RA.
  await told(user, 'Vui lòng ghi nhận ca làm việc trước khi kết thúc chuyến.')
  await tap(user, 'Đồng ý')
  await told(user, 'Vui lòng chọn ca làm việc')
  await tap(user, /Chọn ca làm việc/)
  await user.click(await screen.findByRole('option', { name: /Ca đêm/ }))
  await tap(user, 'Đồng ý')
  await told(user, 'Vui lòng nhập số chuyến')
  await user.type(screen.getByLabelText('Tổng số chuyến'), '3')
  await tap(user, 'Đồng ý')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap(user, 'RA')
  await screen.findByText('Xác nhận rời điểm?')
  // InputInt1 is the ID of the chosen shift and InputInt2 the number of trips. Both happen to be 3
  // here.
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'recordRentalOrder', InputInt1: 3, InputInt2: 3 }])
  // The entry belongs to the trip as a whole, so it is posted without a stop.
  expect(postedActions(tenant)[0]).not.toHaveProperty('OPSLocationID')
})
