import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { placeOf } from '../../../trip/stop/beside-stop'
import type { AtStop, ReturnStock } from '../../../trip/stop/stop-session'

/**
 * Loads the stocks for returned goods in the background. The stop can be left without them, and an old list stays until
 * the new one is there.
 */
export async function loadApp_StockReturnList(session: AtStop) {
  const { trip } = session
  const stocks = await read<ReturnStock[]>(apiService.url.DOD.App_StockReturnList, placeOf(session), { quiet: true })
  if (stocks !== undefined && session.trip === trip) session.returnStocks = stocks ?? []
}
