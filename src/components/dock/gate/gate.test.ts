/*
 * Drives the gate's screens against a test server whose data can be read and changed in the midst
 * of a test. openGate opens a screen as a guard and returns helpers that tap buttons by their
 * names. plates reads the cards on the screen and inYard the server's own records, so that the two
 * can be compared. tenant.answer sets a fault or another answer before the step that meets it, and
 * tenant.calls shows what was sent. Photos and scrolling are faked, as no device takes part.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { turnsOf } from '../../../../server/data/dock-turns'
import { gate } from '../../../../server/operations/dock/gate'
import { Refusal } from '../../../../server/tenant'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { pickPhotos, takePhoto } from '@/device/camera'
import type { StateName } from '@/app/states'
import { VEHICLE_STATUS } from '@/records/dock'
import { loginService } from '@/services/session/login.service'
import { session } from '@/services/session/session'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { cookiesService } from '@/services/storage/cookies.service'

// The random part gives each picture an address of its own.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })
// vi.mocked changes nothing but the type, so the camera's functions have to be mocks by the time
// this runs. The numbers matter further down: a shot gives one file, a pick from the library two.
beforeEach(() => {
  vi.mocked(takePhoto).mockResolvedValue(new File(['shot'], 'shot.jpg'))
  vi.mocked(pickPhotos).mockResolvedValue([new File(['one'], '1.jpg'), new File(['two'], '2.jpg')])
})

/** The end of the list comes into sight when the guard scrolls there. */
let scrollDown = () => {}
/**
 * Call this before the screen opens, because an observer that exists already is not replaced. The
 * observer made last is the one that scrollDown tells, and since `observe` does nothing, no page
 * is read without a call of it.
 */
function scrollByHand() {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(tell: (entries: object[]) => void) {
        scrollDown = () => tell([{ isIntersecting: true }])
      }
      observe() {}
      disconnect() {}
    },
  )
}

async function openGate(state: StateName, tenantFlags: TenantSettings = {}, as = 'guard') {
  const { tenant, user } = await openApp(state, {
    as,
    prepare: () => void Object.assign(settingService.data, tenantFlags),
  })
  // The names are tapped in their order, each after its button has appeared. Of several matches
  // the last one in the document is taken, which picks a popup's button over one of the same name
  // on the page before it.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  /** On the card of one vehicle. */
  const tapOn = async (plate: string, name: string) => {
    // Many cards have buttons of the same name, so the search for the button is confined to the
    // card with this plate.
    const card = (await screen.findByText(`XE: ${plate}`)).closest<HTMLElement>('.card')!
    await user.click(within(card).getByRole('button', { name }))
  }
  return { tenant, user, tap, tapOn }
}

const said = (text: string | RegExp) => screen.findByText(text)
/**
 * Cuts off 'XE: ', which is four characters long. Without cards the result is an empty array and
 * no error, so it can be used to wait for a card to vanish.
 */
const plates = () => screen.queryAllByText(/^XE: /).map(({ textContent }) => textContent!.slice(4))
/**
 * These are the server's live records: a test that sets a field here changes what the server
 * answers next.
 */
const turnsAt = (tenant: TestTenant) => tenant.tenants[0].data(turnsOf)
const inYard = (tenant: TestTenant) =>
  turnsAt(tenant)
    .filter(({ status }) => status === VEHICLE_STATUS.WAITING_WEIGHT || status === VEHICLE_STATUS.LOADING_COMPLETE)
    .map(({ plate }) => plate)

