import { distance } from '../../src/services/values.ts'

export type LatLng = [lat: number, lng: number]

/**
 * An invented country: its roads are a grid of bent lines, the same for the tiles that show them, the routes that
 * follow them and the vehicles that drive on them. Grid coordinates are degrees before the bend.
 */
export const onGround = (x: number, y: number): LatLng => [y + bend(x, 1), x + bend(y, 2)]

const bend = (along: number, phase: number) =>
  0.006 * Math.sin(along * 31 + phase) + 0.0008 * Math.sin(along * 230 + phase)

function onGrid([lat, lng]: LatLng): { x: number; y: number } {
  let [x, y] = [lng, lat]
  for (let i = 0; i < 6; i++) [x, y] = [lng - bend(y, 2), lat - bend(x, 1)]
  return { x, y }
}

/** Degrees between two roads of the finest grid; every coarser one has twice the distance. */
export const finest = 0.005

/** The same number between 0 and 1 for the same crossing. */
export const chance = (x: number, y: number) => Math.abs(Math.sin(x * 127.1 + y * 311.7) * 43758.5453) % 1

interface Stretch {
  path: LatLng[]
  /** Metres. */
  length: number
  /** Seconds. */
  duration: number
}

/** The way by road, in stretches from turn to turn. */
export function roadBetween(from: LatLng, to: LatLng): Stretch[] {
  const start = onGrid(from)
  const end = onGrid(to)
  const longerSide = Math.max(Math.abs(end.x - start.x), Math.abs(end.y - start.y))
  const between = finest * 2 ** Math.max(0, Math.floor(Math.log2(longerSide / finest / 6)))
  const crossing = (place: typeof start) => ({ x: Math.round(place.x / between), y: Math.round(place.y / between) })
  const last = crossing(end)
  let { x, y } = crossing(start)

  // Side road, crossing after crossing, side road.
  const turns = [start, { x: start.x, y: y * between }, { x: x * between, y: y * between }]
  while (x !== last.x || y !== last.y) {
    const east = Math.abs(last.x - x)
    const north = Math.abs(last.y - y)
    if (chance(x, y) * (east + north) < east) x += Math.sign(last.x - x)
    else y += Math.sign(last.y - y)
    turns.push({ x: x * between, y: y * between })
  }
  turns.push({ x: end.x, y: y * between }, end)

  return turns.slice(1).map((turn, i) => {
    const before = turns[i]
    const pieces = Math.max(1, Math.ceil(Math.hypot(turn.x - before.x, turn.y - before.y) / 0.003))
    const path = Array.from({ length: pieces + 1 }, (_, piece) =>
      onGround(before.x + ((turn.x - before.x) * piece) / pieces, before.y + ((turn.y - before.y) * piece) / pieces),
    )
    const length = lengthOf(path)
    return { path, length, duration: length / (between > finest * 4 ? 14 : 8) }
  })
}

export const metres = ([lat1, lng1]: LatLng, [lat2, lng2]: LatLng) =>
  distance({ Lat: lat1, Lng: lng1 }, { Lat: lat2, Lng: lng2 }).Distance
const lengthOf = (path: LatLng[]) => path.slice(1).reduce((total, point, i) => total + metres(path[i], point), 0)
