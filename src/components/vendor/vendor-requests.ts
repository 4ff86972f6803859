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
/** The carrier's last trips, also those that start much later. */
const lastTrips: Call = { url: DOD.Vendor_ListMaster, data: { pageIndex: 1, pageSize: 50, filter: '' } }

export type FoundGoods = { ListOPSGroupProduct?: OrderLine[] | null } & ServerReply

const ask = async <Reply>(call: Call) => unrefused(await apiService.call<Reply | undefined>(call))
const openTrips = async ({ VehicleID }: BuiltTrip) => (await ask<OpenTrip[]>(openTripsOf(VehicleID))) ?? []

/** What a post has booked although its answer was lost. */
export interface Booked {
  sent: BuiltTrip
  /** The new trip, if the post built one that takes more goods. */
  trip?: OpenTrip
}
const booked = (Data: Booked): ServerReply => ({ Data })
const saves = (MasterItem: BuiltTrip) => act({ ActionType: 'savemaster', MasterItem }).data!

/** Builds a new trip. After a lost answer it is known by its registration code. */
export function newTrip(sent: BuiltTrip) {
  const codeOf = (code?: string | null) => (code ?? '').trim().toUpperCase()
  const code = codeOf(sent.RegisterCode)
  const load = async () => ({ open: await openTrips(sent), last: (await ask<VendorTrip[]>(lastTrips)) ?? [] })
  type Trips = Awaited<ReturnType<typeof load>>
  /** The trips that may be this one: some lists don't name the registration code. */
  const alike = ({ open, last }: Trips) =>
    distinct(
      [...open, ...last]
        .filter(({ RegisterCode }) => [code, ''].includes(codeOf(RegisterCode)))
        .map(({ MasterCode, RegisterCode }) => `${codeOf(RegisterCode)} ${MasterCode}`),
    ).sort()
  return fromNow({
    load,
    sent,
    fields: () => saves(sent),
    find: before =>
      changedIn({
        load,
        part: alike,
        before: alike(before),
        isMade(now, earlier) {
          const added = now.filter(trip => !earlier.includes(trip))
          return added.length === 1 && added[0].startsWith(`${code} `)
        },
        reply: ({ open }) =>
          booked({
            sent,
            trip: open.find(
              trip =>
                codeOf(trip.RegisterCode) === code &&
                !before.open.some(({ DITOMasterID }) => DITOMasterID === trip.DITOMasterID),
            ),
          }),
      }),
  })
}

/**
 * Adds goods to a trip that its vehicle has still to drive. After a lost answer they must be gone from their orders, each
 * by just as much as was sent, and the trip must have changed: another carrier may have taken the same goods.
 */
export function joinTrip(sent: BuiltTrip, joined: OpenTrip, goods: (OrderCode: string) => Call) {
  const { ListDetails } = sent
  async function load() {
    const codes = distinct(ListDetails.map(({ OrderCode }) => OrderCode))
    const [open, ...found] = await Promise.all([
      openTrips(sent),
      ...codes.map(async code => (await ask<FoundGoods>(goods(code)))?.ListOPSGroupProduct ?? []),
    ])
    const left = ListDetails.map(({ ID }) => found.flat().find(line => line.ID === ID)?.QuantityPlanEdit ?? 0)
    return { left, trip: open.find(({ DITOMasterID }) => DITOMasterID === joined.DITOMasterID) }
  }
  const plan = ({ ETD, ETA, CATDriverID }: Pick<BuiltTrip, 'ETD' | 'ETA'> & { CATDriverID?: number | null }) => ({
    ETD,
    ETA,
    CATDriverID: CATDriverID ?? undefined,
  })
  return fromNow({
    load,
    sent,
    fields: ({ trip }) => !!trip && saves({ ...sent, ...withEntries(plan(trip), plan(sent), plan(joined)) }),
    find: before =>
      changedIn({
        load,
        part: now => now,
        before,
        isMade: ({ left, trip }) =>
          left.every((rest, i) => rest === exact(before.left[i] - ListDetails[i].QuantityPlan)) &&
          JSON.stringify(trip) !== JSON.stringify(before.trip),
        reply: () => booked({ sent }),
      }),
  })
}
