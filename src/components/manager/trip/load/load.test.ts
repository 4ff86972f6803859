/*
 * Drives the managed trip page as a user would, by buttons, lists and fields, and then compares
 * two results: the request that went to the server and the trip that the driver is given. The
 * tests open a page with openManaged, reach a line through the lineSheet helper and wait for the
 * message that ends a step before the next one starts. Some let answers fail, come late or arrive
 * in another order, and others alter the trip's data before the page opens. The driver's data is
 * read anew after a change, since the steps build on one another within a test.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { siteTrips } from '../../../../../server/data/distribution'
import { closed, openManaged } from '../../../../../tests/managed-trip'
import type { DITOMaster } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { settingService } from '@/services/session/setting.service'
import { goState, top } from '@/services/navigation'

type Opened = Awaited<ReturnType<typeof openManaged>>

/** An order line on the page, by its order and place in the list. */
const lineSheet = async ({ tap, user }: Opened, code: string, entry: string, at = 0) => {
  // Lines of one order have buttons with the same name, so the place tells them apart: at = 1
  // opens the second line of that order.
  await user.click((await screen.findAllByRole('button', { name: `Sửa ${code}` }))[at])
  await tap(entry)
}
/** What its driver is told of an order. */
const told = ({ driver }: Opened, code: string) =>
  (driver() as DITOMaster).ListGroupProduct.filter(({ OrderCode }) => OrderCode === code)
/**
 * The message alone does not end a step; closed() is awaited too, before the next sheet is opened.
 * Steps that end with another message, such as the change of points, wait for their own text and
 * call closed() themselves.
 */
const done = async () => {
  await screen.findByText('Thao tác thành công !!!')
  await closed()
}

