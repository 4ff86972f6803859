/*
 * Delivers one order of a stop and changes how it is paid. A delivery passes up to three gates in
 * turn, the distance to the customer, the return of the empties and the closing of the order, and
 * stops at the first that does not let it through. Collecting empties and changing the payment
 * both post through `changeOrder`, which writes the new values into `session.lines` once the post
 * is accepted, so that the stop need not be loaded again.
 */
import { chooseRow } from '@/flows/ask'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { hasPosition, type act, type ActOptions } from '@/trips/actions'
import { actOnOrders } from '../order-actions'
import { atDistance } from '../../../trip/stop/guard-kit'
import { changedAtStop } from '../../../trip/stop/made-at-stop'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { runOf } from '../../../trip/stop/take-step'
import type { StopOrder } from '../../../trip/orders/stop-orders'
import { closeOrder } from './close-order'
import type { OwnEnding } from './endings'
import ShellsPopup from './shells.popup.vue'

/**
 * `StatusPackageReturnID` of empties that the driver has still to collect, with the status once he has them: they then
 * go to the distribution centre (5), or back to their hub (3).
 */
const collected: Record<number, number | undefined> = { 0: 5, 1: 5, 2: 3 }
/**
 * A line without a status counts as 0, so its empties are still to be collected.
 */
const shellsOf = ({ StatusPackageReturnID }: Pick<DITOGroupProduct, 'StatusPackageReturnID'>) =>
  StatusPackageReturnID ?? 0

/** One tenant's drivers have to be at the customer's when they take the money. */
const isAtCustomer = (order: StopOrder) =>
  atDistance({
    // The distance matters only if all four hold; an order with nothing to pay is exempt.
    checked: ({ tenant, trip }) =>
      tenant.IsKWF &&
      trip.IsMobileTruckConstraintGPSMobileOnLeavingDelivery &&
      trip.IsMobileTruckConfirmCODDelivery &&
      order.RoutePrice > 0,
    // The radius is in kilometres, the distance in metres: 0.5 allows up to 500 metres. Without a
    // radius only 0 metres fits, and a stop without coordinates does not fit at any distance.
    fits: (metres, { stop, trip }) => !!(stop.Lat || stop.Lng) && metres <= (trip.GPSTruckKMOut ?? 0) * 1000,
    text: 'GPS mobile phải nằm trong bán kính điểm để có thể xác nhận thu tiền, giao hàng!',
    short: true,
  })

/** Delivers an order. The driver first collects its empties, then photographs its papers. */
export async function confirmDelivery7pkView2(session: AtStop, order: StopOrder, own?: OwnEnding) {
  if ((await isAtCustomer(order)(runOf(session))) !== 'next') return
  // Statuses 3 and 5 have no entry in `collected`, so a driver who comes back after collecting the
  // empties is not asked again.
  if (order.IsPackageReturn && collected[shellsOf(order)] && !(await askForShells(session, order))) return
  await closeOrder({ session, order, ending: 'deliver', own })
}

/** Posts a change to one order, and shows it in the order's goods lines. */
async function changeOrder(
  session: AtStop,
  { OrderID }: StopOrder,
  action: Parameters<typeof act>[1],
  fields: object,
  marks: Partial<DITOGroupProduct>,
  how?: ActOptions,
) {
  // Builds a new array with new line objects instead of changing the old ones, and marks each line
  // of the order.
  const accepted = () =>
    void (session.lines = session.lines.map(line => (line.OrderID === OrderID ? { ...line, ...marks } : line)))
  // False if there is no position or the post fails. `how` comes last, so a caller can replace the
  // defaults.
  return (
    hasPosition(session.trip) &&
    !!(await actOnOrders(session, action, [{ OrderID }], fields, { done: undefined, accepted, ...how }))
  )
}

function askForShells(session: AtStop, order: StopOrder) {
  const { OrderID } = order
  // A second post would take the empties a step further.
  const shells = ({ lines }: Pick<AtStop, 'lines'>) =>
    lines.filter(line => line.OrderID === OrderID && line.IsPackageReturn).map(shellsOf)
  // Made before the popup opens, so the post is tied to the statuses the driver had in view when
  // he was asked.
  const body = ifAsSeen(session, shells, { OrderID, ActionNote: 'Xác nhận thu vỏ' }, 'đơn hàng')
  // Taken from the order's status: 0 or 1 becomes 5, and 2 becomes 3.
  const marks = { StatusPackageReturnID: collected[shellsOf(order)] }
  // The change counts as made when no line has a status left to collect: 5 and 5 will do, 5 and 1
  // will not.
  const find = changedAtStop(session, { part: shells, isMade: now => !now.some(status => collected[status]) })
  const once = { subject: `shells of ${OrderID}`, sent: null, find }
  const collect = () => changeOrder(session, order, 'confirmCollectShell', body, marks, { once })
  return dialogService.popup({
    body: ShellsPopup,
    popupdata: order,
    buttons: [{ text: 'Quay lại' }, { text: 'Đã thu đủ vỏ', main: true, onTap: collect }],
  }).closed
}

interface PaymentMethod {
  ID: number
  Value: string
}

export async function changePaymentMethod(session: AtStop, order: StopOrder) {
  // Undefined ends it here, while null still opens the choice, with no rows.
  const rows = await read<PaymentMethod[]>(apiService.url.DOD.App_TypeOfPayment_List, {})
  if (rows === undefined) return
  await chooseRow({
    title: 'Đổi hình thức thanh toán',
    heading: `Đơn hàng:  ${order.OrderCode}\nChọn hình thức thanh toán *`,
    rows: rows ?? [],
    lines: ({ Value }) => [Value],
    selected: rows?.find(({ ID }) => ID === order.TypeOfPaymentID),
    close: 'Hủy',
    agree: 'Lưu',
    none: 'Vui lòng chọn hình thức thanh toán.',
    async save({ ID, Value }) {
      // Choosing the present method again posts nothing.
      if (ID === order.TypeOfPaymentID) return dialogService.deny('Vui lòng chọn hình thức thanh toán khác ban đầu.')
      return changeOrder(
        session,
        order,
        'changePaymentMethod',
        { OrderID: order.OrderID, InputInt1: ID },
        { TypeOfPaymentID: ID, TypeOfPaymentName: Value },
      )
    },
  })
}
