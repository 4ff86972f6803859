/*
 * Drives the fields for vendor, vehicle and crew through the rendered app. Tests open a trip, tap
 * and pick as a user does, then compare the request bodies that reached the test server with what
 * the fields or the driver's copy of the trip show. Answers are replaced either in prepare, for
 * the lists the page loads at first, or later in a test, so that only a following request meets
 * them. Because a pick of a vendor starts new lists, tests that read or use those lists wait for
 * them first.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { siteTrips } from '../../../../../server/data/distribution'
import { vehicleFields } from '../../../../../server/data/office-trips'
import { operations } from '../../../../../server/operations'
import { answersHeard } from '../../../../../tests/delivery'
import { closed, openManaged } from '../../../../../tests/managed-trip'
import { openApp, tapper } from '../../../../../tests/open-app'
import { renewScreen } from '@/services/unsent'

/**
 * An error thrown in the callback ends waitUntil at once, so two status elements at a time would
 * fail the test instead of being waited for.
 */
const idle = () => vi.waitUntil(() => !screen.queryByRole('status'))
/**
 * The last match counts: while a popup is open, the page below has buttons of the same names,
 * earlier in the document. Title and value come back joined without a space, as in "Số
 * xe51C-679.91".
 */
const field = (name: RegExp) => screen.getAllByRole('button', { name }).at(-1)!.textContent

test('a planned delivery trip goes to another vendor’s truck, and its driver sees the new plate', async () => {
  const { id, tap, pick, last, tenant, driver } = await openManaged('DI', { state: 'planned' })
  await tap('Đổi xe')
  await idle()
  // Only the first post is refused. The second Lưu further down then goes through with the same
  // choices, which shows that the popup kept them.
  tenant.answer('Manager_Distribution_Action', { fault: 'refused', text: 'Xe đang bận.', times: 1 })
  await pick(/^Nhà xe/, 'Vận tải Nam Tiến')
  await idle()
  // Choices in the popup must not change the page below it.
  expect(screen.getAllByRole('button', { name: /^Nhà xe/ })[0].textContent).toContain('Hoàng Long')
  // Only the vendor was picked. takeVendor selected the first truck of his list, and takeDriver
  // the driver that goes with it.
  expect([field(/^Số xe/), field(/^Tài xế/)]).toEqual(['Số xe51C-679.91', 'Tài xếHồ Ngọc An'])
  await tap('Lưu', 'Đồng ý')
  // Its orders ask for another kind of truck.
  await screen.findByText('Xe đang bận.')
  await tap('OK', 'Lưu', 'Đồng ý')
  await screen.findByText('Đổi thông tin thành công')
  // toEqual also fails on additional fields, so this fixes the whole body: the keys of the three
  // choices and no trace of the former vendor.
  expect(last('Manager_Distribution_Action')).toEqual({
    action: {
      ActionType: 'changeVendor',
      DITOMasterID: id,
      DistributionItem: { VendorID: 82, VehicleID: 679, CATDriverID: 110 },
    },
  })
  expect(driver()).toMatchObject({
    VehicleRegNo: '51C-679.91',
    VendorShortName: 'Vận tải Nam Tiến',
    DriverName1: 'Hồ Ngọc An',
  })
})

test('whoever does not want the orders changed still changes the truck; whoever goes back changes nothing', async () => {
  const { tap, tenant } = await openManaged('DI', { state: 'planned' })
  await tap('Đổi xe')
  await idle()
  await tap('Lưu')
  await screen.findByText('5 tấn')
  // Going back closes the question without an answer. That must count neither as yes nor as no, so
  // no action may have been posted.
  history.back()
  await waitFor(() => expect(screen.queryByText('5 tấn')).toBeNull())
  expect(tenant.calls('Manager_Distribution_Action')).toEqual([])
  // getByRole throws if nothing matches, so this line is itself a check: the popup is still open
  // after the question has gone.
  screen.getByRole('dialog', { name: 'Đổi xe' })
  // Hủy answers the question about the orders, not the popup: the truck is still posted.
  await tap('Lưu', 'Hủy')
  await closed()
  // One check for each tap on Lưu. The abandoned first attempt leaves no answer behind that the
  // second could reuse.
  expect(tenant.calls('Manager_Distribution_FTLGroupOfVehicle_Check')).toHaveLength(2)
  expect(tenant.calls('Manager_Distribution_FTLGroupOfVehicle_Update')).toEqual([])
  expect(tenant.calls('Manager_Distribution_Action')).toHaveLength(1)
})

