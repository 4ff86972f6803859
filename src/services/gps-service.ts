import { dates } from './dates'
import { url } from './endpoints'
import { exchange, type Answer } from './request'
import { mgr } from './sign-in-client'

export interface VehiclePosition {
  /** The vehicle's code at the GPS service. */
  VehicleCode: string
  Lat: number
  Lng: number
  /** Milliseconds since 1970. */
  time: number
  Note: string
}

const json = { 'Content-Type': 'application/json; charset=utf-8' }

/** The service reads the wall clock of Vietnam, whatever zone the phone is set to. */
const serviceTime = (time: number) => new Date(time + 7 * 3_600_000).toISOString()

/** Hands positions to the GPS service. It never fails: see the answer's status. */
export function savePositions(positions: VehiclePosition[], headers: Record<string, string> = {}): Promise<Answer> {
  const body = positions.map(({ VehicleCode, Lat, Lng, time, Note }) => ({ VehicleCode, Lat, Lng, GPSDate: serviceTime(time), Note }))
  return exchange(url.GPS.SaveListPositionByCode, { headers: { ...json, ...headers }, body: JSON.stringify(body) })
}

/** Reports that the driver went on without a position. Nobody waits for the outcome. */
export function SendGPSPingFailed(gpsCode: string, note: string) {
  const report = { t: url.GPS._token, note: `${mgr.getUser(true)?.Domain ?? ''}, ${note}`, gpsCode, offTime: dates.toYYMMDDHMS(new Date()) }
  const query = Object.entries(report).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  void exchange(`${url.GPS.SendGPSPingFailed}?${query.join('&')}`, { headers: json })
}

export const accepted = ({ status }: Answer) => status >= 200 && status < 300
