import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { placeOf } from '@/trips/stop/beside-stop'
import type { AtStop, ReturnStock } from '@/trips/stop/stop-session'

/** The stop does not wait for the list, and can be left without it. The last one holds until another comes. */
export async function loadApp_StockReturnList(session: AtStop) {
  const { trip } = session
  const stocks = await read<ReturnStock[]>(apiService.url.DOD.App_StockReturnList, placeOf(session), { quiet: true })
  if (stocks !== undefined && session.trip === trip) session.returnStocks = stocks ?? []
}
