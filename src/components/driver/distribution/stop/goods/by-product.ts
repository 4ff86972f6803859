import { exact, sum } from '@/services/values'
import type { Merge } from '@/flows/quantities/merge-lines'
import type { Line } from '../../../trip/goods/columns'

/** Less was delivered than was carried. */
export const isShort = ({ QuantityTranfer, QuantityBBGN }: Line) => (QuantityBBGN ?? Infinity) < (QuantityTranfer ?? 0)

/**
 * Shares a quantity out over several lines: each in turn takes what it has room for. The first also takes what is left
 * over.
 */
export function shareOut(total: number, rooms: number[]): number[] {
  let left = total
  const shares = rooms.map(room => {
    const share = Math.max(0, Math.min(left, room))
    left = exact(left - share)
    return share
  })
  return [exact(shares[0] + left), ...shares.slice(1)]
}

/**
 * Merges the lines of a delivery by product. Entries are shared out over the lines; a field without an entry keeps its
 * values.
 */
export const byProduct: Merge<Line> = {
  by: ['ProductID'],
  sums: ['QuantityPlan', 'QuantityTranfer', 'QuantityBBGN', 'QuantityReturn'],
  part(shown, lines) {
    const [{ ReasonDeliveryID, ReasonDeliveryNote }] = lines
    const isNew = shown.ReasonDeliveryID !== ReasonDeliveryID || shown.ReasonDeliveryNote !== ReasonDeliveryNote
    const reason = isNew && { ReasonDeliveryID: shown.ReasonDeliveryID, ReasonDeliveryNote: shown.ReasonDeliveryNote }
    const share = (field: 'QuantityBBGN' | 'QuantityReturn', rooms: number[]) =>
      shown[field] === exact(sum(lines, field))
        ? lines.map(line => line[field] ?? 0)
        : shareOut(shown[field] ?? 0, rooms)

    const carried = lines.map(({ QuantityTranfer = 0 }) => QuantityTranfer)
    const delivered = share('QuantityBBGN', carried)
    const returned = share(
      'QuantityReturn',
      carried.map((quantity, i) => exact(quantity - delivered[i])),
    )
    return lines.map((line, i) => ({
      ...(i ? line : shown),
      ...reason,
      QuantityPlan: line.QuantityPlan,
      QuantityTranfer: line.QuantityTranfer,
      QuantityBBGN: delivered[i],
      QuantityReturn: returned[i],
    }))
  },
}