// Both rows end at driver 101, but by different branches of takeDriver. For 999 it searches the
// vendor's drivers, finds none and leaves the chosen one. For -1, which is not above 0, it takes
// the first driver of the list.
test.each([
  ['its own driver, of another vendor, leaves the trip its driver', '51D-008.08', 'Nguyễn Văn Tâm', 101],
  ['no driver of its own', '51D-009.09', 'Nguyễn Văn Tâm', 101],
])('a vehicle with %s', async (_, plate, name, CATDriverID) => {
  const { tap, pick, last } = await openManaged('DI', {
    state: 'planned',
    prepare(_, server) {
      // The trip's present truck, 681, has to stay in this list. Without it the popup would first
      // complain that the vehicle doesn't exist.
      server.answer('Manager_Distribution_VehicleByVendor_List', () => [
        { ID: 681, Regno: '51C-681.93' },
        { ID: 8, Regno: '51D-008.08', CATDriverID: 999 },
        { ID: 9, Regno: '51D-009.09', CATDriverID: -1 },
      ])
    },
  })
  await tap('Đổi xe')
  await idle()
  await pick(/^Số xe/, plate)
  expect(field(/^Tài xế/)).toBe(`Tài xế${name}`)
  await tap('Lưu', 'Đồng ý')
  await waitFor(() =>
    expect(last('Manager_Distribution_Action')).toMatchObject({ action: { DistributionItem: { CATDriverID } } }),
  )
})