test('an order line joins the trip, is split, changed, sent elsewhere and taken off; the driver is told each time', async () => {
  const page = await openManaged('DI')
  const { id, user, tap, pick, last, driver } = page
  const code = 'DH-103'
  await user.click(screen.getAllByRole('button', { name: 'Thêm đơn' })[0])
  await user.type(await screen.findByRole('searchbox'), code)
  await user.keyboard('{Enter}')
  // The search must have taken effect before a box is ticked. Until then other orders may still be
  // listed, so the test waits until fewer than four boxes remain.
  await waitFor(() => expect(screen.getAllByRole('checkbox', { name: /^DH-/ }).length).toBeLessThan(4))
  await user.click(screen.getAllByRole('checkbox', { name: /^DH-103/ })[0])
  await tap('Thêm 1')
  await done()
  expect(top.value).toMatchObject({ state: 'manager_distribution_detail', params: { id } })
  // The new line is read from the driver's data, which proves that it arrived there. Its ID is
  // compared with the request, and its planned quantity serves later to check the split.
  const [{ ID, QuantityPlan }] = told(page, code)
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: { ActionType: 'addGroup', MasterID: id, ListID: [ID] },
  })
  // Counted after the line has joined the trip, so that the one stop added further down can come
  // only from the change of its delivery point.
  const stops = driver().ListLocation.length

  // The first tap on "Tách" leaves the field as it was opened and has to be refused. Only after 4
  // has been typed does the split go through.
  await lineSheet(page, code, 'Tách đơn')
  await tap('Tách')
  await screen.findByText(/không thể tách/)
  await tap('OK')
  await user.clear(screen.getByRole('textbox'))
  await user.type(screen.getByRole('textbox'), '4')
  await tap('Tách')
  await done()
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: {
      ActionType: 'splitGroup',
      ObjOrderGroupSplit: { GOPID: expect.any(Number), Total: -1, Value: 4, PackingType: 3 },
    },
  })
  // The page has to show both lines before the second can be opened by its place. The split takes
  // 4 from the first line and gives it to the new one: a plan of 10 would become 6 and 4. From
  // here on the steps use place 1, the line of 4.
  await waitFor(() => expect(screen.getAllByRole('button', { name: `Sửa ${code}` })).toHaveLength(2))
  expect(told(page, code).map(line => line.QuantityPlan)).toEqual([QuantityPlan! - 4, 4])

  await lineSheet(page, code, 'Chỉnh sửa sản lượng', 1)
  await user.clear(await screen.findByLabelText('SL giao'))
  await user.type(screen.getByLabelText('SL giao'), '3')
  await tap('Chọn nguyên nhân')
  await user.click(await screen.findByRole('option', { name: 'Giao sai hàng' }))
  await tap('Lưu')
  await done()
  // Only the delivered quantity was typed. Of the 4 carried, 3 are delivered, so the remaining 1
  // is counted as returned.
  expect(told(page, code)[1]).toMatchObject({ QuantityTranfer: 4, QuantityBBGN: 3, QuantityReturn: 1 })

  await lineSheet(page, code, 'Đổi thông tin điểm', 1)
  await pick(/^Đối tác giao/, 'Tạp hóa Út Mười')
  await waitFor(() => screen.getByRole('button', { name: /^Điểm giao.*Tạp hóa Út Mười/ }))
  await tap('Lưu')
  await screen.findByText('Đổi thông tin điểm thành công')
  await closed()
  // The new delivery place becomes one more stop at the end of the driver's list, and the line has
  // to point to that very stop by its ID.
  expect(driver().ListLocation).toHaveLength(stops + 1)
  expect(driver().ListLocation.at(-1)).toMatchObject({ LocationName: 'Tạp hóa Út Mười' })
  expect(told(page, code)[1].OPSLocationID).toBe(driver().ListLocation.at(-1)!.ID)

  // The form is saved too early twice on purpose. It asks first for the depot and then for the
  // delivery points, each with its own message, and keeps what was already chosen, so the depot is
  // not picked again.
  await user.click(screen.getAllByRole('button', { name: 'Rã hàng' })[0])
  await tap('Lưu')
  await screen.findByText('Bạn chưa chọn bãi xe')
  await tap('OK')
  await pick(/^Chọn bãi xe/, 'Bãi xe Bến Lức')
  await tap('Lưu')
  await screen.findByText('Bạn chưa chọn điểm giao')
  await tap('OK')
  await pick(/^Chọn các điểm/, 'Cửa hàng Thanh Hà')
  await tap('Áp dụng')
  await user.type(screen.getByLabelText('Ghi chú'), 'Xe hỏng')
  await tap('Lưu')
  await done()
  expect(last('Manager_Distribution_GroupProductAction')).toMatchObject({
    data: { ActionType: 'dropHub', MasterID: id, ReasonSplitProduct: 'Xe hỏng' },
  })
  // The depot takes its place among the stops, while the shop whose goods were dropped there is no
  // longer visited.
  const names = driver().ListLocation.map(({ LocationName }) => LocationName)
  expect(names).toContain('Bãi xe Bến Lức')
  expect(names).not.toContain('Cửa hàng Thanh Hà')

  await lineSheet(page, code, 'Xóa đơn', 1)
  await done()
  // The first half of the split line stays. The stop that was added for the second half goes with
  // it, so removing a line also has to tidy the list of stops.
  expect(told(page, code)).toHaveLength(1)
  expect(driver().ListLocation.map(({ LocationName }) => LocationName)).not.toContain('Tạp hóa Út Mười')
})

test('a split that is given up while the server works, and begun anew, splits the line once', async () => {
  const page = await openManaged('DI')
  const { user, tap, tenant } = page
  const [line] = page.driver().ListGroupProduct
  const before = told(page, line.OrderCode!).length
  async function split() {
    await lineSheet(page, line.OrderCode!, 'Tách đơn')
    await user.clear(screen.getByRole('textbox'))
    await user.type(screen.getByRole('textbox'), '5')
    await tap('Tách')
  }
  // Only the first answer is late by a second, which leaves time to close the dialog and begin
  // again while that request is still under way.
  tenant.answer('Manager_Distribution_GroupProductAction', { fault: 'late', seconds: 1, times: 1 })
  await split()
  await tap('Đóng')
  await split()
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  await tap('OK', 'Đóng')
  // The second attempt ends with the news that the earlier content was saved. One more line and a
  // single call show that the 5 was split off once, not twice.
  expect(told(page, line.OrderCode!)).toHaveLength(before + 1)
  expect(tenant.calls('Manager_Distribution_GroupProductAction')).toHaveLength(1)
})