test('a guard lets twelve of twenty-five vehicles out, and finds the other thirteen below', async () => {
  // Has to come before openGate, so that the list gets the faked observer.
  scrollByHand()
  const { tenant, user, tap, tapOn } = await openGate('dock-vehicle-gate-out')
  // Taken once, before a vehicle leaves. The slices further down count on this fixed order.
  const all = inYard(tenant)
  expect(all).toHaveLength(25)
  // waitFor repeats the whole callback, so the list is scrolled again before every check until the
  // check holds.
  const readOn = (check: () => void) => waitFor(() => (scrollDown(), check()))
  const letOut = async (plate: string) => {
    await tapOn(plate, 'Xe ra cổng')
    await tap('Đồng ý')
  }

  await readOn(() => expect(plates()).toHaveLength(10))
  // The third vehicle in the yard is one that the server keeps back until its weight is approved
  // at both levels.
  const heavy = all[2]
  await letOut(heavy)
  await said(/chưa được duyệt đủ cấp/)
  await tap('OK')
  // The refusal must leave the card in the list, as the guard goes on to decide about it there.
  expect(plates()).toContain(heavy)

  // The first level needs a reason, which is chosen already; the second one wants to see more.
  await tapOn(heavy, 'Duyệt cấp 1')
  await said('Lý do duyệt % chênh lệch trọng lượng')
  await tap('Lưu')
  await said('Chờ duyệt cấp 2')
  await tapOn(heavy, 'Duyệt cấp 2')
  await tap('Lưu')
  // The form is checked in a fixed order, so the missing photo is named first and the missing
  // product after it.
  await said('Vui lòng thêm hình ảnh.')
  await tap('OK', 'Thêm hình ảnh', 'Chụp hình chứng từ')
  await screen.findByRole('button', { name: 'Xóa ảnh' })
  await tap('Lưu')
  await said('Vui lòng chọn ngành hàng gây chênh lệch.')
  await tap('OK', /Ngành hàng gây chênh lệch/)
  await user.click(await screen.findByRole('option', { name: 'Gạo' }))
  await tap('Áp dụng')
  await user.type(screen.getByRole('textbox', { name: /Ghi chú thêm/ }), 'Cân lại lần hai')
  // The answer is lost, and the second try books nothing twice.
  tenant.answer('DockVehicleManage_ActionCensor', { fault: 'lost', times: 1 })
  await tap('Lưu')
  await tap('OK')
  // The popup is still open after the lost answer, with the note in it, so the guard can simply
  // save again.
  expect(screen.getByDisplayValue('Cân lại lần hai')).toBeTruthy()
  await tap('Lưu')
  await said('Đã duyệt')
  const decided = tenant.calls('DockVehicleManage_ActionCensor') as { action: object; files?: object[] }[]
  // One request for the first level and one for the second. The last tap on 'Lưu' sends none,
  // because the history already holds the decision.
  expect(decided).toHaveLength(2)
  // Choosing the type 'Gạo' sends the ID of its product, 303, not the type's code.
  expect(decided[1]).toEqual({
    action: {
      ActionType: 'Approved',
      ID: expect.any(Number),
      Level: 2,
      ReasonID: expect.any(Number),
      ReasonNote: 'Cân lại lần hai',
      ListCUSProductDifferenceID: [303],
    },
    files: [{ FileName: 'img', FileExt: '.jpg', FilePath: expect.any(String) }],
  })
  // The photo was stored at the first try, and the second try does not upload it again.
  expect(tenant.calls('App_UploadFile')).toHaveLength(1)
  // One decision for each level, so the lost one was booked once.
  expect(turnsAt(tenant).find(({ plate }) => plate === heavy)!.decisions).toHaveLength(2)

  for (const [i, plate] of all.slice(0, 12).entries()) {
    // Ten cards were there at first, so the eleventh and twelfth vehicles have to be read in
    // before their turn. The vehicle that was kept back is among these twelve and leaves like the
    // rest.
    if (i === 7) await readOn(() => expect(plates()).toContain(all[11]))
    await letOut(plate)
    // The card has to be gone before the next vehicle's turn, so that two steps don't overlap.
    await waitFor(() => expect(plates()).not.toContain(plate))
  }
  // Comparing whole arrays also catches a vehicle that is listed twice, left out or out of order:
  // 25 less 12 leaves 13.
  await readOn(() => expect(plates()).toEqual(all.slice(12)))
  expect(inYard(tenant)).toEqual(all.slice(12))
})

