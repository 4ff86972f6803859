/*
 * Makes the documents of a trip, lists them as PDFs and records who has signed them. Documents are
 * built from the trip's stops when first asked for and then kept per tenant, so listing, checking
 * and signing all work on the same objects. Where a receiver has to draw his name, the picture
 * must be tied to its place by action 4 before action 1 can sign. Signing changes the kept places,
 * and the next listing prints them afresh. Actions 2 and 3 leave the documents alone and go to the
 * stock side.
 */
import {
  stopKind,
  stopStatus,
  tripStatus,
  type DITOLocation,
  type DITOMaster,
} from '../../../src/records/distribution.ts'
import type { EPOD, Receiver, SigningPosition } from '../../../src/records/epod.ts'
import type { PODFile } from '../../../src/records/files.ts'
import type { StockLine } from '../../../src/records/warehouse.ts'
import { ownCustomer } from '../../data/company.ts'
import { findTrip } from '../../data/distribution.ts'
import { settleDispatch } from '../../data/stock-trips.ts'
import { pdf } from '../../pdf.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'
import { storedFiles } from './files.ts'

/** A document of a trip, and the stop where it is signed. */
interface Paper extends EPOD {
  Details: SigningPosition[]
  trip: DITOMaster
  stop: DITOLocation
  /** The warehouse signs it, and nobody else sees it. */
  isOfStock?: boolean
  /** The signatures that were drawn at its places. */
  signatures: Map<number, Uint8Array>
}

/**
 * Keyed by the trip's ID. Signed states and drawn pictures live in these objects, so replacing an
 * entry would lose them.
 */
const papers = () => new Map<number, Paper[]>()
/** Documents that belong to no trip can be signed too, once. */
const signedElsewhere = () => new Set<number>()

/** A customer signs for the goods that come to him. */
const isForCustomer = ({ trip, stop }: Paper) =>
  trip.ListGroupProduct.some(line => line.CustomerID === ownCustomer.id && line.CATLocationToID === stop.LocationID)

const isSigned = ({ Details }: Paper) => Details.every(({ StatusID }) => StatusID === 99)

/** A trip's documents: at a delivery one with two places and one with one, at a pick-up one. */
function papersOf({ tenant, account }: Pick<Request, 'tenant' | 'account'>, trip: number): Paper[] {
  // Documents are made only while the trip has no entry yet. Making them on each call would reset
  // every place to unsigned. A trip that is neither found nor already in the map gives an empty
  // list.
  const all = tenant.data(papers)
  const record = findTrip({ tenant, account }, trip)?.record
  if (record && !all.has(trip))
    all.set(
      trip,
      record.ListLocation.flatMap(stop => makePapers(record, stop)),
    )
  return all.get(trip) ?? []
}

function makePapers(trip: DITOMaster, stop: DITOLocation): Paper[] {
  const driver = {
    GroupName: 'Tài xế',
    LocationToReceiveBy: trip.DriverName1,
    LocationToCellphone: trip.DriverTel1,
    AllowEnterCustomerInfo: false,
  }
  const receiver = {
    GroupName: 'Người nhận hàng',
    LocationToReceiveBy: stop.ReceiveBy,
    AttachSignatureToEpodTypeID: 1,
    AllowEnterCustomerInfo: true,
  }
  const place = { AllowSign: true, EventOfSignatureID: 1, StatusID: 1 }
  // In each entry the title comes first and the signing places follow. A kind of stop that is not
  // listed here gets no documents.
  const kinds: Record<number, [name: string, ...places: Omit<SigningPosition, 'ID'>[]][]> = {
    [stopKind.pickUp]: [
      ['Phiếu xuất kho', driver],
      ['Biên bản bàn giao hàng', { GroupName: 'Thủ kho' }],
    ],
    [stopKind.delivery]: [
      ['Phiếu giao hàng', receiver, driver],
      ['Biên bản bàn giao', driver],
    ],
  }
  // Goods count for a stop whether they are loaded or unloaded there. Their product names end up
  // on the document, each once.
  const lines = trip.ListGroupProduct.filter(line =>
    [line.CATLocationFromID, line.CATLocationToID].includes(stop.LocationID),
  )
  return (kinds[stop.LocationType] ?? []).map(([TypeOfEPODName, ...places], i) => {
    // IDs are built by appending a digit: stop 57 has documents 570 and 571, and the places of 570
    // are 5700 and 5701. This stays unique only while a stop has at most ten documents and a
    // document at most ten places.
    const ID = stop.ID * 10 + i
    // When the trip is over the receivers have signed.
    const isOver = trip.StatusOfDITOMasterID >= tripStatus.completed && i === 0
    // In the places below the later spreads win: the defaults come first, then the place's own
    // values, then status 99 if the trip was already completed when its documents were made. Only
    // the first document of a stop gets that.
    return {
      ID,
      trip,
      stop,
      isOfStock: stop.LocationType === stopKind.pickUp && i === 1,
      TypeOfEPODName,
      ProductName: [...new Set(lines.map(line => line.ProductName))].join(', '),
      LocationToCode: stop.LocationCode,
      AttachSignatureToEpodTypeID: places[0].AttachSignatureToEpodTypeID ? 1 : 0,
      LinkPreviewFile: i ? '' : 'phieu-giao-hang',
      Details: places.map((own, at) => ({ ID: ID * 10 + at, ...place, ...own, ...(isOver && { StatusID: 99 }) })),
      signatures: new Map(),
    }
  })
}

