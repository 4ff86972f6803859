/*
 * Tests the confirmation of goods by a customer, from the button on the trip's page to the truck
 * leaving the stop. Most tests open an own trip, shape its goods and settings beforehand, and then
 * read both the calls that the server recorded and the live `record` behind its answers.
 * `threeLines` gives the stop known quantities in two orders, on which the figures and the tests
 * by order rely. Faults are set just before the save they are to hit. The last two tests cover a
 * container, which stays at its stop, and the customer's electronic signature.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { customers, ownCustomer } from '../../../../server/data/company'
import { siteContainerTrips } from '../../../../server/data/container'
import { customersOf } from '../../../../server/data/site-trips'
import { operations } from '../../../../server/operations'
import { openOwnTrip, ownTrip } from '../../../../tests/customer-trip'
import { closed } from '../../../../tests/managed-trip'
import { openApp } from '../../../../tests/open-app'
import { stopStatus as containerStop, stopKind as containerKind } from '@/records/container'
import { stopKind, stopStatus, type DITOMaster } from '@/records/distribution'
import { goBack, goState } from '@/services/navigation'
import { cookiesService } from '@/services/storage/cookies.service'
import { pause } from '@/services/unsent'

/**
 * With this setting, receiving less than was carried needs a reason before it is sent.
 */
const reason = { IsMobileTruckConfirmStockProductRequireReasonDelivery: true }
/**
 * Receiving goes to this operation; handing over has one of its own.
 */
const update = 'Customer_Distribution_DeliveryProduct_Update'

/**
 * The inputs of one column in the order of the lines. They are looked up in the open popup, so a
 * popup that opens later needs a new call.
 */
const fields = async (name: string) => {
  const dialog = await screen.findByRole('dialog', { name: /^Xác nhận sản lượng/ })
  return within(dialog).getAllByRole<HTMLInputElement>('textbox', { name })
}
type User = Awaited<ReturnType<typeof openOwnTrip>>['user']
/**
 * Typing appends to what the field holds, so it is cleared first.
 */
async function fill(user: User, field: HTMLInputElement, text: string) {
  await user.clear(field)
  await user.type(field, text)
}
/**
 * Searches anew on each call and returns the server's own object, through which the tests see the
 * status change. The condition must therefore still hold after the truck has left.
 */
const deliveryOf = ({ ListLocation }: DITOMaster) =>
  ListLocation.find(
    ({ LocationType, DITOLocationStatusID: status }) => LocationType === stopKind.delivery && status > 222,
  )!
/** The own order of the stop, with three lines. */
function threeLines(trip: DITOMaster) {
  const { LocationID } = deliveryOf(trip)
  // Serves as the model for the three lines, which so keep the customer and the place that the app
  // filters by.
  const line = trip.ListGroupProduct.find(
    own => own.CustomerID === ownCustomer.id && own.CATLocationToID === LocationID,
  )!
  // Replaces all goods for this place, so that nobody else has anything to confirm there; goods
  // for other places stay. Each line was carried and received as 10, with 8, 10 and 8 planned. The
  // order's ID is the last character of its code: SO-1 gives 1.
  trip.ListGroupProduct = [
    ...trip.ListGroupProduct.filter(({ CATLocationToID }) => CATLocationToID !== LocationID),
    ...['SO-1', 'SO-1', 'SO-2'].map((OrderCode, i) => ({
      ...line,
      ...{ ID: i + 1, OrderCode, OrderID: Number(OrderCode.at(-1)) },
      ...{ QuantityPlan: i === 1 ? 10 : 8, QuantityTranfer: 10, QuantityBBGN: 10 },
    })),
  ]
}

