/*
 * Keeps the unplanned stops of each trip in the tenant's data and lets a driver explain them and
 * attach photos. The stops of a trip are made when that trip is first asked for, and later calls
 * work on the same objects, so reasons and photos last. Two ways lead to a stop: by trip and ID,
 * which makes the samples if need be, or by a search through the trips already made. Failures come
 * back as an object with Error.
 */
import type { PODFile, StoredPhoto } from '../../../src/records/files.ts'
import type { DITOLocationTemp } from '../../../src/records/temporary-stop.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

interface Stop extends DITOLocationTemp {
  photos: (StoredPhoto & { ID: number })[]
}

/** The unplanned stops of each trip. */
const stops = () => new Map<number, Stop[]>()
let photoIDs = 80_000

const minutes = 60_000
const ago = (count: number) => new Date(Date.now() - count * minutes).toISOString()

/** Three samples: a stop that the driver has explained, one that he has not, and one where he still stands. */
function stopsOf(tenant: Tenant, trip: number): Stop[] {
  const all = tenant.data(stops)
  // Times are counted back from the first request for the trip and then stay fixed; making the
  // stops again would lose the driver's changes.
  if (!all.has(trip)) {
    const made: Omit<Stop, 'ID' | 'photos'>[] = [
      {
        DateCome: ago(150),
        DateLeave: ago(75),
        MinusStop: 75,
        LocationAddress: 'Quốc lộ 1A, Bến Lức, Long An',
        ReasonID: 600,
        ReasonName: 'Nghỉ giữa ca',
        Note: 'Ăn trưa',
      },
      {
        DateCome: ago(50),
        DateLeave: ago(38),
        MinusStop: 12,
        LocationAddress: '402 Quang Trung, Gò Vấp, TP. Hồ Chí Minh',
        ReasonID: null,
        ReasonName: null,
        Note: null,
      },
      { DateCome: ago(9), DateLeave: null, MinusStop: 0, LocationAddress: null },
    ]
    // The trip's number is part of the ID, which keeps stops of different trips apart: trip 71
    // gets 710, 711 and 712. This holds for up to ten stops a trip.
    all.set(
      trip,
      made.map((stop, i) => ({ ...stop, ID: trip * 10 + i, photos: [] })),
    )
  }
  return all.get(trip)!
}

const find = (tenant: Tenant, trip: number, id: number) => stopsOf(tenant, trip).find(({ ID }) => ID === id)

interface PhotoAction {
  ActionType: 'add' | 'delete'
  MasterID: number
  LocationTempID: number
  ID: number
  item: PODFile
}

/** Where vehicles stood outside their planned stops. */
export const temporary: Operations = {
  Distribution_LocationTemp: ({ tenant, body: { filter } }: Request<{ filter: { MasterID: number } }>) =>
    stopsOf(tenant, filter.MasterID).map(({ photos: _, ...stop }) => stop),

  Distribution_LocationTemp_Action({ tenant, body: { action } }: Request<{ action: { item: DITOLocationTemp } }>) {
    const { ID, ReasonID, ReasonName, Note } = action.item
    // The search covers all trips because the lookup uses nothing but the stop's ID. A trip whose
    // stops have not been listed yet has nothing to find here.
    const stop = [...tenant.data(stops).values()].flat().find(stop => stop.ID === ID)
    if (!stop) return { Error: 'Điểm lạ không còn tồn tại.' }
    // These three fields are overwritten together, so one that is absent from the request also
    // clears its old value.
    Object.assign(stop, { ReasonID, ReasonName, Note })
  },

  Distribution_LocationTemp_PODFileList: ({
    tenant,
    body: { filter },
  }: Request<{ filter: { MasterID: number; LocationTempID: number } }>) =>
    find(tenant, filter.MasterID, filter.LocationTempID)?.photos ?? [],

  Distribution_LocationTempPODFile_Action({ tenant, body: { action } }: Request<{ action: PhotoAction }>) {
    if (action.ActionType === 'add') {
      const stop = find(tenant, action.MasterID, action.LocationTempID)
      if (!stop) return { Error: 'Điểm lạ không còn tồn tại.' }
      // Success returns nothing, and the counter is shared by all tenants, so no two added photos
      // get the same ID.
      return void stop.photos.push({ ID: ++photoIDs, AttachmentFile: action.item.FilePath })
    }
    // A deletion is found by the photo's ID alone; MasterID and LocationTempID play no part in it.
    const stop = [...tenant.data(stops).values()].flat().find(({ photos }) => photos.some(({ ID }) => ID === action.ID))
    if (!stop) return { Error: 'Hình ảnh không còn tồn tại.' }
    stop.photos = stop.photos.filter(({ ID }) => ID !== action.ID)
  },
}
