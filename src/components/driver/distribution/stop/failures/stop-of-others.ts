import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import { isFinished } from '@/trips/stop/stop-status'
import type { StopNow } from '../../../trip/stop/made-at-stop'
import type { AtStop } from '../../../trip/stop/stop-session'

/** The reply when some orders of a stop have ended. */
export interface Parted extends ServerReply {
  /** The other orders now have a stop of their own, and the screen may not list them any more. */
  othersWait?: boolean
}

/** Finds the answer to a lost post in the trip: the server has given the remaining orders a stop of their own. */
export function stopOfOthers({ trip }: AtStop, isMeant: (line: DITOGroupProduct) => boolean) {
  const before = new Set(trip.ListLocation.map(({ ID }) => ID))
  return ({ trip: { ListLocation, ListGroupProduct } }: StopNow): Parted => {
    const waits = ({ OPSLocationID, IsCancelDelivery }: DITOGroupProduct, id: number) =>
      OPSLocationID === id && !IsCancelDelivery
    const next = ListLocation.find(
      stop =>
        !before.has(stop.ID) &&
        !isFinished(stop) &&
        ListGroupProduct.some(line => waits(line, stop.ID) && !isMeant(line)),
    )
    return { NewLocationID: next?.ID, othersWait: !!next }
  }
}
