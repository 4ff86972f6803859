import { watch } from 'vue'
import type { Pages } from '@/flows/lists/use-pages'
import type { TripToRate } from '@/records/customer-ratings'

interface Row {
  ListTripNeedToRating?: TripToRate[] | null
}

/** Asks for the ratings that the server demands, one at a time. The first row of the list names their trips. */
export function useForcedRating<Own extends Row>(list: Pages<Own>, rate: (trip: TripToRate) => Promise<boolean>) {
  let isAsking = false
  async function ask([due]: TripToRate[]) {
    if (!due || isAsking) return
    isAsking = true
    const isRated = await rate(due)
    isAsking = false
    // The new first row names the next trip.
    if (isRated) void list.restart()
  }
  watch(
    () => [list.rows[0]?.ListTripNeedToRating, list.rows.length] as const,
    ([due]) => void ask(due ?? []),
  )
}
