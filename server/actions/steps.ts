import { driveToYard, hasStopsAhead } from '../data/trip-course.ts'
import { isOwed } from './money.ts'
import {
  atStop,
  complete,
  isOpen,
  lineStatus,
  now,
  refuse,
  stopKind,
  stopStatus,
  type AtStop,
  type Outcome,
  type Rules,
} from './rules.ts'

type Step = AtStop<{ StandID?: number }>

/** A step leads a stop from one of the statuses `from` to the status `to`, once, and notes its time in the field `date`. */
const step = (
  from: number[],
  to: number,
  date: 'DateCome' | 'LoadingStart' | 'LoadingEnd' | 'DateLeave',
  effect?: (asked: Step) => Outcome,
) =>
  atStop((asked: Step) => {
    const { stop, trip } = asked
    if (trip.state !== 'running') return refuse('Chuyến chưa được bắt đầu.')
    if (!from.includes(stop.DITOLocationStatusID)) return refuse('Điểm đã được thao tác, vui lòng tải lại chuyến.')
    const refused = effect?.(asked)
    if (refused) return refused
    stop.DITOLocationStatusID = to
    stop[date] = now()
    const isFinalYard = stop.TypeOfTOLocationID === 666
    if (isFinalYard) stop.DITOLocationStatusID = stopStatus.left
    // The trip ends with its last stop.
    if (isFinalYard || !hasStopsAhead(trip)) complete(asked)
  })

function arrive({ stop, trip: { record } }: Step): Outcome {
  const open = record.ListLocation.find(other => other !== stop && isOpen(other))
  if (open) return refuse(`Vui lòng rời điểm <b>${open.LocationName}</b> trước.`)
  stop.SortOrderReal = 1 + Math.max(0, ...record.ListLocation.map(({ SortOrderReal = 0 }) => SortOrderReal))
}

/** With the departure the goods of the stop count as loaded or delivered. A chosen yard becomes the last stop. */
function leave({ stop, lines, trip: { record }, action: { StandID } }: Step): Outcome {
  if (record.IsMobileTruckConfirmCODDeliveryPerOrder && isOwed(stop)) {
    return refuse('Vui lòng xác nhận COD <b>từng đơn hàng</b> trước khi rời điểm.', 'ErrorConfirmCODDeliveryPerOrder')
  }
  driveToYard(record, StandID)
  for (const line of lines) {
    if (stop.LocationType === stopKind.pickUp) {
      line.DITOGroupProductStatusID = lineStatus.picked
      line.DateFromLeave = now()
      if (stop.IsQuantityChanged) continue
      line.QuantityTranfer ||= line.QuantityPlan
      line.QuantityBBGN ||= line.QuantityTranfer
    }
    if (stop.LocationType === stopKind.delivery && !line.IsCancelDelivery) {
      line.DITOGroupProductStatusID = lineStatus.delivered
      // A quantity of 0 stays: none of it may have been delivered.
      line.QuantityBBGN ??= line.QuantityTranfer
    }
  }
}

/** From the arrival at a stop to the departure. */
export const steps: Rules = {
  locationcome: step([stopStatus.planned], stopStatus.arrived, 'DateCome', arrive),
  locationComeUndo: atStop(({ stop }) => {
    if (stop.DITOLocationStatusID !== stopStatus.arrived) return refuse('Chỉ hoàn tác được khi vừa vào điểm.')
    Object.assign(stop, { DITOLocationStatusID: stopStatus.planned, DateCome: null, SortOrderReal: 0 })
  }),
  locationloadingstart: step([stopStatus.arrived], stopStatus.loading, 'LoadingStart'),
  locationloadingend: step([stopStatus.loading], stopStatus.loaded, 'LoadingEnd'),
  locationleave: step([stopStatus.arrived, stopStatus.loading, stopStatus.loaded], stopStatus.left, 'DateLeave', leave),
  inputkmleave: atStop(({ stop, action }: AtStop<{ KMLeave?: number }>) => void (stop.KMLeave = action.KMLeave)),
  // A stop that was left out can be taken up again: the driver says himself that the trip is over.
  cancelLocation: atStop(({ stop, trip }) => {
    stop.DITOLocationStatusID = stopStatus.cancelled
    if (!hasStopsAhead(trip)) trip.record.IsCompletedMobile = true
  }),
  undoCancelLocation: atStop(({ stop, trip, lines }) => {
    if (stop.RedeliveryStatusID && !lines.length) return refuse('Hàng của điểm này đã được hẹn giao ở điểm khác.')
    Object.assign(stop, { DITOLocationStatusID: stopStatus.planned, DateCome: null, RedeliveryStatusID: undefined })
    // Goods that were refused here are to be delivered again.
    if (stop.LocationType === stopKind.delivery)
      for (const line of lines) Object.assign(line, { IsCancelDelivery: false, IsRedelivery: false, CancelTypeID: 0 })
    trip.record.IsCompletedMobile = false
  }),
  checkScanBD10: atStop(({ stop, trip }) => {
    const missing = trip.record.ListBD10?.filter(bag => bag.LocationToCode === stop.LocationCode && bag.StatusID === 1)
    if (missing?.length)
      return { OutputString1: `Còn <b>${missing.map(({ Code }) => Code).join(', ')}</b> chưa được quét.` }
  }),
  updateInspection: atStop(
    ({ stop, action }: AtStop<{ HubStatusID?: number }>) => void (stop.HubStatusID = action.HubStatusID),
  ),

  // Calls and toll stations, which change nothing in the trip.
  callCus: () => undefined,
  callSalesman: () => undefined,
  addstation: () => undefined,
}
