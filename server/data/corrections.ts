import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { Trip } from './distribution.ts'

/** What a driver says of a line when the trip is over. */
export type Correction = Partial<DITOGroupProduct> & { ID: number; LocationToID?: number }

const timesCorrected = new WeakMap<DITOGroupProduct, number>()

/** Corrects goods lines of a completed trip. Each may be corrected `maxTimes` times, and is then marked as used up. */
export function correct({ record }: Trip, corrections: Correction[], maxTimes = Infinity) {
  for (const { ID, OrderID: _, LocationToID: __, ...figures } of corrections) {
    const line = record.ListGroupProduct.find(line => line.ID === ID)
    if (!line) continue
    timesCorrected.set(line, (timesCorrected.get(line) ?? 0) + 1)
    const isUsedUp = timesCorrected.get(line)! >= maxTimes
    Object.assign(line, figures, { IsEditExceedLimitByOrder: isUsedUp, IsEditExceedLimitByLocationTo: isUsedUp })
  }
}
