import { selectOne, type SelectOptions } from '@/controls/select'
import { stopKind, type DITOMaster } from '@/records/distribution'
import type { PostalBag } from '@/records/postal'
import type { ServerReply } from '@/records/reply'
import { loading } from '@/services/dialogs/toast'
import { renewScreen } from '@/services/unsent'
import { distinctByField } from '@/services/values'
import { act } from '@/trips/actions'
import { changedInTrip } from '@/trips/made'
import { receiverOf } from '@/trips/postal/bag-code'
import type { AtStop } from '../../../trip/stop/stop-session'

/** A post office that bags can go to. */
interface Receiver {
  ID: number
  Code: string
}

/** The field for the post office that receives a new list: one of those that the trip delivers to. */
export function receiverField({ trip, stop }: AtStop): SelectOptions<Receiver> {
  const offices = trip.ListLocation.filter(
    ({ LocationType, LocationCode }) =>
      LocationType === stopKind.delivery && LocationCode && LocationCode !== stop.LocationCode,
  ).map(({ LocationID, LocationCode }) => ({ ID: LocationID, Code: LocationCode! }))
  const data = distinctByField(offices, 'Code')
  return { ...selectOne('Mã bưu cục nhận', 'Code', 'ID', data), isRequire: true }
}

/** Tells of a missing entry. The form stays open. */
export function sayMissing(template: string): false {
  loading.show({ template })
  return false
}

export function tellMade(): true {
  loading.show({ template: 'Tạo mã BD10 thành công', timehide: 2500 })
  return true
}

/**
 * Lists of bags are made by the server, each once. A list says for whom it is and how many bags it holds: after a lost
 * answer all new ones for this post office together must have as many as this one. `late` gets a list that turns out to
 * have been made when nobody waits for it any more.
 */
export function listMaker(
  session: AtStop,
  ActionType: 'autoGenBD10' | 'autoGenBD10Multi',
  listsOf: (trip: DITOMaster) => PostalBag[] | null | undefined,
  late?: (made: ServerReply) => unknown,
) {
  return async (
    office: Receiver,
    QuantityPackage: number,
    fields: object,
    entry: Partial<PostalBag> = {},
  ): Promise<ServerReply | undefined> => {
    const { trip, stop } = session
    const known = new Set(listsOf(trip)?.map(({ ID }) => ID))
    const made = (now: DITOMaster) =>
      (listsOf(now) ?? []).filter(({ ID, Code }) => !known.has(ID) && receiverOf(Code) === office.Code)
    const find = changedInTrip(trip, {
      part: now => made(now).map(bag => bag.QuantityPackage ?? 0),
      isMade: now => now.reduce((sum, bags) => sum + bags) === QuantityPackage,
      reply: now => ({ ListID: made(now).map(({ ID }) => ID!) }),
    })
    const { Code: LocationToCode, ID: LocationToID } = office
    const ListBD10 = [{ LocationFromCode: stop.LocationCode, LocationToCode, LocationToID, QuantityPackage, ...entry }]
    const body = { InputInt1: stop.LocationType, ListBD10, ...fields }
    let isAwaited = true
    const accepted = (made: ServerReply) => isAwaited || late?.(made)
    const reply = await act(trip, ActionType, body, { stop, anywhere: true, accepted, once: { find } })
    isAwaited = false
    if (reply) void renewScreen()
    return reply
  }
}