test('a shortfall needs its reason, whatever was touched after it; a refusal keeps both; then the truck leaves', async () => {
  const { tap, tenant, user, record } = await openOwnTrip({ settings: reason, change: threeLines })
  await tap('Nhận hàng')
  const [first, second] = await fields('Sản lượng thực nhận')
  // Still more than planned, and less than was loaded.
  await fill(user, first, '9')
  // Retyping the full quantity in another line must not wipe out the shortfall of the first.
  await fill(user, second, '10')
  // The first tap asks for the reason, and the second tries to go on without one.
  await tap('Lưu', 'Lưu')
  await screen.findByText('Vui lòng chọn lý do nhận hàng không đủ trước.')
  await tap('OK')
  await user.click(await screen.findByRole('option', { name: 'Hàng hư hỏng, móp méo' }))
  // Refused once, so the next save succeeds with the same figures.
  tenant.answer(update, { fault: 'refused', text: 'Kho đang kiểm kê', times: 1 })
  await tap('Lưu')
  await screen.findByText('Kho đang kiểm kê')
  await tap('OK')
  expect(first.value).toBe('9')
  // A refused confirmation must not send the truck off.
  expect(deliveryOf(record).DITOLocationStatusID).toBe(stopStatus.arrived)
  // No reason is chosen again: the save passes because the earlier one was kept.
  await tap('Lưu')
  await closed()
  const stop = deliveryOf(record)
  const ReasonDeliveryID = expect.any(Number) as number
  // 10 were carried and 9 received, so 1 goes back, although 9 is more than the 8 planned. The
  // stop's other two lines are sent as well, unchanged.
  expect(tenant.calls(update).at(-1)).toMatchObject({
    opsLocationID: stop.ID,
    IsConfirmStockProductRequired: true,
    products: [{ VolumeBBGN: 9, VolumeReturn: 1, ReasonDeliveryID }, { VolumeBBGN: 10 }, { VolumeBBGN: 10 }],
  })
  await waitFor(() => expect(stop.DITOLocationStatusID).toBe(stopStatus.left))
  // The array must match in length, so the truck leaves once. `Lat: null` shows that no position
  // is sent along.
  expect(tenant.calls('Distribution_Action')).toMatchObject([
    { action: { ActionType: 'locationleave', OPSLocationID: stop.ID, IsConfirmStockProductRequired: true, Lat: null } },
  ])
  await screen.findByText('Đã xác nhận nhận hàng')
  expect(screen.queryByRole('button', { name: 'Nhận hàng' })).toBeNull()
})

test('whoever goes on before the answer has come leaves no truck behind, and his list knows that it has left', async () => {
  const { tap, tenant, record } = await openOwnTrip({ change: threeLines })
  await tap('Nhận hàng')
  await fields('Sản lượng thực nhận')
  // Two seconds leave time to go to another page while the save is still under way.
  tenant.answer(update, { fault: 'late', seconds: 2, times: 1 })
  await tap('Lưu')
  goBack()
  const atDelivery = 5
  // The list reads its filter from this cookie, so it must be stored before the list opens. It
  // then shows only trips with that status.
  cookiesService.put('distributionListCustomerComponent', 'popupdataMasterStatus', [atDelivery])
  goState('customer_distribution_list')
  // The trip has to be seen first, otherwise its absence later would say nothing about the list
  // being renewed.
  await screen.findByText(record.Code)
  await vi.waitFor(() => expect(deliveryOf(record).DITOLocationStatusID).toBe(stopStatus.left))
  await waitFor(() => expect(screen.queryByText(record.Code)).toBeNull())
  // Leaving the page must not make the pending request go out a second time.
  expect(tenant.calls(update)).toHaveLength(1)
})

