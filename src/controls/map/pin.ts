/** The colours of markers, each for one state of a stop or vehicle. */
export const colors = {
  blue: '#0e6f96',
  steelblue: '#3f74a3',
  deepblue: '#1f3f96',
  teal: '#0b7f7a',
  deepgreen: '#15693a',
  yellow: '#ffc61a',
  orange: '#d9560b',
  brown: '#74461d',
}

const up = 'M12 15V4M8 8l4-4 4 4'
const down = 'M12 4v11M8 11l4 4 4-4'
const tray = 'M4 14v6h16v-6'
const wheels = 'M7 16.5a2 2 0 1 0 .1 0M17 16.5a2 2 0 1 0 .1 0'
const trailer = `M2 14h20v2.5H2z${wheels}`
const container = 'M3 14h18v7H3zM9 14v7M15 14v7'
const smallUp = 'M12 11V3M9 6l3-3 3 3'
const smallDown = 'M12 3v8M9 8l3 3 3-3'

/** The drawings on the markers, as SVG paths in a square of 24. */
export const drawings = {
  LocationLeave: up + tray,
  LocationCome: down + tray,
  LocationStand: 'M9 20V4h4.5a4.5 4.5 0 0 1 0 9H9',
  LocationTakeNull: container + smallUp,
  LocationGiveNull: container + smallDown,
  LocationIcon2: 'M12 7a5 5 0 1 0 .1 0',
  LocationToWithSortOrder: '',
  NewGet: up + tray,
  NewDelivery: down + tray,
  NewStart: 'M6 21V4h12l-3 4 3 4H6',
  NewEnd: 'M6 21V4h13v9H6M12.5 4v9M6 8.5h13',
  NewEmpty: 'M3 7h18v10H3zM9 7v10M15 7v10',
  NewEmptyInspection: 'M3 7h18v10H3zM8 12l3 3 5-6',
  NewEmptyBreak: 'M3 7h6v10H3zM15 7h6v10h-6zM12 4v16',
  NewEmptyDown: container + smallDown,
  NewRomoocGet: trailer + smallUp,
  NewRomoocReturn: trailer + smallDown,
  NewSeaport: 'M12 8v13M12 3a2.5 2.5 0 1 0 .1 0M4 13c0 5 4 8 8 8s8-3 8-8M8 11h8',
  NewStock: 'M3 20V9l9-5 9 5v11M8 20v-7h8v7',
  NewDepot: 'M3 13h8v7H3zM13 13h8v7h-8zM8 4h8v7H8z',
  NewTruck: `M2 6h12v10.5H2zM14 10h4.5L22 13v3.5h-8${wheels}`,
  NewTractor: `M4 5h7v7h10v4.5H4zM4 10h7${wheels}`,
  NewWaterWay: 'M2 14h20l-4 6H6zM7 14V9h10v5M12 9V4',
}

export type MarkerIcon = keyof typeof drawings
export type MarkerColor = keyof typeof colors

const vehicles: MarkerIcon[] = ['NewTruck', 'NewTractor', 'NewWaterWay']

interface Pin {
  /** The picture, as a data address. */
  image: string
  size: [width: number, height: number]
  /** The point of the picture that lies on the marker's place. */
  anchor: [x: number, y: number]
}

/**
 * The picture of a marker. A stop is a pin whose tip is on its place; a vehicle or a number is a disc around its place.
 */
export function pin(icon: MarkerIcon = 'LocationIcon2', color: MarkerColor = 'blue'): Pin {
  const ink = color === 'yellow' ? '#14212b' : '#fff'
  const width = icon === 'LocationToWithSortOrder' ? 32 : 40
  const round = icon === 'LocationToWithSortOrder' || vehicles.includes(icon)
  const height = round ? width : 50
  const shape = round
    ? '<circle cx="20" cy="20" r="18"'
    : '<path d="M20 48.5C15 41 3 32 3 19.5a17 17 0 0 1 34 0C37 32 25 41 20 48.5z"'
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 40 ${round ? 40 : 50}">` +
    `${shape} fill="${colors[color] ?? colors.blue}" stroke="#fff" stroke-width="2.5"/>` +
    `<path transform="translate(9.2 8.7) scale(.9)" d="${drawings[icon] ?? drawings.LocationIcon2}" fill="none" stroke="${ink}" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/></svg>`
  return {
    image: `data:image/svg+xml,${encodeURIComponent(svg)}`,
    size: [width, height],
    anchor: [width / 2, round ? height / 2 : height - 1],
  }
}
