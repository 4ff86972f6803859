import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { Trip } from './distribution.ts'

/** What a driver says of a line when the trip is over. */
export type Correction = Partial<DITOGroupProduct> & { ID: number; LocationToID?: number }

const times = new WeakMap<DITOGroupProduct, number>()

/** Puts goods lines of a completed trip right. From the last time that this may be done on, they say so. */
export function correct({ record }: Trip, corrections: Correction[], most = Infinity) {
  for (const { ID, OrderID: _, LocationToID: __, ...figures } of corrections) {
    const line = record.ListGroupProduct.find(line => line.ID === ID)
    if (!line) continue
    times.set(line, (times.get(line) ?? 0) + 1)
    const isUsedUp = times.get(line)! >= most
    Object.assign(line, figures, { IsEditExceedLimitByOrder: isUsedUp, IsEditExceedLimitByLocationTo: isUsedUp })
  }
}
