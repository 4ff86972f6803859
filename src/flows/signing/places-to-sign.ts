import type { EPOD, SigningPosition } from '@/records/epod'
import { groupBy } from '@/services/values'

/** A place for a signature on this phone, with its document. */
export interface PlaceToSign {
  epod: EPOD
  detail: SigningPosition
  /** The detail itself, or one that is signed together with it. */
  receiver: SigningPosition
}

/** Each document has one detail that is signed here; the last document comes first. */
export const placesToSign = (epods: EPOD[], event: number): PlaceToSign[] =>
  [...epods].reverse().flatMap(epod => {
    const detail = epod.Details?.find(({ AllowSign, EventOfSignatureID }) => AllowSign && EventOfSignatureID === event)
    return detail
      ? [detail, ...(detail.RelatedSigningPositions ?? [])].map(receiver => ({ epod, detail, receiver }))
      : []
  })

/** The places of one signer, who is asked once for all of them. */
export const bySigner = (places: PlaceToSign[]) => groupBy(places, ({ receiver }) => receiver.GroupName || 'default')

export function drawsName({ receiver, detail }: PlaceToSign): boolean {
  const own = Number(receiver.AttachSignatureToEpodTypeID)
  return (Number.isNaN(own) ? Number(detail.AttachSignatureToEpodTypeID) : own) === 1
}

/** The most specific record that has the switch decides. Without any, a signer who draws no name gives his details. */
export function givesDetails(place: PlaceToSign): boolean {
  const decisive = [place.receiver, place.detail, place.epod].find(record => 'AllowEnterCustomerInfo' in record)
  return decisive ? !!decisive.AllowEnterCustomerInfo : !drawsName(place)
}
