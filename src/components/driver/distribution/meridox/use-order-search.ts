import { reactive } from 'vue'
import { useVisit } from '@/services/navigation'
import type { OrderSearch } from './orders'

/** The search of a stop's orders. All lists of the page share its text, and start with a search by order code. */
export function useOrderSearch(): OrderSearch {
  const { kept } = useVisit()
  const search = (kept.search ??= reactive<OrderSearch>({ kind: 11, text: '' })) as OrderSearch
  search.kind = 11
  return search
}
