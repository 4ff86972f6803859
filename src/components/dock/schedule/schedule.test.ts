/*
 * Drives the dock screens as drivers and guards use them, against a test server, and checks the
 * buttons and messages on the screen as well as the turns and requests on the server. `open`
 * starts the app in one state and returns the helpers for tapping and for reading what was posted.
 * `turnsAt` reaches the server's own turns, which the tests arrange beforehand, change in the
 * middle to play another person, and read afterwards. Faults are set just before the tap that
 * should meet them. The later tests mostly go through the moves and calls in `turn-actions.ts`,
 * where a repeated action must not be carried out twice.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { turnsOf } from '../../../../server/data/dock-turns'
import { schedule } from '../../../../server/operations/dock/schedule'
import { Refusal } from '../../../../server/tenant'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import type { StateName } from '@/app/states'
import { pickPhotos } from '@/device/camera'
import { printPage } from '@/device/paper'
import { VEHICLE_STATUS, type ScheduledTurn } from '@/records/dock'
import type { RightsReply } from '@/records/user'
import { apiService } from '@/services/api/api.service'
import { goBack, goInRole } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { settingService } from '@/services/session/setting.service'
import { mgr } from '@/services/session/sign-in-client'
import { tapTimer } from '@/services/tap-timer'
import { actionsOn, callsTo, type Board, type CallingDock } from './turn-actions'

vi.mock('@/device/paper', () => ({ printPage: vi.fn() }))
// The picture's address carries the encoded text itself, so a test can read from `src` which code
// a ticket shows.
vi.mock('@/services/code/qr-image', () => ({ generateQrCode: (text: string) => `data:${text}` }))
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })
beforeEach(() => {
  // `register` returns at once while a tap is still being counted. Without this reset, a tap in
  // one test could swallow the registration in the next.
  tapTimer.isTapped = false
})
const { REGISTRY, WAITING_WEIGHT, OPEN, WAITING, GATE_IN, LOADING, LOADING_COMPLETE, GATE_OUT } = VEHICLE_STATUS

/**
 * Waits for the text and rejects if it does not appear or appears more than once, so awaiting it
 * is a check in itself.
 */
const said = (text: string | RegExp) => screen.findByText(text)
const turnsAt = (tenant: TestTenant) => tenant.tenants[0].data(turnsOf)

