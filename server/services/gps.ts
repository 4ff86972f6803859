import { Hono } from 'hono'
import { outside } from '../../src/app/addresses.ts'
import { drive } from '../data/drives.ts'
import type { Position, ServerState } from '../state.ts'

/** The GPS service: what phones and vehicles report, and where they have been. */
export default function gps(state: ServerState) {
  const service = new Hono()
  service.use((context, next) =>
    context.req.query('t') === outside.gpsToken ? next() : Promise.resolve(context.body(null, 401)),
  )

  /** Positions come with the wall clock of Vietnam written as if it were UTC. */
  service.post('/v1/gps', async context => {
    for (const { VehicleCode, Lat, Lng, GPSDate } of await context.req.json<(Position & { VehicleCode: string })[]>()) {
      const track = state.positions.get(VehicleCode) ?? []
      track.push({ Lat, Lng, GPSDate: new Date(Date.parse(GPSDate) - 7 * 3_600_000).toISOString() })
      // Positions from the time in the background arrive after newer ones.
      state.positions.set(
        VehicleCode,
        track.sort((a, b) => Date.parse(a.GPSDate) - Date.parse(b.GPSDate)),
      )
    }
    return context.body(null, 204)
  })

  service.post('/v1/gps/mobile/gps-off', context => {
    const { gpsCode, offTime, note } = context.req.query()
    console.log(`GPS off: ${gpsCode} at ${offTime}, ${note}`)
    return context.body(null, 204)
  })

  /** Both times are local times of the phone, which are those of this machine. Tracks are kept for a week. */
  service.get('/v1/gps/position-by-timewindow', context => {
    const { gpsCode = '', startTime = '', endTime = '' } = context.req.query()
    const to = Date.parse(endTime)
    const from = Math.max(Date.parse(startTime), to - 7 * 24 * 3_600_000)
    const reported = (state.positions.get(gpsCode) ?? []).filter(
      ({ GPSDate }) => Date.parse(GPSDate) >= from && Date.parse(GPSDate) <= to,
    )
    return context.json(reported.length ? reported : drive(gpsCode, from, to, state))
  })

  service.post('/v1/gps/newest-position', async context => {
    const { gpsCodes } = await context.req.json<{ gpsCodes: string[] }>()
    const now = Date.now()
    const newest = gpsCodes.flatMap(
      code => state.positions.get(code)?.at(-1) ?? drive(code, now - 60_000, now, state).at(-1) ?? [],
    )
    return newest.length ? context.json(newest) : context.body(null, 204)
  })

  return service
}
