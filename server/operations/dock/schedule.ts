/*
 * Lets a dock manager see the waiting turns and the docks, and move vehicles from registration to
 * departure. The lists and act share tenant.data(turnsOf); act changes status and dock on the turn
 * itself, and the lists work out from these two fields where a vehicle stands. Nothing is stored
 * on a dock: dockOf finds the dock of a turn, and the dock overview gathers its plates from the
 * turns. The table moves decides which status may follow which.
 */
import { VEHICLE_STATUS, type Dock, type ScheduledTurn } from '../../../src/records/dock.ts'
import { turnsOf, type DockTurn } from '../../data/dock-turns.ts'
import { warehouses, type Place } from '../../data/places.ts'
import { isChosen, pageOf } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'
import { gate } from './gate.ts'

const { REGISTRY, WAITING_WEIGHT, OPEN, WAITING, GATE_IN, LOADING, LOADING_COMPLETE, GATE_OUT, CANCELLED } =
  VEHICLE_STATUS
/**
 * A turn with one of these has no dock yet and appears in the lists of waiting vehicles.
 */
const waiting: number[] = [REGISTRY, WAITING_WEIGHT, OPEN]
/**
 * Only with these does a turn occupy a dock. Together with the waiting ones, they are the statuses
 * that can still be cancelled.
 */
const atDocks: number[] = [WAITING, GATE_IN, LOADING, LOADING_COMPLETE]

/** Six at each warehouse. */
const docks = warehouses.flatMap(stock =>
  Array.from({ length: 6 }, (_, i) => ({ ID: stock.id * 10 + i + 1, name: `Dock ${i + 1}`, stock })),
)
/**
 * A turn keeps just the name of its dock, and names repeat at each warehouse, so the warehouse
 * must match too. At warehouse 3, Dock 2 has the ID 32. A name left over from an earlier call is
 * ignored once the status is no longer one at a dock.
 */
const dockOf = ({ dock, stock, status }: DockTurn) =>
  atDocks.includes(status) ? docks.find(other => other.name === dock && other.stock === stock) : undefined

/**
 * DockID is 0 for a turn that is not at a dock. The weights are filled only for turns with a trip,
 * and the note only for those without.
 */
const rowOf = (turn: DockTurn): ScheduledTurn => ({
  ID: turn.ID,
  DockRegisterStatusID: turn.status,
  DockID: dockOf(turn)?.ID ?? 0,
  DockLocationID: turn.stock.id,
  CusLocationID: turn.stock.id,
  DITOMasterID: turn.at?.trip.record.ID,
  RegNo: turn.plate,
  RegisterDate: turn.registeredAt,
  SortCode: String(turn.number),
  TypeOfDockName: 'Lấy hàng',
  RegWeight: turn.at ? 5000 : null,
  Note1: turn.at ? '' : (turn.filled?.Note1 ?? '2.5T'),
  RegWeightKgTrip: turn.at ? 4125.5 : null,
  LocationToProvince: turn.to.address.split(', ').at(-1),
  LocationToName: turn.to.name,
})

interface Paged {
  PageIndex: number
  PageSize: number
}
/**
 * Passes the paging fields of these screens on to pageOf under the names it expects.
 */
const page = <Row>(rows: Row[], { PageIndex, PageSize }: Paged) => pageOf(rows, { page: PageIndex, pageSize: PageSize })

/**
 * Which fields count depends on the action: DockChangeID for VehicleChangeDock, CusLocationID for
 * NextVehicle, and DockID where a vehicle is called to a dock.
 */
interface Asked {
  ActionType: string
  ID: number
  DockID: number
  DockChangeID?: number
  CusLocationID: number
}

/** Which turns an action takes, and how they stand after it. */
const moves: Record<string, { from: number[]; to: number }> = {
  GateIn: { from: [REGISTRY], to: WAITING_WEIGHT },
  Open: { from: [WAITING_WEIGHT], to: OPEN },
  Manual: { from: waiting, to: WAITING },
  Loading: { from: [WAITING, GATE_IN], to: LOADING },
  LoadingComplete: { from: [LOADING], to: LOADING_COMPLETE },
  GateOutNormal: { from: [LOADING_COMPLETE], to: GATE_OUT },
  CancelCalling: { from: [WAITING], to: OPEN },
  Cancel: { from: [...waiting, ...atDocks], to: CANCELLED },
}

/**
 * Finds the turn, checks that its status allows the action and then writes the new one. With
 * DockID 32, Manual takes an OPEN turn to WAITING at Dock 2; CancelCalling brings it back to OPEN,
 * and it leaves the dock's list.
 */
