import type { VehiclePosition } from '@/device/position-store'
import { dates } from '../dates'
import { url } from '@/app/endpoints'
import { exchange, json, type Answer } from '../api/request'
import { mgr } from '../session/sign-in-client'

/** The service expects Vietnamese time, whatever the phone's time zone. */
const serviceTime = (time: number) => new Date(time + 7 * 3_600_000).toISOString()

/** Sends positions to the GPS service. It never rejects: see the answer's status. */
export function savePositions(positions: VehiclePosition[], headers?: Record<string, string>): Promise<Answer> {
  const data = positions.map(({ VehicleCode, Lat, Lng, GpsDate, Note }) => ({
    VehicleCode,
    Lat,
    Lng,
    GPSDate: serviceTime(GpsDate),
    Note,
  }))
  return exchange(url.GPS.SaveListPositionByCode, { headers, data })
}

/** Whether to send the same positions again later: the service has not refused them, but could not be reached. */
export const mayPassLater = ({ status }: Answer) => status === 0 || status >= 500

/** Reports that the driver went on without a position. Nobody waits for the answer. */
export function SendGPSPingFailed(gpsCode: string, note: string) {
  const report = {
    t: url.GPS._token,
    note: `${mgr.getUser(true)?.Domain ?? ''}, ${note}`,
    gpsCode,
    offTime: dates.toYYMMDDHMS(new Date()),
  }
  const query = Object.entries(report).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  void exchange(`${url.GPS.SendGPSPingFailed}?${query.join('&')}`, { headers: json })
}
