import type { EPOD, SigningPosition } from '@/records/epod'
import { groupBy } from '@/services/values'

/** A place for a signature on this phone, with its document. */
export interface PlaceToSign {
  epod: EPOD
  detail: SigningPosition
  /** The place itself: `detail`, or one that is signed together with it. */
  receiver: SigningPosition
}

/**
 * The places that are signed now: in each document one detail, with those related to it. The last document comes first.
 */
export const placesToSign = (epods: EPOD[], event: number): PlaceToSign[] =>
  [...epods].reverse().flatMap(epod => {
    const detail = epod.Details?.find(({ AllowSign, EventOfSignatureID }) => AllowSign && EventOfSignatureID === event)
    return detail
      ? [detail, ...(detail.RelatedSigningPositions ?? [])].map(receiver => ({ epod, detail, receiver }))
      : []
  })

/** Groups the places by signer, so that each is asked only once. */
export const bySigner = (places: PlaceToSign[]) => groupBy(places, ({ receiver }) => receiver.GroupName || 'default')

/** Whether the signer draws his signature. */
export function drawsName({ receiver, detail }: PlaceToSign): boolean {
  const ownType = Number(receiver.AttachSignatureToEpodTypeID)
  return (Number.isNaN(ownType) ? Number(detail.AttachSignatureToEpodTypeID) : ownType) === 1
}

/**
 * Whether the signer enters his name and numbers. The place decides, or else the detail, or else the document,
 * whichever has the switch. If none has, those who draw no signature do.
 */
export function givesDetails(place: PlaceToSign): boolean {
  const decisive = [place.receiver, place.detail, place.epod].find(record => 'AllowEnterCustomerInfo' in record)
  return decisive ? !!decisive.AllowEnterCustomerInfo : !drawsName(place)
}
