import type { CollectedMoney, OrderPayment } from '@/records/money'
import type { ActOptions } from '@/trips/actions'
import { atStop } from '../../../trip/stop/made-at-stop'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isPlain, ofCash, ofFreight, paymentsAt, said, standing } from './payments'

/** Keeps money from being booked twice: after a lost answer the stop tells whether it has been booked. */

type Kind = 'cash' | 'freight'

const subjectOf = ({ stop }: AtStop, kind: Kind, { OrderID }: OrderPayment) => `${kind} of ${OrderID} at ${stop.ID}`

const statusOf = (session: AtStop, kind: Kind) =>
  (isPlain(session) ? { cash: ofCash, freight: ofFreight }[kind] : standing).statusOf

/** Finds the answer about one order. If no price was sent, any price will do. */
export function saidOnce(session: AtStop, kind: Kind, payment: OrderPayment, sent: CollectedMoney): ActOptions['once'] {
  const isSaid = (now: OrderPayment) =>
    now.OrderID === payment.OrderID &&
    statusOf(session, kind)(now) === sent.StatusID &&
    (sent.Price === undefined || !now.DataCOD || (now.DataCOD.Price ?? 0) === sent.Price)
  return {
    subject: subjectOf(session, kind, payment),
    sent,
    find: atStop(session, ({ stop }) => stop?.ListPaymentDirect?.some(isSaid)),
  }
}

/** Finds the answer that the money of all orders was collected, by the orders that had not been answered before. */
export function allSaidOnce(session: AtStop, sent: object): ActOptions['once'] {
  const status = statusOf(session, 'cash')
  const open = new Set(paymentsAt(session).flatMap(payment => (status(payment) ? [] : payment.OrderID)))
  return {
    subject: `all cash at ${session.stop.ID}`,
    covers: paymentsAt(session).map(payment => subjectOf(session, 'cash', payment)),
    sent,
    find: atStop(session, ({ stop }) =>
      stop?.ListPaymentDirect?.every(now => !open.has(now.OrderID) || status(now) === said.collected),
    ),
  }
}
