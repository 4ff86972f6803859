/*
 * Draws each map tile as SVG from its zoom, column and row alone, with no stored images. The
 * tile's edges are turned into degrees, roads, parks and rivers are laid out on a grid in degrees,
 * and their points are projected back to pixels. Because the grid belongs to the world and not to
 * the tile, lines meet at the borders of neighbouring tiles.
 */
import { Hono } from 'hono'
import { chance, finest, onGround, type LatLng } from '../data/roads.ts'

const size = 256

/** Map tiles drawn from their address: light ground, roads, rivers and a few parks of an invented country. */
export default function tiles() {
  const service = new Hono()
  service.get('/:z/:x/:file', context => {
    // `parseInt` also drops the ending of the file name: `5.svg` is row 5.
    const [z, x, y] = [context.req.param('z'), context.req.param('x'), context.req.param('file')].map(part =>
      parseInt(part),
    )
    return context.body(draw(z, x, y), 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=3600' })
  })
  return service
}

function draw(z: number, column: number, row: number): string {
  // Width of the whole world in pixels, doubling with each zoom: 256 at zoom 0, 512 at zoom 1.
  const world = size * 2 ** z
  // The inverse of the Mercator projection in `pixel`; the middle of the world, `world / 2`, gives
  // latitude 0.
  const latitude = (pixels: number) => (Math.atan(Math.sinh(Math.PI * (1 - (2 * pixels) / world))) * 180) / Math.PI
  const pixel = ([lat, lng]: LatLng) => {
    const sine = Math.sin((lat * Math.PI) / 180)
    const left = ((lng + 180) / 360) * world - column * size
    const top = (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * world - row * size
    return `${left.toFixed(1)},${top.toFixed(1)}`
  }
  const line = (points: LatLng[]) => `M${points.map(pixel).join('L')}`

  // The tile's part of the grid, with room for the bends.
  const degree = world / 360
  const margin = 0.008 + 8 / degree
  const [west, east] = [column, column + 1].map((edge, i) => (edge * size) / degree - 180 + (i ? margin : -margin))
  // Rows count downwards from the north, so the southern edge is that of the next row.
  const [south, north] = [row + 1, row].map((edge, i) => latitude(edge * size) + (i ? margin : -margin))
  // Thirteen points make twelve short pieces, enough to follow the bends that `onGround` gives a
  // grid line.
  const along = (from: number, to: number, make: (at: number) => LatLng) =>
    line(Array.from({ length: 13 }, (_, i) => make(from + ((to - from) * i) / 12)))
  // Multiples of `step` within the range, counted from zero and not from the tile's edge: step 0.3
  // from 0.5 to 1.3 gives 0.6, 0.9 and 1.2.
  const every = (step: number, from: number, to: number) => {
    const first = Math.ceil(from / step)
    return Array.from({ length: Math.floor(to / step) - first + 1 }, (_, i) => (first + i) * step)
  }

  // Doubles the finest spacing until roads lie at least 36 pixels apart. Doubling keeps each
  // coarser road on the line of a finer one, so zooming out only thins them.
  const between = finest * 2 ** Math.max(0, Math.ceil(Math.log2(36 / degree / finest)))
  const roads = (step: number) =>
    [
      ...every(step, west, east).map(x => along(south, north, y => onGround(x, y))),
      ...every(step, south, north).map(y => along(west, east, x => onGround(x, y))),
    ].join('')

  const block = finest * 4
  // Blocks under ten pixels are skipped. The search starts one block early, since a park reaches
  // east and north from its corner and may extend into the tile.
  const parks =
    block * degree < 10
      ? []
      : every(block, west - block, east).flatMap(x =>
          every(block, south - block, north)
            .filter(y => chance(Math.round(x / block), Math.round(y / block)) > 0.94)
            .map(
              y =>
                `${line([onGround(x, y), onGround(x + block, y), onGround(x + block, y + block), onGround(x, y + block)])}Z`,
            ),
        )

  // The curves move a river by up to 0.082 degrees, so those just outside the tile are drawn as
  // well.
  const rivers = every(0.3, south - 0.3, north + 0.3)
    .map(y => along(west, east, x => onGround(x, y + 0.07 * Math.sin(x * 9 + y * 5) + 0.012 * Math.sin(x * 47))))
    .join('')

  const stroke = (path: string, colour: string, width: number) =>
    `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width.toFixed(1)}"/>`
  // Later shapes cover earlier ones, so roads cross over rivers. Main roads are drawn twice, 5.5
  // and then 4 wide, which leaves an edge of 0.75 on both sides.
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${size} ${size}">`,
    '<rect width="100%" height="100%" fill="#f1f2ec"/>',
    parks.length ? `<path d="${parks.join('')}" fill="#dcebd3"/>` : '',
    stroke(rivers, '#b9dcea', Math.max(3, 0.004 * degree)),
    stroke(roads(between), '#fff', 2.5),
    stroke(roads(between * 4), '#dfdccb', 5.5),
    stroke(roads(between * 4), '#fffdf2', 4),
    '</svg>',
  ].join('')
}
