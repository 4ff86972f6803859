/*
 * Handles cash advances at a stop and the confirmation of deliveries order by order. An advance
 * goes from due to declared by `codAdvance`, then to approved by `approveAdvance`, which also
 * renews the trip's total. Its details are kept beside the stop in `advances`, while the status
 * stands on the stop itself. The other rules write to the goods lines of the stop, after checking
 * that the named orders or lines belong there.
 */
import type { DITOLocation } from '../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { advanceStatus, type CODAdvance } from '../../src/records/money.ts'
import { sum } from '../../src/services/values.ts'
import type { Trip } from '../data/distribution.ts'
import { countDelivered } from '../data/requests.ts'
import { atStop, lineStatus, now, refuse, stopStatus, type AtStop, type Rules } from './rules.ts'

type Advance = AtStop<{ ActionCODAdvance?: { AdvanceTypeID: number; CODDriver: number } }>

/**
 * Keyed by the stop object itself, not by its ID: a copied or replaced stop has no entry here, and
 * an entry doesn't keep its stop alive.
 */
const advances = new WeakMap<DITOLocation, CODAdvance & { AdvanceTypeID?: number }>()
export const advanceOf = (stop: DITOLocation) => advances.get(stop) ?? {}

/** The office has counted the cash that a driver advanced: `CODOperator` is what it found. */
export function approveAdvance(
  { record }: Trip,
  stop: DITOLocation,
  CODOperator = advanceOf(stop).CODDriver,
  ConfirmedBy = 'Lê Thị Hạnh',
) {
  // The old entry is spread first, so what the driver declared survives the approval. Without a
  // count passed in, the driver's own figure is taken as the counted one.
  advances.set(stop, { ...advanceOf(stop), ConfirmedBy, ConfirmedDate: now(), CODOperator })
  Object.assign(stop, { CODAdvanceStatusID: advanceStatus.approved, CODByOperator: CODOperator })
  // Must follow the assignment above, since the sum reads `CODByOperator` from the stops.
  record.TripCODByOperatorPriceTotal = sum(record.ListLocation, 'CODByOperator')
}

/** One tenant's drivers advance cash at a pick-up, and confirm each delivery by itself. */
export const meridox: Rules = {
  codAdvance: atStop(({ stop, lines, action: { ActionCODAdvance } }: Advance) => {
    // Declaring moves the status away from due, so a second declaration for the same stop is
    // refused here.
    if (stop.CODAdvanceStatusID !== advanceStatus.due || stop.DITOLocationStatusID !== stopStatus.arrived)
      return refuse('Điểm này không chờ <b>tạm ứng COD</b>.')
    if (!ActionCODAdvance?.AdvanceTypeID) return refuse('Vui lòng chọn <b>phương thức nộp</b>.')
    advances.set(stop, {
      ...ActionCODAdvance,
      CreatedDate: now(),
      CODPlan: sum(lines, 'CODTransfer'),
    })
    stop.CODAdvanceStatusID = advanceStatus.declared
  }),
  orderNote: atStop(({ lines, action: { OrderID, Note } }: AtStop<{ OrderID?: number; Note?: string }>) => {
    const orderLines = lines.filter(line => line.OrderID === OrderID)
    if (!orderLines.length) return refuse('Đơn hàng không thuộc điểm này.')
    for (const line of orderLines) line.CustomOrderNote = Note
  }),
  /** The delivered quantities of one order. */
  updateGroup: atStop(({ lines, action: { ListGroup = [] } }: AtStop<{ ListGroup?: DITOGroupProduct[] }>) => {
    const orderLines = new Map(lines.map(line => [line.ID, line]))
    // `every` is true for an empty list, hence the separate length check.
    if (!ListGroup.length || !ListGroup.every(({ ID }) => orderLines.has(ID)))
      return refuse('Hàng không thuộc điểm này.')
    // A missing quantity counts as -1 and is refused, while 0 is a valid delivery of nothing. The
    // whole list is checked before the first line is counted.
    if (!ListGroup.every(({ QuantityBBGN }) => (QuantityBBGN ?? -1) >= 0)) return refuse('Sản lượng giao không hợp lệ.')
    for (const { ID, QuantityBBGN } of ListGroup) countDelivered(orderLines.get(ID)!, QuantityBBGN)
  }),
  deliveryConfirm: atStop(({ lines, action: { ListID = [] } }) => {
    const orderLines = lines.filter(({ OrderID }) => ListID.includes(OrderID))
    // `some` is false for an empty list too, so a call that names no order of this stop ends here.
    if (!orderLines.some(({ HasUpload }) => HasUpload)) return refuse('Đơn hàng chưa có chứng từ.')
    for (const line of orderLines) line.DITOGroupProductStatusID = lineStatus.delivered
  }),
}
