import { computed, reactive, ref } from 'vue'
import { usePages, type Pages, type PagesOptions } from '@/flows/lists/use-pages'
import { useRenewal, useUnsent } from '@/services/unsent'

/** A list of rows that can be ticked, to be added to a trip together. */
export function useCandidates<Row extends { ID: number }, Filter>(
  options: Pick<PagesOptions<Row, Filter>, 'load' | 'filter'>,
) {
  // A new search empties the list at once, since its ticks are taken off, too.
  const list: Pages<Row> = usePages({ ...options, key: ({ ID }) => ID, clears: true })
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
  })
}
