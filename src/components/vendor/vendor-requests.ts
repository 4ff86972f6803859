import type { ServerReply } from '@/records/reply'
import type { BuiltTrip, OpenTrip } from '@/records/vendor'
import type { OrderLine } from '@/records/warehouse'
import { apiService, type Call } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { unrefused } from '@/services/api/read'
import { madeIn } from '@/trips/made'

const { DOD } = apiService.url

export const act = (action: object): Call => ({ url: DOD.Vendor_Action, data: { action } })
/** What a vehicle has still to drive. */
export const openTripsOf = (vehilceID: number): Call => ({ url: DOD.Vendor_Vehicle_Check, data: { vehilceID } })

export type FoundGoods = { ListOPSGroupProduct?: OrderLine[] | null } & ServerReply

const ask = async <Reply>(call: Call) => unrefused(await apiService.call<Reply | undefined>(call))

export const subject = 'trip of a carrier'

/** A trip that is there although its answer was lost. */
export interface Earlier extends Pick<BuiltTrip, 'ListDetails'> {
  /** Where it was a new one. */
  trip?: OpenTrip
}

interface Building {
  /** What its vehicle had to drive before. */
  open: OpenTrip[]
  /** Asks for the goods of an order that wait for a trip. */
  goods: (OrderCode: string) => Call
}

/** A trip is built once, and its goods go on it once. */
export function builtOnce(sent: BuiltTrip, { open, goods }: Building): Once<ServerReply, BuiltTrip> {
  const codeOf = (code?: string | null) => (code ?? '').trim().toUpperCase()
  const newOne = (now: OpenTrip[]) =>
    now.find(
      ({ DITOMasterID, RegisterCode }) =>
        codeOf(RegisterCode) === codeOf(sent.RegisterCode) && !open.some(trip => trip.DITOMasterID === DITOMasterID),
    )
  const [first] = sent.ListDetails
  /** The server takes all or nothing: the first line speaks for the others. */
  function isTaken({ ListOPSGroupProduct }: FoundGoods) {
    const left = ListOPSGroupProduct?.find(({ ID }) => ID === first.ID)?.QuantityPlanEdit ?? 0
    return left <= first.QuantityPlanEdit - first.QuantityPlan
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
            newOne,
            now => earlier(newOne(now)),
          ),
  }
}
