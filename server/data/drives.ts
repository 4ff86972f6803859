import type { ServerState } from '../state.ts'
import { tripsOf } from '../operations/delivery.ts'
import { shops, stands, warehouses } from './places.ts'
import { metres, roadBetween, type LatLng } from './roads.ts'

export interface Position {
  Lat: number
  Lng: number
  /** An instant, as ISO 8601 text. */
  GPSDate: string
}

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
function tripOf(code: string, from: number, { tenants, accounts }: ServerState): Visit[] | undefined {
  const trips = tenants.flatMap(tenant => accounts.filter(account => account.driverID && account.tenants.includes(tenant.id as never)).flatMap(account => tripsOf(tenant, account)))
  const trip = trips.find(({ record }) => [record.VehicleGPSCode, record.VehicleGPSCodeMobile].includes(code) && Math.abs(Date.parse(record.ATD ?? '') - from) < 2 * minutes)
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
  const step = 15_000
  for (const [i, { place, come, leave }] of visits.entries()) {
    const next = visits[i + 1]
    for (let time = Math.max(from, i ? come : from); time < Math.min(leave, to); time += step) positions.push(at(time, place))
    if (!next || next.come < from || leave > to) continue
    const way = roadBetween(place, next.place).flatMap(({ path }) => path)
    const marks = [0]
    for (let j = 1; j < way.length; j++) marks.push(marks[j - 1] + metres(way[j - 1], way[j]))
    let behind = 0
    for (let time = Math.max(from, leave); time < Math.min(next.come, to); time += step) {
      const driven = (marks.at(-1)! * (time - leave)) / (next.come - leave)
      while (behind < way.length - 2 && marks[behind + 1] <= driven) behind++
      const part = (driven - marks[behind]) / (marks[behind + 1] - marks[behind] || 1)
      positions.push(at(time, [0, 1].map(k => way[behind][k] + (way[behind + 1][k] - way[behind][k]) * part) as LatLng))
    }
  }
  return positions
}

/** No receiver is exact: a standing vehicle wanders by a few metres. */
function at(time: number, [lat, lng]: LatLng): Position {
  const off = (phase: number) => 0.00006 * Math.sin(time / 7_000 + phase)
  return { Lat: lat + off(0), Lng: lng + off(2), GPSDate: new Date(time).toISOString() }
}
