/*
 * Builds a paged list of trips with a period and two filters, by firm and by vehicle. The choices
 * are read from storage under `owner` and go into the filter of the requests. A change of the
 * period or a filter restarts the list.
 */
import type { Operation } from '@/app/endpoints'
import { useFilters, type Filter } from '@/flows/lists/filters'
import { storedRecords } from '@/flows/lists/stored-marks'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { usePages } from '@/flows/lists/use-pages'
import type { TripListRow } from '@/records/trip-list'
import { apiService } from '@/services/api/api.service'

const { DOD } = apiService.url

interface Vendor {
  ID: number
  CustomerName: string
}
interface Vehicle {
  VehicleID: number
  RegNo?: string
}

interface StockTrips {
  /** The name under which the phone stores the filters. */
  owner: string
  /**
   * Picks the address in `DOD`, so lists that differ in their operation share the rest.
   */
  operation: Operation
  VersionString: string
}

/** The trips of a period that load in the warehouse. */
export function useStockTrips({ owner, operation, VersionString }: StockTrips) {
  const vendors = storedRecords(owner, 'popupdataVendor')
  const vehicles = storedRecords(owner, 'popupdataVehicle')
  // `filter` reads `period`, which is declared further down because it needs `list.restart`. It
  // must not be called before that, or the access throws.
  const list = usePages({
    filter: () => ({
      DateFrom: period.from,
      DateTo: period.to,
      ListVendorID: vendors.value,
      ListVehicleID: vehicles.value,
      VersionString,
    }),
    // The page is added per request and is not part of the filter itself.
    load: (PageIndex, PageSize, filter) =>
      apiService.call<TripListRow[]>({ url: DOD[operation], data: { filter: { ...filter, PageIndex, PageSize } } }),
    key: ({ ID }) => ID,
  })
  const period = useDateWindow({ start: [-15, 5], ordered: false, changed: list.restart })
  // Other lists open with these days, even if the user has not changed them here.
  apiService.setTimeFilter(period.from, period.to)

  const ofVendor: Filter<Vendor> = {
    entry: 'Theo đơn vị',
    title: 'Đơn vị',
    rows: () => apiService.call({ url: DOD.App_Vendor_List, data: {} }),
    text: ({ CustomerName }) => CustomerName,
    close: 'Hủy bỏ',
    choice: vendors,
    apply: list.restart,
  }
  const ofVehicle: Filter<Vehicle> = {
    entry: 'Theo xe',
    title: 'Xe',
    // Reads the firms when the rows are asked for, so the vehicles follow the latest choice.
    rows: () => apiService.call({ url: DOD.App_CUSVehicle_List, data: { filter: { ListVendorID: vendors.value } } }),
    // These rows have no `ID`, so the key is named.
    id: ({ VehicleID }) => VehicleID,
    // Without a plate the number is shown: VehicleID 17 gives "17".
    text: ({ RegNo, VehicleID }) => RegNo || String(VehicleID),
    close: 'Hủy bỏ',
    choice: vehicles,
    apply: list.restart,
  }
  return { list, period, filters: useFilters(ofVendor, ofVehicle) }
}
