import type { RequestedOrder } from '@/records/action-request'
import type { WriteOptions } from '@/services/api/write'
import { act } from '@/trips/actions'
import type { AtStop } from '../../trip/stop/stop-session'
import { askedOnce } from '../../trip/requests/asked-once'

interface Request extends WriteOptions {
  /** Further fields of the request. */
  request?: object
  /** Fields beside the request. */
  fields?: object
  /** The stop can't have a second open request. */
  isOnly?: boolean
}

/** Asks the dispatcher to allow something about orders of this stop. Undefined: the request did not go out, and the driver knows why. */
export function requestApproval(
  session: AtStop,
  TypeOfRequestID: number,
  ListOrder: RequestedOrder[],
  { request, fields, isOnly, ...how }: Request = {},
) {
  const { trip, stop } = session
  const ActionRequest = { TypeOfRequestID, ListOrder, ...request }
  const orders = ListOrder.map(({ ID }) => ID)
  const { body, once } = askedOnce(session, {
    kind: TypeOfRequestID,
    orders,
    sent: ActionRequest,
    fields: { ActionRequest, ...fields },
    isOnly,
  })
  return act(trip, 'actionRequest', body, { stop, ...how, once })
}

/** The fields of a returned goods line. Empty ones are left out. */
const returned = [
  'ID',
  'OrderID',
  'GroupOfProductID',
  'ProductID',
  'ProductCode',
  'ProductName',
  'Quantity',
  'PackingID',
  'PackingName',
  'LocationToID',
  'LocationToName',
  'IsReturnLocation',
  'QuantityReturn',
  'QuantityBBGN',
  'QuantityTranfer',
  'ReasonDeliveryID',
  'ReasonDeliveryNote',
] as const
type ReturnEntry = { [Field in (typeof returned)[number]]?: unknown }

export const returnEntry = (line: ReturnEntry): ReturnEntry =>
  Object.fromEntries(returned.map(field => [field, line[field]]))

/** Asks for the return of goods of one order. */
export const requestReturn = (session: AtStop, kind: number, order: RequestedOrder, lines: ReturnEntry[]) =>
  requestApproval(session, kind, [{ ...order, ListGroupProduct: lines.map(returnEntry) }], {
    done: 'Gửi đề nghị thành công !!!',
    codeRefuses: true,
  })
