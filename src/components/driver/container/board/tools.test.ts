/*
 * Drives the board of a running container trip through the whole app, against a test server whose
 * records and answers a test can change. Most checks look at both ends: what the driver sees and
 * which requests were posted. Faults such as `refused` or `lost` are set just before the tap they
 * should hit, usually for one time, so that the next tap meets a working server. Camera and
 * background tracking are replaced by spies, as the tests have no device.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { stopStatus, type COTOMaster } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { mgr } from '@/services/session/sign-in-client'
import { settings } from '../../../../../server/operations/general/general'
import { postedForContainers, runningContainer } from '../../../../../tests/container'
import { openApp, type TestTenant } from '../../../../../tests/open-app'

/**
 * `vi.mock` is moved above the imports, so its factories can only use variables that `vi.hoisted`
 * creates just as early.
 */
const pictures = vi.hoisted(() => ({
  takePhoto: vi.fn(async () => new Blob(['photo'])),
  pickPhotos: vi.fn(async () => [new Blob(['photo'])]),
}))
const tracking = vi.hoisted(() => ({ activeRunBackground: vi.fn(), stopRunBackground: vi.fn(async () => {}) }))
vi.mock('@/device/background-tracking', () => tracking)
vi.mock('@/device/camera', () => pictures)
// Drawing rejects on each call, so photos in these tests have to reach the server without a drawn
// picture.
vi.mock('@/services/photo/draw-beside', () => ({
  drawBeside: vi.fn(async () => Promise.reject(new Error('unreadable'))),
}))

/** The reason that the tests choose. */
const ReasonID = expect.any(Number) as number

/** The board of the running trip: its driver is at the third of its stops. */
async function openBoard(change?: (trip: COTOMaster, server: TestTenant) => unknown, withSettings?: SysSetting) {
  const { user, tenant } = await openApp('container_status', {
    as: 'container',
    // The order matters: the third stop is set to `arrived` first, so that `change` can still
    // override it, and `withSettings` is laid over the site's settings last.
    prepare(site, server) {
      const { record } = runningContainer(site)
      record.ListLocation[2].COTOLocationStatusID = stopStatus.arrived
      change?.(record, server)
      Object.assign(site.data(settings), withSettings)
    },
  })
  // A popup's button often has the same name as the one that opened it, such as 'Đổi mooc'.
  // Matches come in document order, and the last one is taken to reach the popup on top.
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  const choose = async (name: RegExp) => user.click(await screen.findByRole('option', { name }))
  const tool = async (name: string) => {
    await tap('Công cụ của chuyến')
    await tap(name)
  }
  return { tenant, user, tap, choose, tool, posts: () => postedForContainers(tenant) }
}
const noDialog = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

test.each([
  [true, 'App_Romooc_Available_List', 'changeMoocBusy'],
  [false, 'App_Romooc_Available2_List', 'changeMooc2'],
] as const)(
  'the trailer is changed on the way: for a free one (%s) out of %s',
  async (IsRunningMaster1, list, ActionType) => {
    // Only the first row has a `COTOMasterRomoocID`. Typing 142 leads to that row, and its 77 has
    // to come back in the post beside the trailer's ID 905.
    const free = [
      { ID: 905, RegNo: '51R-142.32', COTOMasterRomoocID: 77 },
      { ID: 906, RegNo: '51R-149.35' },
    ]
    const { tenant, user, tap, tool, choose, posts } = await openBoard((trip, server) => {
      trip.IsRunningMaster1 = IsRunningMaster1
      server.answer(list, () => free)
    })
    await tool('Đổi mooc')
    await user.type(await screen.findByPlaceholderText('Nhập gợi ý số Romooc'), '142')
    await choose(/142/)
    await tap('Đổi mooc')
    await screen.findByText(/Đã đổi sang romooc/)
    expect(posts()).toEqual([{ ActionType, ID: 905, COTOMasterRomoocID: 77 }])
    await tap('OK')
    // The server still runs the same trip, so the ID settles on 9100 again. The two list calls are
    // the one on opening and the one after the change.
    await waitFor(() => expect(apiService.getIDCOTOMaster()).toBe(9100))
    expect(tenant.calls('Container_MasterList')).toHaveLength(2)
  },
)