function act({ body: { action }, tenant }: Request<{ action: Asked }>) {
  const turns = tenant.data(turnsOf)
  const { ActionType, ID, DockID, DockChangeID, CusLocationID } = action
  const isNext = ActionType === 'NextVehicle'
  // NextVehicle names no turn: it takes the first OPEN one of the warehouse in list order and then
  // goes on as Manual.
  const turn = isNext
    ? turns.find(({ status, stock }) => status === OPEN && stock.id === CusLocationID)
    : turns.find(turn => turn.ID === ID)
  if (!turn) return { Error: isNext ? 'Không có xe nào đang chờ vào dock.' : 'Lượt đăng tài không còn tồn tại.' }
  // Has to be handled before the table, which has no entry for it. Only the dock changes, and the
  // status stays.
  if (ActionType === 'VehicleChangeDock') {
    turn.dock = docks.find(({ ID }) => ID === DockChangeID)!.name
    return {}
  }
  const { from, to } = moves[isNext ? 'Manual' : ActionType]
  // Stops a screen that is out of date from repeating a step or skipping one.
  if (!from.includes(turn.status)) return { Error: `Xe <b>${turn.plate}</b> đã được xử lý, vui lòng tải lại.` }
  turn.status = to
  // The dock is assigned only at the call to it; the later steps keep it.
  if (to === WAITING) turn.dock = docks.find(({ ID }) => ID === DockID)!.name
  return {}
}

/**
 * An empty array makes flatMap drop the turn, so there are no gaps between the commas.
 */
const platesAt = (turns: DockTurn[], status: number) =>
  turns.flatMap(turn => (turn.status === status ? turn.plate : [])).join(',')
const stockRow = ({ id, name }: Place) => ({ ValueInt: id, ValueString: name })

/** The docks of a site, for their manager. */
export const schedule: Operations = {
  DockScheduleOperation_DockRegister_ListVehicle: ({
    body: { filter },
    tenant,
  }: Request<{ filter: Paged & { ListStatusID: number[]; ListStockID: number[] } }>) =>
    page(
      tenant
        .data(turnsOf)
        .filter(
          ({ status, stock }) =>
            waiting.includes(status) && isChosen(filter.ListStatusID, status) && isChosen(filter.ListStockID, stock.id),
        )
        .map(rowOf),
      filter,
    ),
  // Like the list above, but without paging or a choice of status.
  DockScheduleOperation_DockRegister_ListVehicleManual: ({
    body: { filter },
    tenant,
  }: Request<{ filter: { ListStockID: number[] } }>) =>
    tenant
      .data(turnsOf)
      .filter(({ status, stock }) => waiting.includes(status) && isChosen(filter.ListStockID, stock.id))
      .map(rowOf),
  DockScheduleOperation_DockRegister_ListVehicleDetailDock: ({
    body: { filter },
    tenant,
  }: Request<{ filter: Paged & { DockID: number } }>) =>
    page(
      tenant
        .data(turnsOf)
        .filter(turn => dockOf(turn)?.ID === filter.DockID)
        .map(rowOf),
      filter,
    ),

  DockScheduleOperation_ListDock({ tenant }): Dock[] {
    const turns = tenant.data(turnsOf)
    // With six docks for each warehouse, these are the docks of the first two.
    return docks.slice(0, 12).map(({ ID, name, stock }) => {
      // Narrowed to one dock first, then split by status into the four columns.
      const here = turns.filter(turn => dockOf(turn)?.ID === ID)
      return {
        ID,
        DockName: `${name} - ${stock.name}`,
        CusLocationID: stock.id,
        DockLocationID: stock.id,
        TypeOfDockName: 'Lấy hàng',
        RegNoWaiting: platesAt(here, WAITING),
        RegNoGateIn: platesAt(here, GATE_IN),
        RegNoLoading: platesAt(here, LOADING),
        RegNoLoadingComplete: platesAt(here, LOADING_COMPLETE),
      }
    })
  },
  DockScheduleOperation_ListDockChange: ({ body: { filter } }: Request<{ filter: { CusLocationID: number } }>) =>
    docks.filter(({ stock }) => stock.id === filter.CusLocationID).map(({ ID, name }) => ({ ID, DockName: name })),
  DockScheduleOperation_ListStock: () => warehouses.map(stockRow),

  DockScheduleOperation_Action: act,
  // Uses the gate's own handler, so photos from both screens go through the same code.
  DockScheduleOperation_ActionFiles: request => gate.DockManagement_ActionFiles!(request),
}
