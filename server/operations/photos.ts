/*
 * Keeps the photos of trips, stops and odometers in albums and answers the requests to list, add
 * and delete them. Each kind of photo gets its own pair of list and change from one factory, and
 * all kinds share a single shelf per tenant. An album is filled with samples when it is first
 * opened, whether by listing it or by adding to it. Addresses of photos are stored, not the
 * images.
 */
import type { PODFile, StoredPhoto } from '../../src/records/files.ts'
import { tripsOf } from '../data/distribution.ts'
import type { Operations, Request } from '../tenant.ts'

/** A photo of a trip, or of the papers at one of its stops. */
interface Photo extends StoredPhoto {
  ID: number
  /**
   * The key made of kind, trip and stop, by which an album's photos are picked from the shared
   * shelf.
   */
  album: string
  IsPODComplete?: boolean
}

/** Every photo of the tenant, and the albums that have been opened. */
const shelf = () => ({ photos: [] as Photo[], opened: new Set<string>() })

interface Change {
  ActionType: 'add' | 'delete'
  MasterID: number | string
  OPSLocationID?: number | string
  /** With the photo of a rented truck's odometer. */
  ReferTempID?: 1 | 2
  /** What is deleted. */
  ID?: number
  /**
   * Used for a single photo when `files` is absent; when both are sent, `files` wins.
   */
  item?: PODFile | ''
  files?: PODFile[]
}

/** One kind of photos: an album for each trip or stop, which begins with samples. */
function albums(kind: string, samples: string[]) {
  function open({ tenant, origin }: Pick<Request, 'tenant' | 'origin'>, trip: number | string, stop?: number | string) {
    const { photos, opened } = tenant.data(shelf)
    // Numbers and text give the same key: trip 12 with stop 3 is "delivery-12-3" either way.
    // Without a stop the key ends in a dash, as in "trip-12-".
    const album = [kind, trip, stop].join('-')
    // Ids run on over the whole shelf from 5001, not per album, so a deletion needs no album.
    // Photos at a stop with an even id count as complete; without a stop Number gives NaN, and the
    // result is false.
    const add = (AttachmentFile: string) => void photos.push({ ID: (photos.at(-1)?.ID ?? 5000) + 1, album, AttachmentFile, IsPODComplete: Number(stop) % 2 === 0 })
    // Tied to the first opening and not to an empty album, so samples that were deleted do not
    // come back.
    if (!opened.has(album)) samples.forEach((name, i) => add(`${origin}/dev/files/sample/${name}-${stop ?? trip}-${i + 1}.jpg`))
    opened.add(album)
    // The list is filtered after the samples are in. It is a new array, so a later `add` reaches
    // the shelf but not this list.
    return { add, photos: photos.filter(photo => photo.album === album) }
  }

  function change(request: Request<Change>) {
    const { ActionType, MasterID, OPSLocationID, ID, item, files } = request.body
    const trip = tripsOf(request.tenant, request.account).find(({ record }) => record.ID === Number(MasterID))?.record
    // A locked trip refuses additions and deletions alike, so this stands before both.
    if (trip?.IsMobileConstraintPODImageLockedMaster) return { Error: 'Chuyến đã khóa, không thể thay đổi hình ảnh.' }
    if (ActionType === 'delete') {
      const { photos } = request.tenant.data(shelf)
      const place = photos.findIndex(photo => photo.ID === ID)
      // Has to come before the splice, which would take -1 as the last photo of the shelf.
      if (place < 0) return { Error: 'Hình ảnh không còn tồn tại.' }
      photos.splice(place, 1)
      return {}
    }
    const { add } = open(request, MasterID, OPSLocationID)
    for (const { FilePath } of files ?? [item as PODFile]) add(FilePath)
    // Photos that belong to a trip carry no OPSLocationID. Number then gives NaN, which equals no
    // id, so no stop is marked as uploaded.
    const stop = trip?.ListLocation.find(location => location.ID === Number(OPSLocationID))
    if (stop) stop.IsPODUploaded = true
    return {}
  }

  const list = (request: Request<{ masterID: number | string; opsLocationID?: number | string }>) =>
    open(request, request.body.masterID, request.body.opsLocationID).photos

  return { list, change }
}

const ofTrip = ['hinh-chuyen', 'niem-phong', 'thung-xe']
const ofPapers = ['phieu-giao-hang', 'bien-ban']
const trip = albums('trip', ofTrip)
const delivery = albums('delivery', ofPapers)
const pickUp = albums('pick-up', ['phieu-xuat-kho'])
const containerTrip = albums('container trip', ofTrip)
const container = albums('container', ofPapers)

/** The odometer of a rented truck, at the start of its shift and at the end. */
const odometer = { 1: albums('odometer, start', ['km-bat-dau']), 2: albums('odometer, end', ['km-ket-thuc']) }

function odometerPhotos(request: Request<{ masterID: number | string; typeID: 0 | 1 | 2 }>) {
  const { typeID } = request.body
  // Type 0 asks for both ends of the shift, start first. Listing also opens the albums, so the
  // samples appear with the first request.
  const asked = typeID ? [odometer[typeID]] : Object.values(odometer)
  return asked.flatMap(({ list }) => list(request)).map(photo => ({ ...photo, KMStart: 45_210, KMEnd: 45_398 }))
}

export const photos: Operations = {
  Distribution_MasterFileList: trip.list,
  // A ReferTempID of 1 or 2 leads to the odometer's start or end album; without it the photo goes
  // to the trip's own album.
  Distribution_ActionMasterFile: (request: Request<Change>) => (request.body.ReferTempID ? odometer[request.body.ReferTempID] : trip).change(request),
  Distribution_ActionMasterFiles: trip.change,
  Distribution_MasterRentalFileList: odometerPhotos,
  Distribution_PODFileList: delivery.list,
  Distribution_ActionPODFile: delivery.change,
  Distribution_ActionPODFiles: delivery.change,
  Distribution_PODPickupFileList: pickUp.list,
  Distribution_ActionPODPickupFile: pickUp.change,
  Distribution_ActionPODPickupFiles: pickUp.change,

  Container_MasterFileList: containerTrip.list,
  Container_ActionMasterFile: containerTrip.change,
  Container_ActionMasterFiles: containerTrip.change,
  Container_PODFileList: container.list,
  Container_ActionPODFile: container.change,
  Container_ActionPODFiles: container.change,
}
