/*
 * Answers a driving query with the road through its places. Each pair of neighbouring places
 * becomes a leg made of steps, and distances and durations are summed from steps to legs to the
 * route. The URL and the reply put longitude first, the road data latitude first, so coordinates
 * are turned round on the way in and out.
 */
import { Hono } from 'hono'
import { roadBetween, type LatLng } from '../data/roads.ts'

/** The route service: the road through a list of places, leg by leg. */
export default function route() {
  const service = new Hono()

  service.get('/route/v1/driving/:places', context => {
    const places = context.req
      .param('places')
      .split(';')
      .map(place => place.split(',').map(Number).reverse() as LatLng)
    // One place alone has no leg, and text that is no number has become NaN.
    if (places.length < 2 || places.flat().some(Number.isNaN))
      return context.json({ code: 'InvalidQuery', message: 'Query string malformed' }, 400)

    // `slice(1)` shifts the index by one, so `places[i]` is where the leg to `to` begins; three
    // places give two legs.
    const legs = places.slice(1).map((to, i) => {
      const steps = roadBetween(places[i], to).map(({ path, length, duration }) => ({
        distance: length,
        duration,
        geometry: { type: 'LineString', coordinates: path.map(([lat, lng]) => [lng, lat]) },
      }))
      return { steps, ...totals(steps) }
    })
    return context.json({
      code: 'Ok',
      routes: [{ legs, ...totals(legs) }],
      waypoints: places.map(([lat, lng]) => ({ location: [lng, lat] })),
    })
  })

  return service
}

const totals = (parts: { distance: number; duration: number }[]) => ({
  distance: parts.reduce((sum, part) => sum + part.distance, 0),
  duration: parts.reduce((sum, part) => sum + part.duration, 0),
})
