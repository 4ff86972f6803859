import type { CheckedTrip } from '@/records/vehicle-checks'
import { dates } from '@/services/dates'
import { shownTime } from './times'
import type { CardStop } from './trip-card'

/** The stops of a trip with their planned arrivals. For a stop without one the planned start of the trip shows. */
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