/** The document as it stands, with the names of those who have signed it. */
function print(
  { tenant, origin }: Pick<Request, 'tenant' | 'origin'>,
  { ID, TypeOfEPODName, ProductName, Details, trip, stop, signatures }: Paper,
): string {
  const name = `epod-${ID}.pdf`
  // A signed place gives a line of text and, if one was drawn, its picture. An unsigned place
  // shows only dots, even when a picture is already tied to it.
  const rows = Details.flatMap(
    ({ ID, GroupName, StatusID, LocationToReceiveBy, LocationToCellphone, LocationToCardNumber }) => {
      const picture = signatures.get(ID)
      const given = [LocationToReceiveBy, LocationToCellphone, LocationToCardNumber].filter(Boolean).join(', ')
      return StatusID === 99 ? [`${GroupName}: ${given}`, ...(picture ? [picture] : [])] : [`${GroupName}: ...`]
    },
  )
  const content = pdf([TypeOfEPODName!, `Chuyến ${trip.Code}`, `Điểm ${stop.LocationName}`, ProductName!, ...rows])
  // The name depends only on the document's ID, so each print replaces the stored file while its
  // address stays the same.
  tenant.data(storedFiles).set(name, new File([content], name, { type: 'application/pdf' }))
  return `${origin}/dev/files/${tenant.id}/${name}`
}

function rowOf(request: Pick<Request, 'tenant' | 'origin'>, paper: Paper): EPOD {
  // The trip, the stop and the map of pictures are taken out so that the reply carries only the
  // document's own fields.
  const { trip: _, stop, isOfStock, signatures: __, ...row } = paper
  const signed = isSigned(paper)
  // The warehouse may sign before the vehicle has arrived; the other documents wait for the stop's
  // status to reach arrived. A fully signed document can't be signed again.
  const AllowSign = !signed && (!!isOfStock || stop.DITOLocationStatusID >= stopStatus.arrived)
  // Printing on every listing brings the stored PDF up to date, since signing itself writes no
  // file.
  const address = print(request, paper)
  return {
    ...row,
    AllowSign,
    FilePath: address,
    FileSignature: signed ? address : null,
    StatusID: signed ? 99 : 1,
    StatusName: signed ? 'Đã ký' : 'Chờ ký',
    ReasonNotAllowSign: AllowSign ? '' : signed ? 'Chứng từ đã được ký' : 'Xe chưa đến điểm',
  }
}

/** Whether a photo shows a face: here any photo does that is not too small. */
function showsFace(tenant: Tenant, path: string) {
  // A path without a stored file counts as no face. A photo of 10,000 bytes fails and one of
  // 10,001 passes.
  const photo = fileAt(tenant, path)
  return !!photo && photo.size > 10_000
}

/**
 * Files are stored by bare name, so only the last part of the path counts, decoded.
 */
const fileAt = (tenant: Tenant, path: string) =>
  tenant.data(storedFiles).get(decodeURIComponent(path.split('/').pop()!))

interface FaceCheck {
  request: { FilePath: string }
}

interface Ask {
  request: {
    MasterID: number
    /** 0: the warehouse signs; 2: a customer. */
    EventOfEsign: number
    LocationFromID?: number
    LocationToID?: number
    EPODIds: number[]
  }
}

interface Signing {
  request: {
    MasterID: number
    /** A customer, 2, draws no name: he signs from his own phone. */
    EventOfEsign: number
    /** 1 signs, 4 ties drawn names to their places; 2 and 3 say which goods may leave. */
    Action: number
    OPSGroups: StockLine[]
    EPODs: { ID: number; Details: (Receiver & { ID: number })[] }[]
    ImageSigns: { PODDetailID: number; File: PODFile }[]
  }
}

