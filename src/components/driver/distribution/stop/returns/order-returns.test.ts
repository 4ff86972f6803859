/*
 * Plays the return of goods through the opened app, from the buttons of a stop to the actions that
 * the test server receives. openStop rewrites the goods of one sample stop into two known lines,
 * sugar and rice, so that the quantities can be worked out by hand. The tests then cover entry by
 * line, the return of a whole order, and the request to the dispatcher. The helpers wait for
 * dialogs to appear, so their order in a test is the order in which the driver acts.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { pickPhotos } from '@/device/camera'
import type { DITOMaster } from '@/records/distribution'
import { tripID } from '../../../../../../server/data/trips'
import type { Tenant } from '../../../../../../server/tenant'
import { postedActions, runningTrip } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'

/** The deliveries of the sample trips, by what they allow. */
const stops = { quantities: 3, sameOrder: 4, byRequest: 6 }

/** The first order of the stop has two lines of 10, 4 of which have come back already. */
function openStop(
  stop: keyof typeof stops,
  {
    as = 'returns',
    trip,
    change,
  }: { as?: string; trip?: Partial<DITOMaster>; change?: (record: DITOMaster) => void } = {},
) {
  // The stops of a trip are numbered from its ID times 100, so stop 3 is that product plus 3. The
  // user also decides which of the two sample trips is opened.
  const ID = tripID(as === 'returns' ? 'TRAHANG-1' : 'TRAHANG-2') * 100 + stops[stop]
  function prepare(tenant: Tenant) {
    const { record } = runningTrip(tenant, as)
    const place = record.ListLocation.find(stop => stop.ID === ID)!.LocationID
    // The first line at the stop serves as the pattern, and both new lines take over its order and
    // its places.
    const [line] = record.ListGroupProduct.filter(line => line.CATLocationToID === place)
    const others = record.ListGroupProduct.filter(line => line.CATLocationToID !== place)
    const lines = [
      { ProductName: 'Đường', QuantityBBGN: 10, QuantityReturn: 0 },
      { ProductName: 'Gạo', QuantityBBGN: 6, QuantityReturn: 4, ReasonDeliveryID: 302 },
    ]
    // The lines get the IDs 1 and 2, by which the tests find them. For each, given and returned
    // add up to the 10 transferred: 10 + 0 for sugar, 6 + 4 for rice.
    record.ListGroupProduct = [
      ...others,
      ...lines.map((own, i) => ({ ...line, ...own, ID: i + 1, QuantityTranfer: 10 })),
    ]
    // The change runs last, so it sees the finished record. A test can also keep the reference and
    // alter the record later, while the app is open.
    Object.assign(record, trip)
    change?.(record)
  }
  return openApp('distribution_showStatusLocation', { as, params: { ID }, prepare })
}

type User = Awaited<ReturnType<typeof openApp>>['user']
/**
 * Dialogs lie over the page and over each other, and several can have a button of the same name.
 * The last match is taken, which is the one added to the page last.
 */
const tap = async (user: User, name: string | RegExp) =>
  user.click((await screen.findAllByRole('button', { name })).at(-1)!)
/**
 * The message has to be closed as well, or its dialog would stay open over the popup for the next
 * steps.
 */
const refused = async (user: User, text: string | RegExp) => {
  await screen.findByText(text)
  await tap(user, 'OK')
}
const popup = async () => within(await screen.findByRole('dialog', { name: 'Nhập sản lượng trả về' }))
/**
 * The fields follow the order of the lines, sugar before rice.
 */
const quantities = async () => (await popup()).findAllByLabelText('Sản lượng trả về:')

async function enter(user: User, field: Element, quantity: string) {
  // Typing appends to what is there, so without clearing, a 5 after the old 4 would become 45.
  await user.clear(field)
  await user.type(field, quantity)
}

