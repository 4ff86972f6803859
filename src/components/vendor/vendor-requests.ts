import type { ServerReply } from '@/records/reply'
import type { BuiltTrip, OpenTrip, VendorTrip } from '@/records/vendor'
import type { OrderLine } from '@/records/warehouse'
import { apiService, type Call } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { distinct, exact, withEntries } from '@/services/values'
import { fromNow } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'

const { DOD } = apiService.url

export const act = (action: object): Call => ({ url: DOD.Vendor_Action, data: { action } })
/** The trips that a vehicle has still to drive. */
export const openTripsOf = (vehilceID: number): Call => ({ url: DOD.Vendor_Vehicle_Check, data: { vehilceID } })

export type FoundGoods = { ListOPSGroupProduct?: OrderLine[] | null } & ServerReply

const ask = async <Reply>(call: Call) => unrefused(await apiService.call<Reply | undefined>(call))
const openTrips = async ({ VehicleID }: BuiltTrip) => (await ask<OpenTrip[]>(openTripsOf(VehicleID))) ?? []
const history = async () =>
  (await ask<VendorTrip[]>({ url: DOD.Vendor_ListMaster, data: { pageIndex: 1, pageSize: 50, filter: '' } })) ?? []

/** What a post has booked although its answer was lost. */
export interface Booked {
  sent: BuiltTrip
  /** The new trip, if the post built one that takes more goods. */
  trip?: OpenTrip
}
const booked = (Data: Booked): ServerReply => ({ Data })
const saves = (MasterItem: BuiltTrip) => act({ ActionType: 'savemaster', MasterItem }).data!

/** Some servers don't name the trips in the history. */
const keyOf = (trip: VendorTrip) => trip.MasterCode || JSON.stringify(trip)
const codeOf = ({ RegisterCode }: { RegisterCode?: string | null }) => (RegisterCode ?? '').trim().toUpperCase()

/**
 * Builds a new trip. After a lost answer it is known by its registration code among the vehicle's open trips, or among
 * the carrier's last ones, if it starts much later. Not every carrier may see those, nor do they always name the code.
 */
export function newTrip(sent: BuiltTrip) {
  const load = () => Promise.all([openTrips(sent), history().catch(() => undefined)])
  return fromNow({
    load,
    sent,
    fields: saves(sent),
    find:
      ([open, last]) =>
      async () => {
        const known = new Set([...open, ...(last ?? [])].map(keyOf))
        const isHis = (trip: VendorTrip) => codeOf(trip) === codeOf(sent) && !known.has(keyOf(trip))
        const trip = (await openTrips(sent)).find(isHis)
        if (trip) return booked({ sent, trip })
        const added = last && (await history()).filter(trip => !known.has(keyOf(trip)))
        if (added?.some(isHis)) return booked({ sent })
        return added?.every(codeOf) ? null : 'unclear'
      },
  })
}

/**
 * Adds goods to a trip that its vehicle has still to drive. After a lost answer they must be gone from their orders, each
 * by just as much as was sent, and the trip must have changed: another carrier may have taken the same goods.
 */
export function joinTrip(sent: BuiltTrip, joined: OpenTrip, goods: (OrderCode: string) => Call) {
  const { ListDetails } = sent
  const load = async () => (await openTrips(sent)).find(({ DITOMasterID }) => DITOMasterID === joined.DITOMasterID)
  /** What the orders have left. A server may refuse to find one that has nothing left. */
  async function left() {
    const codes = distinct(ListDetails.map(({ OrderCode }) => OrderCode))
    const replies = await Promise.all(codes.map(code => apiService.call<FoundGoods | undefined>(goods(code))))
    const found = replies.map(reply => reply?.ListOPSGroupProduct)
    return ListDetails.map(({ ID }) => found.flat().find(line => line?.ID === ID)?.QuantityPlanEdit ?? 0)
  }
  const plan = ({ ETD, ETA, CATDriverID }: Pick<BuiltTrip, 'ETD' | 'ETA'> & { CATDriverID?: number | null }) => ({
    ETD,
    ETA,
    CATDriverID: CATDriverID ?? undefined,
  })
  return fromNow({
    load,
    sent,
    fields: trip => saves({ ...sent, ...withEntries(plan(trip), plan(sent), plan(joined)) }),
    find: before =>
      changedIn({
        load: async () => ({ left: await left(), trip: await load() }),
        part: now => now,
        before: { left: ListDetails.map(({ QuantityPlanEdit }) => QuantityPlanEdit), trip: before },
        isMade: ({ left, trip }) =>
          left.every((rest, i) => rest === exact(ListDetails[i].QuantityPlanEdit - ListDetails[i].QuantityPlan)) &&
          JSON.stringify(trip) !== JSON.stringify(before),
        reply: () => booked({ sent }),
      }),
  })
}
