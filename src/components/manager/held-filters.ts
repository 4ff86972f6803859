import type { Operation } from '@/app/endpoints'
import type { Filter } from '@/flows/lists/filters'
import { apiService } from '@/services/api/api.service'
import { session, type HeldList } from '@/services/session/session'

/** A row of a lookup list. The field with the name differs from list to list. */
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

/** A filter whose rows are a lookup list. The list is loaded each time the filter is opened. */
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

/** Filters whose choices are shared by a manager's lists and dashboards. */
export const heldFilters = {
  mode: held('TransportMode', 'Loại hình vận chuyển', 'App_TransportMode_List'),
  customer: held('Customer', 'Khách hàng', 'App_Customer_List'),
  from: held('LocationFrom', 'Điểm lấy hàng', 'App_LocationStockTolveg_List'),
  to: held('LocationTo', 'Điểm giao hàng', 'App_LocationStockTolveg_List'),
  area: held('AreaLocationTo', 'Khu vực giao hàng', 'App_AreaLocation_List'),
  vendor: held('Vendor', 'Nhà vận tải', 'App_Vendor_List'),
}

/** Offers the rows that were stored with the last choice. Only without any is the server asked. */
export const withHeldRows = <Held extends (typeof heldFilters)[keyof typeof heldFilters]>(filter: Held) => ({
  ...filter,
  async rows() {
    const { rows } = session.lists[filter.choice]
    return rows.length ? (rows as Choosable[]) : filter.rows()
  },
})

export type ManagerFilter = Filter<Choosable>
