import { requestStatus, type ActionRequest } from '@/records/action-request'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import type { WriteOptions } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import { fromNow, ifOffered } from '@/trips/if-offered'
import { addedTo } from '@/trips/made'
import { isOpenRequest, placeOf, type Place } from '../stop/beside-stop'

/** Loads requests. Rejects if the server refuses. */
export async function rowsOf(url: string, data: object): Promise<ActionRequest[]> {
  const rows = await apiService.call<(ActionRequest[] & ServerReply) | null | undefined>({ url, data })
  if (rows?.Error) throw new Failure({ ErrorMessage: rows.Error })
  return Array.isArray(rows) ? rows : []
}

export const requestsAt = (place: Place) => rowsOf(apiService.url.DOD.Distribution_ActionRequest_List, placeOf(place))

export const isUndecided = ({ StatusID }: ActionRequest) => StatusID < requestStatus.approved

interface Question {
  kind: number
  /** Empty for a request about the stop as a whole: its row names no orders. */
  orders: number[]
  /** What is asked. */
  sent: object
  fields: object
  /** The stop can't have a second open request. */
  isOnly?: boolean
}

/**
 * The body and the options of a request to the dispatcher. He is asked once: after a lost answer the stop's list of
 * requests, which is also read just before the post, tells whether this one has reached him.
 */
export function askedOnce(place: Place, { kind, orders, sent, fields, isOnly }: Question) {
  const load = () => requestsAt(place)
  const isThis = ({ TypeOfRequestID, ListOrderID }: ActionRequest) =>
    TypeOfRequestID === kind && orders.every(order => ListOrderID?.includes(order))
  function ifOnly(rows: ActionRequest[]) {
    if (!rows.some(isOpenRequest)) return fields
    dialogService.deny('Điểm này có đề nghị đang chờ xử lý.')
    throw alreadyTold
  }
  const { fields: body, once } = fromNow({
    load,
    sent,
    fields: isOnly ? ifOnly : fields,
    find: before => addedTo({ load, before, sent: [sent], by: isThis }),
  })
  const subjects = orders.length ? orders.map(order => `for ${order}`) : ['']
  return { body, once: { subject: subjects.map(about => `request ${kind} ${about} at ${place.stop.ID}`), ...once } }
}

/** The requests among these that can still be withdrawn. One whose order has moved on is listed at another stop. */
export const stillOpen = (rows: ActionRequest[] = [], ids: number[]) =>
  ids.filter(id => !rows.some(row => row.ID === id && !isUndecided(row)))

/** The same as the body of the post that withdraws them. */
export const withdrawn = (
  load: () => Promise<ActionRequest[] | undefined>,
  ids: number[],
  fields: (ids: number[]) => object,
) =>
  ifOffered(async () => {
    const open = stillOpen(await load(), ids)
    return open.length > 0 && fields(open)
  }, 'đề nghị')

/** Withdraws a request, unless the dispatcher has decided. The server of one tenant lists none. */
export const withdraw = (
  place: Place,
  ID: number,
  how: WriteOptions<ServerReply>,
  load = () => requestsAt(place).catch(() => undefined),
) =>
  act(
    place.trip,
    'cancelActionRequest',
    withdrawn(load, [ID], () => ({ ID })),
    { stop: place.stop, ...how, once: { subject: `withdrawal of ${ID}` } },
  )
