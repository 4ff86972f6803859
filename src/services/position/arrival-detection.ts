import { versions } from '@/app/build'
import { stopStatus } from '@/records/distribution'
import { apiService } from '../api/api.service'
import { dialogService } from '../dialogs/dialog.service'
import { goInRole } from '../navigation'
import { distanceTo, getGPS } from './position-loop'
import { session } from '../session/session'
import { holdsUnsent } from '../unsent'
import type { Point } from '../values'
import { refuse } from '../api/refuse'

/** A place with the distances, in kilometres, at which it counts as reached and as left. */
interface Place extends Point {
  ID: number
  KMCome?: number
  KMOut?: number
}

interface Stop extends Place {
  LocationName?: string
  IsNotApplyMobileAutoLocation?: boolean
  COTOLocationStatusID?: number
  DITOLocationStatusID?: number
}

interface Station extends Place {
  Name?: string
}

/** The fields of the running trip's record that are read here. */
interface WatchedTrip {
  ID: number
  /** Arrivals and departures at stops are noticed. */
  IsMobileAutoGEO?: boolean
  /** Arrivals and departures at stops are also sent to the server at once. */
  IsMobileAutoLocation?: boolean
  /** Arrivals and departures at toll stations are noticed. */
  IsMobileTruckAutoCheckStation?: boolean
  ListLocation?: Stop[]
}

const runningTrip = () => (session.trip.running ? (session.trip.item as WatchedTrip | undefined) : undefined)
const isMeasurable = (point?: Point) => (point?.Lat ?? 0) > 0 && (point?.Lng ?? 0) > 0
const notify = (message: string) => dialogService.alert({ title: 'Thông báo', message, notice: true })

/**
 * The event to wait for at a stop, by the stop's status: a planned one will be reached, a reached one left. Stops with
 * another status are not watched.
 */
const nextAt: Record<number, 'come' | 'leave'> = {
  [stopStatus.planned]: 'come',
  [stopStatus.arrived]: 'leave',
  294: 'come',
  295: 'leave',
}

/** The stops whose arrival or departure the driver has been told. He is told once until the app ends. */
const announced = { come: new Set<number>(), leave: new Set<number>() }

/** Notices which stops of the running trip have been reached or left. */
export function checkGEO() {
  const trip = runningTrip()
  if (!trip?.IsMobileAutoGEO) return
  for (const stop of trip.ListLocation ?? []) {
    const container = nextAt[stop.COTOLocationStatusID ?? 0]
    const event = container ?? nextAt[stop.DITOLocationStatusID ?? 0]
    if (!event || announced[event].has(stop.ID) || !happened(event, stop)) continue
    announced[event].add(stop.ID)
    const isDelivery = !container
    if (isDelivery && trip.IsMobileAutoLocation && !stop.IsNotApplyMobileAutoLocation)
      void GeofencingDist(trip, stop, event)
    void announce(event, stop, isDelivery)
  }
}

function happened(event: 'come' | 'leave', stop: Stop) {
  if (!isMeasurable(stop) || !isMeasurable(getGPS())) return false
  const metres = distanceTo(stop)
  if (event === 'come') return !!stop.KMCome && metres < stop.KMCome * 1000
  return !!stop.KMOut && metres > stop.KMOut * 1000
}

async function announce(event: 'come' | 'leave', { ID, LocationName }: Stop, isDelivery: boolean) {
  const done = event === 'come' ? 'đến' : 'rời'
  const agreed = await notify(
    `Chú ý: Hệ thống phát hiện đã ${done} điểm ${LocationName ?? ''}, vui lòng vào điểm này để xác nhận`,
  )
  // Opening the stop would lose what the driver is typing.
  if (!agreed || !isDelivery || holdsUnsent()) return
  if (event === 'leave') goInRole('distribution_status')
  else
    goInRole(
      apiService.getDomainName().includes('meridox')
        ? 'distribution_meridox_showStatusLocation'
        : 'distribution_showStatusLocation',
      { ID },
    )
}

const whereAndWhen = () => ({
  OPSLocationDate: new Date().toISOString(),
  Lat: getGPS()?.Lat,
  Lng: getGPS()?.Lng,
  StandID: 0,
  TypeOfStandID: 2,
})

/** Checks the trip in or out at a stop. A refusal is not shown: the notice already asks the driver to confirm there. */
async function GeofencingDist(trip: WatchedTrip, stop: Stop, event: 'come' | 'leave') {
  const action = {
    ActionType: `location${event}`,
    DITOMasterID: trip.ID,
    OPSLocationID: stop.ID,
    ...whereAndWhen(),
    ...versions,
  }
  await apiService
    .call({ url: apiService.url.DOD.Distribution_Action, data: { action } })
    .catch(error => dialogService.alertErr(error, true))
}

/** The toll station that a trip has reached, until its departure is recorded. */
let current: { trip: number; station: Station; leaving?: boolean } | undefined

/** Notices when the running trip reaches or leaves a toll station. Only one station is followed at a time. */
export function checkListStation() {
  const trip = runningTrip()
  if (!trip?.IsMobileTruckAutoCheckStation) return
  // The station of an earlier trip must not be recorded on this one.
  if (current?.trip !== trip.ID) current = undefined
  if (!current) {
    const station = (session.trip.stations as Station[]).find(isReached)
    if (!station) return
    current = { trip: trip.ID, station }
    void notify(`Chú ý: Hệ thống phát hiện đã tới trạm ${station.Name ?? ''}`)
  } else if (!current.leaving && distanceTo(current.station) > (current.station.KMOut ?? 0) * 1000) {
    void leaveStation(current)
  }
}

const isReached = (station: Station) =>
  !!station.KMCome && isMeasurable(station) && isMeasurable(getGPS()) && distanceTo(station) <= station.KMCome * 1000

/** Tells the driver that he has left the station, and records it. If that fails, the next position tries again. */
async function leaveStation(passage: NonNullable<typeof current>) {
  passage.leaving = true
  const agreed = await notify(`Chú ý: Hệ thống phát hiện đã rời trạm ${passage.station.Name ?? ''}`)
  if (agreed && getGPS()) await recordStation(passage)
  passage.leaving = false
}

async function recordStation(passage: NonNullable<typeof current>) {
  const action = {
    ActionType: 'addstation',
    DITOMasterID: passage.trip,
    ...whereAndWhen(),
    StationID: passage.station.ID,
    ...versions,
  }
  try {
    const reply = await apiService.call({ url: apiService.url.DOD.Distribution_Action, data: { action } })
    if (reply?.Error) void refuse(reply.Error)
    // Also after a refusal: to try again with every position would change nothing.
    if (current === passage) current = undefined
  } catch (error) {
    await dialogService.alertErr(error, true)
  }
}
