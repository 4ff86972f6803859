import { chooseRow } from '@/flows/ask'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { act } from '@/trips/actions'
import { hasPosition } from '@/trips/actions'
import { runOf } from '../failures/close-stop'
import { atStop } from '../../../trip/stop/made-at-stop'
import { actOnOrders } from '../order-actions'
import { atDistance } from '../../../trip/stop/guard-kit'
import type { AtStop } from '../../../trip/stop/stop-session'
import type { StopOrder } from '../../../trip/orders/stop-orders'
import { closeOrder } from './close-order'
import type { OwnEnding } from './endings'
import ShellsPopup from './shells.popup.vue'

/**
 * `StatusPackageReturnID` of empties that the driver has still to collect, with the status once he has them: they then
 * go to the distribution centre (5), or back to their hub (3).
 */
const collected: Record<number, number | undefined> = { 0: 5, 1: 5, 2: 3 }
const shellsOf = ({ StatusPackageReturnID }: StopOrder) => StatusPackageReturnID ?? 0

/** One tenant's drivers have to be at the customer's when they take the money. */
const isAtCustomer = (order: StopOrder) =>
  atDistance({
    checked: ({ tenant, trip }) =>
      tenant.IsKWF &&
      trip.IsMobileTruckConstraintGPSMobileOnLeavingDelivery &&
      trip.IsMobileTruckConfirmCODDelivery &&
      order.RoutePrice > 0,
    fits: (metres, { stop, trip }) => !!(stop.Lat || stop.Lng) && metres <= (trip.GPSTruckKMOut ?? 0) * 1000,
    text: 'GPS mobile phải nằm trong bán kính điểm để có thể xác nhận thu tiền, giao hàng!',
    short: true,
  })

/** Delivers an order. The driver first collects its empties, then photographs its papers. */
export async function confirmDelivery7pkView2(session: AtStop, order: StopOrder, own?: OwnEnding) {
  if ((await isAtCustomer(order)(runOf(session))) !== 'next') return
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
) {
  const accepted = (_: object, isAsSent: boolean) =>
    isAsSent &&
    void (session.lines = session.lines.map(line => (line.OrderID === OrderID ? { ...line, ...marks } : line)))
  const isChanged = (line: DITOGroupProduct) =>
    Object.entries(marks).every(([field, value]) => line[field as keyof DITOGroupProduct] === value)
  const once = {
    subject: `${action} of ${OrderID}`,
    find: atStop(session, ({ lines }) => lines.some(line => line.OrderID === OrderID && isChanged(line))),
  }
  return (
    hasPosition(session.trip) &&
    !!(await actOnOrders(session, action, [{ OrderID }], { OrderID, ...fields }, { done: undefined, accepted, once }))
  )
}

const askForShells = (session: AtStop, order: StopOrder) =>
  dialogService.popup({
    body: ShellsPopup,
    popupdata: order,
    buttons: [
      { text: 'Quay lại' },
      {
        text: 'Đã thu đủ vỏ',
        main: true,
        onTap: () =>
          changeOrder(
            session,
            order,
            'confirmCollectShell',
            { ActionNote: 'Xác nhận thu vỏ' },
            { StatusPackageReturnID: collected[shellsOf(order)] },
          ),
      },
    ],
  }).closed

interface PaymentMethod {
  ID: number
  Value: string
}

export async function changePaymentMethod(session: AtStop, order: StopOrder) {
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
      if (ID === order.TypeOfPaymentID) return dialogService.deny('Vui lòng chọn hình thức thanh toán khác ban đầu.')
      return changeOrder(
        session,
        order,
        'changePaymentMethod',
        { InputInt1: ID },
        { TypeOfPaymentID: ID, TypeOfPaymentName: Value },
      )
    },
  })
}
