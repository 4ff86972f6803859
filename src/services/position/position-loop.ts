import { shallowRef } from 'vue'
import { GPS_FOREGROUND_MODE } from '@/app/build'
import { log } from '@/app/log'
import { position, type Fix } from '@/device/position'
import { url } from '@/app/endpoints'
import { mayPassLater, savePositions } from './gps-service'
import { keepPosition, sendWaiting } from './position-queue'
import { exchange, succeeded } from '../api/request'
import { keepVehicle, session } from '../session/session'
import { mgr } from '../session/sign-in-client'
import { distance, hasValueString, type Point } from '../values'

/** The position that every screen shares. */
interface GpsPosition extends Fix {
  /** When the phone told it. */
  GPSDate: Date
}

const held = shallowRef<GpsPosition>()
const hold = (fix: Fix): GpsPosition => (held.value = { ...fix, GPSDate: new Date() })

/** None at the start and after a search that found none. */
export const getGPS = () => held.value
export const resetGPS = () => void (held.value = undefined)
export const getGpsCoordinates = () => ({ lat: held.value?.Lat ?? null, lng: held.value?.Lng ?? null })

/** Takes one position at once. When none is found, the one held stays. */
export const setGPS = () => void position.now().then(hold, () => {})

/** Metres to the phone: -1 without a position, 0 when a coordinate is missing or not positive. */
export const checkDistance = (Lat?: number | null, Lng?: number | null) => (held.value ? distanceTo({ Lat, Lng }) : -1)
export const distanceTo = (point: Point) => distance(point, held.value).Distance

const period = 15_000
let timer: ReturnType<typeof setInterval> | undefined

export function startGPS(every = period) {
  timer ??= setInterval(tick, every)
}

export function stopGPS() {
  clearInterval(timer)
  timer = undefined
}

let searching = false

async function tick() {
  // The system's question for the permission can stay open longer than a tick.
  if (searching) return
  searching = true
  const fix = await position.now().catch(() => undefined)
  searching = false
  if (!fix) return resetGPS()
  const found = hold(fix)
  if (!session.trip.running) return
  try {
    for (const watch of watchers) watch()
  } catch (error) {
    log(`interval error: ${JSON.stringify(String(error))}`)
  }
  void sendGPS(found)
  void sendGPSBidding(found)
}

const watchers: (() => void)[] = []

/** Runs with each new position of a running trip, before it is sent. */
export const onRunningPosition = (watch: () => void) => void watchers.push(watch)

interface Run {
  /** The vehicle's code at the GPS service. Without a new one the former code stays in use. */
  gpscodemobile?: string | null
  regNo?: string | null
  /** The trip is published on the live tender platform, or on its test platform. */
  isBidding?: boolean
  isBiddingTest?: boolean
}

/** From now on positions go out for this vehicle. */
export function setRunning({ gpscodemobile, regNo, isBidding = false, isBiddingTest = false }: Run) {
  const { trip } = session
  Object.assign(trip, { isBidding, isBiddingTest })
  // With the trip's record, which the caller sets next.
  queueMicrotask(keepVehicle)
  if (!hasValueString(gpscodemobile)) return
  // Positions noted for another plate must not go out under this one.
  if (hasValueString(regNo) && regNo !== trip.regNo) Object.assign(trip, { regNo, tenderTrack: [] })
  Object.assign(trip, { gpscodemobile, running: true })
}

async function sendGPS({ Lat, Lng, GPSDate }: GpsPosition) {
  const user = mgr.getUser()
  if (!user) return
  const own = {
    VehicleCode: session.trip.gpscodemobile!,
    Lat,
    Lng,
    GpsDate: GPSDate.getTime(),
    Note: GPS_FOREGROUND_MODE,
  }
  const answer = await savePositions([own], { k: user.HeaderKey ?? '', d: user.Domain })
  if (succeeded(answer)) return sendWaiting()
  log(`sendGPS error: ${JSON.stringify(answer)}`)
  if (mayPassLater(answer)) await keepPosition(own)
}

/** The tender platform gets ten positions at a time. */
const batch = 10
/** A gateway that stays away for longer than a day misses the oldest. */
const kept = (24 * 3_600_000) / period
let sending = false

async function sendGPSBidding({ Lat, Lng, GPSDate }: GpsPosition) {
  const { trip } = session
  if (!trip.isBidding && !trip.isBiddingTest) return
  trip.tenderTrack = [...trip.tenderTrack, { t: GPSDate.getTime(), l: [Lat, Lng] as [number, number] }].slice(-kept)
  if (sending || trip.tenderTrack.length < batch) return
  sending = true
  const locs = trip.tenderTrack
  const platform = trip.isBidding ? url.GPS.SaveListPositionByBidding : url.GPS.SaveListPositionByBiddingTest
  const answer = await exchange(platform, { data: { vNumber: trip.regNo, locs } })
  sending = false
  if (!succeeded(answer)) return log(`sendGPSBidding err ${JSON.stringify(answer)}`)
  const sent = new Set(locs)
  trip.tenderTrack = trip.tenderTrack.filter(entry => !sent.has(entry))
}