// Lost: the server has the figures but the user sees an error. Late: the popup is closed before
// the answer comes. Both must end with one departure.
test.each([
  { fault: 'lost', times: 1 },
  { fault: 'late', seconds: 0.2, times: 1 },
] as const)('whoever closes the quantities after %j sees the truck leave all the same', async fault => {
  const { tap, tenant } = await openOwnTrip({ change: threeLines })
  // Counts the messages, as other stops of the trip may show the same one already.
  const left = () => screen.queryAllByText('Tài xế đã xác nhận rời điểm').length
  await tap('Nhận hàng')
  await fields('Sản lượng thực nhận')
  const before = left()
  tenant.answer(update, fault)
  // Only the lost answer brings up a message that has to be dismissed before the popup can be
  // closed.
  await tap('Lưu', ...(fault.fault === 'lost' ? ['OK'] : []), 'Đóng')
  await waitFor(() => expect(left()).toBe(before + 1))
  expect(tenant.calls('Distribution_Action')).toHaveLength(1)
})

test("returned goods are reckoned from what was carried by now; one's own lost figures are no news", async () => {
  const { tap, tenant, user, record } = await openOwnTrip({ change: threeLines })
  // The server's own objects, so changing one of them acts like a change made elsewhere.
  const lines = record.ListGroupProduct.filter(({ ID }) => ID <= 3)
  await tap('Nhận hàng')
  const [first, second] = await fields('Sản lượng thực nhận')
  await fill(user, first, '8')
  await fill(user, second, '7')
  // The server stores 8 and 7, but the app doesn't learn of it.
  tenant.answer(update, { fault: 'lost', times: 1 })
  await tap('Lưu', 'OK')
  // The carried quantity drops from 10 to 9 between the two saves. The return for 8 received is
  // then 9 - 8 = 1, not the 2 that the loaded line would give.
  lines[0].QuantityTranfer = 9
  // The fields are fetched again, since the popup may have drawn them anew after the failure.
  await fill(user, (await fields('Sản lượng thực nhận'))[1], '6')
  await tap('Lưu')
  const sent = () => tenant.calls(update).at(-1) as { products: object[] }
  await waitFor(() => expect(tenant.calls(update)).toHaveLength(2))
  expect(sent().products).toMatchObject([{ VolumeBBGN: 8, VolumeReturn: 1 }, { VolumeBBGN: 6 }, {}])
  await closed()
  await waitFor(() => expect(tenant.calls('Distribution_Action')).toHaveLength(1))
  // The server's 8 and 7 differ from what was loaded, but they are the user's own first attempt
  // and must not be announced as somebody else's change.
  expect(screen.queryByText(/người khác/)).toBeNull()
})

test('the truck waits for the corrected quantity, whose first version had arrived though its answer was lost', async () => {
  const { tap, tenant, user, record } = await openOwnTrip({ settings: reason })
  const explain = async () => user.click(await screen.findByRole('option', { name: 'Hàng hư hỏng, móp méo' }))
  // Looks up the field each time, because the popup for the reason comes in between.
  const quantity = async () => (await fields('Sản lượng thực nhận'))[0]
  await tap('Nhận hàng')
  await fill(user, await quantity(), '3')
  await tap('Lưu')
  await explain()
  // The server has now stored 3, which would be enough to let the truck go.
  tenant.answer(update, { fault: 'lost', times: 1 })
  // He gives up the reason to correct the quantity, which takes him longer than a search for the first one.
  await tap('Lưu', 'OK', 'Hủy bỏ')
  // Gives a departure set off by the first version time to show up. The truck must stay as long as
  // the quantities are open for correction.
  await pause(1200)
  expect(deliveryOf(record).DITOLocationStatusID).toBe(stopStatus.arrived)
  await fill(user, await quantity(), '2')
  await tap('Lưu')
  // Cancelling dropped the first reason, so the corrected quantity needs it again.
  await explain()
  await tap('Lưu')
  await waitFor(() => expect(deliveryOf(record).DITOLocationStatusID).toBe(stopStatus.left))
  // Both versions were sent in this order, and the truck left only after the second.
  expect(tenant.calls(update)).toMatchObject([{ products: [{ VolumeBBGN: 3 }] }, { products: [{ VolumeBBGN: 2 }] }])
  expect(screen.queryByText(/lần trước/)).toBeNull()
})

