/*
 * Decides which buttons the page of a stop offers and what they start. Rules are functions of the
 * session, joined with `all` and `not`; a place has a rule of its own and so have its controls. At
 * a pick-up the buttons after the arrival hang on the approved advance, at a delivery they are
 * split between the tabs. The tables are put together at the end: the general places are emptied
 * first and the tenant's own laid over them, so a place that nobody names here stays hidden.
 */
import { requestKind } from '@/records/action-request'
import { stopStatus } from '@/records/distribution'
import { goState } from '@/services/navigation'
import { openStopCosts } from '../stop/open-stop-costs'
import { ordersAt } from '../../trip/orders/order-work'
import { hasOutcome, hasRequest } from '../../trip/orders/stop-orders'
import { taskOf, type Control, type ControlPlace, type Rule } from '../../trip/stop/controls'
import type { DeliveryPlace } from '../../trip/stop/delivery-tasks'
import { isDelivery, isPickUp, isReturnStand, needsCheckSO, statusOf } from '../../trip/stop/stop-facts'
import type { AtStop, Delivery } from '../../trip/stop/stop-session'
import { takeStep } from '../../trip/stop/take-step'
import { unlessLate } from '../stop/arrival'
import { all, checksSO, controls as general, is, named, not } from '../stop/controls'
import { isAdvanceApproved, mayCome } from './advance/advance'
import { ordersFor, type OrderRequest } from './goods/order-edits'
import { allowsRequest } from './orders'
import { checkLocationLeave, listPODPickup } from './tasks'

const task = taskOf<Delivery>()

const arrive = (session: AtStop) => takeStep(session, 'locationcome')
const leave = (session: AtStop) => takeStep(session, 'locationleave')

/** True if no code has to be scanned at the stock. */
const isPlain: Rule = ({ stop }) => !stop.ScheduleRun
/**
 * The driver has arrived and the advance is approved. Departure, checking and photos at a pick-up
 * build on this, so none of them is offered at an arrived stop while the approval is outstanding.
 */
const isLoading = all(isPickUp, is(stopStatus.arrived), isAdvanceApproved)
/**
 * Without a chosen tab the first one counts as open, so the steps appear at once. `isGoods` has no
 * such default and waits for the tab to be picked.
 */
const isPlace: Rule = session => isDelivery(session) && (session.work.tab ?? 'place') === 'place'
const isGoods: Rule = session => isDelivery(session) && session.work.tab === 'goods'
/** A yard where the trip starts, or where goods are set down. */
const isYardOnTheWay = all(not(isPickUp), not(isDelivery), not(isReturnStand))

/** Whether the delivery can be postponed: all orders allow it, or no order has a request or an outcome yet. */
function mayPostpone(session: AtStop): boolean {
  // Two orders of which one refuses 'Redelivery' can still be postponed while both are untouched;
  // once either has a request or an outcome they can't. A stop without orders passes, since
  // `every` is true for an empty list.
  const orders = ordersAt(session)
  return (
    orders.every(order => allowsRequest(order, 'Redelivery')) ||
    !orders.some(order => hasOutcome(order) || hasRequest(order))
  )
}

/**
 * The last order that has any `ActionConfigs` decides for the whole stop; earlier ones are not
 * asked. If none has them the result is undefined, which hides the button.
 */
const returnsDifference: Rule = session =>
  ordersAt(session)
    .findLast(({ ActionConfigs }) => ActionConfigs)
    ?.ActionConfigs?.includes('ReturnDifference')

/**
 * A button for a request to the dispatcher. It waits while a figure is being typed, and needs an order for the request.
 */
const request = (
  label: string,
  kind: OrderRequest,
  shown: Rule = ({ stop }) => !stop.IsStockToReturn,
): Control<Delivery> => ({
  label,
  shown,
  run: task('goToSendRequest', kind),
  // Cancelling has a limit of its own: it ends once the status is beyond loading. The other
  // requests depend on the typing and on `ordersFor`, where an empty list gives 0 and so disables
  // the button.
  enabled: session =>
    !session.work.isTyping &&
    (kind !== requestKind.cancelDelivery || statusOf(session) <= stopStatus.loading) &&
    ordersFor(session, kind).length,
})

