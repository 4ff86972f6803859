import { findRows } from '@/flows/lists/find-rows'
import { packageStatus, type CODOrder, type CODPackage } from '@/records/cod'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import type { Found } from '@/services/api/once'
import { unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { ifOffered } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import { askOrders, type OrderFilter } from './use-cod-orders'

const { DOD } = apiService.url
const done = 'Thao tác thành công !!!'

export const loadPackage = (id: number) =>
  apiService.call<(CODPackage & ServerReply) | undefined>({
    url: DOD.Distribution_DriverCOD_Package_Item,
    data: { id },
  })

/** The order as it is by now. `asked` is the filter that found it. */
export async function orderNow({ ID, OrderCode }: CODOrder, asked: OrderFilter): Promise<CODOrder | undefined> {
  const all = { ...asked, TypeOfData: 0 as const, ListStatusID: [], ListTypeOfContractPaymentID: [] }
  const filter = { ...all, TypeSearch: 1, Search: OrderCode }
  return (await findRows((page, size) => askOrders(filter, page, size), [ID])).at(0)
}

/**
 * Puts orders into the package `id`, or into a new one. Answers the package's ID. `asked` is the filter that found the
 * orders.
 */
export function pack(orders: CODOrder[], asked: OrderFilter, { id = -1, toast = done } = {}) {
  const lstID = orders.map(({ ID }) => ID)
  const packageOf = async (order: CODOrder) => (await orderNow(order, asked))?.CODConfirmationID || null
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

/** The body of a step about a package, if that still offers it. */
const ifOffering = (id: number, offers: (now: CODPackage) => unknown, fields?: object) =>
  ifOffered(async () => {
    const now = unrefused(await loadPackage(id))
    return !!now && !!offers(now) && { id, ...fields }
  }, 'gói')

export function takeOut(id: number, { ID }: CODOrder) {
  const holds = ({ StatusID, ListDetail }: CODPackage) =>
    StatusID !== packageStatus.completed && ListDetail?.some(order => order.ID === ID)
  return write(DOD.Distribution_DriverCOD_Package_Delete, ifOffering(id, holds, { lstID: [ID] }), {
    done,
    once: { subject: `removal of ${ID} from package ${id}` },
  })
}

/** Completes a package. */
export function complete({ ID: id, StatusID }: CODPackage) {
  const isAsSeen = (now: CODPackage) => now.StatusID === StatusID
  return write(DOD.Distribution_DriverCOD_Package_Completed, ifOffering(id, isAsSeen), {
    done,
    once: { subject: `end of package ${id}` },
  })
}
