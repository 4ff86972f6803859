import type { CheckedTrip } from '@/records/vehicle-checks'
import { dates } from '@/services/dates'
import { shownTime } from './times'
import type { CardStop } from './trip-card'

/** Where a trip goes, and when it should be there: where a stop has no hour of its own, that of the start stands. */
export const plannedStops = ({ ListLocation, ETD }: Pick<CheckedTrip, 'ListLocation' | 'ETD'>): CardStop[] =>
  (ListLocation ?? []).map(({ ID, LocationName, IsStock, DateComeEstimate }) => {
    const due = shownTime([{ DateComeEstimate }, 'DateComeEstimate'], [{ ETD }, 'ETD']).date
    return {
      key: ID,
      kind: IsStock ? 'stock' : 'delivery',
      name: LocationName,
      lines: due ? [{ text: dates.toDMYAtHM(due) }] : [],
    }
  })