test('lines of one order line become one again; a line without its number stands alone', async () => {
  const page = await openManaged('DI', {
    prepare(site) {
      const { ListGroupProduct } = siteTrips(site).find(({ record }) => record.ID === 101_001)!.record
      // Two lines lose their number, not just one: if null were compared with null, they would
      // count as parts of the same order line and be offered together.
      Object.assign(ListGroupProduct[0], { OrderGroupProductID: null })
      Object.assign(ListGroupProduct[1], { OrderGroupProductID: null })
    },
  })
  const { tap, last } = page
  const [{ OrderCode }] = page.driver().ListGroupProduct
  await lineSheet(page, OrderCode!, 'Gộp đơn')
  // The line itself is the only option, so there is nothing to merge it with. The message asks for
  // at least two lines, and the recorded request carries null and an empty list.
  expect(screen.getAllByRole('option')).toHaveLength(1)
  await tap('Gộp')
  await screen.findByText('Vui lòng chọn ít nhất 2 dòng để gộp.')
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: { ActionType: 'cancelSplitGroup', ObjOrderGroupSplit: { OrderGopID: null, ListOpsGroupID: [] } },
  })
})

// Each row names the action expected in the request, the entry to tap and, where the entry asks
// for more, the steps that fill in its form. Removing a line needs no such steps.
test.each<[ActionType: string, entry: string, fill?: (page: Opened) => Promise<void>]>([
  ['removeGroup', 'Xóa đơn'],
  [
    'splitGroup',
    'Tách đơn',
    async ({ user, tap }) => {
      await user.clear(screen.getByRole('textbox'))
      await user.type(screen.getByRole('textbox'), '4')
      await tap('Tách')
    },
  ],
  [
    'orderCancelPickup',
    'Hủy nhận',
    async ({ user, tap }) => {
      await user.click(await screen.findByRole('option', { name: 'Hết hàng' }))
      await tap('Lưu')
    },
  ],
])(
  '%s: of two lines that share the number of their goods group, the second is meant',
  async (ActionType, entry, fill) => {
    const page = await openManaged('DI', {
      prepare(site, server) {
        const { ListGroupProduct } = siteTrips(site).find(({ record }) => record.ID === 101_001)!.record
        // The copy stands right behind its original and shares its order, so the second button of
        // that order belongs to it. Its own ID, a planned quantity of 9 and the waiting status
        // keep the two distinguishable.
        const second = { ID: 77, QuantityPlan: 9, DITOGroupProductStatusID: lineStatus.waiting }
        ListGroupProduct.splice(1, 0, { ...ListGroupProduct[0], ...second })
        // The shared number is set only in the answer that the manager's page receives. The stored
        // lines keep their own IDs, so the page is left with two lines that this number cannot
        // tell apart.
        server.alter<ManagerDITOMaster>('Manager_Item_Distribution', trip => {
          trip.ListGroupProduct[1].OPSGroupProductID = trip.ListGroupProduct[0].OPSGroupProductID
          return trip
        })
      },
    })
    await lineSheet(page, page.driver().ListGroupProduct[0].OrderCode!, entry, 1)
    await fill?.(page)
    await waitFor(() =>
      expect(page.last('Manager_Distribution_GroupProductAction')).toMatchObject({ data: { ActionType } }),
    )
  },
)

test('the office saves its figures together, and not before it has seen what the driver has counted meanwhile', async () => {
  const page = await openManaged('DI')
  const { user, tap, driver } = page
  const line = (driver() as DITOMaster).ListGroupProduct[0]
  // The carried quantity before any change is the base of all later figures. If it were 100, the
  // office would type 99, the driver would count 90 delivered and 10 returned, and the end would
  // be 99, 99 and 0.
  const all = line.QuantityTranfer!
  await lineSheet(page, line.OrderCode!, 'Chỉnh sửa sản lượng')
  const carried = await screen.findByLabelText('SL chở')
  await user.clear(carried)
  await user.type(carried, String(all - 1))
  await user.tab()
  // The driver's count is written straight into the stored line while the form is open, so the
  // form still holds the older figures.
  Object.assign(line, { QuantityBBGN: all - 10, QuantityReturn: 10 })
  await tap('Lưu')
  // The first tap on "Lưu" must only show the driver's new figures. The carried quantity is still
  // the old one at this point, which proves that nothing was saved yet.
  await screen.findByText(new RegExp(`SL giao ${all - 10} · SL trả về 10$`))
  expect(line.QuantityTranfer).toBe(all)
  // Having seen the count, the office saves again and now its own figures win as a set: delivered
  // equals carried and returned falls back to 0, instead of a mix with the driver's 10.
  await tap('OK', 'Lưu')
  await done()
  expect(line).toMatchObject({ QuantityTranfer: all - 1, QuantityBBGN: all - 1, QuantityReturn: 0 })
})

