import { computed, reactive, ref } from 'vue'
import { usePages, type Pages, type PagesOptions } from '@/flows/lists/use-pages'
import { useRenewal, useUnsent } from '@/services/unsent'

/** What a trip may carry as well: rows of which any are chosen, and go on it together. */
export function useCandidates<Row extends { ID: number }, Filter>(
  options: Pick<PagesOptions<Row, Filter>, 'load' | 'filter'>,
) {
  // A new search has other rows: ticks on the old ones are taken off.
  const list: Pages<Row> = usePages({ ...options, key: ({ ID }) => ID, clears: true })
  const ticked = ref<number[]>([])
  const chosen = computed(() => list.rows.filter(({ ID }) => ticked.value.includes(ID)))
  useUnsent(() => chosen.value.length)
  // After a lost answer the ticked rows may be on the trip already: the list stays as it is, and the next try finds
  // out.
  useRenewal(async () => chosen.value.length || list.renew())

  return reactive({
    list,
    ticked,
    chosen,
    find() {
      ticked.value = []
      return list.restart()
    },
  })
}