test('another vendor’s trip is offered his trucks only, though a list of his was lost', async () => {
  const { tap, pick, tenant, driver } = await openManaged('DI', { state: 'planned' })
  const loseList = () => tenant.answer('Manager_Distribution_DriverByVendor_List', { fault: 'lost', times: 1 })
  await tap('Đổi xe')
  await idle()
  await pick(/^Nhà xe/, 'Vận tải Nam Tiến')
  await idle()
  // Set only after the popup has its lists, so the loss hits the page when it reads the saved
  // trip. load assigns nothing until all its lists have come, so losing the drivers also leaves
  // the page without trucks, and opening the field asks again.
  loseList()
  await tap('Lưu', 'Đồng ý')
  await screen.findByText('Lỗi lấy dữ liệu xe')
  await tap('OK', /^Số xe/)
  expect((await screen.findAllByRole('option'))[0].textContent).toBe('51C-679.91')
  // The next lists are for the same vendor. Nobody misses them.
  loseList()
  await tap('Hủy bỏ')
  await pick(/^Số xe/, '51C-682.94')
  await waitFor(() => expect(driver().VehicleRegNo).toBe('51C-682.94'))
  // That no message comes can't be waited for directly. A few rounds of answers give a late one
  // the time to show up.
  for (let i = 0; i < 3; i++) await answersHeard()
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('the truck of a running delivery trip is changed with one pick', async () => {
  const { id, pick, last, driver } = await openManaged('DI')
  await pick(/^Số xe/, '51C-682.94')
  await waitFor(() => expect(driver().VehicleRegNo).toBe('51C-682.94'))
  // The page sends the trip's number as a number, while the popup's action carries the id just as
  // the test got it. toEqual doesn't convert between them.
  expect(last('Manager_Distribution_InfoAction')).toEqual({
    data: { ActionType: 'changeVehicle', MasterID: Number(id), VehicleID: 682, VendorID: 82 },
  })
  expect(screen.queryByRole('button', { name: 'Đổi xe' })).toBeNull()
})

test('co-driver and loader show under the number of the driver, and go out under that of their row', async () => {
  const { id, pick, last } = await openManaged('DI', {
    prepare(site, server) {
      Object.assign(siteTrips(site).find(({ record }) => record.ID === 101_001)!.record, {
        CATDriverID2: 7001,
        CATDriverID3: 7002,
      })
      // The numbers overlap on purpose: 7002 is the row ID of the first person and the DriverID of
      // the second. Looking up the loader, 7002, by row ID would show Trần Văn Tư instead of Lê
      // Hoàng Phúc.
      server.answer('Manager_Distribution_DriverByVendor_List', () => [
        { ID: 7002, DriverID: 7001, DriverName: 'Trần Văn Tư' },
        { ID: 7003, DriverID: 7002, DriverName: 'Lê Hoàng Phúc', LastName: null, FirstName: 'Phúc' },
      ])
    },
  })
  expect([field(/^Phụ lái/), field(/^Bốc xếp/)]).toEqual(['Phụ láiTrần Văn Tư', 'Bốc xếpLê Hoàng Phúc'])
  await pick(/^Phụ lái/, 'Lê Hoàng Phúc')
  await waitFor(() =>
    expect(last('Manager_Distribution_InfoAction')).toEqual({
      data: { ActionType: 'changeDriver', MasterID: Number(id), DriverID: 7003, TypeOfDriverChange: 'ex' },
    }),
  )
  // The driver field names the same row by its first and last name. A last name of null must leave
  // plain "Phúc".
  await pick(/^Tài xế/, 'Phúc')
})

test('another vendor on the page is only looked at', async () => {
  const { pick, tenant } = await openManaged('CO', { state: 'planned' })
  const shown = [/^Nhà xe/, /^Đầu kéo/, /^Romooc/, /^Tài xế/].map(field)
  await pick(/^Nhà xe/, 'Vận tải Sông Hậu')
  await screen.findByText(/đây không phải nhà xe của chuyến/)
  await idle()
  await pick(/^Đầu kéo/, '51C-683.95')
  // The tractor's onSelect returns before it posts anything, because isOwn is false while another
  // vendor shows.
  expect(tenant.calls('Manager_Container_MasterUpdateInfo_Action')).toEqual([])
  // Back at the trip's own vendor, the page shows what the trip has.
  await pick(/^Nhà xe/, shown[0]!.replace('Nhà xe', ''))
  await idle()
  expect([/^Nhà xe/, /^Đầu kéo/, /^Romooc/, /^Tài xế/].map(field)).toEqual(shown)
})

test('tractor, trailer and driver of a container trip change in one step', async () => {
  const { id, tap, pick, tenant, last, driver } = await openManaged('CO', { state: 'planned' })
  await tap('Đổi nhà xe')
  await idle()
  await pick(/^Nhà xe/, 'Vận tải Sông Hậu')
  await idle()
  // The new vendor's own tractors, not the trip's former one.
  expect(last('Manager_Container_TractorByVendorList')).toEqual({ vendorID: 83, chosenVehicleID: -1 })
  // Only the trailer is picked by hand. Tractor 680 and driver 102 in the body below are what
  // takeVendor had selected.
  await pick(/^Romooc/, '51R-149.35')
  expect(tenant.calls('Manager_Container_MasterUpdateInfo_Action')).toEqual([])
  await tap('Lưu', 'Đồng ý')
  await screen.findByText('Đổi thông tin thành công')
  expect(last('Manager_Container_MasterUpdateInfo_Action')).toEqual({
    COTOMasterID: id,
    ActionType: 'vendorNew',
    VendorID: 83,
    VehicleID: 680,
    RomoocID: 906,
    DriverID1: 102,
  })
  expect(driver()).toMatchObject({ VehicleRegNo: '51C-680.92', RomoocRegNo: '51R-149.35' })
})

test('a delivery trip whose vendor is unknown says so, and offers no vehicles', async () => {
  const { tap } = await openManaged('DI', {
    prepare: (_, server) => server.answer('Manager_Distribution_Vendor_List', () => [{ ID: 5, CustomerName: 'Khác' }]),
  })
  await screen.findByText('Nhà xe không tồn tại')
  // With an unknown vendor, fill empties both the choice and the list of each part that changes
  // together, so the field falls back to its prompt.
  expect(field(/^Số xe/)).toBe('Số xeChọn')
  // Once is enough: each step reads the trip again.
  await tap('OK', 'Vào điểm', 'Đồng ý')
  await screen.findByRole('button', { name: 'Ra điểm' })
  await idle()
  expect(screen.queryByText('Nhà xe không tồn tại')).toBeNull()
})

test('a step waits for the trip alone, read once before it and once after, not for the lists', async () => {
  let answer = () => {}
  // The executor runs at once, so answer already is the resolver when the next line runs. Until it
  // is called, the vendor list stays on its way.
  const held = new Promise<void>(resolve => (answer = resolve))
  const { tenant, user } = await openApp('manager_distribution_detail', {
    as: 'dispatcher',
    params: { id: 101_001 },
    prepare: (_, server) => server.alter('Manager_Distribution_Vendor_List', vendors => held.then(() => vendors)),
  })
  const tap = tapper(user)
  await tap('Vào điểm', 'Đồng ý')
  await screen.findByRole('button', { name: 'Ra điểm' })
  await idle()
  // One read when the page opens, one just before the step and one after it.
  expect(tenant.calls('Manager_Item_Distribution')).toHaveLength(3)
  // The trip itself says who drives.
  expect([/^Nhà xe/, /^Số xe/, /^Tài xế/].map(field)).toEqual([
    'Nhà xeVận tải Nam Tiến',
    'Số xe51C-679.91',
    'Tài xếNguyễn Văn Tâm',
  ])
  // Whoever opens a list early waits for it there.
  await tap(/^Số xe/)
  answer()
  const truck = await screen.findByRole('option', { name: '51C-682.94' })
  // The page has asked for the vendors twice, but the older load finds that mine differs from
  // asked and stops. Only the newer one goes on to the trucks, hence a single request.
  expect(tenant.calls('Manager_Distribution_VehicleByVendor_List')).toEqual([{ vendorID: 82 }])
  await user.click(truck)
  await waitFor(() => expect(tenant.calls('Manager_Distribution_InfoAction')).toHaveLength(1))
})

test('lists that don’t come are missed once, and asked for again when one is opened', async () => {
  // Without times the fault lasts until tenant.instead is cleared, so the reading after the step
  // fails too. That second failure stays silent because tellOnce remembers the text.
  const { tap, pick, tenant, driver } = await openManaged('DI', {
    prepare: (_, server) => server.answer('Manager_Distribution_VehicleByVendor_List', { fault: 'lost' }),
  })
  await screen.findByText('Lỗi lấy dữ liệu xe')
  await tap('OK', 'Vào điểm', 'Đồng ý')
  await screen.findByRole('button', { name: 'Ra điểm' })
  for (let i = 0; i < 3; i++) await answersHeard()
  expect(screen.queryByRole('dialog')).toBeNull()
  // Opening the field runs refill, which finds the list still empty and fills without tellOnce. So
  // the same message may show again.
  await tap(/^Số xe/)
  await screen.findByText('Lỗi lấy dữ liệu xe')
  await tap('OK', 'Hủy bỏ')
  tenant.instead.clear()
  await pick(/^Số xe/, '51C-682.94')
  await waitFor(() => expect(driver().VehicleRegNo).toBe('51C-682.94'))
})

test('a popup whose trucks don’t come closes, and the page goes on from what a colleague has chosen', async () => {
  const { id, tap, pick, tenant, site, driver } = await openManaged('DI', { state: 'planned' })
  await tap('Đổi xe')
  await idle()
  const { record } = siteTrips(site).find(({ record }) => record.ID === Number(id))!
  // Written straight into the server's data, as a colleague's change would be. The popup still
  // knows the former truck, which is what refuseIfNew compares with.
  Object.assign(record, vehicleFields(679))
  tenant.answer('Manager_Distribution_VehicleByVendor_List', { fault: 'lost' })
  await tap('Lưu', 'Hủy')
  // The s flag lets the dot match line breaks, since each changed part stands on its own line. The
  // truck must be the last of them.
  await screen.findByText(/^Chuyến vừa được thay đổi.*Số xe · 51C-679.91$/s)
  await screen.findByText('Lỗi lấy dữ liệu xe')
  await waitFor(() => expect(screen.queryByRole('dialog', { name: 'Đổi xe' })).toBeNull())
  await tap('OK', 'OK')
  tenant.instead.clear()
  await pick(/^Số xe/, '51C-682.94')
  await waitFor(() => expect(driver().VehicleRegNo).toBe('51C-682.94'))
})

test('a truck that has left its vendor’s list can be replaced, but not stored again', async () => {
  const { tap, pick, driver, tenant } = await openManaged('DI', {
    state: 'planned',
    prepare: (_, server) =>
      server.alter<{ Regno: string }[]>('Manager_Distribution_VehicleByVendor_List', trucks =>
        trucks.filter(({ Regno }) => Regno !== '51C-681.93'),
      ),
  })
  await screen.findByText('Xe không tồn tại')
  await tap('OK')
  // The truck is in no list, so choiceIn takes its name from the trip's record.
  expect([field(/^Nhà xe/), field(/^Số xe/)]).toEqual(['Nhà xeVận tải Hoàng Long', 'Số xe51C-681.93'])
  await tap('Đổi xe')
  await screen.findByText('Xe không tồn tại')
  await tap('OK', 'Lưu')
  await screen.findByText('Xe không tồn tại')
  expect(tenant.calls('Manager_Distribution_Action')).toEqual([])
  await tap('OK', 'Hủy Bỏ')
  await pick(/^Số xe/, '51C-684.96')
  await waitFor(() => expect(driver().VehicleRegNo).toBe('51C-684.96'))
})

test.each([
  ['has no trucks left', 'Không có dữ liệu xe', 'Không có dữ liệu xe'],
  ['is in no list', 'Nhà xe không tồn tại', 'Thầu không tồn tại'],
])('a trip whose vendor %s goes to another one', async (_, onPage, inPopup) => {
  const { tap, pick, driver } = await openManaged('DI', {
    state: 'planned',
    prepare(_, server) {
      // The two texts tell the rows apart: equal ones mean that vendor 81 loses his trucks,
      // different ones that he himself leaves the list.
      if (onPage === inPopup)
        server.alter<{ VendorID: number }[]>('Manager_Distribution_VehicleByVendor_List', trucks =>
          trucks.filter(({ VendorID }) => VendorID !== 81),
        )
      else
        server.alter<{ ID: number }[]>('Manager_Distribution_Vendor_List', vendors =>
          vendors.filter(({ ID }) => ID !== 81),
        )
    },
  })
  await screen.findByText(onPage)
  await tap('OK', 'Đổi xe')
  await screen.findByText(inPopup)
  // change waits for fill, and fill for the message, so the popup opens only after OK.
  expect(screen.queryByRole('dialog', { name: 'Đổi xe' })).toBeNull()
  await tap('OK')
  await screen.findByRole('dialog', { name: 'Đổi xe' })
  await pick(/^Nhà xe/, 'Vận tải Nam Tiến')
  await idle()
  await tap('Lưu', 'Hủy')
  await waitFor(() => expect(driver()).toMatchObject({ VendorID: 82, VehicleRegNo: '51C-679.91' }))
})

test('the tractor of a trip whose vendor is in no list does not go to the first vendor', async () => {
  const { tap, tenant } = await openManaged('CO', {
    state: 'planned',
    prepare: (_, server) =>
      server.answer('Manager_Container_VendorList', () => [{ ID: 83, CustomerName: 'Vận tải Sông Hậu' }]),
  })
  await screen.findByText(/đây không phải nhà xe của chuyến/)
  await tap('Đổi nhà xe')
  await idle()
  // The first listed vendor shows in place of the unknown one, but isOwn is false, so the trip's
  // own tractor and trailer are not selected under him.
  expect([/^Nhà xe/, /^Đầu kéo/, /^Romooc/].map(field)).toEqual(['Nhà xeVận tải Sông Hậu', 'Đầu kéoChọn', 'RomoocChọn'])
  await tap('Lưu')
  await screen.findByText('Chưa chọn đầu kéo')
  expect(tenant.calls('Manager_Container_MasterUpdateInfo_Action')).toEqual([])
})

test('a page that is read again while another vendor’s trucks are on their way shows its own', async () => {
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  const { tap, pick, tenant } = await openManaged('DI', { state: 'planned' })
  const { Manager_Distribution_VehicleByVendor_List: usual } = operations
  tenant.answer('Manager_Distribution_VehicleByVendor_List', async request => {
    // Only the trucks of vendor 83 are held back. Those of the trip's own vendor come at once, and
    // so overtake them.
    if ((request.body as { vendorID: number }).vendorID === 83) await held
    return usual!(request)
  })
  await pick(/^Nhà xe/, 'Vận tải Sông Hậu')
  await renewScreen()
  answer()
  for (let i = 0; i < 3; i++) await answersHeard()
  expect([field(/^Nhà xe/), field(/^Số xe/)]).toEqual(['Nhà xeVận tải Hoàng Long', 'Số xe51C-681.93'])
  await tap(/^Số xe/)
  // The list must be the own vendor's as well: the late trucks of 83 would otherwise be offered
  // under the right names in the fields.
  expect((await screen.findAllByRole('option'))[0].textContent).toBe('51C-678.90')
})

test('nobody drives for the next vendor because he did so for the last one', async () => {
  const { tap, pick, last } = await openManaged('CO', {
    state: 'planned',
    // With no drivers at all, takeDriver leaves the selection as it is. It is already empty,
    // because show clears what the trip has as soon as another vendor's lists appear.
    prepare: (_, server) => server.answer('Manager_Container_DriverByVendorList', () => []),
  })
  await tap('Đổi nhà xe')
  await idle()
  await pick(/^Nhà xe/, 'Vận tải Sông Hậu')
  await idle()
  await tap('Lưu', 'Đồng ý')
  await closed()
  expect(last('Manager_Container_MasterUpdateInfo_Action')).toMatchObject({ ActionType: 'vendorNew', VendorID: 83 })
  // toMatchObject ignores additional fields, so the missing driver needs a check of its own.
  expect(last('Manager_Container_MasterUpdateInfo_Action')).not.toHaveProperty('DriverID1')
})
