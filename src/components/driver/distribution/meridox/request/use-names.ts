import { shallowReactive, watch } from 'vue'
import { versions } from '@/app/build'
import type { Reason } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { reasonsOf } from '@/trips/reasons'
import type { ReturnStock } from '@/trips/stop/stop-session'
import type { RequestRule } from './rules'

/** What a request names by number: the reasons of its kind, and the stocks that take goods back. */
export interface Names {
  reasons: Reason[]
  stocks: ReturnStock[]
}

/** Asks for those that the request shows, as soon as its kind and the trip are known. */
export function useNames(rule: () => RequestRule | undefined, tripID: () => number | undefined): Names {
  const names = shallowReactive<Names>({ reasons: [], stocks: [] })
  watch(
    () => rule()?.reason?.list,
    async list => {
      if (list) names.reasons = (await reasonsOf(list, { loads: true })) ?? []
    },
    { immediate: true },
  )
  watch(
    () => (rule()?.fields.includes('stock') || rule()?.namesStock ? tripID() : undefined),
    async DITOMasterID => {
      if (!DITOMasterID) return
      const asked = { DITOMasterID, ...versions }
      const stocks = await read<ReturnStock[]>(apiService.url.DOD.App_StockReturnList, asked, { loads: true })
      // The first one stands for nothing that comes back.
      names.stocks = stocks?.slice(1) ?? []
    },
    { immediate: true },
  )
  return names
}