test('the list does not wait for settings that the phone holds', async () => {
  await openApp('dock-vehicle-gate-out', {
    as: 'guard',
    prepare(_, server) {
      session.sysSetting = {}
      // This promise stays open for good. A list that waited for the settings would not show a
      // card, and the test would time out.
      server.answer('App_SYSSettingSystem', () => new Promise<object>(() => {}))
    },
  })
  await waitFor(() => expect(plates().length).toBeGreaterThan(3))
})

test('a vehicle whose way out got lost on the line leaves once, and takes the search for it along', async () => {
  const { tenant, user, tap, tapOn } = await openGate('dock-vehicle-gate-in')
  // The callback checks first and then returns the plates, so waitFor hands over a list that has
  // been loaded.
  const [first, second] = await waitFor(() => (expect(plates().length).toBeGreaterThan(3), plates()))
  // With the first plate in the search field, the field has to be emptied when the vehicle leaves,
  // or the second one would stay hidden.
  await user.type(screen.getByPlaceholderText('Tìm số xe'), first)
  const letIn = async (plate: string) => {
    await tapOn(plate, 'Cho xe vào cổng')
    await said(`Bạn xác nhận cho xe ${plate} vào cổng ?`)
    await tap('Đồng ý')
  }
  const posted = () => tenant.calls('DockVehicleManage_Action')
  // Nor does the list come, until the guard tries again.
  let isUnread = true
  // Until a step has been posted, the list comes as usual. After that it is refused with a 503
  // while isUnread holds, so the guard can't learn from it that the vehicle has left.
  tenant.answer('DockManagement_List', request => {
    if (posted().length && isUnread) throw new Refusal(503, {})
    return gate.DockManagement_List!(request)
  })
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await letIn(first)
  await said(/Mất kết nối/)
  // From here on the list can be read, which the second try needs to find out what became of the
  // first.
  isUnread = false
  await tap('OK')
  await letIn(first)
  await waitFor(() => expect(plates()).not.toContain(first))
  // Two tries by the guard, yet one request: the second finds that the vehicle has moved already.
  expect(posted()).toHaveLength(1)

  // Without a search in the field, the next vehicle is in sight.
  tenant.answer('writes', { fault: 'cut', times: 1 })
  await letIn(second)
  await said(/Mất kết nối/)
  await tap('OK')
  await letIn(second)
  await waitFor(() => expect(plates()).not.toContain(second))
  // Here the state on the server is what counts, so the second vehicle must really be in the yard.
  expect(turnsAt(tenant).find(({ plate }) => plate === second)!.status).toBe(VEHICLE_STATUS.WAITING_WEIGHT)
})

test('a vehicle that somebody else has moved meanwhile stays as it is, and the guard learns of it', async () => {
  const { tenant, tap, tapOn } = await openGate('dock-vehicle-gate-in')
  const [first] = await waitFor(() => (expect(plates().length).toBeGreaterThan(3), plates()))
  await tapOn(first, 'Hủy đăng ký')
  // Changed while the question is open. After 'Đồng ý' the app reads the vehicle again and
  // compares its StatusID with the one on the card; they differ, so nothing is posted.
  turnsAt(tenant).find(({ plate }) => plate === first)!.status = VEHICLE_STATUS.LOADING
  await tap('Đồng ý')
  await said('Trạng thái xe vừa được thay đổi, vui lòng kiểm tra lại.')
  await waitFor(() => expect(plates()).not.toContain(first))
  expect(tenant.calls('DockVehicleManage_Action')).toEqual([])
})

