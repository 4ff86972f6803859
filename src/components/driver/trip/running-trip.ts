import { reactive } from 'vue'
import { log } from '@/app/log'
import { activeRunBackground, stopRunBackground } from '@/device/background-tracking'
import { tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, goBack, goState } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { loading } from '@/services/dialogs/toast'
import { listTrips, type TripsOf } from '@/trips/list-trips'
import { isComplete, loadTrip } from '@/trips/trip-record'
import RatingPopup from './rating.popup.vue'

const { url } = apiService

/** The delivery trip that the phone runs. If the phone knows none, the server's list tells. */
export async function runningTripID(): Promise<number | undefined> {
  const held = apiService.getIDDITOMaster()
  if (held && held > 0) return held
  const found = (await listRunning('Distribution_MasterList'))[0]?.ID
  if (found) apiService.setIDDITOMaster(found)
  return found
}

/** The driver's running trips of one kind, as the server lists them. */
export const listRunning = (list: TripsOf) => listTrips(list, 'running')

/** The office may have closed the trip, or taken it back to the plan. */
export const isOnTheRoad = (trip: DITOMaster) => !isComplete(trip) && trip.StatusOfDITOMasterID !== tripStatus.planned

/** Reads the running trip again before a post about it. Undefined: it does not run any more. */
export async function runningNow({ ID }: DITOMaster): Promise<DITOMaster | undefined> {
  const now = await loadTrip(ID)
  return now && isOnTheRoad(now) ? now : undefined
}

/** Loads the toll stations, at which the phone notices the vehicle whatever screen is open. */
export const loadStations = () =>
  apiService.call<object[] | undefined>({ url: url.DOD.App_StationCheck_List }).then(
    stations => apiService.setListStationCheck(stations ?? []),
    error => log(`The toll stations did not arrive: ${JSON.stringify(error)}`),
  )

/** Makes this trip the one that the phone runs. */
export function takeUpTrip(trip: DITOMasterRow) {
  apiService.setIDDITOMaster(trip.ID)
  apiService.setDITOMaster(trip.Code)
  follow(trip)
}

type Followed = Pick<
  DITOMasterRow,
  'ID' | 'VehicleGPSCodeMobile' | 'IsBidding' | 'IsBiddingTest' | 'VehicleRegNo' | 'IsMobileBackgroundGPS'
>

/** From now on positions go out for the trip's vehicle, and arrivals are noticed at its stops. */
export function follow(trip: Followed) {
  const {
    VehicleGPSCodeMobile: gpscodemobile,
    IsBidding: isBidding,
    IsBiddingTest: isBiddingTest,
    VehicleRegNo: regNo,
  } = trip
  apiService.setRunning({ gpscodemobile, isBidding, isBiddingTest, regNo })
  apiService.setRunningItem(trip)
  if (trip.IsMobileBackgroundGPS && gpscodemobile) activeRunBackground(gpscodemobile)
  // The phone may still follow an earlier trip whose end it has missed. Its vehicle differs from this one's.
  else void stopRunBackground()
}

/** Ends the delivery trip that the phone runs. */
export function letGoOfTrip() {
  apiService.setIDDITOMaster(-1)
  followNone('DI')
}

/**
 * To be called when the server lists no running trip of this kind: the last one may have ended without any screen
 * noticing. If the phone follows a trip of the other kind, it goes on with that.
 */
export function followNone(kind: 'DI' | 'CO') {
  const isContainer = kind === 'CO'
  if ((session.trip.container ?? isContainer) === isContainer) apiService.setComplete()
}

/**
 * To be called when a trip has ended. If it is not the one that the phone runs, nothing changes: the driver may only be
 * looking at it.
 */
export function letGoOf(trip: Pick<DITOMasterRow, 'ID' | 'VehicleGPSCodeMobile'>) {
  if (isFollowed(trip) || trip.ID === apiService.getIDDITOMaster()) letGoOfTrip()
}

export function isFollowed({ ID, VehicleGPSCodeMobile }: Pick<Followed, 'ID' | 'VehicleGPSCodeMobile'>): boolean {
  const followed = apiService.getRunningItem() as { ID: number } | undefined
  // After a restart the phone knows the vehicle alone.
  return followed ? followed.ID === ID : !!VehicleGPSCodeMobile && VehicleGPSCodeMobile === session.trip.gpscodemobile
}

/** Leaves a trip that is over, that the server no longer has, or that the office has taken back to the plan. */
export function leaveFinishedTrip() {
  letGoOfTrip()
  backTo('distribution_accept')
  loading.show({ template: 'Hiện tại chưa có chuyến đang chạy' })
}

/** Leaves a trip that has just ended. Over the next screen the driver is congratulated, or asked how the trip went. */
export function finishTrip(trip: DITOMaster, settings: SysSetting) {
  letGoOf(trip)
  if (tracksPost()) goBack()
  else backTo('distribution_accept')
  congratulate(trip, settings, 'distribution_rating_trip')
}

/** Says that the trip is complete, or asks how it went on the screen for its rating. */
export function congratulate(
  trip: { ID: number; Code: string },
  settings: SysSetting,
  rating: 'distribution_rating_trip' | 'container_rating_trip',
  text = 'Đã hoàn thành chuyến !!!',
) {
  if (settings.IsMobileAllowDriverRatingTripComplete) showRatingCompletedTrip(trip, rating)
  else loading.show({ template: text })
}

/** The user follows postal trips, and goes back to them from a stop. */
export const tracksPost = () => !!settingService.data.IsOraxel && !!loginService.userInfo.isMobilePOSTracking

function showRatingCompletedTrip(
  { ID, Code }: { ID: number; Code: string },
  rating: Parameters<typeof congratulate>[2],
) {
  const popupdata = reactive({ Rating: 0 })
  const rate = () => goState(rating, { ID, Code, Rating: popupdata.Rating, ViewOnly: false })
  dialogService.closeAllPopup()
  dialogService.popup({
    title: `Chuyến ${Code} đã hoàn thành`,
    body: RatingPopup,
    popupdata,
    buttons: [{ text: 'Để sau' }, { text: 'Đánh giá', main: true, onTap: rate }],
  })
}