test("what a colleague has received meanwhile is not taken for one's own figures, whose request was cut", async () => {
  const { tap, tenant, user, record } = await openOwnTrip()
  await tap('Nhận hàng')
  await fill(user, (await fields('Sản lượng thực nhận'))[0], '5')
  // Unlike a lost answer, a cut request never reaches the server, so the 5 is not stored there.
  tenant.answer(update, { fault: 'cut', times: 1 })
  await tap('Lưu', 'OK')
  const stop = deliveryOf(record)
  // Plays the colleague: the stop is confirmed and its lines hold 7, which is neither the loaded
  // figure nor the user's 5.
  Object.assign(stop, { IsCustomerConfirmed: true })
  for (const line of record.ListGroupProduct) if (line.CATLocationToID === stop.LocationID) line.QuantityBBGN = 7
  await tap('Lưu')
  // This save stops at the message instead of overwriting the colleague's figures at once.
  await screen.findByText(/vừa được người khác thay đổi/)
  await tap('OK', 'Lưu')
  // The empty object matches the cut request, whatever it held. With just one more call, the save
  // that met the message sent nothing; the user's 5 went out after he confirmed it once more.
  await waitFor(() => expect(tenant.calls(update)).toMatchObject([{}, { products: [{ VolumeBBGN: 5 }] }]))
})

test('where there is nothing to confirm, no truck is sent off', async () => {
  const { tap, tenant } = await openOwnTrip({
    // The server answers `null` rather than an empty list, which must be told as "nothing to
    // confirm" and not end silently.
    prepare: server => server.answer('Customer_Distribution_DeliveryProductList', () => null),
  })
  await tap('Nhận hàng')
  await screen.findByText('Không có hàng hóa nào cần xác nhận.')
  expect(screen.queryByRole('button', { name: 'Lưu' })).toBeNull()
  expect(tenant.calls(update)).toEqual([])
})

test('from the trip of an order the truck leaves the trip that the page was opened for', async () => {
  // Filled in `prepare`, because the IDs are known only once the server has its data. It has to
  // stay the same object that `openApp` was given.
  const params = { orderID: '', masterID: '' }
  const { user, tenant } = await openApp('customer_truck_master_detail', {
    as: 'customer',
    params,
    prepare(site, server) {
      const record = ownTrip(site)
      const line = record.ListGroupProduct.find(({ CustomerID }) => CustomerID === ownCustomer.id)!
      Object.assign(params, { orderID: String(line.OrderID), masterID: String(record.ID) })
      // The goods can be received only at a stop where the truck has arrived, so all stops are set
      // to that.
      for (const stop of record.ListLocation) stop.DITOLocationStatusID = stopStatus.arrived
      // The part of an order has a number of its own.
      const item = 'Customer_Master_Item_Truck'
      // Runs the real operation and changes just the ID. A departure sent with the 3 of the loaded
      // item would then differ from the page's `masterID`.
      server.answer(item, async request => ({ ...((await operations[item]!(request)) as object), ID: 3 }))
      // The answer itself says that all is confirmed, which lets the truck leave.
      server.answer(update, () => ({ IsAllConfirmed: true }))
    },
  })
  await user.click((await screen.findAllByRole('button', { name: 'Nhận hàng' }))[0])
  await fields('Sản lượng thực nhận')
  await user.click(screen.getByRole('button', { name: 'Lưu' }))
  await waitFor(() =>
    expect(tenant.calls('Distribution_Action')).toMatchObject([{ action: { DITOMasterID: params.masterID } }]),
  )
})

