/*
 * Drives whole screens against a test server whose answers lack fields, change their order or
 * fail, and compares the posted actions with the expected list. The cases of the first table each
 * bring their own run. Most of them spoil one `Distribution_Action` answer through `lose` and then
 * repeat the driver's taps, so that a second post would show up in `posted`. The rows of the
 * second table share one body: it opens a stop, shuffles the trip's answers, taps the given
 * buttons and waits for the given posts. Server changes have to be in place before the taps that
 * depend on them.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { requestKind, type ActionRequest } from '@/records/action-request'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { tripID } from '../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../tests/delivery'
import { handOf, type Button } from '../../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { openStop } from '../../../../tests/open-stop'
import { packed } from '../trip/papers/packed'

/**
 * Keeps just the action types. Since `toEqual` compares order and length too, an action posted
 * twice fails the test.
 */
const posted = (tenant: TestTenant) => postedActions(tenant).map(({ ActionType }) => ActionType)
/**
 * The fault is limited to one answer, so it has to be set right before the tap whose post should
 * meet it.
 */
const lose = (tenant: TestTenant) => tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
const arrived = { DITOLocationStatusID: stopStatus.arrived }

/** Other companies' servers send fewer fields than ours. */
test.each<[string, () => Promise<void>]>([
  [
    'the dispatcher is asked about a short delivery once, though the request names no order',
    async () => {
      const opened = await openStop('DEM-1', 2, {
        trip: { IsMobileTruckRecordReasonDelivery: false },
        stop: arrived,
      })
      const { tenant } = opened
      // Blanks the order IDs in each listed request, so the screen can't recognise its earlier
      // request by them.
      tenant.alter<ActionRequest[]>('Distribution_ActionRequest_List', rows =>
        rows.map(row => ({ ...row, ListOrderID: undefined })),
      )
      const { tap, type, user } = handOf(opened)
      await tap('NHẬP SẢN LƯỢNG GIAO')
      await type((await screen.findAllByRole('textbox', { name: 'G.Hàng' }))[0], '43')
      await tap('Lưu')
      await user.click(await screen.findByRole('option', { name: 'Khách từ chối nhận' }))
      lose(tenant)
      // The first tap meets the lost answer, OK closes the message, and the last tap tries again.
      // The request must still appear once below, followed by the delivery itself.
      await tap('Gửi đề nghị', 'OK', 'Gửi đề nghị')
      await screen.findByText('Nhập sản lượng giao thành công !!!')
      expect(posted(tenant)).toEqual(['actionRequestOTPConfirmDelivery', 'editgroupdelivery'])
    },
  ],
  [
    'a request goes out though its server lists none, and nobody claims to know what became of it',
    async () => {
      const ID = tripID('GIAO-1')
      // The IDs derive from the trip's: for a trip ID of 12 the order is SO120-1 with ID 120000,
      // and the `ID` parameter below is 1202.
      const order = { OrderCode: `SO${ID * 10}-1`, ID: ID * 10_000, CODBBGN: '5' }
      const opened = await openApp('distribution_meridox_sendRequest', {
        as: 'byorder',
        params: { ID: ID * 100 + 2, typeOfRequestID: requestKind.adjustCOD, listChangedOrder: packed([order]) },
        // Fails without end, so neither the first try nor the repeat can look up the request in
        // this list.
        prepare: (_, server) => server.answer('Distribution_ActionRequest_List', { fault: 500, times: Infinity }),
      })
      const { tenant } = opened
      const { tap, choose } = handOf(opened)
      await choose(/^Lý do/, 'Khách trả thiếu')
      lose(tenant)
      await tap('GỬI ĐỀ NGHỊ')
      await screen.findByText(/^Bạn có chắc/)
      // The screen can't show the truth either.
      tenant.answer('Distribution_Item', { fault: 'cut', times: 1 })
      // Goes through sending and confirming twice. The repeat must end in the message that the
      // earlier content is unknown, not in a second `actionRequest`.
      await tap('Đồng ý', 'OK', 'GỬI ĐỀ NGHỊ', 'Đồng ý')
      await screen.findByText(/^Không rõ nội dung gửi lần trước/)
      expect(posted(tenant)).toEqual(['actionRequest'])
    },
  ],
  [
    'a request is taken back though its server lists none',
    async () => {
      const ID = tripID('GIAO-1')
      const opened = await openApp('distribution_meridox_sendRequest', {
        as: 'byorder',
        params: { ID: ID * 100 + 2, IsViewActiveActionRequest: true, OrderID: ID * 10_000 + 1, typeOfRequestID: 11 },
        // No action answer is lost in this case: the failing list alone must not keep the driver
        // from taking the request back.
        prepare: (_, server) => server.answer('Distribution_ActionRequest_List', { fault: 500, times: Infinity }),
      })
      await handOf(opened).tap('HUỶ ĐỀ NGHỊ', 'Đồng ý')
      await screen.findByText('Đề nghị đã bị hủy')
      expect(posted(opened.tenant)).toEqual(['cancelActionRequest'])
    },
  ],
  [
    'an advance is declared once, though its record names no amount',
    async () => {
      const opened = await openApp('distribution_meridox_showStatusLocation', {
        as: 'advance',
        params: { ID: tripID('UNG-1') * 100 + 1 },
        prepare(site, server) {
          // Takes the first of this driver's trips and changes its record in place, so the screen
          // already opens with the first stop arrived.
          const [{ record }] = driversTrips(site, 'advance')
          Object.assign(record, { TypeOfVehicleID: 956 })
          Object.assign(record.ListLocation[0], arrived)
          server.alter<object>('Distribution_CODAdvance_Item', row => ({ ...row, CODDriver: undefined }))
        },
      })
      const { tenant } = opened
      const { tap } = handOf(opened)
      await tap('Xác Nhận Nộp COD')
      await screen.findByText(/^Tài xế xác nhận tạm ứng/)
      lose(tenant)
      // The screen shows the truth later than the driver taps again.
      tenant.answer('Distribution_Item', { fault: 'cut', seconds: 3, every: 2, times: 1 })
      // The second round of taps falls into the delay set above, when the screen has no fresh
      // record yet. One `codAdvance` must remain.
      await tap('Đồng ý', 'OK', 'Xác Nhận Nộp COD', 'Đồng ý')
      await screen.findByText('THÔNG BÁO ĐÃ NỘP COD')
      expect(posted(tenant)).toEqual(['codAdvance'])
    },
  ],
  [
    'a list of bags that another post office has closed is scanned once',
    async () => {
      const opened = await openStop('THU-3BC', 1, { stop: arrived })
      const { tenant, user } = opened
      // Gives each list a different origin, 999, and leaves the rest of the trip as it is. A trip
      // without lists stays without them.
      tenant.alter<DITOMaster>('Distribution_Item', trip => ({
        ...trip,
        ListBD10: trip.ListBD10?.map(list => ({ ...list, LocationFromID: 999 })),
      }))
      const { tap } = handOf(opened)
      await tap('SCAN BD10')
      await user.type((await screen.findAllByRole('textbox')).at(-1)!, '700910850000260901{Enter}')
      lose(tenant)
      await tap('Xác nhận', 'OK', 'Xác nhận')
      // Waits until the dialog is gone, so the posts are counted after the repeated confirmation.
      // `queryByRole` is needed because it gives null for a missing element where `getByRole`
      // would throw.
      await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
      expect(posted(tenant)).toEqual(['confirmScanBD10'])
    },
  ],
])('%s', (_, run) => run())

