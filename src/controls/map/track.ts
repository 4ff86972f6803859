import { outside } from '@/app/addresses'
import { dates } from '@/services/dates'
import { apiService } from '@/services/api/api.service'
import { distance } from '@/services/values'
import type { LatLng } from './types'

export interface GpsTrackRequest {
  /** GPS code of the vehicle's device or of the driver's phone. */
  vehiclecode?: string | null
  dtfrom?: Date | string | null
  dtto?: Date | string | null
  /** Whether the track was recorded by a phone. */
  isMobile?: boolean
  /** Only the ends are told, and no line is drawn. */
  hide?: boolean
}

export interface GpsPosition {
  Lat: number
  Lng: number
}

/** A part of the track that is at least 50 metres long. */
export type Hop = [from: GpsPosition, to: GpsPosition]

export interface RecordedTrack {
  first?: GpsPosition
  last?: GpsPosition
  /** The line from end to end, through the ends of the hops. */
  line: LatLng[]
  /** The hops with an arrow, which shows the direction. */
  arrows: Hop[]
}

/** The address that answers the track. Undefined while the vehicle or an end of the time window is missing. */
export function trackAddress({ vehiclecode, dtfrom, dtto, isMobile = false }: GpsTrackRequest): string | undefined {
  if (!vehiclecode || !dtfrom || !dtto) return undefined
  const query = {
    t: apiService.url.GPS._token,
    gpsCode: vehiclecode,
    startTime: dates.toYYMMDDHMS(dtfrom),
    endTime: dates.toYYMMDDHMS(dtto),
    ismobile: isMobile,
  }
  return `${outside.gps}/v1/gps/position-by-timewindow?${Object.entries(query)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')}`
}

const isElsewhere = (from: GpsPosition, to: GpsPosition) => from.Lat !== to.Lat || from.Lng !== to.Lng

/**
 * Makes a track of the reported positions. It leaves out short moves, since the positions of a standing vehicle vary a
 * little, and those at 0, which a tracker reports while it sees no satellites.
 */
export function readTrack(reported: GpsPosition[]): RecordedTrack {
  const positions = reported.filter(({ Lat, Lng }) => Lat > 0 && Lng > 0)
  if (reported.length < 2 || !positions.length) return { line: [], arrows: [] }
  const first = positions[0]
  const last = positions[positions.length - 1]
  const hops: Hop[] = []
  for (let i = 1; i < positions.length; i++) {
    const [from, to] = [positions[i - 1], positions[i]]
    if (distance(from, to).Distance >= 50) hops.push([hops.at(-1)?.[1] ?? from, to])
  }
  if (!hops.length) return { first, last, line: [], arrows: [] }

  const start = hops[0][0]
  const end = hops[hops.length - 1][1]
  const line = [first, start, ...hops.map(([, to]) => to), last].map(({ Lat, Lng }): LatLng => [Lat, Lng])
  // Every tenth hop gets an arrow. The ways from the first and to the last position are counted after all others.
  if (isElsewhere(first, start)) hops.push([first, start])
  if (isElsewhere(end, last)) hops.push([end, last])
  return { first, last, line, arrows: hops.filter((_, i) => i % 10 === 0) }
}

export async function findTrack(address: string): Promise<RecordedTrack> {
  const reply = await apiService.get<GpsPosition[] | undefined>(address)
  const track = readTrack(Array.isArray(reply) ? reply : [])
  // Lets the screen draw a frame, between the reading of thousands of positions and their drawing.
  await new Promise(requestAnimationFrame)
  return track
}
