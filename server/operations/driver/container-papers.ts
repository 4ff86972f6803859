/*
 * Keeps two albums of photos for container trips, one for the papers of containers and orders and
 * one for the stops themselves. A change first looks up the trip and stops if its photos are
 * locked, then changes the album, and last brings the upload marks in the trip's record up to
 * date. The marks must come last, because the count at a stop is read back from the changed album.
 */
import type { PODFile } from '../../../src/records/files.ts'
import { findContainerTrip } from '../../data/container.ts'
import type { Operations, Request } from '../../tenant.ts'
import { albums, isFor, type Change } from '../general/photos.ts'

/** The papers of a trip's containers and orders, and the photos that are kept with a stop itself. */
const papers = albums('container papers', [])
const ofStop = albums('container stop', [])

interface Papers {
  files?: PODFile[]
  request: {
    ActionType?: 1 | 2
    MasterID: number
    OPSLocationID?: number
    ListOPSContainerID?: number[]
    ListOrderID?: number[]
    ListFileID?: number[]
  }
}

const locked = { Error: 'Chuyến đã khóa, không thể thay đổi hình ảnh.' }

/** The papers of the named containers; if orders are named, only those of these orders. */
function listPapers({ body: { request: asked }, ...request }: Request<Papers>) {
  // Missing lists become empty. A photo that names no container passes the first filter whatever
  // was asked, while one that names containers needs at least one of them in the request.
  const { MasterID, ListOPSContainerID = [], ListOrderID = [] } = asked
  return papers
    .list({ ...request, body: { masterID: MasterID } })
    .filter(({ containers }) => !containers?.length || containers.some(id => ListOPSContainerID.includes(id)))
    .filter(photo => !ListOrderID.length || isFor(ListOrderID)(photo))
}

function changePapers({ body: { files, request: asked }, ...request }: Request<Papers>) {
  const { ActionType, MasterID, OPSLocationID, ListOPSContainerID = [], ListOrderID, ListFileID } = asked
  const trip = findContainerTrip(request, MasterID)?.record
  // A trip that is not found counts as unlocked: the album is still changed, but there is no
  // record to mark.
  if (trip?.IsMobileConstraintPODImageLockedMaster) return locked
  // An ActionType other than 1, or none, is taken as a deletion, which passes on just the first id
  // of ListFileID.
  const isNew = ActionType === 1
  const reply = papers.change({
    ...request,
    body: {
      ActionType: isNew ? 'add' : 'delete',
      MasterID,
      files,
      ListOrderID,
      ListOPSContainerID,
      ID: ListFileID?.[0],
    },
  })
  if (!trip || !isNew) return reply
  const stop = trip.ListLocation.find(({ ID }) => ID === OPSLocationID)
  if (stop) stop.IsPODUploaded = true
  // Marks the lines of the named containers, narrowed to the named orders if that list was sent.
  // The ||= keeps a mark that an earlier upload has set.
  for (const line of trip.ListGroupProduct)
    line.HasUpload ||=
      ListOPSContainerID.includes(line.OPSContainerID) && (!ListOrderID || ListOrderID.includes(line.OrderID))
  return reply
}

function changeStopPhotos(request: Request<Change>) {
  const { MasterID, OPSLocationID } = request.body
  const trip = findContainerTrip(request, MasterID)?.record
  if (trip?.IsMobileConstraintPODImageLockedMaster) return locked
  const reply = ofStop.change(request)
  // The id is converted because the request may carry it as text, which would never strictly equal
  // the number in the record.
  const stop = trip?.ListLocation.find(({ ID }) => ID === Number(OPSLocationID))
  if (!stop) return reply
  // Counted afresh from the album rather than stepped up or down, so adding several photos at once
  // and deleting one both end at the right number.
  stop.NumOfPODUploaded = ofStop.list({ ...request, body: { masterID: MasterID, opsLocationID: OPSLocationID } }).length
  // What is photographed at an inspection stand are its papers too.
  if (stop.IsInspectionStand) stop.IsPODUploaded = stop.NumOfPODUploaded > 0
  return reply
}

export const containerPapers: Operations = {
  Container_ListPOD: (request: Request<Papers>) =>
    listPapers(request).map(photo => ({ ...photo, ListFileID: [photo.ID] })),
  Container_ActionPOD: changePapers,
  Container_COLocationFileList: ofStop.list,
  Container_ActionCOLocationFile: changeStopPhotos,
  Container_ActionCOLocationFiles: changeStopPhotos,
}