test('what the customer was given follows the office, also while the driver enters what comes back', async () => {
  let record!: DITOMaster
  const { tenant, user } = await openStop('quantities', { change: trip => void (record = trip) })
  await tap(user, 'NHẬP SẢN LƯỢNG HÀNG TRẢ VỀ')
  await user.click(await screen.findByRole('option', { name: /^SO/ }))
  const [, rice] = await quantities()
  await enter(user, rice, '5')
  // The office lowers rice from 6 given to 4 while 4 stay returned, so the total is now 8 instead
  // of 10. The popup still shows the old state, and the first save is refused for that reason.
  Object.assign(
    record.ListGroupProduct.find(({ ID }) => ID === 2)!,
    { QuantityBBGN: 4, QuantityReturn: 4 },
  )
  await tap(user, 'Lưu')
  await refused(user, /^Số liệu vừa được người khác thay đổi/)
  await tap(user, 'Lưu')
  await screen.findByText('Nhập sản lượng trả về thành công !!!')
  // The second save works from the new total: 8 less the 5 returned leaves 3 given, where the old
  // total would have left 5. The list must match in length too, so this also proves that the
  // untouched sugar isn't posted.
  expect(postedActions(tenant)).toMatchObject([{ ListGroup: [{ ID: 2, QuantityReturn: 5, QuantityBBGN: 3 }] }])
})

test('what comes back lowers what was delivered, and needs a reason', async () => {
  const { tenant, user } = await openStop('quantities')
  await tap(user, 'NHẬP SẢN LƯỢNG HÀNG TRẢ VỀ')
  await user.click(await screen.findByRole('option', { name: /^SO/ }))
  const [sugar, rice] = await quantities()
  // One more than the 10 that were transferred, so it must be refused before any reason is asked
  // for.
  await enter(user, sugar, '11')
  await tap(user, 'Lưu')
  await refused(user, 'Không cho phép nhập số lớn hơn sản lượng giao.')
  await enter(user, sugar, '3')
  await enter(user, rice, '0')
  await tap(user, 'Lưu')
  await refused(user, 'Vui lòng nhập lý do trả về cho hàng hóa: Đường')

  await tap(user, 'Chọn lý do trả về')
  await tap(user, 'Lưu')
  await refused(user, 'Vui lòng chọn loại lý do trả về trước.')
  await user.click(await screen.findByRole('option', { name: 'Giao sai hàng' }))
  // Applies the reason to lines with returned goods only. Rice was just set to 0, so its old
  // reason is expected to be cleared to null, not replaced.
  await user.click(screen.getByText('Áp dụng lý do trả về cho tất cả hàng hóa có hàng trả về'))
  await tap(user, 'Lưu')
  await (await popup()).findByText('Giao sai hàng')
  await tap(user, 'Lưu')
  await screen.findByText('Nhập sản lượng trả về thành công !!!')
  const [action] = postedActions(tenant)
  // Sugar: 10 less 3 leaves 7 given. Rice: 10 less 0 brings the given quantity back up from 6 to
  // 10, so it is posted although nothing of it returns.
  expect(action).toMatchObject({
    ActionType: 'updateQuantityReturn',
    ListGroup: [
      { ID: 1, QuantityReturn: 3, QuantityBBGN: 7, ReasonDeliveryID: expect.any(Number), ReasonDeliveryNote: '' },
      { ID: 2, QuantityReturn: 0, QuantityBBGN: 10, ReasonDeliveryID: null, ReasonDeliveryNote: null },
    ],
  })
  expect(action).not.toHaveProperty('OPSLocationDate')
  // Only chosen fields of a line may be posted, not the whole record.
  expect((action.ListGroup as object[])[0]).not.toHaveProperty('CustomerID')
})

