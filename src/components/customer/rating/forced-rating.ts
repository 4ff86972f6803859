import { watch } from 'vue'
import type { Pages } from '@/flows/lists/use-pages'
import type { TripToRate } from '@/records/customer-ratings'

interface Row {
  ListTripNeedToRating?: TripToRate[] | null
}

/** The first row of a list names the trips that have to be rated before anything else: one at a time. */
export function useForcedRating<Own extends Row>(list: Pages<Own>, rate: (trip: TripToRate) => Promise<boolean>) {
  let isAsking = false
  async function ask([due]: TripToRate[]) {
    if (!due || isAsking) return
    isAsking = true
    const isRated = await rate(due)
    isAsking = false
    // It names the next one.
    if (isRated) void list.restart()
  }
  watch(
    () => [list.rows[0]?.ListTripNeedToRating, list.rows.length] as const,
    ([due]) => void ask(due ?? []),
  )
}