test('if another trip runs with the new trailer, photos go to that one', async () => {
  let first!: COTOMaster
  const { tenant, user, tap, tool, choose } = await openBoard((trip, server) => {
    first = trip
    trip.IsRunningMaster1 = true
    server.answer('App_Romooc_Available_List', () => [{ ID: 905, RegNo: '51R-142.32' }])
  })
  const openTab = async (name: string) => user.click(await screen.findByRole('tab', { name }))
  // The photo tab is opened before the change on purpose: whatever it holds for the first trip
  // must not be used once trip 9999 runs.
  await openTab('HÌNH ẢNH')
  await screen.findByRole('button', { name: 'THÊM HÌNH ẢNH' })
  await openTab('TRẠNG THÁI')
  // The new trip is put in place inside the handler of the action, so the server offers it only
  // from the moment the change is posted.
  tenant.answer('Container_Action', () => {
    const next = { ...first, ID: 9999 }
    tenant.answer('Container_MasterList', () => [next])
    tenant.answer('Container_Item', () => next)
    return {}
  })
  await tool('Đổi mooc')
  await choose(/142/)
  await tap('Đổi mooc')
  await waitFor(() => expect(apiService.getIDCOTOMaster()).toBe(9999))
  await openTab('HÌNH ẢNH')
  await waitFor(() => expect(tenant.calls('Container_MasterFileList').at(-1)).toEqual({ masterID: 9999 }))
  await tap('THÊM HÌNH ẢNH')
  await tap('Chọn hình ảnh')
  await waitFor(() => expect(tenant.calls('Container_ActionMasterFile')).toMatchObject([{ MasterID: 9999 }]))
})

test.each([true, false])(
  'a paused trip is followed in the background no longer, if it was: %s',
  async IsMobileBackgroundGPS => {
    const { tenant, tap, tool } = await openBoard(trip => void Object.assign(trip, { IsMobileBackgroundGPS }))
    // The refusal holds for one post. The first attempt must leave both the screen and the running
    // trip as they were, and the second goes through.
    tenant.answer('Container_Action', { fault: 'refused', text: 'Vui lòng rời điểm trước.', times: 1 })
    await tool('Tạm dừng chuyến')
    await tap('Đồng ý')
    await screen.findByText('Vui lòng rời điểm trước.')
    await tap('OK')
    expect([top.value?.state, session.trip.running]).toEqual(['container_status', true])
    await tool('Tạm dừng chuyến')
    // Counting starts here, right before the accepted pause, so earlier calls of the spy do not
    // enter the number.
    tracking.stopRunBackground.mockClear()
    await tap('Đồng ý')
    await screen.findByText('Đã tạm dừng chuyến !!!')
    expect(top.value?.state).toBe('container_accept')
    expect(tracking.stopRunBackground).toHaveBeenCalledTimes(IsMobileBackgroundGPS ? 1 : 0)
    // The vehicle's position still goes out.
    expect(session.trip.running).toBe(true)
  },
)

test('a pause whose answer is lost is found out by the board itself', async () => {
  const { tenant, tap, tool } = await openBoard()
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tool('Tạm dừng chuyến')
  await tap('Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('container_accept'))
})

test('the driver’s note is saved once it says something new, and stays typed until then', async () => {
  const { tenant, user, tap, tool, posts } = await openBoard(trip => (trip.Note = ''))
  await tool('Ghi chú chuyến')
  await screen.findByText('Không có ghi chú')
  await tap('Sửa ghi chú')
  // A single space does not count as a new note. It stays in the field, which is why the text
  // typed later is posted with a leading space.
  await user.type(screen.getByRole('textbox'), ' ')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.')
  await tap('OK')
  await user.type(screen.getByRole('textbox'), '<b>Kẹt xe')
  // The note is sent again after this fault, and the list of posts below expects two equal ones.
  // Unlike a pause, a note is posted without `once`, because repeating it does no harm.
  tenant.answer('Container_Action', { fault: 'cut', times: 1 })
  await tap('Lưu')
  await tap('OK')
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe(' <b>Kẹt xe')
  await tap('Lưu')
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull())
  // The tag must appear as plain text; if the note were rendered as markup, this search would find
  // nothing.
  screen.getByText('<b>Kẹt xe')
  expect(posts()).toEqual(Array(2).fill({ ActionType: 'notedriver', COTOItem: { Note1: ' <b>Kẹt xe' } }))
  await tap('Đóng')
  await tool('Ghi chú chuyến')
  const note = await screen.findByText('<b>Kẹt xe')
  // The offsets count the leading space: ' <b>' fills 0 to 3, so 4 to 10 covers 'Kẹt xe'. Marking
  // text by dragging must not open the editor, whereas the plain click further down must.
  await user.pointer([{ keys: '[MouseLeft>]', target: note, offset: 4 }, { offset: 10 }, { keys: '[/MouseLeft]' }])
  expect(getSelection()!.toString()).toBe('Kẹt xe')
  expect(screen.queryByRole('textbox')).toBeNull()
  await user.click(note)
  await screen.findByRole('textbox')
})

