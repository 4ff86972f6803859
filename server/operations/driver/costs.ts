import type { PODFile, StoredPhoto } from '../../../src/records/files.ts'
import { isRecent } from '../../actions/costs.ts'
import type { Operations, Request } from '../../tenant.ts'

/** The photos of each cost and station, by its kind and id: "cost-12". */
const albums = () => new Map<string, (StoredPhoto & { ID: number })[]>()
let photoIDs = 90_000

interface Change {
  ActionType: 'add' | 'delete'
  /** The cost or the station. Requests for a list write these fields in another way. */
  TroubleID?: number
  troubleid?: number
  StationID?: number
  stationID?: number
  ID?: number
  item?: PODFile | ''
  files?: PODFile[]
}

const ownerOf = ({ troubleid, TroubleID = troubleid, stationID, StationID = stationID }: Change) =>
  TroubleID ? { name: `cost-${TroubleID}`, id: TroubleID } : { name: `station-${StationID}`, id: StationID! }

/** Records from before the server's start have a photo. */
function open({ tenant, origin, body }: Request<Change>) {
  const all = tenant.data(albums)
  const { name, id } = ownerOf(body)
  if (!all.has(name))
    all.set(
      name,
      isRecent(id) ? [] : [{ ID: ++photoIDs, AttachmentFile: `${origin}/dev/files/sample/bien-lai-${name}.jpg` }],
    )
  return all.get(name)!
}

function change(request: Request<Change>) {
  const photos = open(request)
  const { ActionType, ID, item, files = [item as PODFile] } = request.body
  if (ActionType === 'add')
    return void photos.push(...files.map(({ FilePath }) => ({ ID: ++photoIDs, AttachmentFile: FilePath })))
  const place = photos.findIndex(photo => photo.ID === ID)
  if (place < 0) return { Error: 'Hình ảnh không còn tồn tại.' }
  photos.splice(place, 1)
}

/** The photos of costs and toll fees. */
export const costs: Operations = {
  Distribution_TroubleFileList: open,
  Distribution_ActionTroubleFile: change,
  Distribution_ActionTroubleFiles: change,
  Distribution_StationFileList: open,
  Distribution_ActionStationFile: change,
  Distribution_ActionStationFiles: change,
  Container_TroubleFileList: open,
  Container_ActionTroubleFile: change,
  Container_ActionTroubleFiles: change,
  Container_StationFileList: open,
  Container_ActionStationFile: change,
  Container_ActionStationFiles: change,
}
