import { shallowRef } from 'vue'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'

/** The trip whose route a map shows. It is loaded here, never taken from another screen. */
export function useMapTrip<Trip>(
  find: () => number | undefined | Promise<number | undefined>,
  load: (id: number) => Promise<Trip | undefined>,
) {
  const trip = shallowRef<Trip>()

  async function getLocation() {
    const id = await find()
    return (id && (await load(id))) || null
  }

  async function loadLocation() {
    const found = await attempt(getLocation(), dialogService.alertErr)
    if (found) trip.value = found
    else if (found === null) await dialogService.tell('Không tìm thấy chuyến!')
  }

  void loadLocation()
  return trip
}
