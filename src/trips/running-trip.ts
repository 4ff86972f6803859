import { reactive } from 'vue'
import { log } from '@/app/log'
import { activeRunBackground, stopRunBackground } from '@/device/background-tracking'
import { listKind, tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { underOverlay } from '@/services/dialogs/loading.service'
import { backTo, goBack, goState } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { loading } from '@/services/dialogs/toast'
import RatingPopup from './rating.popup.vue'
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
  return trip && whole(trip)
}

/** Toll stations are noticed from any screen. */
export const loadStations = () =>
  apiService.call<object[] | undefined>({ url: url.DOD.App_StationCheck_List }).then(
    stations => apiService.setListStationCheck(stations ?? []),
    error => log(`The toll stations did not arrive: ${JSON.stringify(error)}`),
  )

/** Lists that the server leaves out are empty. */
export const whole = <Trip extends DITOMasterRow>(trip: Trip): Trip =>
  ({ ...trip, ListLocation: trip.ListLocation ?? [], ListGroupProduct: trip.ListGroupProduct ?? [] })

export const isComplete = ({ StatusOfDITOMasterID }: DITOMaster) => StatusOfDITOMasterID >= tripStatus.completed

/** From now on the phone runs this trip: positions go out for its vehicle, arrivals are noticed at its stops. */
export function takeUpTrip(trip: DITOMasterRow) {
  apiService.setIDDITOMaster(trip.ID)
  apiService.setDITOMaster(trip.Code)
  const { VehicleGPSCodeMobile: gpscodemobile, IsBidding: isBidding, IsBiddingTest: isBiddingTest, VehicleRegNo: regNo } = trip
  apiService.setRunning({ gpscodemobile, isBidding, isBiddingTest, regNo })
  apiService.setRunningItem(trip)
  if (trip.IsMobileBackgroundGPS && gpscodemobile) activeRunBackground(gpscodemobile)
  // An earlier trip, whose end no screen has seen, may still be followed under its own vehicle.
  else void stopRunBackground()
}

/** The phone runs no trip any more. */
export function letGoOfTrip() {
  apiService.setIDDITOMaster(-1)
  apiService.setComplete()
}

/** This trip has ended. The office may have closed one that the driver only looks at, while another one runs. */
export function letGoOf({ ID, VehicleGPSCodeMobile }: Pick<DITOMasterRow, 'ID' | 'VehicleGPSCodeMobile'>) {
  const followed = apiService.getRunningItem() as { ID: number } | undefined
  // After a restart the phone knows the vehicle alone.
  const isFollowed = followed ? followed.ID === ID : !!VehicleGPSCodeMobile && VehicleGPSCodeMobile === session.trip.gpscodemobile
  if (isFollowed || ID === apiService.getIDDITOMaster()) letGoOfTrip()
}

/** Leaves a trip that is over, or that nobody knows any more. */
export function leaveFinishedTrip(text: string) {
  letGoOfTrip()
  goState('distribution_accept', {}, { replace: true })
  loading.show({ template: text })
}

/** The trip has just ended: congratulates the driver, or asks how it went, over the next screen. */
export function finishTrip(trip: DITOMaster, settings: SysSetting) {
  letGoOf(trip)
  if (tracksPost()) goBack()
  else backTo('distribution_accept')
  if (settings.IsMobileAllowDriverRatingTripComplete) showRatingCompletedTrip(trip)
  else loading.show({ template: 'Đã hoàn thành chuyến !!!' })
}

/** The user follows postal trips, and goes back to them from a stop. */
export const tracksPost = () => !!settingService.data.IsOraxel && !!loginService.userInfo.isMobilePOSTracking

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
