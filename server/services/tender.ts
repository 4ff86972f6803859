import { Hono } from 'hono'

interface Track {
  vNumber: string
  locs: { t: number; l: [lat: number, lng: number] }[]
}

/** The tender platform's gateway: it follows the vehicles whose trips are published there. */
export default function tender() {
  const service = new Hono()
  const tracks = new Map<string, Track['locs']>()

  service.post('/v1/tracking/vehicle/location', async context => {
    const { vNumber, locs } = await context.req.json<Track>()
    tracks.set(vNumber, [...(tracks.get(vNumber) ?? []), ...locs])
    return context.json({ received: tracks.get(vNumber)!.length })
  })

  return service
}