/** Ties pictures to the places of a trip's documents. */
async function keepSignatures({ tenant, body: { request }, ...asked }: Request<Signing>) {
  // Pictures are tied one by one, and the first without a matching place or stored file ends the
  // loop. No status changes here; a second picture for a place replaces the first.
  for (const { PODDetailID, File } of request.ImageSigns) {
    const paper = papersOf({ tenant, ...asked }, request.MasterID).find(({ Details }) =>
      Details.some(({ ID }) => ID === PODDetailID),
    )
    const picture = fileAt(tenant, File.FilePath)
    if (!paper || !picture) return { Error: 'Không tìm thấy chữ ký.' }
    paper.signatures.set(PODDetailID, new Uint8Array(await picture.arrayBuffer()))
  }
  return { Error: '' }
}

function sign({ tenant, account, body: { request } }: Request<Signing>) {
  const known = papersOf({ tenant, account }, request.MasterID)
  const elsewhere = tenant.data(signedElsewhere)
  // An ID that is not among the trip's documents leaves `paper` undefined. Such a document is
  // tracked by its ID alone.
  const chosen = request.EPODs.map(({ ID, Details }) => ({ ID, Details, paper: known.find(paper => paper.ID === ID) }))
  // Both checks run over all chosen documents before anything is changed, so a refused request
  // leaves none of them half signed.
  if (chosen.some(({ ID, paper }) => (paper ? isSigned(paper) : elsewhere.has(ID))))
    return { Error: 'Chứng từ đã được ký.' }
  // Only the receiver's place has kind 1; a driver's place never asks for a picture.
  const needsPicture = ({ AttachSignatureToEpodTypeID: kind }: SigningPosition) =>
    kind === 1 && request.EventOfEsign !== 2
  const unsigned = chosen.flatMap(
    ({ paper }) => paper?.Details.filter(place => needsPicture(place) && !paper.signatures.has(place.ID)) ?? [],
  )
  if (unsigned.length) return { Error: `Thiếu chữ ký của <b>${unsigned[0].GroupName}</b>.` }
  for (const { ID, Details, paper } of chosen) {
    if (!paper) elsewhere.add(ID)
    for (const given of Details) {
      const place = paper?.Details.find(({ ID }) => ID === given.ID)
      // 99 is assigned last, so it wins over a status that came with the receiver's details.
      if (place) Object.assign(place, given, { StatusID: 99 })
    }
    // A delivery has two documents, so signing one keeps the stop's message and signing the second
    // clears it. The warehouse's document doesn't hold it up. Stops are compared as objects, which
    // works because a stop's documents share the one from the trip's record.
    if (paper && known.every(other => other.stop !== paper.stop || other.isOfStock || isSigned(other)))
      paper.stop.EPODMessage = ''
  }
  return { Error: '' }
}

/** Signing the electronic proofs of delivery. */
export const signing: Operations = {
  DistributionEPODDI_List(request: Request<Ask>) {
    const { MasterID, EventOfEsign, LocationFromID, LocationToID } = request.body.request
    // LocationToID counts only when LocationFromID is absent. With no place, the documents of all
    // stops pass.
    const place = LocationFromID ?? LocationToID
    return papersOf(request, MasterID)
      .filter(({ isOfStock }) => !!isOfStock === (EventOfEsign === 0))
      .filter(({ stop }) => !place || stop.LocationID === place)
      .filter(paper => EventOfEsign !== 2 || isForCustomer(paper))
      .map(paper => rowOf(request, paper))
  },

  /** Where no receiver draws his name, the driver shows his face. */
  DistributionEPODDI_SignCheck(request: Request<Ask>) {
    const { MasterID, EPODIds } = request.body.request
    // IDs that don't belong to the trip drop out here, so on their own they cause neither an error
    // nor a face check.
    const chosen = papersOf(request, MasterID).filter(({ ID }) => EPODIds.includes(ID))
    const signed = chosen.find(isSigned)
    return {
      ErrorMessage: signed ? `<b>${signed.TypeOfEPODName}</b> đã được ký.` : '',
      IsRequireEKYC: chosen.some(({ stop, isOfStock }) => stop.LocationType === stopKind.pickUp && !isOfStock),
    }
  },

  DistributionEPODDI_EKYCCheck: ({ tenant, body }: Request<FaceCheck>) => ({
    ErrorMessage: showsFace(tenant, body.request.FilePath) ? '' : 'Không nhận diện được khuôn mặt trong ảnh.',
  }),

  DistributionEPODDI_Action(request: Request<Signing>) {
    const { Action } = request.body.request
    if (Action === 2 || Action === 3) return settleDispatch(request)
    return Action === 4 ? keepSignatures(request) : sign(request)
  },
}
