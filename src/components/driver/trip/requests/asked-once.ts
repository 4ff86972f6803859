import { requestStatus, type ActionRequest } from '@/records/action-request'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import type { Once } from '@/services/api/once'
import { toDate } from '@/services/dates'
import type { ActOptions } from '@/trips/actions'
import { madeIn } from '@/trips/made'
import { placeOf, type Place } from '../stop/beside-stop'

/** The dispatcher is asked once: after a lost answer the list of requests tells what has reached him. */

/** Loads requests. Rejects if the server refuses. */
export async function rowsOf(url: string, data: object): Promise<ActionRequest[]> {
  const rows = await apiService.call<(ActionRequest[] & ServerReply) | null | undefined>({ url, data })
  if (rows?.Error) throw new Failure({ ErrorMessage: rows.Error })
  return Array.isArray(rows) ? rows : []
}

export const requestsAt = (place: Place) => rowsOf(apiService.url.DOD.Distribution_ActionRequest_List, placeOf(place))

export const subjectOf = ({ stop }: Place, orders: number[]) =>
  orders.map(order => `request for ${order} at ${stop.ID}`)

/** Clocks of phones and servers differ a little. */
const tolerance = 120_000

/**
 * Finds a request of this kind about these orders. An approved one only counts if it is new: it may be from before.
 * After any other end the driver may ask again.
 */
export function askedOnce(place: Place, kind: number, orders: number[], sent: object): ActOptions['once'] {
  const since = Date.now() - tolerance
  const isThisRequest = ({ TypeOfRequestID, StatusID, ListOrderID, CreatedDate }: ActionRequest) =>
    TypeOfRequestID === kind &&
    orders.every(order => ListOrderID?.includes(order)) &&
    (StatusID < requestStatus.approved ||
      (StatusID === requestStatus.approved && (toDate(CreatedDate)?.getTime() ?? 0) > since))
  return {
    subject: subjectOf(place, orders),
    sent,
    find: madeIn(
      () => requestsAt(place),
      rows => rows.some(isThisRequest),
    ),
  }
}

/** Keeps requests from being withdrawn twice. `load` lists them. */
export const withdrawnOnce = (load: () => Promise<ActionRequest[]>, ids: number[]): Once<ServerReply> => ({
  subject: ids.map(id => `withdrawal of ${id}`),
  sent: ids,
  find: madeIn(load, rows =>
    ids.every(id => rows.some(({ ID, StatusID }) => ID === id && StatusID === requestStatus.withdrawn)),
  ),
})