test('a refused figure goes back to what stood there; another product is sent once it is there', async () => {
  const page = await openManaged('DI')
  const { user, tap, pick, last, tenant, id } = page
  const line = page.driver().ListGroupProduct.find(({ OrderID }) => OrderID % 2 === 0)!
  await lineSheet(page, line.OrderCode!, 'Chỉnh sửa sản lượng')
  const delivered = await screen.findByLabelText('SL giao')
  const all = String(line.QuantityTranfer)
  await user.clear(delivered)
  // A 9 is put behind the full quantity, so 10 would become 109. That is more than is carried and
  // has to be refused whatever the quantity is.
  await user.type(delivered, `${all}9`)
  // A tap on "Lưu" that also leaves the field must not save a figure that was just corrected.
  await tap('Lưu')
  await screen.findByText('[SL giao] không được lớn hơn [SL chở]')
  await tap('OK')
  // Both fields are checked, because a delivered quantity also sets the returned one. The refused
  // figure may leave no trace in either.
  expect(delivered).toHaveProperty('value', all)
  expect(screen.getByLabelText('SL trả về')).toHaveProperty('value', '0')

  // The products of the chosen group fail to load once. The group field then has to show the
  // former group again, as it would otherwise stand beside products that belong to another one.
  tenant.answer('Manager_OPSGroupProduct_ListProduct', { fault: 500, times: 1 })
  const group = () => screen.getByRole('button', { name: /^Nhóm hàng/ }).textContent
  const before = group()
  await pick(/^Nhóm hàng/, /^HOAPHAM/)
  await screen.findByText(/Lỗi/)
  await tap('OK')
  expect(group()).toBe(before)
  await pick(/^Nhóm hàng/, /^HOAPHAM/)
  // The products arrive after the group was chosen. Saving before the new product is shown would
  // test a half-finished choice.
  await screen.findByRole('button', { name: /^Hàng hóa.*Bột giặt/ })
  await tap('Lưu')
  await done()
  // The quantities are those of the untouched line, so the refused figure was not sent. The group,
  // product and packing are there because another product was chosen, and IsChangeProduct goes
  // with them.
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: {
      ActionType: 'saveGroup',
      ObjGroupProduct: {
        OPSProductID: line.ID * 10 + 2,
        ReasonDeliveryID: null,
        ListOrderPlanningProductID: [],
        Quantity: line.QuantityPlan,
        QuantityTranfer: line.QuantityTranfer,
        QuantityBBGN: line.QuantityBBGN,
        QuantityReturn: 0,
        GroupProductID: 34,
        ProductID: 304,
        ProductPackingID: 1,
      },
      MasterID: id,
      IsChangeProduct: true,
    },
  })
  expect(told(page, line.OrderCode!)[0].ProductCode).toBe('BGN3')
})

test('a partner whose points do not come leaves none to save', async () => {
  const page = await openManaged('DI')
  const { tap, pick, tenant } = page
  const [{ OrderCode }] = page.driver().ListGroupProduct
  await lineSheet(page, OrderCode!, 'Đổi thông tin điểm')
  await screen.findByRole('dialog', { name: 'Đổi thông tin điểm' })
  // The list of places fails just as the partner is changed. The places of the former partner must
  // not remain to be saved, hence the message that there are none.
  tenant.answer('Manager_OPSGroupProduct_ListLocation', { fault: 500, times: 1 })
  await pick(/^Đối tác giao/, 'Tạp hóa Út Mười')
  await screen.findByText(/Lỗi/)
  await tap('OK', 'Lưu')
  await screen.findByText('Không có dữ liệu điểm')
  await tap('OK')
  // Opening the list of places asks for them again, so the failure is not final. The same partner
  // is then chosen for pick-up, which makes both ends of the line the same place and leads to the
  // second refusal.
  await pick(/^Điểm giao/, 'Tạp hóa Út Mười')
  await pick(/^Đối tác nhận/, 'Tạp hóa Út Mười')
  await screen.findByRole('button', { name: /^Điểm nhận.*Tạp hóa Út Mười/ })
  await tap('Lưu')
  await screen.findByText('Điểm nhận trùng điểm giao. Vui lòng chọn lại')
  expect(tenant.calls('Manager_OPSGroupProduct_UpdateLocation')).toEqual([])
})