test.each([
  [false, 'Mooc về bãi', 1, 'Vui lòng chọn bãi romooc trước.'],
  [false, 'Đầu và mooc về bãi', 3, 'Vui lòng chọn ít nhất một bãi xe'],
  [true, undefined, 2, 'Vui lòng chọn ít nhất một bãi xe'],
])(
  'a way back to a yard (the trailer is returned here: %s, %s) is added and taken out',
  async (IsLocationReturnRomooc, way, TypeOfStandID, none) => {
    // Index 4 is the stop with ID 910005, which the post names. Where the trailer is returned at
    // this stop, the driver is not asked for a way, and the type posted is 2.
    const { tap, choose, posts } = await openBoard(
      trip => (trip.ListLocation[4].IsLocationReturnRomooc = IsLocationReturnRomooc),
    )
    await tap('Thêm bãi về')
    if (way) await tap(way)
    await screen.findByRole('option', { name: /An Sương/ })
    await tap('Đồng ý')
    await screen.findByText(none)
    // The list has to outlast the refused empty choice, since a row is chosen next without opening
    // it again.
    await tap('Hủy')
    await choose(/An Sương/)
    await tap('Đồng ý')
    await tap('Xóa bãi')
    await screen.findByText('Bạn chắc chắn muốn xóa điểm Bãi xe An Sương')
    await tap('Đồng ý')
    await screen.findByText('Đã xóa bãi !!!')
    expect(posts()).toEqual([
      { ActionType: 'addStand', OPSLocationID: 910005, StandID: expect.any(Number), TypeOfStandID },
      { ActionType: 'removeStand', OPSLocationID: expect.any(Number) },
    ])
  },
)

/**
 * The asynchronous endpoint wraps its request in `action`; only that inner part is compared.
 */
const asyncPosts = (tenant: TestTenant) =>
  tenant.calls('Container_ActionAsync').map(body => (body as { action: object }).action)

test.each([
  ['Đóng hàng', false],
  ['Hạ hàng', true],
  [undefined, false],
])('a yard is put between two stops (%s)', async (answer, AddUnload) => {
  let UsedIDs: number[] = []
  const { tenant, tap, choose } = await openBoard(({ ListLocation: stops }) => {
    // The flag decides whether the driver is asked about loading or unloading. Without the
    // question, `AddUnload` is expected to be false.
    stops[3].IsUnloadLoad = !!answer
    // The yard goes between the stops at index 3 and 4, so their locations are the ones that the
    // search for yards must name as used.
    UsedIDs = [stops[3].LocationID, stops[4].LocationID]
  })
  await tap('Thêm bãi')
  if (answer) await tap(answer)
  await screen.findByRole('option', { name: /Hưng Phú/ })
  // Agreeing without a chosen yard must post nothing: the two `addHub` requests expected at the
  // end are the refused one and its repetition.
  await tap('Đồng ý')
  await tap('Hủy')
  await noDialog()
  await tap('Thêm bãi')
  if (answer) await tap(answer)
  await choose(/Hưng Phú/)
  tenant.answer('Container_ActionAsync', { fault: 'refused', times: 1 })
  await tap('Đồng ý')
  await tap('OK')
  await tap('Đồng ý')
  await tap('Xóa bãi')
  await tap('Đồng ý')
  await screen.findByText('Đã xóa bãi !!!')
  expect(tenant.calls('Container_ListLocationStation')[0]).toMatchObject({ filter: { UsedIDs } })
  expect(asyncPosts(tenant)).toMatchObject([
    { ActionType: 'addHub', OPSLocationID: 910004, AddUnload, StandTypeID: 1 },
    { ActionType: 'addHub', OPSLocationID: 910004, AddUnload, StandTypeID: 1 },
    { ActionType: 'removeHub' },
  ])
})

