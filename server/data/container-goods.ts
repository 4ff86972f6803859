import type { ReturnLine } from '../../src/records/return-line.ts'
import { groupBy, sum } from '../../src/services/values.ts'
import type { ContainerTrip } from './container.ts'

export interface GroupTons {
  GroupProductID: number
  GroupProductCode?: string
  Note?: string
  TonTransfer?: number
}
interface Weighed {
  Quantity: number
  ListGroupProduct: GroupTons[]
}

/** One record for each trip, made when it is first asked for. */
function keptBy<Kept>(make: (trip: ContainerTrip) => Kept) {
  const kept = new WeakMap<ContainerTrip, Kept>()
  return (trip: ContainerTrip): Kept => {
    if (!kept.has(trip)) kept.set(trip, make(trip))
    return kept.get(trip)!
  }
}

/** Goods that the driver takes back on a trip. */
export const returnsOf = keptBy((): ReturnLine[] => [])

const weigh = ({ record }: ContainerTrip, Quantity: number): Weighed => ({
  Quantity,
  ListGroupProduct: groupBy(record.ListGroupProduct, line => line.GroupProductCode).map((lines, i) => ({
    GroupProductID: 31 + i,
    GroupProductCode: lines[0].GroupProductCode,
    Note: '',
    TonTransfer: sum(lines, 'Ton') * Quantity,
  })),
})

/** The tons of each group of goods: one run at first. */
export const groupTonsOf = keptBy(trip => weigh(trip, 1))

/** The tons of each group for another number of runs. Its notes stay. */
export const recount = (trip: ContainerTrip, Quantity: number, rows: GroupTons[]): Weighed => ({
  Quantity,
  ListGroupProduct: weigh(trip, Quantity).ListGroupProduct.map(row => ({
    ...row,
    Note: rows.find(({ GroupProductID }) => GroupProductID === row.GroupProductID)?.Note ?? '',
  })),
})