const vixta = { IsRWQVixta: true }
// The columns are the screen, the tenant's flags, the heading, the operation that must be called
// and a part of its filter. Other fields of the filter are not compared.
test.each<[StateName, TenantSettings, string, string, object]>([
  ['dock-vehicle-gate-in', {}, 'Xe chờ vào cổng', 'DockManagement_List', { StatusID: 1, PageIndex: 1 }],
  ['dock-vehicle-gate-out', {}, 'Quản lý xe ra Dock', 'DockVehicleManage_PageLoadingFull', { StatusID: 2 }],
  ['dock-vehicle-gate-out', vixta, 'Xe đã vào cổng', 'DockManagement_List', { StatusID: 2 }],
  ['dock-vehicle-history', vixta, 'Lịch sử', 'DockManagement_List', { StatusID: 3, DateFrom: expect.any(String) }],
  [
    'dock-vehicle-history',
    { ...vixta, IsBamquet: true },
    'Lịch sử',
    'DockVehicleManage_PageLoadingFull',
    { StatusID: 3 },
  ],
  ['dock-vehicle-manage', vixta, 'QUẢN LÝ XE RA DOCK', 'DockVehicleManage_PageLoadingFull', { PageSize: 10 }],
])('%s asks in the way of its tenant, %o', async (state, flags, title, operation, filter) => {
  // The gate's filters read their choice of trip types from this entry, so it is stored before the
  // screen opens.
  cookiesService.put('dockVehicleManageComponent', 'popupdataTypeOfVendor', [1, 2])
  const { tenant } = await openGate(state, flags)
  await screen.findByRole('heading', { name: title })
  // The cast just satisfies the type checker; the operation looked up is the one named in the row.
  await waitFor(() => expect(tenant.calls(operation as 'DockManagement_List').length).toBeGreaterThan(0))
  const [asked] = tenant.calls(operation as 'DockManagement_List') as { filter: Record<string, unknown> }[]
  expect(asked.filter).toMatchObject(filter)
  // A page number is expected unless the tenant has IsRWQVixta, and on the older screen in any
  // case. So the history with that flag must have none, while 'dock-vehicle-manage' with the same
  // flag must have one.
  expect('PageIndex' in asked.filter).toBe(!flags.IsRWQVixta || state === 'dock-vehicle-manage')
})

test.each<[string, StateName, TenantSettings, string, object]>([
  ['usually', 'dock-vehicle-gate-out', {}, 'DockVehicleManage_Action', { ActionType: 'gateOut', ID: 1 }],
  ['at one tenant', 'dock-vehicle-gate-out', vixta, 'DockManagement_Action', { ActionType: 'GateOut', ID: 1 }],
  ['on the older screen', 'dock-vehicle-manage', {}, 'DockVehicleManage_Action', { ActionType: 'gateOut' }],
])('the way out, %s', async (_, state, flags, operation, action) => {
  const { tenant, tap, user } = await openGate(state, flags)
  const [out] = await screen.findAllByRole('button', { name: /^Xe ra cổng/ })
  await user.click(out)
  await tap('Đồng ý')
  await said('Thao tác thành công!')
  const [{ action: posted }] = tenant.calls(operation as 'DockManagement_Action') as {
    action: { item: { ID: number } }
  }[]
  const { ID } = posted.item
  // The 1 in the table merely says that an ID is due, and is overwritten by the ID of the posted
  // vehicle. The older screen's row has none, so there an ID beside the record fails the test.
  expect(posted).toEqual({ ...action, ...('ID' in action && { ID }), item: expect.any(Object) })
})

test('documents join a vehicle with one request, and leave it one by one', async () => {
  const { tenant, tap, tapOn } = await openGate('dock-vehicle-gate-out')
  const [first] = inYard(tenant)
  await tapOn(first, 'Thêm hình chứng từ')
  await tap('Chọn nhiều hình ảnh chứng từ', 'Xác nhận')
  await said('Thao tác thành công !!!')
  const [added] = tenant.calls('DockManagement_ActionFiles') as { ID: number; files: object[] }[]
  expect(added).toMatchObject({ ActionType: 'add', ID: expect.any(Number), DITOMasterID: null })
  // The faked library returns two pictures, and both travel in the one request.
  expect(added.files).toHaveLength(2)

  await tapOn(first, 'Xem hình chứng từ')
  await said('Danh sách hình chứng từ')
  await tap('Xem hình', 'Xóa', 'Đồng ý')
  // Of the two documents one is left, so the removal took just the one that was open.
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Xem hình' })).toHaveLength(1))
  // toEqual allows no further fields: a photo is removed by its own ID, without its vehicle.
  expect(tenant.calls('DockManagement_ActionFiles').at(-1)).toEqual({ ActionType: 'delete', ID: 9002 })
})