test.each([
  ['a yard between two stops', 'Thêm bãi', /Hưng Phú/, 'Đồng ý', 'Container_ActionAsync'],
  ['a way back to a yard', 'Thêm bãi về', /An Sương/, 'Đồng ý', 'Container_Action'],
  ['a dropped trailer', 'Cắt mooc', /Kẹt xe/, 'Cắt mooc chạy tiếp', 'Container_Action'],
] as const)('%s is not posted again after a lost answer', async (_, tool, row, agree, url) => {
  const { tenant, tap, choose } = await openBoard(trip => {
    // With a final reading present, `lacksKMEnd` does not hold up the dropped trailer. The two
    // flags below settle the questions that the yard tools might ask first.
    trip.KMEnd = 130_000
    trip.ListLocation[3].IsUnloadLoad = false
    trip.ListLocation[4].IsLocationReturnRomooc = true
  })
  await tap(tool)
  await choose(row)
  // The first tap is carried out but its answer never arrives. The second tap has to find the work
  // done and close the dialog, leaving a single request.
  tenant.answer(url, { fault: 'lost', times: 1 })
  await tap(agree)
  await tap('OK')
  await tap(agree)
  await noDialog()
  expect(tenant.calls(url)).toHaveLength(1)
})

test('the last reading comes before the trailer is dropped; a refused drop keeps its reason', async () => {
  const { tenant, user, tap, choose, posts } = await openBoard()
  await tap('Cắt mooc')
  await screen.findByText('Vui lòng nhập số KM kết thúc trước khi thực hiện thao tác')
  await tap('OK')
  const km = await screen.findByRole('textbox')
  await user.clear(km)
  // The two readings lie on either side of the limit: 128400 is refused, and 128401, one more, is
  // stored.
  await user.type(km, '128400')
  await tap('Đồng ý')
  await screen.findByText('Số KM cần lớn hơn 0 và lớn hơn số KM bắt đầu')
  await tap('OK')
  await user.clear(km)
  await user.type(km, '128401')
  await tap('Đồng ý')
  await noDialog()
  // Storing the reading does not go on to the drop, so the tool has to be tapped a second time.
  await tap('Cắt mooc')
  await tap('Cắt mooc chạy tiếp')
  await screen.findByText('Vui lòng nhập lý do trước.')
  await tap('OK')
  await choose(/Kẹt xe/)
  tenant.answer('Container_Action', { fault: 'refused', times: 1 })
  await tap('Cắt mooc chạy tiếp')
  await tap('OK')
  expect(screen.getByRole('option', { selected: true }).textContent).toMatch('Kẹt xe')
  // After the refusal the other way is taken with the same reason still chosen. Both attempts show
  // up in the posts, while the tap without a reason does not.
  await tap('Cắt mooc gửi điều phối')
  await waitFor(() => expect(top.value?.state).toBe('container_new'))
  expect(posts()).toEqual([
    { ActionType: 'inputkmend', KMEnd: 128_401 },
    { ActionType: 'breakmoocnext', ReasonID },
    { ActionType: 'breakmoocops', ReasonID },
  ])
})

/**
 * Containers count as swapped unless a case says otherwise; the case of the only one uses
 * `IsContSwapped: false` to take the second container out of the choice.
 */
const container = (ID: number, more = {}) => ({ ID, ContainerNo: `C${ID}`, IsContSwapped: true, ...more })

