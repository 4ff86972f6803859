import { reactive, toRaw } from 'vue'
import { log } from '@/app/log'
import { activeRunBackground, stopRunBackground } from '@/device/background-tracking'
import type { DITOMaster, DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, goBack, goState } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { loading } from '@/services/dialogs/toast'
import { listTrips, type TripsOf } from './list-trips'
import RatingPopup from './rating.popup.vue'

const { url } = apiService

/** The delivery trip that the phone runs: the one it knows of, or the one that the server lists. */
export async function runningTripID(): Promise<number | undefined> {
  const held = apiService.getIDDITOMaster()
  if (held && held > 0) return held
  const found = (await listRunning('Distribution_MasterList'))[0]?.ID
  if (found) apiService.setIDDITOMaster(found)
  return found
}

/** The delivery trip that runs, as it was loaded last: its board begins with it, under the overlay. */
export function heldTrip(): DITOMaster | undefined {
  const [held, loaded] = [session.trip.item, session.loadedTrip].map(toRaw) as (DITOMaster | undefined)[]
  if (!session.trip.running || held?.Code !== session.deliveryTripCode) return undefined
  // The screen of a stop knows more than the board did.
  return loaded?.ID === held?.ID ? loaded : held
}

/** The driver's running trips of one kind, as the server lists them. */
export const listRunning = (list: TripsOf) => listTrips(list, 'running')

/** Toll stations are noticed from any screen. */
export const loadStations = () =>
  apiService.call<object[] | undefined>({ url: url.DOD.App_StationCheck_List }).then(
    stations => apiService.setListStationCheck(stations ?? []),
    error => log(`The toll stations did not arrive: ${JSON.stringify(error)}`),
  )

/** From now on the phone runs this trip. */
export function takeUpTrip(trip: DITOMasterRow) {
  apiService.setIDDITOMaster(trip.ID)
  apiService.setDITOMaster(trip.Code)
  follow(trip)
}

type Followed = Pick<
  DITOMasterRow,
  'ID' | 'VehicleGPSCodeMobile' | 'IsBidding' | 'IsBiddingTest' | 'VehicleRegNo' | 'IsMobileBackgroundGPS'
>

/** Positions go out for the trip's vehicle, and arrivals are noticed at its stops. */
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

/** The phone runs no trip any more. */
export function letGoOfTrip() {
  apiService.setIDDITOMaster(-1)
  apiService.setComplete()
}

/** No trip of this kind runs, and no screen may have seen the end of the last one. The phone may also follow one of the other kind. */
export function followNone(kind: 'DI' | 'CO') {
  const isContainer = kind === 'CO'
  if ((session.trip.container ?? isContainer) === isContainer) apiService.setComplete()
}

/** This trip has ended. The office may have closed one that the driver only looks at, while another one runs. */
export function letGoOf(trip: Pick<DITOMasterRow, 'ID' | 'VehicleGPSCodeMobile'>) {
  if (isFollowed(trip) || trip.ID === apiService.getIDDITOMaster()) letGoOfTrip()
}

export function isFollowed({ ID, VehicleGPSCodeMobile }: Pick<Followed, 'ID' | 'VehicleGPSCodeMobile'>): boolean {
  const followed = apiService.getRunningItem() as { ID: number } | undefined
  // After a restart the phone knows the vehicle alone.
  return followed ? followed.ID === ID : !!VehicleGPSCodeMobile && VehicleGPSCodeMobile === session.trip.gpscodemobile
}

/** Leaves a trip that is over, or that nobody knows any more. */
export function leaveFinishedTrip(text: string) {
  letGoOfTrip()
  backTo('distribution_accept')
  loading.show({ template: text })
}

/** The trip has just ended: congratulates the driver, or asks how it went, over the next screen. */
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