async function open(state: StateName, as: string, params = {}, prepare?: Parameters<typeof openApp>[1]['prepare']) {
  const { tenant, user } = await openApp(state, { as, params, prepare })
  const tap = async (...names: (string | RegExp)[]) => {
    // Waits for each button before its click, because a tap may be what brings up the next one.
    // With several matches the last in the document wins. A name given as a string has to match in
    // full: 'IN' does not find 'IN PHIẾU'.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  /** On the card of a vehicle or a dock. */
  const tapOn = async (text: string | RegExp, ...names: string[]) => {
    // The card is looked up anew for each name, since the list is loaded again after an action and
    // the former element may be gone.
    for (const name of names) {
      // The board lies behind a dock as it was left.
      const card = (await screen.findAllByText(text)).at(-1)!.closest<HTMLElement>('.card')!
      await user.click(await within(card).findByRole('button', { name }))
    }
  }
  // Holds the moves and calls only, not the uploads of photos. Requests that were refused or whose
  // answer was lost are in it, too, so its length tells whether something was sent a second time.
  const posted = () =>
    tenant.calls('DockScheduleOperation_Action').map(body => (body as { action: { ActionType: string } }).action)
  return { tenant, user, tap, tapOn, posted }
}

/** Somebody else, on a phone of his own. */
async function signIn(name: string, state: StateName) {
  // The order matters: the rights belong to the user who has just logged in, and they have to be
  // in `userInfo` before the screen opens, because `actionsOn` and `callsTo` leave out buttons
  // without a right.
  await mgr.auth4.login(name, 'demo')
  loginService.setInfo(await apiService.call<RightsReply>({ url: apiService.url.DOD.App_GetAuthorization }))
  goInRole(state)
}

test('a driver registers two trips from his stop, and the docks call him to a door and let him go', async () => {
  const { tenant, user, tap, tapOn } = await open('distribution_status', 'registering')
  await user.click(await said('Kho Bình Dương 2'))
  await tap('ĐĂNG KÝ TÀI', 'Kết hợp')
  expect(await screen.findAllByText('CHUYẾN KẾT HỢP ĐĂNG TÀI')).toHaveLength(2)
  // The server adds new turns at the end, so the last two are those of the combined trips.
  const [first, second] = turnsAt(tenant).slice(-2)
  await tap('IN PHIẾU', 'IN')
  const [[sheets, paper]] = vi.mocked(printPage).mock.calls
  expect(paper).toBe('A6 landscape')
  expect(sheets).toBeInstanceOf(HTMLElement)

  // Both trips have the same vehicle.
  second.at!.trip.record.VehicleRegNo = 'X'
  await signIn('guard', 'manager-dock-schedule-operation')
  await tap(/BỘ LỌC/, /Chọn kho/)
  await user.click(await screen.findByRole('option', { name: 'Kho Bình Dương 2' }))
  await tap(/BỘ LỌC/, /Trạng thái xe chờ/)
  await user.click(await screen.findByRole('option', { name: 'Chờ vào cổng' }))
  await tap('Áp dụng')
  expect(tenant.calls('DockScheduleOperation_DockRegister_ListVehicle').at(-1)).toMatchObject({
    filter: { ListStatusID: [REGISTRY], ListStockID: [501], PageSize: 10 },
  })
  await tapOn(first.plate, 'Gọi vào cổng')
  await waitFor(() => expect(first.status).toBe(WAITING_WEIGHT))

  await user.click(screen.getByRole('tab', { name: 'Quản lý Dock' }))
  await tapOn('Dock 2 - Kho Bình Dương 2', 'Chi tiết')
  await tap('Chọn thủ công', `Gọi xe ${first.plate}`)
  // Each button exists only after the move before it: WAITING offers 'Xe vào dock', LOADING offers
  // 'Xe ra dock', and LOADING_COMPLETE offers 'Xe ra cổng'.
  await tapOn(first.plate, 'Xe vào dock', 'Xe ra dock', 'Xe ra cổng')
  await waitFor(() => expect(first.status).toBe(GATE_OUT))
  await waitFor(() => expect(screen.queryByText(first.plate)).toBeNull())
  expect([first.dock, second.status]).toEqual(['Dock 2', REGISTRY])
})

test('a driver from outside gets a ticket with the code of his registration', async () => {
  const { user, tap } = await open('dock-manage-vendor', 'guard', {}, () => void (settingService.data.IsKWF = true))
  // The name contains tags on purpose. They appear in the ticket's `textContent` only if the name
  // was inserted as text; parsed as markup, it would leave just 'An'.
  const typed = { 'SỐ XE': '86D-1', 'HỌ TÊN TÀI XẾ': '<b>An</b>', 'SỐ ĐIỆN THOẠI': '09' }
  for (const [label, text] of Object.entries(typed)) await user.type(await screen.findByLabelText(label), text)
  for (const label of [/LOẠI DOCK/, /NHÀ CUNG CẤP/, /LOẠI XE/]) {
    await tap(label)
    await user.click((await screen.findAllByRole('option'))[0])
  }
  // The sheets are examined while they are being printed. An `expect` that fails in here rejects
  // the print and not the test, which is why the message of a failed print is looked for at the
  // end.
  vi.mocked(printPage).mockImplementationOnce(async sheets => {
    expect(sheets.querySelector<HTMLImageElement>('img.code')!.src).toMatch(/^data:RE08/)
    expect(sheets.textContent).toContain('<b>An</b>')
  })
  await tap('ĐĂNG KÝ', 'IN PHIẾU', 'IN')
  await waitFor(() => expect(printPage).toHaveBeenLastCalledWith(expect.anything(), 'A5 portrait'))
  expect(screen.queryByText('In thất bại')).toBeNull()
})

test('what the docks may do with a turn depends on how it stands, on the list and on their rights', async () => {
  await open('main', 'guard')
  // Maps each status to its captions, joined in the order of the buttons. The casts are enough
  // because `actionsOn` reads only the status, the view and the rights until an action is run.
  const captions = (view: Board['view']) =>
    Object.fromEntries(
      [REGISTRY, WAITING_WEIGHT, OPEN, WAITING, GATE_IN, LOADING, LOADING_COMPLETE, GATE_OUT].map(status => {
        const actions = actionsOn({ ID: 1, DockRegisterStatusID: status } as ScheduledTurn, { view } as Board)
        return [status, actions.map(({ caption }) => caption).join(', ')]
      }),
    )
  const cancel = 'Hủy đăng tài'
  // The numbers do not follow the vehicle's way: REGISTRY is 1023 and comes before WAITING_WEIGHT,
  // which is 1022. From 1025 on the vehicle belongs to a dock, so the list of waiting vehicles
  // offers nothing.
  expect(captions('waiting')).toEqual({
    1023: `Gọi vào cổng, ${cancel}`,
    1022: `Gọi vào cân, ${cancel}`,
    1024: cancel,
    1025: '',
    1026: '',
    1027: '',
    1028: '',
    1029: '',
  })
  expect(captions('dock')).toEqual({
    1023: cancel,
    1022: cancel,
    1024: cancel,
    1025: `Xe vào dock, Đổi dock, Hủy gọi, ${cancel}`,
    1026: `Xe vào dock, Đổi dock, ${cancel}`,
    1027: `Xe ra dock, Đổi dock, ${cancel}`,
    1028: `Xe ra cổng, ${cancel}`,
    1029: '',
  })
  // Rights are read at each call, so the change takes effect without opening the screen again. An
  // OPEN turn had only the cancellation and is left with no button at all.
  Object.assign(loginService.userInfo, { isViewDock_Cancel: false, isViewDock_Manual: false })
  expect(captions('dock')).toMatchObject({ 1024: '', 1028: 'Xe ra cổng' })
  expect(callsTo({} as CallingDock).map(({ caption }) => caption)).toEqual(['Xe kế tiếp'])
})

const dock = { dockID: 5013, dockName: 'Dock 3', cusLocationID: 501, dockLocationID: 501 }
/** Makes these the only turns at the dock. */
const atDock = (status: number) => (_: unknown, server: TestTenant) => {
  const turns = turnsAt(server)
  // Clears the dock first, so that counts at Dock 3 start from exactly one vehicle. The turn at
  // index 20 takes its place, and the tests below reach it by that index.
  for (const turn of turns) if (turn.dock === 'Dock 3') turn.dock = 'Dock 6'
  Object.assign(turns[20], { status, dock: 'Dock 3', plate: '51C-1' })
}

test.each([
  ['the next vehicle', ['Xe kế tiếp'], ['Xe kế tiếp']],
  ['a chosen one', ['Chọn thủ công', 'Gọi xe A-1'], ['Gọi xe B-2']],
])('an answer that is lost calls no second vehicle: %s', async (_, first, second) => {
  const { tenant, tap, posted } = await open(
    'manager-dock-schedule-operation-detail',
    'guard',
    dock,
    (site, server) => {
      atDock(WAITING)(site, server)
      // A vehicle can be called only from the dock's own warehouse, so both candidates get the
      // stock of the turn that stands there.
      const stock = turnsAt(server)[20].stock
      for (const [i, plate] of ['A-1', 'B-2'].entries())
        Object.assign(turnsAt(server)[i], { plate, stock, status: OPEN })
    },
  )
  await said('51C-1')
  const called = () => turnsAt(tenant).filter(turn => turn.dock === 'Dock 3' && turn.status === WAITING)
  // Nor does the list come, until the manager tries again.
  let isUnread = true
  tenant.answer('DockScheduleOperation_DockRegister_ListVehicleDetailDock', request => {
    // The list has to load normally until the first call is posted. After that it fails, so the
    // manager cannot see that the vehicle has already come.
    if (posted().length && isUnread) throw new Refusal(503, {})
    return schedule.DockScheduleOperation_DockRegister_ListVehicleDetailDock!(request)
  })
  // With 'lost' the server carries out the request and only its answer is missing. With 'cut',
  // used further down, the request does not arrive at all.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap(...first)
  await said(/Mất kết nối/)
  isUnread = false
  await tap('OK', ...second)
  // One button belongs to 51C-1 and one to the vehicle of the first call. The second tap found
  // that vehicle in the list and sent nothing, so a single request remains.
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Xe vào dock' })).toHaveLength(2))
  expect(called()).toHaveLength(2)
  expect(posted()).toHaveLength(1)
})

test('the next vehicle is asked for by the dock, and a refusal is no success', async () => {
  const { tenant, tap, posted } = await open('manager-dock-schedule-operation-detail', 'guard', dock)
  tenant.answer('writes', { fault: 'refused', text: 'Không còn xe', times: 1 })
  await tap('Xe kế tiếp')
  await said('Không còn xe')
  // A call has no turn yet, so `actionOn` gets the dock's number as `ID` and uses it for the
  // missing `DockID` as well.
  expect(posted()).toEqual([{ ActionType: 'NextVehicle', ID: 5013, DockID: 5013, CusLocationID: 501 }])
  expect(screen.queryByText('Thao tác thành công!')).toBeNull()
})

test('a call that never reached the server goes out again, and the next one after it, too', async () => {
  const { tenant, tap } = await open('manager-dock-schedule-operation-detail', 'guard', dock, (site, server) => {
    atDock(WAITING)(site, server)
    for (const turn of turnsAt(server).slice(-3))
      Object.assign(turn, { status: OPEN, stock: turnsAt(server)[20].stock })
  })
  await said('51C-1')
  const called = () => turnsAt(tenant).filter(turn => turn.dock === 'Dock 3' && turn.status === WAITING)
  // Round one starts with 1 waiting vehicle: the cut call leaves 1, the repeated one makes 2.
  // Round two goes from 2 to 3, which shows that the vehicle called before is not taken for the
  // answer to the new call.
  for (const count of [2, 3]) {
    tenant.answer('writes', { fault: 'cut', times: 1 })
    await tap('Xe kế tiếp', 'OK')
    expect(called()).toHaveLength(count - 1)
    await tap('Xe kế tiếp')
    await waitFor(() => expect(called()).toHaveLength(count))
  }
})

test('a turn that somebody else has moved meanwhile stays as it is, and the manager learns of it', async () => {
  const { tenant, tap, posted } = await open('manager-dock-schedule-operation-detail', 'guard', dock, atDock(WAITING))
  await tap('Hủy đăng tài')
  // The status changes while the question is open. A cancellation is possible at LOADING, too, but
  // the manager was asked about a WAITING vehicle, and `post` accepts only the status he saw. So
  // nothing is sent.
  turnsAt(tenant)[20].status = LOADING
  await tap('Xác nhận')
  await said('Trạng thái xe vừa được thay đổi, vui lòng kiểm tra lại.')
  await tap('OK')
  await screen.findByRole('button', { name: 'Xe ra dock' })
  expect(posted()).toEqual([])
})

test('another dock that was chosen after a lost answer is not the one where the vehicle stands', async () => {
  const { tenant, user, tap, posted } = await open(
    'manager-dock-schedule-operation-detail',
    'guard',
    dock,
    atDock(LOADING),
  )
  await tap('Đổi dock')
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await user.click(await screen.findByRole('option', { name: 'Dock 2' }))
  await tap('OK')
  // The list of docks is still open after the failure, so another choice can follow. The vehicle
  // already stands at Dock 2, and sending Dock 4 now would move it a second time.
  await user.click(await screen.findByRole('option', { name: 'Dock 4' }))
  await said(/^Nội dung gửi lần trước đã được lưu/)
  expect(posted()).toHaveLength(1)
  expect(turnsAt(tenant)[20].dock).toBe('Dock 2')
})

test('a vehicle leaves with a photo of its papers, where they are wanted', async () => {
  vi.mocked(pickPhotos).mockResolvedValue([new File(['paper'], '1.jpg')])
  const { tenant, tap, posted } = await open(
    'manager-dock-schedule-operation-detail',
    'guard',
    dock,
    (site, server) => {
      // This setting makes `hasPapers` ask for photos before the move is posted.
      site.settings = { IsDockGateOutConstraintPOD: true }
      atDock(LOADING_COMPLETE)(site, server)
    },
  )
  await tap('Xe ra cổng')
  await said('Chụp hình chứng từ')
  expect(posted()).toEqual([])
  tenant.answer('DockScheduleOperation_ActionFiles', { fault: 'refused', text: 'Hình mờ', times: 1 })
  // The upload is refused and the manager gives up, so `hasPapers` answers false and the vehicle's
  // way out is not even requested.
  await tap('Chọn hình ảnh chứng từ', 'OK', 'Hủy')
  expect(posted()).toEqual([])
  // The papers are there when the way out is refused: the next try needs no others.
  tenant.answer('DockScheduleOperation_Action', { fault: 'refused', text: 'Cổng đang đóng', times: 1 })
  await tap('Xe ra cổng', 'Chọn hình ảnh chứng từ')
  await said('Cổng đang đóng')
  // No photo is chosen this time: `photographed` holds the turn since the upload that succeeded,
  // so the second request goes out directly.
  await tap('OK', 'Xe ra cổng')
  const gateOut = { ActionType: 'GateOutNormal', DockID: 5013, CusLocationID: 501 }
  await waitFor(() => expect(posted()).toMatchObject([gateOut, gateOut]))
  expect(tenant.calls('DockScheduleOperation_ActionFiles').at(-1)).toMatchObject({
    ActionType: 'add',
    ID: turnsAt(tenant)[20].ID,
    files: [{ FilePath: expect.any(String) }],
  })
})

test('another dock is chosen by name, a cancelled call is asked about, and the board knows of both', async () => {
  const { tenant, user, tap, tapOn, posted } = await open(
    'manager-dock-schedule-operation',
    'guard',
    {},
    atDock(LOADING),
  )
  await user.click(await screen.findByRole('tab', { name: 'Quản lý Dock' }))
  const cardOf = async (name: string) => (await said(`${name} - Kho Bình Dương 2`)).closest('.card')!
  expect((await cardOf('Dock 3')).textContent).toContain('51C-1')
  await tapOn('Dock 3 - Kho Bình Dương 2', 'Chi tiết')
  await tap('Đổi dock')
  await user.click(await screen.findByRole('option', { name: 'Dock 2' }))
  // `DockID` is still the dock that the vehicle leaves, and `DockChangeID` is the one it goes to.
  await waitFor(() =>
    expect(posted()).toMatchObject([{ ActionType: 'VehicleChangeDock', DockID: 5013, DockChangeID: 5012 }]),
  )
  await waitFor(() => expect(screen.queryByText('Danh sách dock')).toBeNull())

  // A call can be cancelled only at WAITING, and the turn was LOADING until now. The change is
  // made on the server, so the board and the dock have to read it again to offer 'Hủy gọi'.
  turnsAt(tenant)[20].status = WAITING
  goBack()
  await waitFor(async () => expect((await cardOf('Dock 2')).textContent).toContain('51C-1'))
  await tapOn('Dock 2 - Kho Bình Dương 2', 'Chi tiết')
  await tapOn('51C-1', 'Hủy gọi')
  await said('Hủy gọi xe 51C-1?')
  await tap('Quay lại')
  await tapOn('51C-1', 'Hủy gọi')
  await tap('Xác nhận')
  await waitFor(() => expect(turnsAt(tenant)[20].status).toBe(OPEN))
})
