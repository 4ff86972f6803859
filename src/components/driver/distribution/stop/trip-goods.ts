/*
 * Prepares the goods of a trip for display before its start: tripLegs groups the lines by their
 * two places, and tripColumns chooses the table columns that fit the tenant and the kind of trip.
 * For the ZHQ tenant the lines of an order are merged first, and the table has columns of its own.
 */
import type { DITOGroupProduct } from '@/records/goods-lines'
import { money } from '@/services/numbers'
import { when } from '@/services/values'
import { registersOnly } from '@/trips/rules'
import type { StopSession } from '../../trip/stop/stop-session'
import { column, productText, quantity, weights, type Column } from './goods-table'

/** The goods that are carried from one place to another. */
interface Leg {
  from: { name: string; address: string }
  to: { name: string; address: string }
  lines: DITOGroupProduct[]
}

/**
 * Merges the lines of each order into one, for one tenant. Lines with other places than the order's first line stay
 * apart.
 */
export function mergedLines(lines: DITOGroupProduct[]): DITOGroupProduct[] {
  const merged: DITOGroupProduct[] = []
  for (const line of lines) {
    const first = merged.find(({ OrderID }) => OrderID === line.OrderID)
    if (first && first.LocationFromID === line.LocationFromID && first.LocationToID === line.LocationToID) {
      // A missing amount counts as 0, so quantities 3, none and 2 add up to 5. Other fields keep
      // the values of the first line. The sums go into the copy pushed below, which leaves the
      // trip's own lines unchanged.
      for (const field of ['Quantity', 'Ton', 'CBM'] as const) first[field] = (first[field] ?? 0) + (line[field] ?? 0)
    } else merged.push({ ...line })
  }
  return merged
}

/** The goods of a trip before its start, by their places of pick-up and delivery. */
export function tripLegs({ trip, tenant }: StopSession): Leg[] {
  const legs = new Map<string, Leg>()
  for (const line of tenant.IsZHQ ? mergedLines(trip.ListGroupProduct) : trip.ListGroupProduct) {
    // The space keeps the pairs 1, 23 and 12, 3 apart. A Map keeps insertion order, so legs appear
    // in the order of their first lines.
    const key = `${line.CATLocationFromID} ${line.CATLocationToID}`
    const leg = legs.get(key) ?? {
      from: { name: line.LocationFromName ?? '', address: line.LocationFromAddress ?? '' },
      to: { name: line.LocationToName ?? '', address: line.LocationToAddress ?? '' },
      lines: [],
    }
    leg.lines.push(line)
    legs.set(key, leg)
  }
  return [...legs.values()]
}

export function tripColumns(session: StopSession): Column[] {
  const { trip, tenant } = session
  if (tenant.IsZHQ) {
    const cash: Column = {
      caption: 'COD',
      number: true,
      // A missing or zero price leaves the cell blank; the column itself appears only if some line
      // of the trip has a price.
      text: row => (row.RoutePrice ? money(row.RoutePrice, 'VND') : ''),
    }
    return [
      column('SỐ KIỆN', 'UserDefine2'),
      quantity('SỐ LƯỢNG', 'Quantity'),
      ...weights,
      ...when(
        trip.ListGroupProduct.some(line => line.RoutePrice),
        cash,
      ),
    ]
  }
  // No columns at all for such a trip; this has to come before the repair check, which would
  // otherwise still give the SO column.
  if (registersOnly(session)) return []
  const SO = { ...column('SỐ SO', 'SOCode'), wide: true }
  if (trip.IsMasterRepair) return [SO]
  return [
    { caption: 'HÀNG HÓA', text: productText(session, true, 'GroupOfProductCode') },
    SO,
    quantity('KẾ HOẠCH', 'QuantityProduct'),
    column('ĐƠN VỊ', 'Unit'),
  ]
}
