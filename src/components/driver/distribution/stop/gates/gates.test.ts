/*
 * Drives the checks at a stop through the screen: scanning the codes of place and dock, asking for
 * a turn at the docks, confirming a delivery by the receiver's code, and merging stops. The longer
 * tests tap buttons by their label and then compare the actions posted to the test server, in
 * order and with their fields. Scans come from a queue set up in advance, so the steps must use
 * them in that order. Refused, lost or held answers are put in just before the tap that they are
 * to hit.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { scanner } from '@/device/scanner'
import type { DITOLocation } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { replaceParams, top } from '@/services/navigation'
import { refreshState } from '@/services/unsent'
import { distribution } from '../../../../../../server/operations/driver/distribution'
import { postedActions } from '../../../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../../../tests/open-app'
import { openStop } from '../../../../../../tests/open-stop'
import type { AtStop } from '../../../trip/stop/stop-session'
import { showPopupMergeLocation } from './merge-stops'

type User = Awaited<ReturnType<typeof openStop>>['user']
/**
 * Takes the last match, because a popup and the page under it may both have a button of that name.
 * It waits for the button to appear, so a tap can follow a step that is still running.
 */
const tap = async (user: User, name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
const checked = () => screen.getAllByRole<HTMLInputElement>('checkbox').map(box => box.checked)

/** The codes that the phone's scanner reads, one after the other. Then the driver closes it. */
function reads(...codes: string[]) {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  // The rejection is the standing answer and the codes are queued in front of it, so the first
  // scan gets the first code, and a scan after the last code counts as closed by the driver.
  const scan = vi.spyOn(scanner, 'scan').mockRejectedValue(new Error('scan canceled.'))
  codes.forEach(code => scan.mockResolvedValueOnce(code))
  return scan
}

/** Holds back the answer to the next request until it is released. */
function holdAnswer(tenant: TestTenant) {
  let answer = () => {}
  const told = new Promise<void>(resolve => (answer = resolve))
  tenant.answer('Distribution_Action', async request => {
    // Taken out at once, so only the first request is held and later ones are answered as usual.
    tenant.instead.delete('Distribution_Action')
    // The server does its work before the wait: the change is made while the app still has no
    // answer.
    const reply = distribution.Distribution_Action!(request)
    await told
    return reply
  })
  return answer
}

test('at a scheduled run the codes of place and dock lead from the arrival to the departure', async () => {
  const { tenant, user } = await openStop('CONG-7PK', 1)
  const types = () => postedActions(tenant).map(({ ActionType }) => ActionType)
  // The blanks and the case matter: '  ' trims to nothing, 'k01' is refused, and ' K01 ' passes.
  // Then come the wrong dock, the right one, and the place again on leaving.
  const scan = reads('  ', 'k01', ' K01 ', 'Dock 9', ' Dock 4 ', 'K01')
  // A blank code is none.
  await tap(user, 'Xác nhận vào điểm')
  await waitFor(() => expect(scan).toHaveBeenCalledOnce())
  await tap(user, 'Xác nhận vào điểm')
  await screen.findByText('Mã QR không đúng')
  await tap(user, 'Quét lại')
  await screen.findByText('Xác nhận vào điểm Kho Bình Dương 2')
  expect(types()).toEqual([])
  await tap(user, 'Đồng ý')

  await tap(user, 'Xác nhận vào dock')
  await screen.findByText('Xác nhận vào dock Dock 9?')
  await tap(user, 'Đồng ý')
  await screen.findByText('Dock 4', { selector: '[role=dialog] b' })
  await tap(user, 'Quét lại')
  await screen.findByText('Xác nhận vào dock Dock 4?')
  await tap(user, 'Đồng ý')
  const common = {
    DITOMasterID: expect.any(Number),
    OPSLocationID: expect.any(Number),
    CATLocationID: 501,
    Lat: null,
    Lng: null,
    Version: '20260831',
  }
  await tap(user, 'Xác nhận nhận hàng')
  // Index 2 follows locationcome and the attempt with 'Dock 9'. The code is posted trimmed,
  // without the blanks of ' Dock 4 '.
  expect(postedActions(tenant)[2]).toEqual({ ActionType: 'dockCome', Barcode: 'Dock 4', ...common })

  await tap(user, 'Xác nhận rời kho')
  await screen.findByText('Xác nhận rời điểm Kho Bình Dương 2')
  await tap(user, 'Đồng ý')
  await screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao')
  // The wrong dock was posted as well, hence two dockCome; the wrong place code was not.
  expect(types()).toEqual(['locationcome', 'dockCome', 'dockCome', 'confirmCheckSO', 'locationleave'])
})

const plain = ['checkDockQR', 'dockLoading']
const registering = ['checkDockQRAddAndInto', 'dockLoadingQRAddAndInto']
test.each([
  ['by its code', 'DOCK-1', {}, 'DOCK', plain],
  [
    'and is registered there, by a setting',
    'DOCK-1',
    { IsDockMobileTruckScanQRToAddAndIntoDock: true },
    'DOCK',
    registering,
  ],
  ['and is registered there, by a tenant', 'DOCK-KHO', {}, 'KHO', registering],
])('a vehicle goes into a dock %s, and out of it', async (_, code, settings, word, [check, enter]) => {
  const { tenant, user } = await openStop(code, 1, { settings, stop: { DockGet: { DockName: ' D 4' } } })
  // One code each for the cancelled entry, the refused one, the repeat and the exit. The last
  // lacks the leading blank of the dock's name.
  reads(' D 4', ' D 4', ' D 4', 'D 4')
  await tap(user, `SCAN QR CODE VÀO ${word}`)
  await screen.findByText('D 4', { selector: '[role=dialog] b' })
  await tap(user, 'Hủy')
  expect(postedActions(tenant)).toMatchObject([{ ActionType: check }])

  await tap(user, `SCAN QR CODE VÀO ${word}`)
  await screen.findByText('D 4', { selector: '[role=dialog] b' })
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Dock đang bận', times: 1 })
  await tap(user, 'Đồng ý')
  await screen.findByText('Dock đang bận')
  await tap(user, 'Quét lại')
  await screen.findByText('D 4', { selector: '[role=dialog] b' })
  await tap(user, 'Đồng ý')
  await screen.findByText(`Vào ${word.toLowerCase()} thành công !!!`)
  const common = {
    DITOMasterID: expect.any(Number),
    OPSLocationID: expect.any(Number),
    CATLocationID: 501,
    Barcode: ' D 4',
    Version: '20260831',
    VersionString: '20260831',
  }
  const turn = check === plain[0] ? {} : { InputInt1: expect.any(Number) }
  // The last two posts are the check and the entry of the repeat; here the leading blank of the
  // code is kept.
  expect(postedActions(tenant).slice(-2)).toEqual([
    { ActionType: check, ...common },
    { ActionType: enter, ...common, ...turn, Lat: null, Lng: null },
  ])

  // A driver who has left the stop is told of the refusal, and asked for nothing.
  const answer = holdAnswer(tenant)
  await tap(user, `SCAN QR CODE RA ${word}`)
  await waitFor(() =>
    expect(postedActions(tenant).at(-1)).toMatchObject({ ActionType: 'dockEndQROutDock', Barcode: 'D 4' }),
  )
  // Must come before the release: the answer has to find another ID in the screen's parameters.
  replaceParams({ ID: 1 })
  answer()
  await screen.findByText(/Mã này không phải của/)
  expect(screen.queryByText('Quét lại')).toBeNull()
})

test.each([
  [false, 'true'],
  [true, 'false'],
])('a turn at the docks is asked for from the stop (only filled in: %s)', async (leaves, autoRegister) => {
  const { user } = await openStop('DOCK-1', 1, {
    settings: { IsMobileWhenButtonRegisterAutoFillInfoAndNotAutoRegister: leaves },
  })
  // The screen takes up its parameters at once, and what it has done is gone from them.
  const opened = vi.spyOn(history, 'pushState')
  await tap(user, 'ĐĂNG KÝ TÀI')
  await waitFor(() =>
    expect(opened.mock.lastCall?.[0]).toMatchObject({
      state: 'dock-manage-home',
      params: {
        masterCode: 'DOCK-1',
        vehicleRegNo: expect.any(String),
        opsLocationID: expect.any(String),
        locationID: '501',
        autoRegister,
      },
    }),
  )
})

const openCode = (user: User) => tap(user, 'NHẬP MÃ XÁC NHẬN GIAO HÀNG')

// The second row has a full number in second place and still fails: a blank first number isn't
// passed over.
test.each([
  ['before the arrival', { DITOLocationStatusID: 222 }, 'Vui lòng đến điểm trước khi thực hiện thao tác.'],
  ['without a number', { ListCellPhone: [' ', '0903123456'] }, 'Không tìm thấy SĐT người nhận.'],
])('no code is sent %s', async (_, stop, text) => {
  const { user } = await openStop('OTP-1', 2, { stop })
  await openCode(user)
  await screen.findByText(text)
  expect(screen.queryByText('Gửi mã')).toBeNull()
})

test('the receiver’s code waits for the driver at its stop, with the time until the next one', async () => {
  const { tenant, user } = await openStop('OTP-1', 2, { stop: { ListCellPhone: [' 0903123456 '] } })
  const field = () => screen.findByPlaceholderText<HTMLInputElement>('Nhập mã xác nhận')
  await openCode(user)
  // The blanks around the number are dropped before it is masked: two digits, five stars, three
  // digits.
  await screen.findByText('09*****456')
  await tap(user, 'Xác nhận')
  await screen.findByText('Vui lòng nhập mã xác nhận trước.')
  await tap(user, 'OK')
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Hết tin nhắn', times: 1 })
  await tap(user, 'Gửi mã')
  await screen.findByText('Hết tin nhắn')
  await tap(user, 'Đóng')

  // Closed while the code is being sent, it sends no second one.
  const answer = holdAnswer(tenant)
  await tap(user, 'Gửi mã')
  await tap(user, 'Quay lại')
  await openCode(user)
  // This tap must post nothing, as the earlier sending is still under way; the list at the end has
  // two genOTP, the refused one and the held one.
  await tap(user, 'Gửi mã')
  answer()
  // Leaves ten seconds for a slow run: 300 down to 290 match.
  await screen.findByText(/Gửi lại sau (300|29\d) giây/)
  expect(screen.queryByText('Gửi mã')).toBeNull()
  await user.type(await field(), ' 123')
  await tap(user, 'Xác nhận')
  await screen.findByText('không đúng')
  await tap(user, 'Đóng')

  // News from outside draws the screen anew.
  const before = top.value
  const renewed = refreshState()
  await tap(user, 'Quay lại')
  await renewed
  // A new object here proves that the screen's entry was replaced, so the kept text below isn't
  // just an untouched field.
  expect(top.value).not.toBe(before)
  await openCode(user)
  expect((await field()).value).toBe(' 123')
  await screen.findByText(/Gửi lại sau 2\d\d giây/)
  // Moves the clock on by the full 300 seconds and stops it there, so whatever was left of the
  // wait is over.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 300_000)
  await screen.findByText('Gửi mã')
  // Typed behind the ' 123' that is still there, which makes ' 123456 '; the posts below show that
  // blanks are sent as typed.
  await user.type(await field(), '456 ')
  await tap(user, 'Xác nhận')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'NHẬP MÃ XÁC NHẬN GIAO HÀNG' })).toBeNull())
  const common = {
    DITOMasterID: expect.any(Number),
    OPSLocationID: expect.any(Number),
    CATLocationID: 508,
    Lat: null,
    Lng: null,
    Version: '20260831',
  }
  const sent = { ActionType: 'genOTP', ...common }
  expect(postedActions(tenant)).toEqual([
    sent,
    sent,
    { ActionType: 'confirmOTP', Barcode: ' 123', ...common },
    { ActionType: 'confirmOTP', Barcode: ' 123456 ', ...common },
  ])
})

