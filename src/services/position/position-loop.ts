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

/** The phone's position, as all screens share it. */
interface GpsPosition extends Fix {
  /** When the phone told its position. */
  GPSDate: Date
}

const lastPosition = shallowRef<GpsPosition>()
const setPosition = (fix: Fix): GpsPosition => (lastPosition.value = { ...fix, GPSDate: new Date() })

/** The phone's last position. Undefined at the start, and when the phone finds none. */
export const getGPS = () => lastPosition.value
export const resetGPS = () => void (lastPosition.value = undefined)
export const getGpsCoordinates = () => ({ lat: lastPosition.value?.Lat ?? null, lng: lastPosition.value?.Lng ?? null })

/** Asks the phone for its position at once. If it finds none, the last one stays. */
export const setGPS = () => void position.now().then(setPosition, () => {})

/**
 * The distance to the phone in metres; -1 if the phone has no position, 0 if a coordinate is missing or not positive.
 */
export const checkDistance = (Lat?: number | null, Lng?: number | null) =>
  lastPosition.value ? distanceTo({ Lat, Lng }) : -1
export const distanceTo = (point: Point) => distance(point, lastPosition.value).Distance

const period = 15_000
let timer: ReturnType<typeof setInterval> | undefined

export function startGPS(every = period) {
  timer ??= setInterval(tick, every)
}

export function stopGPS() {
  clearInterval(timer)
  timer = undefined
}

let isSearching = false

async function tick() {
  // The system may still be asking the user for the permission.
  if (isSearching) return
  isSearching = true
  const fix = await position.now().catch(() => undefined)
  isSearching = false
  if (!fix) return resetGPS()
  const found = setPosition(fix)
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

/** Sends the phone's positions from now on as those of this vehicle. */
export function setRunning({ gpscodemobile, regNo, isBidding = false, isBiddingTest = false }: Run) {
  const { trip } = session
  Object.assign(trip, { isBidding, isBiddingTest })
  // Not at once: it also keeps facts from the trip's record, which the caller sets right after this.
  queueMicrotask(keepVehicle)
  if (!hasValueString(gpscodemobile)) return
  // Positions noted for another plate must not go out under this one.
  if (hasValueString(regNo) && regNo !== trip.regNo) Object.assign(trip, { regNo, tenderTrack: [] })
  Object.assign(trip, { gpscodemobile, running: true })
}

async function sendGPS({ Lat, Lng, GPSDate }: GpsPosition) {
  const user = mgr.getUser()
  if (!user) return
  const vehiclePosition = {
    VehicleCode: session.trip.gpscodemobile!,
    Lat,
    Lng,
    GpsDate: GPSDate.getTime(),
    Note: GPS_FOREGROUND_MODE,
  }
  const answer = await savePositions([vehiclePosition], { k: user.HeaderKey ?? '', d: user.Domain })
  if (succeeded(answer)) return sendWaiting()
  log(`sendGPS error: ${JSON.stringify(answer)}`)
  if (mayPassLater(answer)) await keepPosition(vehiclePosition)
}

/** How many positions have to gather before the tender platform gets them. */
const batch = 10
/** How many positions wait at the most, if the platform does not answer: those of a day. */
const mostKept = (24 * 3_600_000) / period
let isSending = false

async function sendGPSBidding({ Lat, Lng, GPSDate }: GpsPosition) {
  const { trip } = session
  if (!trip.isBidding && !trip.isBiddingTest) return
  trip.tenderTrack = [...trip.tenderTrack, { t: GPSDate.getTime(), l: [Lat, Lng] as [number, number] }].slice(-mostKept)
  if (isSending || trip.tenderTrack.length < batch) return
  isSending = true
  const locs = trip.tenderTrack
  const platform = trip.isBidding ? url.GPS.SaveListPositionByBidding : url.GPS.SaveListPositionByBiddingTest
  const answer = await exchange(platform, { data: { vNumber: trip.regNo, locs } })
  isSending = false
  if (!succeeded(answer)) return log(`sendGPSBidding err ${JSON.stringify(answer)}`)
  const sent = new Set(locs)
  trip.tenderTrack = trip.tenderTrack.filter(entry => !sent.has(entry))
}
