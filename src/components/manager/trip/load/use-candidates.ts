import { computed, reactive, ref } from 'vue'
import { usePages, type Pages, type PagesOptions } from '@/flows/lists/use-pages'
import { useRenewal, useUnsent } from '@/services/unsent'

/** What a trip may carry as well: rows of which any are chosen, and go on it together. */
export function useCandidates<Row extends { ID: number }, Filter>(
  options: Pick<PagesOptions<Row, Filter>, 'load' | 'filter'>,
) {
  // What is asked for next are other rows: no tick may outlast them.
  const list: Pages<Row> = usePages({ ...options, key: ({ ID }) => ID, clears: true })
  const ticked = ref<number[]>([])
  const chosen = computed(() => list.rows.filter(({ ID }) => ticked.value.includes(ID)))
  useUnsent(() => chosen.value.length)
  // What is ticked may be under way to the trip: the next try finds that out.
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