test('another stop has a code of its own', async () => {
  const { user } = await openStop('OTP-1', 2)
  await openCode(user)
  await user.type(await screen.findByPlaceholderText('Nhập mã xác nhận'), '1')
  const ID = Number(top.value!.params.ID)
  replaceParams({ ID: ID + 1 })
  await screen.findByText('Siêu thị Bình An Quận 8')
  replaceParams({ ID })
  await screen.findByText('Đại lý Minh Phát')
  await openCode(user)
  // Unlike after a redraw of the same stop, the typed text is gone once another stop has been
  // shown.
  expect(await screen.findByPlaceholderText('Nhập mã xác nhận')).toHaveProperty('value', '')
})

test('several deliveries to one place become one', async () => {
  const { tenant, user } = await openStop('GOP-1', 2)
  const open = () => tap(user, 'GỘP ĐƠN')
  await open()
  await screen.findByText('CHỌN ĐIỂM GIAO MUỐN GỘP')
  expect(checked()).toEqual([false, false, false, false])
  await tap(user, 'ĐỒNG Ý')
  await screen.findByText('Vui lòng chọn ít nhất một điểm giao để gộp.')
  await tap(user, 'OK')
  const [all, first, second, third] = screen.getAllByRole('checkbox')
  for (const box of [first, second, third]) await user.click(box)
  expect(checked()).toEqual([true, true, true, true])
  await user.click(all)
  expect(checked()).toEqual([false, false, false, false])
  // Ticked in reverse, yet the post further down lists the stops in the order of the rows.
  await user.click(second)
  await user.click(first)

  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Chuyến đang khóa', times: 1 })
  await tap(user, 'ĐỒNG Ý')
  await screen.findByText('Chuyến đang khóa')
  await tap(user, 'OK')
  expect(screen.queryByText(/Lỗi/)).toBeNull()
  expect(checked()).toEqual([false, true, true, false])

  // The server has merged them, and the driver does not hear of it: nothing is sent again.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap(user, 'ĐỒNG Ý')
  await screen.findByText(/Mất kết nối/)
  await tap(user, 'OK')
  await tap(user, 'ĐỒNG Ý')
  await waitFor(() => expect(screen.queryByText('CHỌN ĐIỂM GIAO MUỐN GỘP')).toBeNull())
  const ID = Number(top.value!.params.ID)
  expect(postedActions(tenant).at(-1)).toEqual({
    ActionType: 'meregeLocationDelivery',
    DITOMasterID: expect.any(Number),
    OPSLocationID: ID,
    ListLocation: [{ ID: ID + 1 }, { ID: ID + 2 }],
  })

  // The last one is chosen, and sent once though the popup is opened again meanwhile.
  await open()
  await screen.findByText('CHỌN ĐIỂM GIAO MUỐN GỘP')
  // With a single stop left there is nothing to choose, so both its box and the common one are
  // ticked and locked.
  expect(screen.getAllByRole<HTMLInputElement>('checkbox').map(box => [box.checked, box.disabled])).toEqual([
    [true, true],
    [true, true],
  ])
  const answer = holdAnswer(tenant)
  await tap(user, 'ĐỒNG Ý')
  await tap(user, 'HỦY')
  await open()
  await tap(user, 'ĐỒNG Ý')
  answer()
  await waitFor(() => expect(screen.queryByText('CHỌN ĐIỂM GIAO MUỐN GỘP')).toBeNull())
  await open()
  await screen.findByText('Không có điểm giao nào cùng địa chỉ để gộp.')
  // Three in all: the refused one, the one with the lost answer and the held one. The repeat after
  // the loss and the tap in the reopened popup added none.
  expect(postedActions(tenant)).toHaveLength(3)
})