test('what is chosen on one list narrows the others, and the search asks nobody', async () => {
  const { tenant, user, tap } = await openGate('dock-vehicle-gate-out', { IsQuillbert: true })
  await tap('BỘ LỌC', 'Loại chuyến đăng tài (0)')
  // IDs of trip types are their places in the list counted from 1, so this second option is 2 in
  // the request below.
  await user.click(await screen.findByRole('option', { name: 'Xe không có chuyến DOD' }))
  await tap('Áp dụng')
  await user.click(screen.getByRole('tab', { name: 'Chờ vào cổng' }))
  await screen.findByRole('heading', { name: 'Xe chờ vào cổng' })
  await waitFor(() => expect(plates().length).toBeGreaterThan(3))
  // The very first request of the other list carries the choice already, so it was not loaded once
  // without it.
  expect(tenant.calls('DockManagement_List')[0]).toMatchObject({ filter: { ListTypeTripID: [2], ListStatusID: [] } })
  await tap(/^BỘ LỌC/)
  await screen.findByRole('button', { name: 'Chọn Kho (0)' })
  // The filter for trip types applies on this list but can't be changed here, so it has no button.
  expect(screen.queryByRole('button', { name: /^Loại chuyến/ })).toBeNull()
  await tap('Đóng')

  const [wanted] = plates()
  const asked = tenant.calls('DockManagement_List').length
  const search = screen.getByPlaceholderText<HTMLInputElement>('Tìm số xe')
  // The last six characters in small letters must do, so the search ignores case and matches
  // within a plate.
  await user.type(search, wanted.toLowerCase().slice(-6))
  await waitFor(() => expect(plates()).toEqual([wanted]))
  // The number of requests is the same as before the typing, so the search works on the vehicles
  // already loaded.
  expect(tenant.calls('DockManagement_List')).toHaveLength(asked)
  await tap('Cho xe vào cổng', 'Đồng ý')
  // The other cards come back because the search is emptied when the vehicle found by it has gone
  // in.
  await waitFor(() => expect(plates().length).toBeGreaterThan(2))
  expect(search.value).toBe('')
})

test('a search takes off the filter of another list that hides the vehicle', async () => {
  const { tenant, user, tap } = await openGate('dock-vehicle-gate-out')
  await tap('BỘ LỌC', 'Loại chuyến đăng tài (0)')
  await user.click(await screen.findByRole('option', { name: 'Tài xế nhà' }))
  await tap('Áp dụng')
  await user.click(screen.getByRole('tab', { name: 'Chờ vào cổng' }))
  await screen.findByRole('heading', { name: 'Xe chờ vào cổng' })
  const { plate } = turnsAt(tenant).find(({ status, at }) => status === VEHICLE_STATUS.REGISTRY && !at)!
  await user.type(screen.getByPlaceholderText('Tìm số xe'), plate)
  // The vehicle is on the server's list, but the filter set on the other screen keeps it out.
  await said('Không tìm thấy')
  await tap('Bỏ lọc')
  // Taking the filter off leaves the search in place, so this one vehicle is shown and not the
  // whole list.
  await waitFor(() => expect(plates()).toEqual([plate]))
})

