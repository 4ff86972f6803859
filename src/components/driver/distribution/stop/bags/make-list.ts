import { selectOne, type SelectOptions } from '@/controls/select'
import { stopKind, type DITOMaster } from '@/records/distribution'
import type { PostalBag } from '@/records/postal'
import type { ServerReply } from '@/records/reply'
import { attempt } from '@/services/api/read'
import { loading } from '@/services/dialogs/toast'
import { renewScreen } from '@/services/unsent'
import { distinctByField, sum } from '@/services/values'
import { act } from '@/trips/actions'
import { loadTrip } from '@/trips/trip-record'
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

export const tellMade = () => loading.show({ template: 'Tạo mã BD10 thành công', timehide: 2500 })

/**
 * Lists of bags are made by the server, each once: after a lost answer the trip tells whether there is a new one for this
 * post office, with as many bags.
 */
export function listMaker(
  session: AtStop,
  ActionType: 'autoGenBD10' | 'autoGenBD10Multi',
  listsOf: (trip: DITOMaster) => PostalBag[] | null | undefined,
) {
  return async (
    office: Receiver,
    QuantityPackage: number,
    fields: object,
    entry: Partial<PostalBag> = {},
  ): Promise<ServerReply | undefined> => {
    const { trip, stop } = session
    const known = new Set(listsOf(trip)?.map(({ ID }) => ID))
    async function find() {
      const lists = await attempt(loadTrip(trip.ID).then(now => (now && listsOf(now)) ?? []))
      const made = lists?.filter(({ ID, Code }) => !known.has(ID) && receiverOf(Code) === office.Code)
      return made && (sum(made, 'QuantityPackage') === QuantityPackage ? { ListID: made.map(({ ID }) => ID!) } : null)
    }
    const { Code: LocationToCode, ID: LocationToID } = office
    const ListBD10 = [{ LocationFromCode: stop.LocationCode, LocationToCode, LocationToID, QuantityPackage, ...entry }]
    const reply = await act(
      trip,
      ActionType,
      { InputInt1: stop.LocationType, ListBD10, ...fields },
      { stop, anywhere: true, once: { find } },
    )
    if (reply) void renewScreen()
    return reply
  }
}
