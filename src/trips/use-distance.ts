import type { DITOLocation } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { read } from '@/services/api/read'
import { heldPosition, warningNotGPS } from './actions'
import { hoursAndMinutes } from './cards/times'

interface RoadAhead {
  KM: number
  Hour: number
}

const kept = 5 * 60_000

/** The road from here to a stop, asked at most every five minutes for one place. */
export function useDistance() {
  const known = new Map<number, { road: RoadAhead; until: number }>()

  return async function getDistance({ LocationID, LocationName, Lat, Lng }: DITOLocation) {
    if ((Lat ?? -1) < 0 || (Lng ?? -1) < 0) {
      return dialogService.tell('Điểm chưa thiết lập tọa độ')
    }
    const here = heldPosition()
    if (!here.Lat || !here.Lng) return warningNotGPS()
    const held = known.get(LocationID)
    const action = { LocationID, FromLat: here.Lat, FromLng: here.Lng }
    const isFresh = held && held.until > Date.now()
    const road = isFresh ? held.road : await read<RoadAhead>(apiService.url.DOD.App_GetDistance, { action })
    if (!road) return
    if (!isFresh) known.set(LocationID, { road, until: Date.now() + kept })
    dialogService.popup({
      title: LocationName,
      body: `Khoảng cách: ${road.KM} KM\nThời gian: ${hoursAndMinutes(road.Hour)}`,
      buttons: [{ text: 'Đóng', main: true }],
    })
  }
}