/**
 * Each button has its own flag that switches it off, so a trip without these flags shows both. The
 * tenant's flag hides the whole place.
 */
const fees: ControlPlace = {
  shown: ({ tenant }) => !tenant.Is7pk,
  controls: [
    {
      label: 'XEM PHÍ TRẠM',
      shown: ({ trip }) => !trip.IsMobileTruckDisableStation,
      run: ({ trip }) => goState('distribution_station', { ID: trip.ID }),
    },
    { label: 'NHẬP PHÍ PHÁT SINH', shown: ({ trip }) => !trip.IsMobileTruckDisableTrouble, run: openStopCosts },
  ],
}

const ownControls: Partial<Record<DeliveryPlace, ControlPlace>> = {
  photos: {
    shown: isPickUp,
    controls: [
      {
        label: 'XEM HÌNH ẢNH NHẬN HÀNG',
        shown: all(
          s => isLoading(s) || (statusOf(s) === stopStatus.left && isAdvanceApproved(s)),
          not(checksSO),
          isPlain,
        ),
        run: listPODPickup,
      },
    ],
  },
  steps: {
    // The place itself is open at any stop, because its controls serve pick-ups, deliveries and
    // yards, and each brings the rule for its kind and status.
    shown: () => true,
    controls: [
      { label: named('locationcome', 'VÀO ĐIỂM'), shown: all(isPickUp, is(stopStatus.planned), mayCome), run: arrive },
      { label: 'Kiểm tra nhận hàng', shown: all(isLoading, checksSO), run: task('driverCheckSO') },
      { label: 'RỜI ĐIỂM', shown: all(isLoading, not(checksSO), isPlain), run: checkLocationLeave },
      {
        label: 'RỜI ĐIỂM',
        shown: all(isLoading, needsCheckSO, ({ stop }) => stop.DockStatusID === 1),
        run: task('confirmDriverCheckSO'),
      },
      {
        label: named('locationcome', 'VÀO ĐIỂM'),
        shown: all(isPlace, is(stopStatus.planned)),
        run: unlessLate(arrive),
      },
      { label: named('locationleave', 'RỜI ĐIỂM'), shown: all(isPlace, is(stopStatus.arrived)), run: leave },
      {
        label: 'Hẹn Giao',
        shown: all(isPlace, s => is(stopStatus.planned)(s) || is(stopStatus.arrived)(s)),
        enabled: mayPostpone,
        run: task('goToSendRequestReDelivery'),
      },
      // Without these buttons a trip that leads to a yard could not be completed.
      { label: 'VỀ BÃI', shown: all(isReturnStand, is(stopStatus.planned)), run: arrive },
      { label: named('locationcome', 'VÀO ĐIỂM'), shown: all(isYardOnTheWay, is(stopStatus.planned)), run: arrive },
      { label: named('locationleave', 'RỜI ĐIỂM'), shown: all(isYardOnTheWay, is(stopStatus.arrived)), run: leave },
    ],
  },
  /** The requests to the dispatcher. */
  actions: {
    shown: isGoods,
    controls: [
      request('Giao 1 phần', requestKind.partialDelivery),
      request('Hủy giao', requestKind.cancelDelivery),
      request('Giao 1 phần và chênh lệch COD', requestKind.partialDeliveryAndCOD),
      request('Chênh lệch COD', requestKind.adjustCOD),
      request(
        'Trả về chênh lệch',
        requestKind.returnDifference,
        session => session.stop.IsStockToReturn && returnsDifference(session),
      ),
    ],
  },
}

/**
 * Stands in for a general place that this tenant doesn't use.
 */
const nothing: ControlPlace = { shown: () => false, controls: [] }
/**
 * The keys are taken from the general table, so a place added there is hidden here until it gets
 * an entry of its own. `foot` must come after the spread, or the emptied place would win.
 */
const onlyFees = {
  ...(Object.fromEntries(Object.keys(general).map(place => [place, nothing])) as typeof general),
  foot: fees,
}
/**
 * Own places replace the emptied ones as a whole. They name no `foot`, so the fees remain.
 */
export const controls = { ...onlyFees, ...ownControls }
/**
 * The voucher gets the fees and none of the steps, photos or requests.
 */
export const voucherControls = onlyFees
