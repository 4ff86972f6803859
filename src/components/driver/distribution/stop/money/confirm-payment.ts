import { askText } from '@/flows/ask'
import type { OrderPayment } from '@/records/money'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { actOnOrders } from '../order-actions'
import { askPayment, type IfOwed, type PaymentForm } from './ask-payment'
import type { CODItem } from './cod-item'
import { dueAt, noteMoney, said } from './payments'
import { saidOnce } from './said-once'

interface Collected extends Pick<PaymentForm, 'proof'> {
  item: CODItem
  /** How it is paid where the form doesn't ask. */
  type?: number | null
}

const kindOf = { confirmpaymentcod: 'cash', confirmpaymentorder: 'freight', confirmnopaymentorder: 'freight' } as const

const dueOf = (session: AtStop, payment: OrderPayment) =>
  dueAt(session).filter(({ OrderID }) => OrderID === payment.OrderID)

/** Confirms that the driver has got the money of an order. True: the server has accepted. */
export async function confirmCollected(
  session: AtStop,
  action: 'confirmpaymentorder' | 'confirmpaymentcod',
  payment: OrderPayment,
  { item, type, proof }: Collected,
) {
  const save = (CODItem: CODItem, ifOwed: IfOwed) => {
    const chosen = chosenIn(CODItem, type)
    const { StatusID, Price, Note } = CODItem
    return actOnOrders(
      session,
      action,
      [payment],
      ifOwed(() => ({ OrderID: payment.OrderID, CODItem, ...chosen })),
      {
        accepted: (_, isAsSent) => isAsSent && noteMoney(session, payment, CODItem),
        once: saidOnce(session, kindOf[action], payment, { StatusID, Price, Note, ...chosen }),
      },
    )
  }
  return !!(await askPayment(session, { item, owed: now => dueOf(now, payment), proof, save }))
}

/** The form's choices, as fields beside the record. */
export const chosenIn = ({ paymentTypeID, customerBankingID }: CODItem, type?: number | null) => ({
  InputInt1: paymentTypeID ?? type ?? undefined,
  CustomerBankingID: customerBankingID,
})

interface NotCollected {
  title: string
  label?: string
  /** Further fields of the post. */
  fields?: (Note: string) => object
}

/** Confirms that the driver has not got the money of an order; he may say why. True: the server has accepted. */
export async function confirmNotCollected(
  session: AtStop,
  action: 'confirmnopaymentorder' | 'confirmpaymentcod',
  payment: OrderPayment,
  { title, label, fields }: NotCollected,
) {
  const save = (Note: string) => {
    const CODItem = { Note, Price: 0, StatusID: said.notCollected }
    const given = { OrderID: payment.OrderID, CODItem, ...fields?.(Note) }
    const body = ifAsSeen(session, now => dueOf(now, payment)[0], given, 'đơn hàng')
    return actOnOrders(session, action, [payment], body, {
      accepted: (_, isAsSent) => isAsSent && noteMoney(session, payment, CODItem),
      once: saidOnce(session, kindOf[action], payment, CODItem),
    })
  }
  return (await askText({ title, label, agree: 'Lưu', save })) !== undefined
}
