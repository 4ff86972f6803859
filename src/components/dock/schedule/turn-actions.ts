import { chooseRow } from '@/flows/ask'
import { findRows } from '@/flows/lists/find-rows'
import { stagePhotos } from '@/flows/photos/staged-photos'
import type { BarAction } from '@/look/ActionBar.vue'
import { VEHICLE_STATUS, type ScheduledTurn } from '@/records/dock'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import type { Once, Step } from '@/services/api/once'
import { attempt, read, unrefused } from '@/services/api/read'
import { unless, write, type Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { loginService } from '@/services/session/login.service'
import type { UserInfo } from '@/services/session/session'
import { ifOffered } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import { gatePhotos } from '../gate/document-photos'

const { DOD } = apiService.url
const { REGISTRY, WAITING_WEIGHT, OPEN, WAITING, GATE_IN, LOADING, LOADING_COMPLETE } = VEHICLE_STATUS

/** The list in which the manager sees a turn: that of all waiting vehicles, or that of its dock. */
type View = 'waiting' | 'dock'

interface Move {
  caption: string
  ActionType: string
  at: number[]
  in: View[]
  right: keyof UserInfo
  main?: true
  takesAway?: true
  /** The question before the action. The plate follows it. */
  question?: string
}

const cancel = {
  caption: 'Hủy đăng tài',
  ActionType: 'Cancel',
  right: 'isViewDock_Cancel',
  takesAway: true,
  question: 'Hủy đăng tài xe',
} as const

/** The actions on a turn, in the order of their buttons. */
// prettier-ignore
const moves: Move[] = [
  { caption: 'Gọi vào cổng', ActionType: 'GateIn', at: [REGISTRY], in: ['waiting'], right: 'isViewDock_GateIn', main: true },
  { caption: 'Gọi vào cân', ActionType: 'Open', at: [WAITING_WEIGHT], in: ['waiting'], right: 'isViewDock_WaitingWeight', main: true },
  { caption: 'Xe vào dock', ActionType: 'Loading', at: [WAITING, GATE_IN], in: ['dock'], right: 'isViewDock_Loading', main: true },
  { caption: 'Xe ra dock', ActionType: 'LoadingComplete', at: [LOADING], in: ['dock'], right: 'isViewDock_LoadingComplete', main: true },
  { caption: 'Xe ra cổng', ActionType: 'GateOutNormal', at: [LOADING_COMPLETE], in: ['dock'], right: 'isViewDock_GateOutConfirm', main: true },
  { caption: 'Đổi dock', ActionType: 'VehicleChangeDock', at: [WAITING, GATE_IN, LOADING], in: ['dock'], right: 'isViewDock_ChangeDock' },
  { caption: 'Hủy gọi', ActionType: 'CancelCalling', at: [WAITING], in: ['dock'], right: 'isViewDock_CancelCalling', takesAway: true, question: 'Hủy gọi xe' },
  { ...cancel, at: [REGISTRY, WAITING_WEIGHT, OPEN], in: ['waiting', 'dock'] },
  { ...cancel, at: [WAITING, GATE_IN, LOADING, LOADING_COMPLETE], in: ['dock'] },
]

/** The list in which the manager acts. */
export interface Board {
  view: View
  /** Loads the list again after an action. */
  reload(): unknown
  /** Loads a page of the list, or of that of another dock. */
  load(page: number, pageSize: number, dockID?: number): Promise<ScheduledTurn[] | null | undefined>
  settings(): Promise<SysSetting>
  /** Turns whose papers are already on the server. A second try to let the vehicle go then asks for no more photos. */
  photographed: Set<number>
}

const may = (right: keyof UserInfo) => loginService.userInfo[right] === true

export const actionsOn = (turn: ScheduledTurn, board: Board): BarAction[] =>
  moves
    .filter(
      ({ at, in: views, right }) => at.includes(turn.DockRegisterStatusID) && views.includes(board.view) && may(right),
    )
    .map(move => ({
      caption: move.caption,
      main: move.main,
      takesAway: move.takesAway,
      run: () => run(turn, move, board),
    }))

async function run(turn: ScheduledTurn, move: Move, board: Board) {
  const { ActionType, question } = move
  if (ActionType === 'VehicleChangeDock') return changeDock(turn, move, board)
  if (question && !(await isConfirmed(`${question} ${turn.RegNo ?? ''}?`))) return
  if (ActionType === 'GateOutNormal' && !(await hasPapers(turn, board))) return
  if (await post(turn, move, board)) await board.reload()
}

const isConfirmed = (message: string) =>
  dialogService.confirm({
    title: 'Xác nhận',
    message,
    okText: 'Xác nhận',
    cancelText: 'Quay lại',
    takesAway: true,
  })

/** The fields that an action sends about its turn, or about the dock that calls a vehicle. */
type Target = Pick<ScheduledTurn, 'ID' | 'DockID' | 'DockChangeID' | 'DockLocationID'>

const actionOn = ({ ID, DockID, DockChangeID, DockLocationID }: Target, ActionType: string) => ({
  action: { ActionType, ID, DockID: DockID || ID, DockChangeID, CusLocationID: DockLocationID },
})
const act = (action: Making, once: Step) =>
  write(DOD.DockScheduleOperation_Action, action, { done: 'Thao tác thành công!', once })

/** The turn as it stands in the list now, or at another dock. Guard and driver move it, too. */
const turnNow = async ({ ID }: ScheduledTurn, { load }: Board, dockID?: number) =>
  (await findRows((page, size) => load(page, size, dockID), [ID])).at(0)

/** Posts a move, if the turn still allows it. What the manager was asked about has to be as he saw it. */
const post = (turn: ScheduledTurn, { ActionType, at, question }: Move, board: Board, how?: Partial<Once>) =>
  act(
    ifOffered(async () => {
      const status = (await turnNow(turn, board))?.DockRegisterStatusID
      const allowed = question ? [turn.DockRegisterStatusID] : at
      return !!status && allowed.includes(status) && actionOn(turn, ActionType)
    }, 'xe'),
    { subject: `turn ${turn.ID} at the docks`, ...how },
  )

async function changeDock(turn: ScheduledTurn, move: Move, board: Board) {
  function moveTo(DockChangeID: number) {
    const find = changedIn({
      load: () => Promise.all([turnNow(turn, board), turnNow(turn, board, DockChangeID)]),
      part: docks => docks.map(Boolean),
      before: [true, false],
      isMade: ([, isThere]) => isThere,
    })
    return post({ ...turn, DockChangeID }, move, board, { sent: DockChangeID, find })
  }
  const { CusLocationID } = turn
  const docks = await read<{ ID: number; DockName: string }[]>(DOD.DockScheduleOperation_ListDockChange, {
    filter: { CusLocationID },
  })
  if (docks === undefined) return
  const chosen = await chooseRow({
    title: 'Danh sách dock',
    rows: docks ?? [],
    lines: ({ DockName }) => [DockName],
    search: 'Tìm kiếm',
    close: 'Đóng',
    save: ({ ID }) => moveTo(ID),
  })
  if (chosen) await board.reload()
}

const papers = gatePhotos(70)
const { library, camera } = papers.sources

/**
 * Asks for photos of the papers with which the vehicle leaves, if the settings demand them. False: they are still
 * missing.
 */
async function hasPapers({ ID, DITOMasterID }: ScheduledTurn, { settings, photographed }: Board): Promise<boolean> {
  const rules = await attempt(settings())
  if (!rules?.IsDockGateOutConstraintPOD || photographed.has(ID)) return !!rules
  const photos = stagePhotos({ ...papers, sources: { library, camera } })
  const isStored =
    (await photos.add()) &&
    (await photos.attachTo({
      sources: { library, camera },
      add: files => ({
        url: DOD.DockScheduleOperation_ActionFiles,
        data: { ActionType: 'add', ID, DITOMasterID, files },
      }),
    }))
  if (!isStored) return false
  photographed.add(ID)
  loading.show({ template: 'Upload thành công !!!' })
  return true
}

/** A dock that calls vehicles. */
export interface CallingDock extends Pick<Board, 'reload'> {
  dockID: number
  dockLocationID: number
  /** The dock's turns that the manager sees now. */
  known(): ScheduledTurn[]
  /** Lets the manager choose one of the waiting vehicles. Undefined: he chose none. */
  choose(waiting: ScheduledTurn[], call: (turn: ScheduledTurn) => Promise<object | undefined>): Promise<unknown>
}

export function callsTo(dock: CallingDock): BarAction[] {
  const calls: (BarAction & { right: keyof UserInfo })[] = [
    { caption: 'Chọn thủ công', right: 'isViewDock_Manual', run: () => callChosen(dock) },
    { caption: 'Xe kế tiếp', right: 'isViewDock_NextVehicle', main: true, run: () => callNext(dock) },
  ]
  return calls.filter(({ right }) => may(right))
}

const callTo = ({ dockID }: CallingDock): Step => ({ subject: `call to dock ${dockID}` })
/** Answers whether a vehicle has been called since: after a lost answer the manager sees it, and no second one comes. */
function callsSince({ known }: CallingDock) {
  const before = new Set(known().map(({ ID }) => ID))
  return () => known().some(({ ID }) => !before.has(ID))
}

/** Calls the next vehicle, which the server chooses. */
async function callNext(dock: CallingDock) {
  const action = actionOn({ ID: dock.dockID, DockLocationID: dock.dockLocationID }, 'NextVehicle')
  if (await act(unless(callsSince(dock), action), callTo(dock))) await dock.reload()
}

async function callChosen(dock: CallingDock) {
  const { dockID, dockLocationID } = dock
  const url = DOD.DockScheduleOperation_DockRegister_ListVehicleManual
  const data = { filter: { DockID: dockID, ListStockID: [dockLocationID] } }
  const isCalled = callsSince(dock)
  const waiting = await read<ScheduledTurn[]>(url, data)
  if (waiting === undefined) return
  const stillWaits = (turn: ScheduledTurn) =>
    ifOffered(async () => {
      const now = unrefused(await apiService.call<ScheduledTurn[] | undefined>({ url, data }))
      return now?.some(({ ID }) => ID === turn.ID) && actionOn({ ...turn, DockID: dockID }, 'Manual')
    }, 'xe')
  const called = await dock.choose(waiting ?? [], turn => act(unless(isCalled, stillWaits(turn)), callTo(dock)))
  if (called) await dock.reload()
}