test('a guard is offered those decisions about the weight alone that he has the right to', async () => {
  const decisions = async (right: string) => {
    const { tenant } = await openApp('dock-vehicle-gate-out', {
      as: 'guard',
      prepare: () => {
        const { userInfo } = loginService
        // The underscore at the start of `right` matters: 'UnApprovedLevel1' ends with
        // 'ApprovedLevel1' but not with '_ApprovedLevel1'. Every other right of this screen is
        // switched off.
        for (const known of Object.keys(userInfo))
          if (known.startsWith('isViewVehicleGateOut_')) Object.assign(userInfo, { [known]: known.endsWith(right) })
      },
    })
    const heavy = inYard(tenant)[2]
    const card = (await screen.findByText(`XE: ${heavy}`)).closest<HTMLElement>('.card')!
    return within(card)
      .queryAllByRole('button', { name: /duyệt cấp/i })
      .map(({ textContent }) => textContent!.trim())
  }
  expect(await decisions('_ApprovedLevel1')).toEqual(['Duyệt cấp 1'])
  expect(await decisions('_UnApprovedLevel2')).toEqual(['Hủy duyệt cấp 2'])
})

test('a list of products that is still on its way is not called empty, and is asked for once', async () => {
  const { tenant, tap, tapOn } = await openGate('dock-vehicle-gate-out')
  const heavy = inYard(tenant)[2]
  turnsAt(tenant).find(({ plate }) => plate === heavy)!.approval = 3
  // The second of delay leaves time to open the list while its products are still on their way.
  tenant.answer('DockVehicleManage_ListCUSProductDifference', { fault: 'late', seconds: 1 })
  await tapOn(heavy, 'Duyệt cấp 2')
  await tap(/Ngành hàng gây chênh lệch/)
  await screen.findByRole('listbox')
  expect(screen.queryByText('Không có dữ liệu')).toBeNull()
  await screen.findByRole('option', { name: 'Gạo' })
  // The form asks for the products as soon as it is made, and opening the list meanwhile joins
  // that request.
  expect(tenant.calls('DockVehicleManage_ListCUSProductDifference')).toHaveLength(1)
})

test('a list of products that did not come is asked for again', async () => {
  const { tenant, tap, tapOn } = await openGate('dock-vehicle-gate-out')
  const heavy = inYard(tenant)[2]
  turnsAt(tenant).find(({ plate }) => plate === heavy)!.approval = 3
  // Only the first request fails, so the retry below can succeed.
  tenant.answer('DockVehicleManage_ListCUSProductDifference', { fault: 500, times: 1 })
  await tapOn(heavy, 'Duyệt cấp 2')
  await said(/^Không thể tải danh sách ngành hàng/)
  await tap('Thử lại')
  // The message has to go before the list is opened, as it shows that the retry has got through.
  await waitFor(() => expect(screen.queryByText(/^Không thể tải danh sách/)).toBeNull())
  await tap(/Ngành hàng gây chênh lệch/)
  await screen.findByRole('option', { name: 'Gạo' })
})

test.each([
  [['isViewVehicleGateIn'], 0],
  [['isViewVehicleGateIn', 'isViewVehicleDockHistory'], 2],
  [['isViewVehicleGateIn', 'isViewVehicleGateOut', 'isViewVehicleDockHistory'], 3],
])('whoever may see %o has %i tabs', async (rights, count) => {
  await openApp('dock-vehicle-gate-in', {
    as: 'guard',
    prepare: () => {
      // All three rights are taken away first and the row's own are given after that. In the other
      // order none would be left.
      const none = { isViewVehicleGateIn: false, isViewVehicleGateOut: false, isViewVehicleDockHistory: false }
      Object.assign(loginService.userInfo, none, Object.fromEntries(rights.map(right => [right, true])))
    },
  })
  // Tabs are counted when the list is there. An earlier count could find none just because the
  // page was not ready.
  await waitFor(() => expect(plates().length).toBeGreaterThan(0))
  // With a right to one list there are no tabs at all, hence 0 and not 1 in the first row.
  expect(screen.queryAllByRole('tab')).toHaveLength(count)
})
