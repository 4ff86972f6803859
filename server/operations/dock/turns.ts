/*
 * Shows drivers their own turns, tells which vehicle a warehouse calls in next, and lets a driver
 * cancel. The list and the cancellation pass through isOf first, which keeps only turns whose trip
 * is driven by the account; the question about the next vehicle covers everyone at the warehouse.
 * All three read tenant.data(turnsOf), and cancelling changes the status on the turn itself.
 */
import { VEHICLE_STATUS, type DockRegisterTurn } from '../../../src/records/dock.ts'
import { driverOfTrip, isBetween } from '../../data/distribution.ts'
import { customerOf, turnsOf, turnStatusNames, type DockTurn } from '../../data/dock-turns.ts'
import { isChosen } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'

/**
 * A turn without a trip gets 0 for the IDs of trip and stop, but no MasterCode.
 */
const rowOf = (turn: DockTurn): DockRegisterTurn => ({
  ID: turn.ID,
  StatusID: turn.status,
  StatusName: turnStatusNames[turn.status],
  SortOrder: turn.number,
  PriorityCode: turn.priority,
  RegisterDate: turn.registeredAt,
  RegNo: turn.plate,
  CustomerShortName: customerOf(turn),
  DriverName: turn.driver.name,
  MasterCode: turn.at?.trip.record.Code,
  StockName: turn.stock.name,
  DockName: turn.dock,
  DockSchedulingFlowID: 1,
  DockSchedulingFlowName: 'Luồng xe tải',
  TimeSlotCode: '08:00 - 10:00',
  ShipmentTypeName: 'Pallet',
  LocationExportName: turn.stock.name,
  LocationImportName: turn.to.name,
  DITOMasterID: turn.at?.trip.record.ID ?? 0,
  OPSLocationID: turn.at?.stop.ID ?? 0,
  CATLocationID: turn.stock.id,
})

/** Whether the driver comes with his vehicle for this turn. */
const isOf =
  ({ tenant, account }: Pick<Request, 'tenant' | 'account'>) =>
  ({ at }: DockTurn) =>
    !!at && driverOfTrip(tenant, at.trip)?.userName === account.userName

interface ListFilter {
  DateFrom: string
  DateTo: string
  ListStatusID: number[]
  MasterCode?: string
  StockID?: number
}

/** A driver follows his own turns, and may give one up before the gate. */
export const turns: Operations = {
  // Owner and dates are checked on the turn, the rest on the finished row, whose field names match
  // the filter. The trip code may match in part and in either case, and a StockID of 0 counts as
  // no choice.
  Distribution_DockRegister_List: ({ body: { filter }, tenant, account }: Request<{ filter: ListFilter }>) =>
    tenant
      .data(turnsOf)
      .filter(isOf({ tenant, account }))
      .filter(({ registeredAt }) => isBetween(registeredAt, filter.DateFrom, filter.DateTo))
      .map(rowOf)
      .filter(
        ({ StatusID, MasterCode = '', CATLocationID }) =>
          isChosen(filter.ListStatusID, StatusID) &&
          MasterCode.toLowerCase().includes((filter.MasterCode ?? '').toLowerCase()) &&
          (!filter.StockID || filter.StockID === CATLocationID),
      ),

  /** The first one before the gate is called in next. */
  Distribution_DockRegisterStock_GetInfoGateCallingSlot({
    body: { filter },
    tenant,
  }: Request<{ filter: { CATLocationID: number } }>) {
    // Goes by the order of the list; neither the number nor the priority is compared.
    const next = tenant
      .data(turnsOf)
      .find(({ status, stock }) => status === VEHICLE_STATUS.REGISTRY && stock.id === filter.CATLocationID)
    return next
      ? { SortCode: String(next.number), PriorityCode: next.priority }
      : { Error: 'Không có xe nào đang chờ vào cổng.' }
  },

  Distribution_DockRegisterStock_ActionCancelByDriver({ body, tenant, account }: Request<{ dockRegisterID: number }>) {
    // Limiting the search to the driver's own turns comes first, so the ID of someone else's turn
    // finds nothing.
    const turn = tenant
      .data(turnsOf)
      .filter(isOf({ tenant, account }))
      .find(({ ID }) => ID === body.dockRegisterID)
    // Covers two cases with one answer: a turn that was not found has an undefined status, and one
    // past the gate has another status.
    if (turn?.status !== VEHICLE_STATUS.REGISTRY) return { Error: 'Xe đã vào cổng, không thể hủy đăng tài.' }
    turn.status = VEHICLE_STATUS.CANCELLED
    return {}
  },
}