test('order by order: the truck stays until the last one is confirmed, and one that waits for the office says so', async () => {
  const settings = { IsMobileTruckConfirmStockProductByOrder: true }
  const { tap, user, tenant, record } = await openOwnTrip({ settings, change: threeLines })
  const order = async (name: RegExp) => user.click(await screen.findByRole('option', { name }))
  await tap('Nhận hàng')
  // The mark ✗ in the option shows that the order has not been confirmed yet.
  await order(/^SO-1\s*Xác nhận ✗/)
  // SO-1 has two of the three lines; the one of SO-2 must not appear here.
  expect(await fields('Sản lượng thực nhận')).toHaveLength(2)
  await tap('Lưu')
  await closed()
  expect(tenant.calls(update)).toMatchObject([{ products: [{ ID: 1 }, { ID: 2 }] }])
  // SO-2 is still open, so the stop isn't done and no departure may be sent.
  expect(tenant.calls('Distribution_Action')).toEqual([])

  // Gives SO-2 an open request to return goods within the order. That takes it out of the choice,
  // and the quantities of SO-1 open directly.
  for (const line of record.ListGroupProduct) if (line.ID === 3) line.TypeOfActionRequestID = 89
  await tap('Nhận hàng')
  // Only one is left to choose from.
  expect(await fields('Sản lượng thực nhận')).toHaveLength(2)
  await tap('Đóng')
  // With both orders waiting there is nothing left to open, so the user is told why.
  for (const line of record.ListGroupProduct) line.TypeOfActionRequestID = 89
  await tap('Nhận hàng')
  await screen.findByText(/đang chờ duyệt yêu cầu trả hàng/)
})

test('order by order: whoever closes the quantities before their answer comes goes on with the next order', async () => {
  const settings = { IsMobileTruckConfirmStockProductByOrder: true }
  const { tap, user, tenant, record } = await openOwnTrip({ settings, change: threeLines })
  // Short enough for the test, yet long enough to close the quantities before the answer.
  tenant.answer(update, { fault: 'late', seconds: 0.3, times: 1 })
  await tap('Nhận hàng')
  await user.click(await screen.findByRole('option', { name: /^SO-1/ }))
  await tap('Lưu', 'Đóng')
  await screen.findByText(/^Xác nhận nhận hàng thành công/)
  // The list of orders has stayed open below the closed quantities, so the next order is chosen
  // without tapping the button on the page again.
  await user.click(screen.getByRole('option', { name: /^SO-2/ }))
  await tap('Lưu')
  // The second order completes the stop, although the first was finished without its popup.
  await waitFor(() => expect(deliveryOf(record).DITOLocationStatusID).toBe(stopStatus.left))
  expect(tenant.calls(update)).toHaveLength(2)
})

test('the truck stays while another customer at the stop has still to confirm', async () => {
  const { tap, tenant } = await openOwnTrip({
    change(trip) {
      threeLines(trip)
      // The line of SO-2 now belongs to another customer: it is not shown to the user, yet it
      // still counts for the stop.
      trip.ListGroupProduct.at(-1)!.CustomerID = customers[1].id
    },
  })
  await tap('Nhận hàng')
  expect(await fields('Sản lượng thực nhận')).toHaveLength(2)
  await tap('Lưu')
  await closed()
  expect(tenant.calls(update)).toHaveLength(1)
  // The user's own two lines are confirmed, but the stop as a whole is not, so no departure may be
  // sent.
  expect(tenant.calls('Distribution_Action')).toEqual([])
})