test('a whole order comes back at one tick, for one reason; the only order opens at once', async () => {
  const { tenant, user } = await openStop('sameOrder')
  await tap(user, 'NHẬP SẢN LƯỢNG TRẢ VỀ')
  await user.click((await popup()).getByRole('checkbox', { name: 'Trả nguyên đơn hàng' }))
  // With the whole order ticked there is nothing to enter, and both lines count as fully returned:
  // 10 back and 0 given, whatever had come back before.
  expect((await popup()).queryByLabelText('Sản lượng trả về:')).toBeNull()
  await tap(user, 'Lưu')
  await refused(user, /^Vui lòng nhập lý do trả về cho đơn hàng SO/)
  await user.click((await popup()).getAllByRole('button', { name: 'Chọn lý do trả về' })[0])
  await user.click(await screen.findByRole('option', { name: 'Giao sai hàng' }))
  await tap(user, 'Lưu')
  // The popup is filled again after the choice of reasons has closed, hence the waiting. The one
  // reason has to show twice.
  await vi.waitFor(async () => expect((await popup()).getAllByText('Giao sai hàng')).toHaveLength(2))
  await tap(user, 'Lưu')
  await screen.findByText('Nhập sản lượng trả về thành công !!!')
  expect(postedActions(tenant)).toMatchObject([
    {
      ListGroup: [
        { QuantityReturn: 10, QuantityBBGN: 0 },
        { QuantityReturn: 10, QuantityBBGN: 0 },
      ],
    },
  ])
})

test('the dispatcher is asked once the goods are photographed; after a refusal no second photo is needed', async () => {
  const { tenant, user } = await openStop('byRequest', { as: 'returnphotos' })
  await tap(user, 'THU HỒI')
  await tap(user, 'Trả về cùng đơn')
  await tap(user, 'Gửi đề nghị')
  await refused(user, 'Vui lòng chụp hình ảnh hàng trả về.')
  await tap(user, 'Đóng')
  // Closing the photo dialog without a picture must end the attempt before anything is posted.
  expect(postedActions(tenant)).toEqual([])

  // Only the next action is refused. The photo is taken on that attempt, so the repeated request
  // can show whether it is asked for again.
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1, text: 'Kho đã khóa.' })
  await tap(user, 'Gửi đề nghị')
  await refused(user, 'Vui lòng chụp hình ảnh hàng trả về.')
  await tap(user, 'Chọn hình ảnh chứng từ')
  await refused(user, 'Kho đã khóa.')
  await tap(user, 'Gửi đề nghị')
  await screen.findByText('Gửi đề nghị thành công !!!')
  expect(pickPhotos).toHaveBeenCalledOnce()
  expect(tenant.calls('Distribution_ActionPODFile')).toMatchObject([
    { DataTypeID: 1, ListOrderID: [expect.any(Number)] },
  ])
  // Sugar has nothing returned and is missing from the request. The reason 302 is the one that the
  // rice line already carried.
  const asked = { ReasonID: 302, ListGroupProduct: [{ ID: 2, QuantityReturn: 4, QuantityBBGN: 6 }] }
  // The last action is looked at, because the refused attempt may have been recorded before it.
  expect(postedActions(tenant).at(-1)).toMatchObject({
    ActionType: 'actionRequest',
    ActionRequest: { TypeOfRequestID: 89, ListOrder: [asked] },
  })

  // The order is with the dispatcher now.
  await tap(user, 'THU HỒI')
  await tap(user, 'Trả về cùng đơn')
  expect(within(await screen.findByRole('dialog', { name: 'Chọn đơn hàng' })).queryByRole('option')).toBeNull()
})

test('a request for nothing is none', async () => {
  const { user } = await openStop('byRequest', {
    // Zeroes the returned quantity of every line of the trip. The message then has to come at the
    // first tap, ahead of the demand for a photo.
    change: record => record.ListGroupProduct.forEach(line => (line.QuantityReturn = 0)),
  })
  await tap(user, 'THU HỒI')
  await tap(user, 'Trả về cùng đơn')
  await tap(user, 'Gửi đề nghị')
  await screen.findByText('Không có hàng trả về.')
})
