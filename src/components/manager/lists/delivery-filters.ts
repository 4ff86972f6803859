import { computed, ref, type Ref } from 'vue'
import { chosenOf, useFilters } from '@/flows/lists/filters'
import { storedMarks } from '@/flows/lists/stored-marks'
import { dateTypes, deliveryCostStatuses, deliveryStatuses, goodsTypes } from '@/records/trip-list'
import { settingService } from '@/services/session/setting.service'
import { stored } from '@/services/storage/stored'
import { catalogue, heldFilters, nameOf, withHeldRows, type ManagerFilter } from '../held-filters'

/** Under whose name the phone keeps what is chosen here, and what is chosen on the dashboard of these trips. */
export const owner = 'distributionComponent'
const dashboard = 'dashboardDistMasterComponent'

/** The statuses that a dashboard's tile counts, by its number. */
const tileStatuses: Record<number, number[] | undefined> = { 1: [1], 2: [2, 3, 4, 5], 3: [6] }

const idsIn = (key: string) => stored<number[]>(owner, key, [])
const datesOf = (screen: string) =>
  storedMarks(screen, 'popupdataTypeOfDate', { list: 'listTypeOfDate', rows: dateTypes })

/** A list that a tile has opened shows what the tile counts; what is chosen instead is kept for the next time. */
const unlessOf = (tile: number[] | undefined, own: Ref<number[]>) =>
  tile ? computed({ get: () => tile, set: ids => (own.value = ids) }) : own

const fixed = { text: nameOf, close: 'Đóng' }
const coloured = { ...fixed, swatch: ({ Color }: { Color?: string }) => Color! }

/** Tenants call their carriers by another name, and keep them in another list. */
const ownCarriers = {
  ...catalogue('Nhà thầu', 'Manager_Distribution_VendorOfVehicle_List'),
  search: 'Nhập tên nhà thầu',
}

/** All that delivery trips can be narrowed by, under the names that the request has for it. */
function records(tile: number, isTolveg: boolean) {
  const days = datesOf(owner)
  const goods = storedMarks(owner, 'popupdataTypeGroupProduct', {
    list: 'listTypeGroupProduct',
    ids: 'listTypeGroupProductID',
    rows: goodsTypes,
  })
  return {
    TypeOfDate: {
      ...fixed,
      entry: 'Loại ngày',
      title: 'Chọn loại ngày',
      rows: days.rows,
      choice: unlessOf(tile > 0 ? datesOf(dashboard).choice.value : undefined, days.choice),
      one: true,
      always: true,
    },
    ListStatusID: {
      ...coloured,
      entry: 'Trạng thái chuyến',
      title: 'Lọc theo trạng thái chuyến',
      rows: deliveryStatuses,
      choice: unlessOf(tileStatuses[tile], idsIn('popupdataMasterStatus')),
    },
    ListStatusTroubleID: {
      ...coloured,
      entry: 'Trạng thái chi phí phát sinh',
      title: 'Lọc theo trạng thái chi phí phát sinh',
      rows: deliveryCostStatuses,
      choice: idsIn('popupdataTroubleStatus'),
    },
    ListTransportModeID: heldFilters.mode,
    ListVendorID: withHeldRows(isTolveg ? heldFilters.vendor : { ...heldFilters.vendor, ...ownCarriers }),
    ListCustomerID: { ...catalogue('Khách hàng', 'App_Customer_List'), choice: idsIn('popupdataCustomer') },
    ListCATLocationID: {
      ...catalogue('Điểm lấy hàng', 'App_CATLocation_List'),
      choice: idsIn('popupdataCATLocation'),
    },
    ListCATPartnerID: { ...catalogue('Nhà phân phối', 'App_CATPartner_List'), choice: idsIn('popupdataCATPartner') },
    ListServiceOfOrderID: {
      ...catalogue('Dịch vụ', 'App_ServiceOfOrder_List'),
      title: 'Lọc theo loại dịch vụ',
      close: 'Đóng',
      choice: idsIn('popupdataServiceOfOrder'),
    },
    ListLocationFromID: withHeldRows(heldFilters.from),
    ListLocationToID: withHeldRows(heldFilters.to),
    ListAreaLocationToID: withHeldRows(heldFilters.area),
    ListTypeGroupProductID: {
      ...fixed,
      entry: 'Loại nhóm hàng',
      title: 'Chọn loại nhóm hàng',
      rows: goods.rows,
      choice: tile > 0 ? ref<number[]>([]) : goods.choice,
      one: 'orNone',
    },
  } satisfies Record<string, Omit<ManagerFilter, 'apply'>>
}
type Field = keyof ReturnType<typeof records>

/** What each tenant's sheet offers, in its order. */
// prettier-ignore
const sheets: Record<'tolveg' | 'jexlar' | 'others', Field[]> = {
  tolveg: ['TypeOfDate', 'ListStatusID', 'ListTransportModeID', 'ListLocationFromID', 'ListLocationToID', 'ListAreaLocationToID', 'ListVendorID', 'ListTypeGroupProductID', 'ListStatusTroubleID'],
  jexlar: ['ListVendorID', 'TypeOfDate', 'ListCustomerID', 'ListCATLocationID', 'ListCATPartnerID', 'ListStatusID', 'ListStatusTroubleID'],
  others: ['ListVendorID', 'TypeOfDate', 'ListCustomerID', 'ListCATLocationID', 'ListCATPartnerID', 'ListTransportModeID', 'ListStatusID', 'ListStatusTroubleID', 'ListServiceOfOrderID'],
}

/** `tile`: the number of the dashboard's tile that has opened the list, if above 0. */
export function useDeliveryFilters(tile: number, apply: () => unknown) {
  const { IsTolveg, IsJexlar } = settingService.data
  const all: Record<Field, Omit<ManagerFilter, 'apply'>> = records(tile, !!IsTolveg)
  const offered = sheets[IsTolveg ? 'tolveg' : IsJexlar ? 'jexlar' : 'others']
  // What this sheet leaves out may have been chosen on a dashboard.
  const others = IsTolveg ? [] : sheets.others.filter(field => !offered.includes(field))
  const sent = [...offered, ...others]
  return {
    filters: useFilters(...sent.map(field => ({ ...all[field], apply, offered: offered.includes(field) }))),
    /** As the request carries it. */
    chosen: () => ({
      ...Object.fromEntries(sent.map(field => [field, chosenOf(all[field].choice)])),
      TypeOfDate: chosenOf(all.TypeOfDate.choice)[0] ?? 1,
    }),
  }
}
