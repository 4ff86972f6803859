/*
 * Builds the texts of the trip board from the trip's records, without changing them. A stop passes
 * through the general `boardStop`, which gets `notes` and `details` to make its lines, and then
 * receives the tenant's own kind. The facts and counters in the head are worked out from the goods
 * lines of the whole trip, so the same order may stand in several lines and has to be counted
 * once.
 */
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { advanceStatus } from '@/records/money'
import { grouped } from '@/services/numbers'
import { distinct, distinctByField, sum, when } from '@/services/values'
import { dockTexts, stopTime } from '@/trips/cards/times'
import type { StopLine, StopRow } from '@/trips/cards/stop-row'
import { boardStop, notes, type BoardStop, type BoardView } from '@/trips/cards/board-stop'
import { linesOf } from './orders'

/**
 * A stop without a status counts as 0, and a status beyond approved still passes.
 */
const isApproved = ({ CODAdvanceStatusID }: DITOLocation) => (CODAdvanceStatusID ?? 0) >= advanceStatus.approved

function kindOf({ LocationType, IsStockToReturn, DITOLocationStatusID: status }: DITOLocation): StopRow['kind'] {
  const names: Record<number, string> = {
    [stopKind.stand]: 'Bãi kết thúc',
    [stopKind.pickUp]: 'Nhận hàng',
    [stopKind.delivery]: IsStockToReturn ? 'Giao hàng - trả về' : 'Giao hàng',
  }
  // A type without a name here, such as a hub, gives undefined, and its row then has no kind.
  const text = names[LocationType]
  return text
    ? {
        text,
        strong: status === stopStatus.cancelled || status >= stopStatus.loaded,
        warning: LocationType === stopKind.delivery && IsStockToReturn,
      }
    : undefined
}

function details(stop: DITOLocation, { trip, settings }: BoardView): StopLine[] {
  const lines = linesOf(trip, stop)
  // Lines of the orders 1, 1 and 2 make 2 orders. A stop that is neither a delivery nor a pick-up,
  // such as a yard, keeps the label with nothing after it.
  const orders = stop.LocationType === stopKind.delivery ? distinct(lines.map(({ OrderID }) => OrderID)).length : ''
  const dock = settings.IsMobileTruckIsShowDockInfo ? dockTexts(stop.DockGet) : []
  return [
    { text: stopTime(stop, trip, settings), isTime: true },
    ...when(isApproved(stop), { text: `COD đã tạm ứng (VNĐ): ${grouped(stop.CODByOperator)}` }),
    ...when(
      stop.LocationType !== stopKind.pickUp,
      { text: `Số đơn hàng: ${orders}` },
      { text: `Ghi chú: ${stop.OpsNote ?? ''}` },
    ),
    ...dock.map(text => ({ text })),
    ...when(trip.IsMobileOwner, {
      text: `Tấn / Khối / SL: ${sum(lines, 'Ton').toFixed(2)} / ${sum(lines, 'CBM').toFixed(2)} / ${grouped(sum(lines, 'Quantity'))}`,
    }),
  ]
}

export const meridoxStop = (stop: DITOLocation, view: BoardView): BoardStop => ({
  ...boardStop(stop, view, [notes, details]),
  kind: kindOf(stop),
})

/**
 * The cash of all orders of a trip, by their lines. Orders that can't be changed any more count with the planned
 * amount.
 */
function cashOf({ ListGroupProduct: lines }: DITOMaster): number {
  // `RoutePrice` belongs to the order and is added once, however many lines the order has, while
  // `CODPlan` is added line by line. A locked line with a price of 700 and open lines with 20 and
  // 3 make 723.
  const fixed = distinctByField(lines, 'OrderID').filter(({ IsDisabledEdit }) => IsDisabledEdit)
  return (
    sum(
      lines.filter(({ IsDisabledEdit }) => !IsDisabledEdit),
      'CODPlan',
    ) + sum(fixed, 'RoutePrice')
  )
}

/**
 * Pairs of label and text, in the order shown. A missing value leaves the label with an empty
 * text, whereas the pairs inside `when` vanish altogether, such as the cash when it is 0.
 */
export function tripFacts({ trip, settings }: Pick<BoardView, 'trip' | 'settings'>): [string, string][] {
  const cash = cashOf(trip)
  return [
    ['Mã chuyến', trip.Code],
    ['Xe', trip.VehicleRegNo ?? ''],
    ...when<[string, string]>(settings.IsMobileTripLoadByCATDriver, ['Nhà vận tải', trip.VendorShortName ?? '']),
    ['Tài xế', trip.DriverName1 ?? ''],
    ['Số điện thoại', trip.DriverTel1 ?? ''],
    ...when<[string, string]>(trip.TripApprovedBy, ['Người tạo chuyến', trip.TripApprovedBy ?? '']),
    ...when<[string, string]>(trip.ListLocation.some(isApproved), [
      'Tổng COD đã tạm ứng (VNĐ)',
      grouped(trip.TripCODByOperatorPriceTotal),
    ]),
    ['Ghi chú chuyến', trip.Note ?? ''],
    ...when<[string, string]>(cash > 0, ['COD (VNĐ)', grouped(cash, 0)]),
  ]
}

/**
 * Pairs of figure and label. Weights are kept in tons, so 1.5 becomes 1500 for the kilograms.
 */
export const tripCounters = ({
  ListLocation: stops,
  ListGroupProduct: lines,
}: DITOMaster): [string | number, string][] => [
  [stops.filter(({ LocationType }) => LocationType === stopKind.delivery).length, 'Điểm giao'],
  [distinct(lines.map(({ OrderID }) => OrderID)).length, 'Đơn hàng'],
  [grouped(sum(lines, 'Ton') * 1000, 2), 'Kg'],
  [0, 'PXK CCDC'],
]