test('places that come late replace neither a choice nor those of another partner', async () => {
  const page = await openManaged('DI')
  const { tap, pick, tenant, user } = page
  const [{ OrderCode }] = page.driver().ListGroupProduct
  await lineSheet(page, OrderCode!, 'Đổi thông tin điểm')
  await screen.findByRole('dialog', { name: 'Đổi thông tin điểm' })
  // Holds one release function for each request that is waiting, so that the test itself decides
  // in which order the answers arrive.
  const answers: (() => void)[] = []
  /** Chooses a partner whose places do not come, and asks for them by opening their list. */
  async function open(partner: string | RegExp, asked: number) {
    tenant.answer('Manager_OPSGroupProduct_ListLocation', { fault: 500, times: 1 })
    await pick(/^Đối tác giao/, partner)
    await screen.findByText(/Lỗi/)
    // From now on a request waits until it is released. The names contain the partner's number, as
    // in "Cổng 5.3", so it can be seen whose places are shown.
    tenant.answer('Manager_OPSGroupProduct_ListLocation', async ({ body }) => {
      await new Promise<void>(resolve => answers.push(resolve))
      return [1, 2, 3].map(i => ({ CusLocationID: i, CatLocationID: i, LocationName: `Cổng ${body.cusPartID}.${i}` }))
    })
    await tap('OK', /^Điểm giao/)
    // Waiting for the exact number of requests fixes their order in answers: 0 belongs to the
    // first partner, 1 and 2 to the second.
    await waitFor(() => expect(answers).toHaveLength(asked))
  }
  await open('Tạp hóa Út Mười', 1)
  await tap('Hủy bỏ')
  await open(/Minh Phát/, 2)
  await tap('Hủy bỏ', /^Điểm giao/)
  await waitFor(() => expect(answers).toHaveLength(3))
  // The first answer is for a partner who is no longer chosen and must be ignored; the second
  // belongs to the current one and fills the list. The third comes after place 3 was picked and
  // must not undo that choice.
  answers[0]()
  answers[1]()
  await user.click(await screen.findByRole('option', { name: /3$/ }))
  answers[2]()
  // An unwanted replacement would happen shortly after the release. The pause gives it time to
  // show, since checking at once would pass too early.
  await new Promise(resolve => setTimeout(resolve, 50))
  const { cusPartID } = tenant.calls('Manager_OPSGroupProduct_ListLocation').at(-1) as { cusPartID: number }
  expect(screen.getByRole('button', { name: /^Điểm giao/ }).textContent).toContain(`Cổng ${cusPartID}.3`)
})

test('the last order that is paid on delivery leaves the trip only when that is wanted', async () => {
  const page = await openManaged('DI')
  settingService.data.IsCheckLastOrderCOD = true
  const { tap, last, tenant, id } = page
  // The lines are picked from the driver's data before anything is removed. Their number is the
  // measure at the end, when one line fewer has to be left.
  const cash = (page.driver() as DITOMaster).ListGroupProduct.filter(line => line.TypeOfContractPaymentID === 760)
  await lineSheet(page, cash[0].OrderCode!, 'Xóa đơn')
  await screen.findByText(/^Xóa đơn hàng COD cuối cùng/)
  expect(last('Manager_Distribution_GroupOfProduct_CheckLastOrderCOD')).toEqual({
    masterId: id,
    locationToIds: [cash[0].CATLocationToID],
  })
  // Declining must send nothing at all. The same line is then removed again with consent, which
  // shows that the refusal left the page usable.
  await tap('Hủy')
  await closed()
  expect(tenant.calls('Manager_Distribution_GroupProductAction')).toEqual([])
  await lineSheet(page, cash[0].OrderCode!, 'Xóa đơn')
  await tap('Đồng ý')
  await done()
  expect(told(page, cash[0].OrderCode!)).toHaveLength(cash.length - 1)
})

test.each([
  ['an order leaves the trip', false],
  ['the last one that is paid on delivery stays, and he is told', true],
])('if the user goes on at once, %s', async (_, isLast) => {
  const page = await openManaged('DI')
  settingService.data.IsCheckLastOrderCOD = true
  const check = 'Manager_Distribution_GroupOfProduct_CheckLastOrderCOD'
  // The check answers after 50 milliseconds with isLast as its value, which setTimeout hands to
  // resolve. That delay lets the user leave the page while the question is still open.
  page.tenant.answer(check, () => new Promise(resolve => setTimeout(resolve, 50, isLast)))
  await lineSheet(page, page.driver().ListGroupProduct[0].OrderCode!, 'Xóa đơn')
  goState('main')
  // Once the page is left, an ordinary line is still removed. For the last one paid on delivery
  // the user is told instead that the goods are still in the trip.
  if (isLast) await screen.findByText(/^Hàng hóa vẫn còn trong chuyến/)
  else await waitFor(() => expect(page.last('Manager_Distribution_GroupProductAction')).toBeDefined())
})