// In the first case the third container is already down, so two remain and the list opens; the
// second has no number and is shown as 'Cont 2'. With one container left there is no list, yet its
// ID is still sent. With the setting off `remaining` is empty, so neither a list nor IDs appear,
// and the request stands for all containers.
test.each([
  [
    'one of them',
    true,
    [container(1), container(2, { ContainerNo: '' }), container(3, { IsBreakMoocOrHewDown: true })],
    'Cont 2',
    [2],
  ],
  ['all', true, [container(1), container(2)], 'Chọn tất cả cont', [1, 2]],
  ['the only one', true, [container(1), container(2, { IsContSwapped: false })], undefined, [1]],
  ['what there is', false, [container(1), container(2)], undefined, undefined],
])('containers are put down: %s', async (_, IsContainerAllowHewContByCont, ListContainer, choice, OpsContBreakIds) => {
  const { user, tap, choose, posts } = await openBoard(trip => Object.assign(trip, { ListContainer, KMEnd: 130_000 }), {
    IsContainerAllowHewContByCont,
  })
  await tap('Hạ Cont')
  if (choice) await user.click(await screen.findByText(choice))
  await choose(/Kẹt xe/)
  await tap('Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('container_new'))
  // Spreading undefined adds no key, so in the last case the request must not contain
  // `OpsContBreakIds` at all.
  expect(posts()).toEqual([{ ActionType: 'hewdowncontainer', ReasonID, ...(OpsContBreakIds && { OpsContBreakIds }) }])
})

test('whoever has gone elsewhere while the server thinks is not led away, and posts nothing twice', async () => {
  const { tenant, tap, tool, posts } = await openBoard()
  // The delay of 0.3 seconds leaves time to open another screen before the answer comes.
  tenant.answer('Container_Action', { fault: 'late', seconds: 0.3, times: 1 })
  await tool('Tạm dừng chuyến')
  await tap('Đồng ý')
  goState('driverMessage')
  // The ID of -1 shows that the late answer was handled, and only then is the screen compared.
  // Without this wait the check could pass before the answer had a chance to lead the driver away.
  await waitFor(() => expect(apiService.getIDCOTOMaster()).toBe(-1))
  expect([top.value?.state, posts()]).toEqual(['driverMessage', [{ ActionType: 'allowtostop' }]])
})

/**
 * The stand is the fourth stop, ID 910004, one after the stop at which the board opens.
 */
const inspects = (trip: COTOMaster) => Object.assign(trip.ListLocation[3], { IsInspectionStand: true })

test('while the driver is at another stop, an inspection has no result', async () => {
  await openBoard(inspects)
  // The third stop is still at `arrived`, which `isBusy` counts as being elsewhere.
  expect((await screen.findByRole<HTMLButtonElement>('button', { name: 'Đạt' })).disabled).toBe(true)
})

test('the result of an inspection is put down from the list', async () => {
  const { tap, posts } = await openBoard(trip => {
    inspects(trip)
    // At `loaded` the third stop no longer blocks the stand, so its results can be tapped.
    trip.ListLocation[2].COTOLocationStatusID = stopStatus.loaded
  })
  await tap('Không đạt')
  await screen.findByText('Đã cập nhật kết quả kiểm hóa là Không đạt')
  expect(posts()).toEqual([
    {
      ActionType: 'updateInspection',
      OPSLocationID: 910004,
      OPSLocationDate: expect.any(String),
      HubStatusID: 1,
      IsCompleteLocation: true,
    },
  ])
})

test('at an inspection stand the second seal is entered and photos are taken; neither loses the other', async () => {
  const { tenant, user, tap, posts } = await openBoard(inspects)
  await tap('Chụp hình')
  const seal = await screen.findByLabelText<HTMLInputElement>('SỐ SEAL 2')
  // The seal is typed before the photo is taken and is saved only at the end, so it has to survive
  // everything the photos do to the trip in between.
  await user.type(seal, 'vn99')
  await tap('Chụp hình')
  await tap('Chụp hình chứng từ')
  await screen.findByText('Thao tác thành công !!!')
  expect(tenant.calls('Container_ActionCOLocationFile')).toEqual([
    {
      ActionType: 'add',
      MasterID: 9100,
      LocationID: expect.any(Number),
      OPSLocationID: 910004,
      item: expect.objectContaining({ FilePath: expect.any(String) }),
      VersionString: '20260831',
    },
  ])
  await tap('Xem hình')
  // Two dialogs are open and both have a button 'Xem hình', so the search is confined to the one
  // that lists the photos.
  const photos = within((await screen.findByText('Danh sách hình chứng từ')).closest<HTMLElement>('[role=dialog]')!)
  await user.click(photos.getByRole('button', { name: 'Xem hình' }))
  await screen.findByText('Bạn muốn xóa hình ảnh này ?')
  await tap('Đồng ý')
  await photos.findByText('Không có dữ liệu')
  await tap('Đóng')
  // The office numbers the container meanwhile.
  const site = tenant.tenants.find(({ id }) => id === mgr.getTenantID())!
  // The number changes on the server while the form is open. The save has to bring together this
  // new number and the seal typed earlier, rather than write back an old number.
  runningContainer(site).record.ListContainer[0].ContainerNo = 'CSQU3054383'
  await tap('Lưu')
  await noDialog()
  expect(posts()).toMatchObject([
    {
      ActionType: 'UpdateOrderCont',
      IsSaveContNotValid: false,
      ListContainer: [{ ContainerNo: 'CSQU3054383', SealNo2: 'vn99', PackingName: "40' cao" }],
    },
  ])
})

test('photos of a locked trip stay as they are', async () => {
  const { tap } = await openBoard(trip => {
    inspects(trip)
    trip.IsMobileConstraintPODImageLockedMaster = true
  })
  // The first tap opens the popup from the board, the second hits the popup's own button of the
  // same name.
  await tap('Chụp hình')
  await screen.findByText('Chụp hình kiểm hóa')
  await tap('Chụp hình')
  await screen.findByText(/^Chuyến đã khóa/)
  expect(pictures.takePhoto).toHaveBeenCalledTimes(1)
})
