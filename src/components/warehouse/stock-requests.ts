import { VERSION_STRING } from '@/app/build'
import type { StockReply } from '@/records/warehouse'
import { apiService } from '@/services/api/api.service'
import { refuse } from '@/services/api/refuse'
import { write, type WriteOptions } from '@/services/api/write'
import { asker, markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { backTo } from '@/services/navigation'

const { DOD } = apiService.url

/** The two things that are done with trips in the warehouse: each has an operation for all its steps, and a list to come back to. */
const works = {
  filling: { url: DOD.StockAddOrderIntoMaster_Action, list: 'stock_list_master', carried: {} },
  checking: {
    url: DOD.StockCheckMaster_Action,
    list: 'stock_list_check_master',
    carried: { VersionString: VERSION_STRING },
  },
} as const
export type StockWork = keyof typeof works

/** The trip is no longer for this user: nothing can be done with it here. */
const goneCodes = ['NotFoundMaster', 'ErrorAccount']

export const stockCall = (work: StockWork, ActionType: string, fields: object) => ({
  url: works[work].url,
  data: { action: { ActionType, ...works[work].carried, ...fields } },
})

export const isGone = (reply?: StockReply) => goneCodes.includes(reply?.ErrorCode ?? '')

/** Tells why the server refuses. Where the trip has gone it leads back to the list, unless the user has left already. */
export async function refuseStock(work: StockWork, error: string, reply: StockReply, hasLeft: () => boolean) {
  if (!isGone(reply)) return void (await refuse(error, 'close'))
  loading.show({ template: markup(error), timehide: 2000 })
  if (!hasLeft()) backTo(works[work].list)
}

/** One step of the work. Undefined: refused or failed, and the user has been told, or has gone elsewhere. */
export function postStock<Reply extends StockReply>(
  work: StockWork,
  ActionType: string,
  fields: object,
  how?: WriteOptions<Reply>,
) {
  const { url, data } = stockCall(work, ActionType, fields)
  const { hasLeft } = asker()
  return write<Reply>(url, data, {
    reasonIn: 'ErrorMessage',
    refusal: (error, reply) => refuseStock(work, error, reply as StockReply, hasLeft),
    ...how,
  })
}
