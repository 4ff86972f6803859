import { takesAll, type ScannedKind, type ScannedLine, type ScannedStop, type ScannedTrip } from './scanned-trips'

/** Scan state of a goods line. All states but `waiting` count as confirmed. */
export const scanState = { none: 0, waiting: 1, scanned: 2, receivedByHand: 3, deliveredByHand: 4 } as const

/** What differs between scanning goods that are loaded at a stop and goods that are delivered there. */
export const sides = {
  stock: {
    name: 'stock',
    state: 'ConstraintBarCodeStatusID',
    place: 'CATLocationFromID',
    otherPlace: 'LocationFromID',
    stop: 'ReferOPSLocationFromID',
    question: 'Nhận hàng hóa này?',
    byHand: scanState.receivedByHand,
    saysByHand: 'Đã nhận hàng bằng tay',
    mayRemove: 'IsMobileTruckAllowCancelGroup',
    remove: 'deletegroup',
  },
  delivery: {
    name: 'delivery',
    state: 'ConstraintBarCodeDeliveryStatusID',
    place: 'CATLocationToID',
    otherPlace: 'LocationToID',
    stop: 'ReferOPSLocationToID',
    question: 'Giao hàng hóa này?',
    byHand: scanState.deliveredByHand,
    saysByHand: 'Đã giao hàng bằng tay',
    mayRemove: 'IsMobileTruckAllowCancelGroupLocationDelivery',
    remove: 'cancelgroup',
  },
} as const

export type Side = (typeof sides)['stock' | 'delivery']

/** A trip at the stop where its goods are scanned. */
export interface Scanning {
  kind: ScannedKind
  trip: ScannedTrip
  stop: ScannedStop
  side: Side
}

/** A goods line with the code that is on it; "" is none. */
export type CodedLine = ScannedLine & { barcode: string }

export const isWaiting = (line: ScannedLine, side: Side) => line[side.state] === scanState.waiting

/** The words for a line that is not waiting any more. */
export const outcomeOf = (line: ScannedLine, side: Side) =>
  ({ [scanState.scanned]: 'Đã quét barcode', [side.byHand]: side.saysByHand })[line[side.state] ?? scanState.none]

/** The goods that the stop has to confirm. */
export function goodsAt({ kind, trip, stop, side }: Scanning): CodedLine[] {
  const isHere = (line: ScannedLine) =>
    (line[side.place] ?? line[side.otherPlace]) === stop.LocationID &&
    (!trip.IsNotMergeLocationTrip || line[side.stop] === stop.ID)
  return trip.ListGroupProduct.filter(line => isHere(line) && line[side.state] !== scanState.none).map(line => ({
    ...line,
    barcode: kind.codeOf(trip, line) ?? '',
  }))
}

/** The lines that a scanned code stands for, or why it is refused. Undefined: codes confirm nothing on this trip. */
export function linesOfCode(
  { kind, trip, side }: Scanning,
  goods: CodedLine[],
  code: string,
): { DITOGroupProductID?: number; ListID?: number[] } | string | undefined {
  const [one, all] = [kind.takesOne(trip), takesAll(trip)]
  if (!one && !all) return undefined
  const found = goods.filter(({ barcode }) => barcode && barcode.toLowerCase() === code.toLowerCase())
  const IDs = found.filter(line => isWaiting(line, side)).map(({ ID }) => ID)
  if (IDs.length) return { ...(one && { DITOGroupProductID: IDs.at(-1) }), ...(all && { ListID: IDs }) }
  // The server may know a code that none of the lines has.
  if (trip.IsMobileTruckAutoApplyOrder) return {}
  return found.length ? 'Hàng hóa đã được quét trước đó!' : 'Không tìm thấy hàng hóa này!'
}
