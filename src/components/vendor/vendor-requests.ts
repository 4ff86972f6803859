import type { ServerReply } from '@/records/reply'
import type { BuiltTrip, OpenTrip } from '@/records/vendor'
import type { OrderLine } from '@/records/warehouse'
import { apiService, type Call } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { unrefused } from '@/services/api/read'
import { madeIn } from '@/trips/made'

const { DOD } = apiService.url

export const act = (action: object): Call => ({ url: DOD.Vendor_Action, data: { action } })
/** The trips that a vehicle has still to drive. */
export const openTripsOf = (vehilceID: number): Call => ({ url: DOD.Vendor_Vehicle_Check, data: { vehilceID } })

export type FoundGoods = { ListOPSGroupProduct?: OrderLine[] | null } & ServerReply

const ask = async <Reply>(call: Call) => unrefused(await apiService.call<Reply | undefined>(call))

export const subject = 'trip of a carrier'

/** What an earlier post has booked although its answer was lost. */
export interface Earlier extends Pick<BuiltTrip, 'ListDetails'> {
  /** The new trip, if the post built one. */
  trip?: OpenTrip
}

interface Building {
  /** The open trips of the vehicle before the post. */
  open: OpenTrip[]
  /** The request for those goods of an order that are not on a trip yet. */
  goods: (OrderCode: string) => Call
}

/** Keeps a repeated post from building the trip, or loading its goods, a second time. */
export function builtOnce(sent: BuiltTrip, { open, goods }: Building): Once<ServerReply, BuiltTrip> {
  const codeOf = (code?: string | null) => (code ?? '').trim().toUpperCase()
  const findNew = (now: OpenTrip[]) =>
    now.find(
      ({ DITOMasterID, RegisterCode }) =>
        codeOf(RegisterCode) === codeOf(sent.RegisterCode) && !open.some(trip => trip.DITOMasterID === DITOMasterID),
    )
  const [first] = sent.ListDetails
  /** The server books all lines or none, so it is enough to look at the first. */
  function isTaken({ ListOPSGroupProduct }: FoundGoods) {
    const remaining = ListOPSGroupProduct?.find(({ ID }) => ID === first.ID)?.QuantityPlanEdit ?? 0
    return remaining <= first.QuantityPlanEdit - first.QuantityPlan
  }
  const earlier = (trip?: OpenTrip) => ({ Data: { ListDetails: sent.ListDetails, trip } satisfies Earlier })
  return {
    subject,
    sent,
    find:
      sent.MasterID > 0
        ? madeIn(
            async () => (await ask<FoundGoods>(goods(first.OrderCode))) ?? {},
            isTaken,
            () => earlier(),
          )
        : madeIn(
            async () => (await ask<OpenTrip[]>(openTripsOf(sent.VehicleID))) ?? [],
            findNew,
            now => earlier(findNew(now)),
          ),
  }
}
