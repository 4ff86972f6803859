import type { CODOrder, CODPackage } from '@/records/cod'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { write } from '@/services/api/write'
import { madeIn } from '@/trips/made'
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
  const [first] = orders
  /** After a lost answer: the first order names its package, if it is in one. */
  async function find() {
    const filter: OrderFilter = {
      ...asked,
      TypeOfData: 0,
      ListStatusID: [],
      ListTypeOfContractPaymentID: [],
      TypeSearch: 1,
      Search: first.OrderCode,
    }
    const rows = await attempt(askOrders(filter, 1, 50))
    const holder = rows?.find(({ ID }) => ID === first.ID)?.CODConfirmationID
    return rows && ((holder && (id < 0 || holder === id) ? holder : null) as PackageID | null)
  }
  return write<PackageID>(
    DOD.Distribution_DriverCOD_Package_Save,
    { id, lstID },
    { done: toast, once: { subject: lstID.map(order => `package of ${order}`), sent: { id, lstID }, find } },
  )
}
/** The server answers a bare number, or an object with the refusal. */
type PackageID = number & ServerReply

export const takeOut = (id: number, { ID }: CODOrder) =>
  write(
    DOD.Distribution_DriverCOD_Package_Delete,
    { id, lstID: [ID] },
    {
      done,
      once: {
        subject: `removal of ${ID} from package ${id}`,
        sent: ID,
        find: madeIn(
          () => loadPackage(id),
          now => !now.ListDetail?.some(order => order.ID === ID),
        ),
      },
    },
  )

/** Completes a package. */
export const complete = ({ ID: id, StatusID }: CODPackage) =>
  write(
    DOD.Distribution_DriverCOD_Package_Completed,
    { id },
    {
      done,
      once: {
        subject: `end of package ${id}`,
        sent: StatusID,
        find: madeIn(
          () => loadPackage(id),
          now => now.StatusID !== StatusID,
        ),
      },
    },
  )
