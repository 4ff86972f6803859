import type { DITOLocation } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { read } from '@/services/api/read'
import type { Point } from '@/services/values'
import { heldPosition, warningNotGPS } from './actions'
import { hoursAndMinutes } from './cards/times'

interface RoadAhead {
  KM: number
  Hour: number
}

const keptFor = 5 * 60_000

/**
 * The road from here to a stop, asked at most every five minutes for one place. "Here" is where the phone is, unless
 * `from` tells another place; `missing` says why there is none.
 */
export function useDistance({ from = heldPosition as () => Point, missing = warningNotGPS as () => unknown } = {}) {
  const known = new Map<number, { road: RoadAhead; until: number }>()

  return async function getDistance({ LocationID, LocationName, Lat, Lng }: DITOLocation) {
    if ((Lat ?? -1) < 0 || (Lng ?? -1) < 0) {
      return dialogService.tell('Điểm chưa thiết lập tọa độ')
    }
    const here = from()
    if (!here.Lat || !here.Lng) return missing()
    const held = known.get(LocationID)
    const action = { LocationID, FromLat: here.Lat, FromLng: here.Lng }
    const isFresh = held && held.until > Date.now()
    const road = isFresh ? held.road : await read<RoadAhead>(apiService.url.DOD.App_GetDistance, { action })
    if (!road) return
    if (!isFresh) known.set(LocationID, { road, until: Date.now() + keptFor })
    dialogService.popup({
      title: LocationName,
      body: `Khoảng cách: ${road.KM} KM\nThời gian: ${hoursAndMinutes(road.Hour)}`,
      buttons: [{ text: 'Đóng', main: true }],
    })
  }
}