test('an order is not fetched, with a reason that a second tap takes back; one tenant marks what is urgent', async () => {
  const page = await openManaged('DI')
  // The entry for urgent lines is offered only with this setting, and only while the trip's status
  // is below completed.
  settingService.data.IsYelvo = true
  const { user, tap, last, id } = page
  const [{ OrderCode, OrderID, ID }] = page.driver().ListGroupProduct
  await lineSheet(page, OrderCode!, 'Xác nhận chi tiết đơn đi gấp')
  await tap('Đồng ý')
  await done()
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: { ActionType: 'isUrgent', MasterID: id, ListID: [ID] },
  })
  await user.click((await screen.findAllByRole('button', { name: `Sửa ${OrderCode}` }))[0])
  // Once the line is marked, the same entry carries the opposite caption, so finding it shows that
  // the page has taken over the new state.
  await screen.findByRole('button', { name: 'Hủy xác nhận chi tiết đơn đi gấp' })
  await tap('Hủy nhận')
  // The first tap chooses the reason and the second takes it back. The request therefore carries
  // -1 and not the number of a reason.
  for (let taps = 0; taps < 2; taps++) await user.click(await screen.findByRole('option', { name: 'Hết hàng' }))
  await tap('Lưu')
  await done()
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: { ActionType: 'orderCancelPickup', MasterID: id, ListOrderCancel: [{ OrderID, StatusCancelID: -1 }] },
  })
  expect(told(page, OrderCode!)).toEqual([])
})

test('goods that come back are added, counted and set down together', async () => {
  const page = await openManaged('DI')
  const { user, tap, pick, last, id } = page
  const back = () => (page.driver() as DITOMaster).ListGroupProductReturn ?? []
  // The group of delivered goods comes first on the page, so the second button adds to the
  // returned goods.
  await user.click(screen.getAllByRole('button', { name: 'Thêm đơn' })[1])
  for (const box of (await screen.findAllByRole('checkbox')).slice(0, 2)) await user.click(box)
  await tap('Thêm 2')
  await done()
  expect(back()).toHaveLength(2)

  await lineSheet(page, back()[0].OrderCode!, 'Chỉnh sửa sản lượng')
  await user.clear(await screen.findByLabelText('SL trả về'))
  await user.type(screen.getByLabelText('SL trả về'), '7')
  await tap('Lưu')
  await done()
  expect(last('Manager_Distribution_GroupProductAction')).toEqual({
    data: {
      ActionType: 'saveGroupReturn',
      ObjGroupProduct: { OPSProductID: back()[0].ID * 10 + 2, ProductionReturn: 7 },
    },
  })

  // Taken before the goods are set down, because the list is empty afterwards. The request uses
  // numbers derived from the line's ID: 7 would become 71.
  const ListID = back().map(({ ID }) => ID * 10 + 1)
  await tap('Rã hàng')
  await pick(/^Chọn điểm rã/, 'Bãi xe Bến Lức')
  await tap('Lưu')
  await done()
  expect(last('Manager_Distribution_GroupProductAction')).toMatchObject({
    data: { ActionType: 'dropHubGroupReturn', MasterID: id, ListID, ReasonSplitProduct: '' },
  })
  expect(back()).toEqual([])
})

test('goods that come back are told from the delivered ones of the same number', async () => {
  const page = await openManaged('DI', {
    prepare(site) {
      const { record } = siteTrips(site).find(({ record }) => record.ID === 101_001)!
      // The returned line is a copy of a delivered one and keeps its ID; only the order code and
      // the returned quantity differ. The number alone therefore cannot say which list is meant.
      record.ListGroupProductReturn = [{ ...record.ListGroupProduct[0], OrderCode: 'TRA-1', QuantityReturn: 12 }]
    },
  })
  await lineSheet(page, 'TRA-1', 'Chỉnh sửa sản lượng')
  await page.user.type(await screen.findByLabelText('SL trả về'), '3')
  await page.tap('Lưu')
  await done()
  await lineSheet(page, 'TRA-1', 'Xóa đơn')
  await done()
  // Both requests must use the actions for returned goods. Without the "Return" ending they would
  // name the delivered line of the same number.
  expect(page.tenant.calls('Manager_Distribution_GroupProductAction')).toMatchObject([
    { data: { ActionType: 'saveGroupReturn' } },
    { data: { ActionType: 'removeGroupReturn' } },
  ])
})
