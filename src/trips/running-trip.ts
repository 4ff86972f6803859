import { reactive } from 'vue'
import { listKind, tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { goBack, goState } from '@/services/navigation'
import { loading } from '@/services/dialogs/toast'
import { utilityService } from '@/services/utility.service'
import RatingPopup from './rating.popup.vue'
import type { StopSession } from './stop/stop-session'
import { tripWindow } from './trip-window'

const { url } = apiService

/** The delivery trip that the phone runs: the one it knows of, or the one that the server lists. */
export async function runningTripID(): Promise<number | undefined> {
  const held = apiService.getIDDITOMaster()
  if (held && held > 0) return held
  const data = { ...tripWindow(), TypeID: listKind.running }
  const trips = await underOverlay(apiService.call<DITOMasterRow[]>({ url: url.DOD.Distribution_MasterList, data }))
  const found = trips?.[0]?.ID
  if (found) apiService.setIDDITOMaster(found)
  return found
}

export async function loadTrip(id: number): Promise<DITOMaster | undefined> {
  const trip = await underOverlay(apiService.call<DITOMaster | undefined>({ url: url.DOD.Distribution_Item, data: { id } }))
  // A list that the server leaves out is empty.
  return trip && { ...trip, ListLocation: trip.ListLocation ?? [], ListGroupProduct: trip.ListGroupProduct ?? [] }
}

export const isComplete = ({ StatusOfDITOMasterID }: DITOMaster) => StatusOfDITOMasterID >= tripStatus.completed

/** From now on the phone runs this trip: positions go out for its vehicle, arrivals are noticed at its stops. */
export function takeUpTrip(trip: DITOMasterRow) {
  apiService.setIDDITOMaster(trip.ID)
  apiService.setDITOMaster(trip.Code)
  const { VehicleGPSCodeMobile: gpscodemobile, IsBidding: isBidding, IsBiddingTest: isBiddingTest, VehicleRegNo: regNo } = trip
  apiService.setRunning({ gpscodemobile, isBidding, isBiddingTest, regNo })
  apiService.setRunningItem(trip)
  if (trip.IsMobileBackgroundGPS && gpscodemobile) utilityService.activeRunBackground(gpscodemobile)
  // An earlier trip, whose end no screen has seen, may still be followed under its own vehicle.
  else void utilityService.stopRunBackground()
}

/** The phone runs no trip any more. */
export function letGoOfTrip() {
  apiService.setIDDITOMaster(-1)
  apiService.setComplete()
}

/** Leaves a trip that is over, or that nobody knows any more. */
export function leaveFinishedTrip(text: string) {
  letGoOfTrip()
  goState('distribution_accept')
  loading.show({ template: text })
}

/** The trip has just ended: congratulates the driver, or asks how it went, over the next screen. */
export function finishTrip(trip: DITOMaster, { settings, tracksPost }: Pick<StopSession, 'settings' | 'tracksPost'>) {
  // The office may have closed a trip that the driver only looks at, while another one runs.
  if (trip.ID === apiService.getIDDITOMaster()) letGoOfTrip()
  if (tracksPost) goBack()
  else goState('distribution_accept')
  if (settings.IsMobileAllowDriverRatingTripComplete) showRatingCompletedTrip(trip)
  else loading.show({ template: 'Đã hoàn thành chuyến !!!' })
}

function showRatingCompletedTrip({ ID, Code }: DITOMaster) {
  const popupdata = reactive({ Rating: 0 })
  const rate = () => goState('distribution_rating_trip', { ID, Code, Rating: popupdata.Rating, ViewOnly: false })
  dialogService.closeAllPopup()
  dialogService.popup({
    title: `Chuyến ${Code} đã hoàn thành`,
    body: RatingPopup,
    popupdata,
    buttons: [{ text: 'Để sau' }, { text: 'Đánh giá', main: true, onTap: rate }],
  })
}
