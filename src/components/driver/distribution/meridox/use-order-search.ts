import { reactive } from 'vue'
import { useVisit } from '@/services/navigation'
import type { OrderSearch } from './orders'

/** The search of a stop's orders: each list begins with the orders' codes, and keeps the text of the one before. */
export function useOrderSearch(): OrderSearch {
  const { kept } = useVisit()
  const search = (kept.search ??= reactive<OrderSearch>({ kind: 11, text: '' })) as OrderSearch
  search.kind = 11
  return search
}
