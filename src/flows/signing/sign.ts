import { performEKYC } from '../face-check'
import type { EPOD, SigningPosition } from '@/records/epod'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { storePictures } from '@/services/photo/upload-photo'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loading, whileBusy } from '@/services/dialogs/toast'
import { askSigners, type Given, type Signatures } from './ask-signers'
import { bySigner, placesToSign, type PlaceToSign } from './places-to-sign'
import type { SigningOptions } from './sign-documents'

/** The state of the signing, as long as the list of documents is open. */
export interface Signing extends SigningOptions {
  given: Given
  /** A request to sign was sent: the documents may be signed even if no answer came. */
  mayHaveSigned: boolean
}

interface CheckReply extends ServerReply {
  IsRequireEKYC?: boolean
}

const { DOD } = apiService.url

const post = <Reply extends ServerReply>(
  { masterId, event }: Signing,
  url: string,
  fields: object,
  how?: WriteOptions<Reply>,
) => write<Reply>(url, { request: { MasterID: masterId, EventOfEsign: event, ...fields } }, how)

/**
 * Asks the server how the documents have to be signed, and signs them. False: some are not signed, and the user knows
 * why.
 */
export async function onSignCheck(signing: Signing, epods: EPOD[], IsCheckImageSign = false): Promise<boolean> {
  const reply = await post<CheckReply>(signing, DOD.DistributionEPODDI_SignCheck, {
    EPODIds: epods.map(({ ID }) => ID),
    ...(signing.collects && { IsCheckImageSign }),
  })
  if (!reply) return false
  if (reply.ErrorMessage) return dialogService.deny(markup(reply.ErrorMessage))
  if (reply.IsRequireEKYC) return signByFace(signing, epods)
  if (!signing.collects) return !!(await onSignAction(signing, epods, true))

  // Documents with drawn signatures are signed first. The others follow, after a check of their own.
  const drawn = epods.filter(({ AttachSignatureToEpodTypeID }) => AttachSignatureToEpodTypeID === 1)
  const signedLater = drawn.length ? epods.filter(epod => !drawn.includes(epod)) : []
  const signedNow = drawn.length ? drawn : epods
  const places = placesToSign(signedNow, signing.event)
  const together = signing.collects === 'together' && epods.length > 1
  const signatures = await askSigners(together ? bySigner(places) : places.map(place => [place]), signing.given)
  if (!signatures || !(await keepSignatures(signing, places, signatures))) return false
  if (!(await onSignAction(signing, signedNow, !signedLater.length))) return false
  return !signedLater.length || onSignCheck(signing, signedLater, signatures.size > 0)
}

async function signByFace(signing: Signing, epods: EPOD[]): Promise<boolean> {
  const { masterId, opsLocationId, event: eventOfEsign, qualityImage } = signing
  signing.mayHaveSigned = true
  return !!(await performEKYC({
    masterId,
    opsLocationId,
    eventOfEsign,
    action: 1,
    epods,
    actionUrl: DOD.DistributionEPODDI_Action,
    qualityImage,
  }))
}

/**
 * Uploads the signatures and stores them with their places. False: that failed, so the documents must not be signed.
 */
async function keepSignatures(signing: Signing, places: PlaceToSign[], signatures: Signatures): Promise<boolean> {
  const signed = places.map(({ receiver }) => receiver.ID).filter(id => signatures.has(id))
  if (!signed.length) return true
  const files = await attempt(
    whileBusy(
      'Đang tải chữ ký ...',
      storePictures(
        signed.map(id => signatures.get(id)!),
        'signature.png',
      ),
    ),
  )
  if (!files) return false
  const ImageSigns = signed.map((PODDetailID, i) => ({ PODDetailID, File: files[i] }))
  return !!(await whileBusy(
    'Đang lưu chữ ký ...',
    post(signing, DOD.DistributionEPODDI_Action, { Action: 4, ImageSigns }),
  ))
}

/** Signs the documents, with the details that were given for them. */
function onSignAction(signing: Signing, epods: EPOD[], isLast: boolean) {
  const entry = ({ ID, ...known }: SigningPosition) => {
    const { LocationToReceiveBy, LocationToCellphone, LocationToCardNumber } = signing.given.details.get(ID) ?? known
    return { ID, LocationToReceiveBy, LocationToCellphone, LocationToCardNumber }
  }
  const EPODs = epods.map(({ ID, Details }) => {
    const allowed = (Details ?? []).filter(({ AllowSign }) => AllowSign)
    if (!signing.collects) return { ID, Details: allowed.map(detail => ({ ID: detail.ID })) }
    return { ID, Details: allowed.flatMap(detail => [detail, ...(detail.RelatedSigningPositions ?? [])]).map(entry) }
  })
  const accepted = () => isLast && loading.show({ template: 'Ký điện tử thành công!', timehide: 2000 })
  signing.mayHaveSigned = true
  return whileBusy(
    'Đang ký điện tử ...',
    post(signing, DOD.DistributionEPODDI_Action, { Action: 1, EPODs }, { accepted }),
  )
}
