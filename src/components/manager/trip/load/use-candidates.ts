import { computed, reactive, ref } from 'vue'
import { findRows } from '@/flows/lists/find-rows'
import { usePages, type Pages, type PagesOptions } from '@/flows/lists/use-pages'
import type { Found } from '@/services/api/once'
import { useRenewal, useUnsent } from '@/services/unsent'

/** A list of rows that can be ticked, to be added to a trip together. */
export function useCandidates<Row extends { ID: number }, Filter extends object>({
  filter,
  load,
}: Required<Pick<PagesOptions<Row, Filter>, 'load' | 'filter'>>) {
  /** The filter of the rows in sight. */
  let asked = {} as Filter
  const list: Pages<Row> = usePages({
    filter: () => (asked = filter()),
    load,
    key: ({ ID }) => ID,
    // A new search empties the list at once, since its ticks are taken off, too.
    clears: true,
  })
  const ticked = ref<number[]>([])
  const chosen = computed(() => list.rows.filter(({ ID }) => ticked.value.includes(ID)))
  useUnsent(() => chosen.value.length)
  // After a lost answer the ticked rows may already be on the trip. The list keeps them, and the next try finds out.
  useRenewal(async () => chosen.value.length || list.renew())

  return reactive({
    list,
    ticked,
    chosen,
    find() {
      ticked.value = []
      return list.restart()
    },
    /**
     * Looks for a post that adds rows of this list to a trip: what is still offered has not arrived. What is gone may have
     * joined another trip, so `onTrip` has to find it on this one. `changes`: a filter with which the rows are listed.
     */
    arrival(ids: number[], changes?: Partial<Filter>) {
      const filter = { ...asked, ...changes }
      return async (onTrip: () => Promise<Found>): Promise<Found> => {
        const free = await findRows((page, pageSize) => load(page, pageSize, filter), ids)
        if (free.length) return free.length === ids.length ? null : 'unclear'
        return (await onTrip()) ?? 'unclear'
      }
    },
  })
}
