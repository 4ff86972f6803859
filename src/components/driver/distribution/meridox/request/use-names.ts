import { shallowReactive, watch } from 'vue'
import { versions } from '@/app/build'
import type { Reason } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { reasonsOf } from '@/trips/reasons'
import type { ReturnStock } from '../../../trip/stop/stop-session'
import type { RequestRule } from './rules'

/** The names behind the IDs in a request: the reasons for its kind, and the stocks that take goods back. */
export interface Names {
  reasons: Reason[]
  stocks: ReturnStock[]
}

/** Loads the lists that the request shows, as soon as its kind and the trip are known. */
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
      // The first row, which stands for "nothing is returned", is not offered here.
      names.stocks = stocks?.slice(1) ?? []
    },
    { immediate: true },
  )
  return names
}
