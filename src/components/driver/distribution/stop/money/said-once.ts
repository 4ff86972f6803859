import type { CollectedMoney, OrderPayment } from '@/records/money'
import type { ActOptions } from '@/trips/actions'
import { changedAtStop } from '../../../trip/stop/made-at-stop'
import type { AtStop } from '../../../trip/stop/stop-session'
import { isPlain, ofCash, ofFreight, paymentsAt, said, standing } from './payments'

/** Keeps money from being booked twice: after a lost answer the stop tells whether it has been booked. */

type Kind = 'cash' | 'freight'

const subjectOf = ({ stop }: AtStop, kind: Kind, { OrderID }: OrderPayment) => `${kind} of ${OrderID} at ${stop.ID}`

const statusOf = (session: AtStop, kind: Kind) =>
  (isPlain(session) ? { cash: ofCash, freight: ofFreight }[kind] : standing).statusOf

/** For the answer about one order. If no price was sent, any price will do. */
export function saidOnce(session: AtStop, kind: Kind, payment: OrderPayment, sent: CollectedMoney): ActOptions['once'] {
  const status = statusOf(session, kind)
  return {
    subject: subjectOf(session, kind, payment),
    sent,
    find: changedAtStop(session, {
      part({ stop }) {
        const now = stop?.ListPaymentDirect?.find(({ OrderID }) => OrderID === payment.OrderID)
        return { status: now && status(now), price: now?.DataCOD?.Price }
      },
      isMade: now =>
        now.status === sent.StatusID && (sent.Price === undefined || (now.price ?? sent.Price) === sent.Price),
    }),
  }
}

/** For the answer that the money of all orders was collected. What was said of single orders before may stay. */
export function allSaidOnce(session: AtStop, sent: object): ActOptions['once'] {
  const status = statusOf(session, 'cash')
  return {
    subject: `all cash at ${session.stop.ID}`,
    covers: paymentsAt(session).map(payment => subjectOf(session, 'cash', payment)),
    sent,
    find: changedAtStop(session, {
      part: ({ stop }) => stop?.ListPaymentDirect?.map(payment => [payment.OrderID, status(payment)]) ?? [],
      isMade: (now, before) =>
        now.length === before.length &&
        now.every(([, answer], i) => answer === said.collected || (!!answer && answer === before[i][1])),
    }),
  }
}