/** They also list their records as they like. */
test.each<[string, string, number, Button[], string[]]>([
  ['goods without a scan are confirmed', 'DIEM-3', 1, ['RA', 'Nhận nhanh', 'Đồng ý'], ['barcodescan', 'locationleave']],
  [
    'nothing was received',
    'DEM-1',
    1,
    ['NHẬP SẢN LƯỢNG NHẬN', 'Không nhận được hàng', 'Đồng ý'],
    ['locationcantpickup'],
  ],
  ['what goes to one place is counted', 'DEM-4', 1, [/Minh Phát/, 'Lưu'], ['editgroupstock']],
  [
    'all money is collected',
    'TIEN-COD',
    2,
    ['XÁC NHẬN COD', 'Xác nhận tất cả', 'Lưu'],
    ['confirmpaymentcodall', 'locationleave'],
  ],
  [
    'all orders are handed over',
    'TIEN-DONG',
    2,
    ['XÁC NHẬN GIAO HÀNG', 'Xác nhận tất cả đơn', 'Xác nhận'],
    ['confirmDeliveryAndCod'],
  ],
])('%s, though goods and payments come in another order each time', async (_, code, place, buttons, posts) => {
  const opened = await openStop(code, place, { stop: arrived })
  const { tenant } = opened
  let times = 0
  tenant.alter<DITOMaster>('Distribution_Item', trip => {
    // Alternates between answers: `times` 0 reverses the goods and payments, 1 leaves them, 2
    // reverses again. Code that remembers a line by its position would thus pick another one after
    // a reload.
    if (times++ % 2) return trip
    trip.ListGroupProduct.reverse()
    trip.ListLocation.forEach(stop => stop.ListPaymentDirect?.reverse())
    return trip
  })
  await handOf(opened).tap(...buttons)
  // The posts may still be under way after the last tap, so the comparison is retried until the
  // whole list matches in order.
  await waitFor(() => expect(posted(tenant)).toEqual(posts))
})
