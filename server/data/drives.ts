import type { Position, ServerState } from '../state.ts'
import { siteTrips } from './distribution.ts'
import { shops, stands, warehouses } from './places.ts'
import { metres, roadBetween, type LatLng } from './roads.ts'

/** A vehicle stands at a place, and drives on to the next one. */
interface Visit {
  place: LatLng
  come: number
  leave: number
}

const minutes = 60_000
const places = [...warehouses, ...shops, ...stands]

/** The rounds of a vehicle without a known trip: a place every 90 minutes, day and night. */
function rounds(code: string, from: number, to: number): Visit[] {
  const first = [...code].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % places.length
  const slot = 90 * minutes
  const start = Math.floor(from / slot) - 1
  return Array.from({ length: Math.max(0, Math.ceil(to / slot) - start + 1) }, (_, i) => {
    const { lat, lng } = places[(first + (start + i) * 7) % places.length]
    return { place: [lat, lng], come: (start + i) * slot, leave: (start + i) * slot + 15 * minutes }
  })
}

/** The stops of the trip that the vehicle or the phone drove then. */
function tripOf(code: string, from: number, { tenants }: ServerState): Visit[] | undefined {
  const trip = tenants
    .flatMap(siteTrips)
    .find(
      ({ record: { VehicleGPSCode, VehicleGPSCodeMobile, ATD } }) =>
        [VehicleGPSCode, VehicleGPSCodeMobile].includes(code) && Math.abs(Date.parse(ATD ?? '') - from) < 2 * minutes,
    )
  return trip?.record.ListLocation?.map(stop => ({
    place: [stop.Lat!, stop.Lng!],
    come: Date.parse(stop.DateCome ?? stop.DateComeEstimate!),
    leave: Date.parse(stop.DateLeave ?? stop.DateLeaveEstimate!),
  }))
}

/** Where a vehicle was from one instant to another, every 15 seconds. */
export function drive(code: string, from: number, to: number, state: ServerState): Position[] {
  const visits = tripOf(code, from, state) ?? rounds(code, from, to)
  const positions: Position[] = []
  const note = (start: number, end: number, placeAt: (time: number) => LatLng) => {
    for (let time = Math.max(from, start); time < Math.min(end, to); time += 15_000)
      positions.push(positionAt(time, placeAt(time)))
  }
  for (const [i, visit] of visits.entries()) {
    const next = visits[i + 1]
    note(i ? visit.come : from, visit.leave, () => visit.place)
    if (next && next.come >= from && visit.leave <= to) note(visit.leave, next.come, onTheWay(visit, next))
  }
  return positions
}

/** Answers where the vehicle is at a time between two visits. Times have to be asked for in ascending order. */
function onTheWay({ place, leave }: Visit, next: Visit): (time: number) => LatLng {
  const road = roadBetween(place, next.place).flatMap(({ path }) => path)
  /** Metres from the start to each point of the way. */
  const marks = [0]
  for (let i = 1; i < road.length; i++) marks.push(marks[i - 1] + metres(road[i - 1], road[i]))
  let behind = 0
  return time => {
    const driven = (marks.at(-1)! * (time - leave)) / (next.come - leave)
    while (behind < road.length - 2 && marks[behind + 1] <= driven) behind++
    const part = (driven - marks[behind]) / (marks[behind + 1] - marks[behind] || 1)
    return [0, 1].map(axis => road[behind][axis] + (road[behind + 1][axis] - road[behind][axis]) * part) as LatLng
  }
}

/** No receiver is exact: a standing vehicle wanders by a few metres. */
function positionAt(time: number, [lat, lng]: LatLng): Position {
  const off = (phase: number) => 0.00006 * Math.sin(time / 7_000 + phase)
  return { Lat: lat + off(0), Lng: lng + off(2), GPSDate: new Date(time).toISOString() }
}