test('only planned deliveries to the same place can be merged; each shows its goods once, and its time', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  // By default a planned delivery at place 5; stops 4 to 7 each change one thing that rules them
  // out.
  const at = (ID: number, more: Partial<DITOLocation> = {}) =>
    ({ ID, LocationID: 5, LocationType: 3, DITOLocationStatusID: 222, ...more }) as DITOLocation
  const line = (OPSLocationID: number, ProductName: string, IsCancelDelivery = false) =>
    ({ OPSLocationID, ProductName, IsCancelDelivery }) as DITOGroupProduct
  const ListLocation = [
    at(1),
    at(2),
    at(3, { DateComeEstimate: '2027-02-01T08:05:00' }),
    at(4, { LocationID: 6 }),
    at(5, { LocationType: 2 }),
    at(6, { DITOLocationStatusID: 221 }),
    at(7, { DITOLocationStatusID: 223 }),
  ]
  // Stop 2 has an empty name and 'Bia' twice, which leaves 'Bia, Nước'. The one line of stop 3 is
  // cancelled, so it shows no goods.
  const ListGroupProduct = [line(2, 'Bia'), line(2, ''), line(2, 'Nước'), line(2, 'Bia'), line(3, 'Gạo', true)]
  // Not awaited, so that the test can read the popup while it is open. Stop 1 is the one merged
  // into and isn't listed.
  void showPopupMergeLocation({
    stop: ListLocation[0],
    trip: { ID: 1, ListLocation, ListGroupProduct },
  } as unknown as AtStop)
  await screen.findByText('CHỌN ĐIỂM GIAO MUỐN GỘP')
  const rows = [...document.querySelectorAll('[role=dialog] tbody tr')].map(row =>
    [...row.children].slice(1).map(cell => cell.textContent),
  )
  expect(rows).toEqual([
    ['Bia, Nước', 'Chưa có'],
    ['Không có hàng hóa', '01/02/2027 08:05'],
  ])
  await tap(user, 'HỦY')
})
