import type { Operation } from '@/app/endpoints'
import type { Filter } from '@/flows/lists/filters'
import { apiService } from '@/services/api/api.service'
import { session, type HeldList } from '@/services/session/session'

/** A row that a filter offers. Each lookup list has a word of its own for what its rows are called. */
interface Choosable {
  ID: number
  Name?: string
  CustomerName?: string
  LocationName?: string
  PartnerName?: string
  TransportModeName?: string
  Color?: string
}
export const nameOf = ({ TransportModeName, CustomerName, PartnerName, LocationName, Name }: Choosable) =>
  TransportModeName ?? CustomerName ?? PartnerName ?? LocationName ?? Name ?? ''

/** A filter over a lookup list, which is read at each opening. */
export const catalogue = (entry: string, operation: Operation) => ({
  entry,
  title: entry,
  text: nameOf,
  close: 'Hủy bỏ',
  rows: () => apiService.call<Choosable[] | undefined>({ url: apiService.url.DOD[operation] }),
})

const held = <Name extends HeldList>(choice: Name, entry: string, operation: Operation) => ({
  ...catalogue(entry, operation),
  choice,
})

/** Choices that a manager's lists and dashboards hand on to one another. */
export const heldFilters = {
  mode: held('TransportMode', 'Loại hình vận chuyển', 'App_TransportMode_List'),
  customer: held('Customer', 'Khách hàng', 'App_Customer_List'),
  from: held('LocationFrom', 'Điểm lấy hàng', 'App_LocationStockTolveg_List'),
  to: held('LocationTo', 'Điểm giao hàng', 'App_LocationStockTolveg_List'),
  area: held('AreaLocationTo', 'Khu vực giao hàng', 'App_AreaLocation_List'),
  vendor: held('Vendor', 'Nhà vận tải', 'App_Vendor_List'),
}

/** Offers the rows that came with the last choice; the server is asked when there are none. */
export const withHeldRows = <Held extends (typeof heldFilters)[keyof typeof heldFilters]>(filter: Held) => ({
  ...filter,
  async rows() {
    const { rows } = session.lists[filter.choice]
    return rows.length ? (rows as Choosable[]) : filter.rows()
  },
})

export type ManagerFilter = Filter<Choosable>
