import type { CODOrder, CODPackage } from '@/records/cod'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import type { Found } from '@/services/api/once'
import { unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { changedIn } from '@/trips/made'
import { askOrders, type OrderFilter } from './use-cod-orders'

const { DOD } = apiService.url
const done = 'Thao tác thành công !!!'

export const loadPackage = (id: number) =>
  apiService.call<(CODPackage & ServerReply) | undefined>({
    url: DOD.Distribution_DriverCOD_Package_Item,
    data: { id },
  })

/**
 * Puts orders into the package `id`, or into a new one. Answers the package's ID. `asked` is the filter that found the
 * orders.
 */
export function pack(orders: CODOrder[], asked: OrderFilter, { id = -1, toast = done } = {}) {
  const lstID = orders.map(({ ID }) => ID)
  /** The package that an order is in by now. */
  async function packageOf({ ID, OrderCode }: CODOrder) {
    const filter: OrderFilter = {
      ...asked,
      TypeOfData: 0,
      ListStatusID: [],
      ListTypeOfContractPaymentID: [],
      TypeSearch: 1,
      Search: OrderCode,
    }
    const rows = unrefused(await askOrders(filter, 1, 50))
    return rows?.find(row => row.ID === ID)?.CODConfirmationID || null
  }
  const find = changedIn({
    load: () => Promise.all(orders.map(packageOf)),
    part: packages => packages,
    before: orders.map(() => null) as (number | null)[],
    isMade: ([first, ...others]) => others.every(other => other === first) && (id < 0 || first === id),
    reply: ([first]) => first as PackageID,
  }) as () => Promise<Found<PackageID>>
  const once = { subject: lstID.map(order => `package of ${order}`), sent: { id, lstID }, find }
  return write<PackageID>(DOD.Distribution_DriverCOD_Package_Save, { id, lstID }, { done: toast, once })
}
/** The server answers a bare number, or an object with the refusal. */
type PackageID = number & ServerReply

export const takeOut = (id: number, { ID }: CODOrder) =>
  write(
    DOD.Distribution_DriverCOD_Package_Delete,
    { id, lstID: [ID] },
    { done, once: { subject: `removal of ${ID} from package ${id}` } },
  )

/** Completes a package. */
export const complete = ({ ID: id }: CODPackage) =>
  write(DOD.Distribution_DriverCOD_Package_Completed, { id }, { done, once: { subject: `end of package ${id}` } })
