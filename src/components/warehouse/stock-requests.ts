import { VERSION_STRING } from '@/app/build'
import type { StockReply } from '@/records/warehouse'
import { apiService } from '@/services/api/api.service'
import { refuse } from '@/services/api/refuse'
import { wrapped, write, type Making, type StepOptions } from '@/services/api/write'
import { asker, markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { backTo } from '@/services/navigation'

const { DOD } = apiService.url

/**
 * The two kinds of work on trips in the warehouse. Each has one operation for all its steps, and its own list of trips.
 */
const works = {
  filling: { url: DOD.StockAddOrderIntoMaster_Action, list: 'stock_list_master', carried: {} },
  checking: {
    url: DOD.StockCheckMaster_Action,
    list: 'stock_list_check_master',
    carried: { VersionString: VERSION_STRING },
  },
} as const
export type StockWork = keyof typeof works

/** Codes by which the server says that the trip is gone, or no longer this user's. */
const goneCodes = ['NotFoundMaster', 'ErrorAccount']

export const stockCall = (work: StockWork, ActionType: string, fields: object) => ({
  url: works[work].url,
  data: { action: { ActionType, ...works[work].carried, ...fields } },
})

export const isGone = (reply?: StockReply) => goneCodes.includes(reply?.ErrorCode ?? '')

/**
 * Tells why the server refuses. If the trip is gone, it leads back to the list, unless the user has left the screen.
 */
export async function refuseStock(work: StockWork, error: string, reply: StockReply, hasLeft: () => boolean) {
  if (!isGone(reply)) return void (await refuse(error, 'close'))
  loading.show({ template: markup(error), timehide: 2000 })
  if (!hasLeft()) backTo(works[work].list)
}

/** Posts one step of the work. Undefined: it was refused or failed, and the user knows, or he has left the screen. */
export function postStock<Reply extends StockReply>(
  work: StockWork,
  ActionType: string,
  fields: object | Making,
  how?: StepOptions<Reply>,
) {
  const { hasLeft } = asker()
  const data = wrapped(fields, made => stockCall(work, ActionType, made).data)
  return write<Reply>(works[work].url, data, {
    reasonIn: 'ErrorMessage',
    refusal: (error, reply) => refuseStock(work, error, reply as StockReply, hasLeft),
    ...how,
  })
}
