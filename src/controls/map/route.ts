import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import type { LatLng } from './types'

export interface Road {
  path: LatLng[]
  /** Whole kilometres. */
  distance: number
  /** Whole minutes. */
  duration: number
}

interface RouteReply {
  code: string
  routes: {
    legs: { steps: { distance: number; duration: number; geometry: { coordinates: [lng: number, lat: number][] } }[] }[]
  }[]
}

const routeAddress = (host: string, points: LatLng[]) =>
  `${host}/route/v1/driving/${points.map(([lat, lng]) => `${lng},${lat}`).join(';')}?overview=full&alternatives=true&steps=true&geometries=geojson`

/** Asks the route service for the road through the points. Rejects if the request fails or the service finds none. */
export async function findRoad(host: string, points: LatLng[]): Promise<Road> {
  const { code, routes } = await apiService.get<RouteReply>(routeAddress(host, points))
  if (code !== 'Ok') throw new Failure(code)
  const steps = routes[0].legs.flatMap(leg => leg.steps)
  return {
    path: steps.flatMap(step => step.geometry.coordinates.map(([lng, lat]): LatLng => [lat, lng])),
    distance: Math.round(steps.reduce((total, step) => total + step.distance / 1000, 0)),
    duration: Math.round(steps.reduce((total, step) => total + step.duration / 60, 0)),
  }
}

/** Pairs each stop with the next one. */
export const neighbours = (stops: LatLng[]): [LatLng, LatLng][] => stops.slice(1).map((stop, i) => [stops[i], stop])

export function roadText({ distance, duration }: Road): string {
  const hours = Math.floor(duration / 60)
  return `${distance} km, ${hours ? `${hours} giờ ` : ''}${duration % 60} phút`
}