test('what is handed over goes under the names of what is received; what goes back stays within it', async () => {
  const { tap, user, tenant } = await openOwnTrip({
    settings: { IsMobileTruckConfirmStockProductCustomerUpdateQuantityReturn: true },
    change({ ListLocation, ListGroupProduct }) {
      const line = ListGroupProduct.find(({ CustomerID }) => CustomerID === ownCustomer.id)!
      const stop = ListLocation.find(({ LocationID }) => LocationID === line.CATLocationFromID)!
      // Handing over happens where the goods are loaded, so this stop is the line's origin and not
      // its destination.
      stop.DITOLocationStatusID = stopStatus.arrived
      Object.assign(line, { QuantityTranfer: 100, QuantityBBGN: 90 })
    },
  })
  await tap('Giao hàng')
  const [given] = await fields('Sản lượng bàn giao')
  // With 95 handed over and 90 received, the return is reckoned as 5 without being typed.
  await fill(user, given, '95')
  const [back] = await fields('Sản lượng trả về')
  expect(back.value).toBe('5')
  await fill(user, back, '6')
  await tap('Lưu')
  await screen.findByText('Sản lượng trả về không được lớn hơn 5')
  // The refused 6 has already been set to 5, so a second save needs no further input.
  await tap('OK', 'Lưu')
  await closed()
  // Handing over sends the edited figure as `VolumeTranfer`. `arrayContaining` allows for other
  // lines loaded at the same stop.
  expect(tenant.calls('Customer_Distribution_StockProduct_Update')).toMatchObject([
    {
      IsConfirmStockProductRequired: true,
      products: expect.arrayContaining([expect.objectContaining({ VolumeTranfer: 95, VolumeReturn: 5 })]) as object,
    },
  ])
})

test('a container is received as it is, and stays', async () => {
  const params = { orderID: '1', masterID: '' }
  const { user, tenant } = await openApp('customer_cont_master_detail', {
    as: 'customer',
    params,
    prepare(site, server) {
      // Needs a trip that has both the user's customer and a delivery stop, or there would be no
      // button to receive goods.
      const { record } = siteContainerTrips(site).find(
        trip =>
          customersOf(trip).includes(ownCustomer) &&
          trip.record.ListLocation.some(({ isCheck }) => isCheck === containerKind.delivery),
      )!
      params.masterID = String(record.ID)
      for (const stop of record.ListLocation) stop.COTOLocationStatusID = containerStop.arrived
      // This setting fixes the quantities: they are shown and confirmed as they are.
      server.answer('App_SYSSettingSystem', () => ({
        IsMobileContainerConfirmStockProductSkipCustomerUpdateQuantity: true,
      }))
    },
  })
  await user.click(await screen.findByRole('button', { name: 'Nhận hàng' }))
  const dialog = await screen.findByRole('dialog', { name: 'Xác nhận sản lượng nhận' })
  // The column with the container's number exists for container trips alone; `getByText` throws if
  // it is missing.
  within(dialog).getByText(/^CONT/)
  expect(within(dialog).queryByRole('textbox')).toBeNull()
  await user.click(within(dialog).getByRole('button', { name: 'Lưu' }))
  await closed()
  await screen.findByText('Đã xác nhận nhận hàng')
  // For containers `confirmGoods` passes no `leave`, so confirming must not send a departure.
  expect(tenant.calls('Distribution_Action')).toEqual([])
})

test('the customer signs by himself, after what the office has to say', async () => {
  const { tap, user, tenant, record } = await openOwnTrip({
    settings: {
      IsMobileTruckUseEPOD: true,
      MobileConfirmationMessageSetting: {
        ConfirmationMessageCustomerEPOD: 'Xin <b>đọc kỹ</b><script>alert(1)</script>',
      },
    },
  })
  await tap('KÝ ĐIỆN TỬ')
  // The office's text is shown as markup: the words are found in an element B, not between written
  // tags.
  expect((await screen.findByText('đọc kỹ')).tagName).toBe('B')
  await tap('Tiếp tục ký')
  await user.click(await screen.findByRole('checkbox', { name: /Phiếu giao hàng/ }))
  await tap('Xác nhận', 'Đồng ý')
  await screen.findByText('Ký điện tử thành công!')
  const request = { MasterID: record.ID, EventOfEsign: 2 }
  const ID = expect.any(Number) as number
  // `toEqual` allows no further fields, and the array no further request, so the documents are
  // signed once and with just these values.
  expect(tenant.calls('DistributionEPODDI_Action')).toEqual([
    { request: { ...request, Action: 1, EPODs: [{ ID, Details: [{ ID }, { ID }] }] } },
  ])
})
