import { computed, ref, type Ref } from 'vue'
import { chosenOf, useFilters } from '@/flows/lists/filters'
import { storedIDs, storedMarks, storedRecords } from '@/flows/lists/stored-marks'
import { dateTypes, deliveryCostStatuses, deliveryStatuses, goodsTypes } from '@/records/trip-list'
import { renameVisit, useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { catalogue, heldFilters, nameOf, withHeldRows, type ManagerFilter } from '../held-filters'

/** The names under which the phone stores the choices of this list, and those of the trips' dashboard. */
export const owner = 'distributionComponent'
const dashboard = 'dashboardDistMasterComponent'

/** The statuses that each tile of the dashboard counts, by the number of the tile. */
const tileStatuses: Record<number, number[] | undefined> = { 1: [1], 2: [2, 3, 4, 5], 3: [6] }

const datesOf = (screen: string) =>
  storedMarks(screen, 'popupdataTypeOfDate', { list: 'listTypeOfDate', rows: dateTypes })

/** A choice that a tile overrides as long as the list is shown for it. A new choice is stored for the next time. */
const unlessTile = (tile: () => number[] | undefined, own: Ref<number[]>) =>
  computed({ get: () => tile() ?? own.value, set: ids => (own.value = ids) })

/**
 * A dashboard's tile counts without what is stored for this list, so the list that it opens starts without it, too. What
 * the user then chooses holds as long as that list is open or on the way back, and is stored for the next time.
 */
export function noneFromTile<Value>(key: string, none: Value, own: Ref<Value>): Ref<Value> {
  const { kept, params } = useVisit()
  // The number of the tile goes with the filters. What was stored stays out even then.
  kept.isFromTile ??= Number(params.statusId) > 0
  if (!kept.isFromTile) return own
  return computed({
    get: () => (kept[key] ?? none) as Value,
    set: chosen => (kept[key] = own.value = chosen),
  })
}
const recordsIn = (key: string) => noneFromTile(key, [], storedRecords(owner, key))

const fixed = { text: nameOf, close: 'Đóng' }
const coloured = { ...fixed, swatch: ({ Color }: { Color?: string }) => Color! }

/** The filter for carriers. For all tenants but one it has another name and another list. */
const ownCarriers = {
  ...catalogue('Nhà thầu', 'Manager_Distribution_VendorOfVehicle_List'),
  search: 'Nhập tên nhà thầu',
}

/**
 * All filters for delivery trips, by their fields in the request. If `tile` is above 0, it is the number of the
 * dashboard's tile from which the list was opened.
 */
function allFilters(tile: Readonly<Ref<number>>, isTolveg: boolean) {
  const days = datesOf(owner)
  const daysOfTile = datesOf(dashboard).choice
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
      choice: unlessTile(() => (tile.value > 0 ? daysOfTile.value : undefined), days.choice),
      one: true,
      always: true,
    },
    ListStatusID: {
      ...coloured,
      entry: 'Trạng thái chuyến',
      title: 'Lọc theo trạng thái chuyến',
      rows: deliveryStatuses,
      choice: unlessTile(() => tileStatuses[tile.value], storedIDs(owner, 'popupdataMasterStatus')),
    },
    ListStatusTroubleID: {
      ...coloured,
      entry: 'Trạng thái chi phí phát sinh',
      title: 'Lọc theo trạng thái chi phí phát sinh',
      rows: deliveryCostStatuses,
      choice: noneFromTile('popupdataTroubleStatus', [], storedIDs(owner, 'popupdataTroubleStatus')),
    },
    ListTransportModeID: heldFilters.mode,
    ListVendorID: withHeldRows({
      ...heldFilters.vendor,
      ...(isTolveg ? { search: 'Nhập tên nhà vận tải' } : ownCarriers),
    }),
    ListCustomerID: { ...catalogue('Khách hàng', 'App_Customer_List'), choice: recordsIn('popupdataCustomer') },
    ListCATLocationID: {
      ...catalogue('Điểm lấy hàng', 'App_CATLocation_List'),
      choice: recordsIn('popupdataCATLocation'),
    },
    ListCATPartnerID: {
      ...catalogue('Nhà phân phối', 'App_CATPartner_List'),
      choice: recordsIn('popupdataCATPartner'),
    },
    ListServiceOfOrderID: {
      ...catalogue('Dịch vụ', 'App_ServiceOfOrder_List'),
      title: 'Lọc theo loại dịch vụ',
      close: 'Đóng',
      choice: recordsIn('popupdataServiceOfOrder'),
    },
    ListLocationFromID: withHeldRows(heldFilters.from),
    ListLocationToID: withHeldRows(heldFilters.to),
    ListAreaLocationToID: withHeldRows(heldFilters.area),
    ListTypeGroupProductID: {
      ...fixed,
      entry: 'Loại nhóm hàng',
      title: 'Chọn loại nhóm hàng',
      rows: goods.rows,
      choice: noneFromTile('popupdataTypeGroupProduct', [], goods.choice),
      one: 'orNone',
    },
  } satisfies Record<string, Omit<ManagerFilter, 'apply'>>
}
type Field = keyof ReturnType<typeof allFilters>

/** The filters that each tenant offers, in their order. */
// prettier-ignore
const offeredFilters: Record<'tolveg' | 'jexlar' | 'others', Field[]> = {
  tolveg: ['TypeOfDate', 'ListStatusID', 'ListTransportModeID', 'ListLocationFromID', 'ListLocationToID', 'ListAreaLocationToID', 'ListVendorID', 'ListTypeGroupProductID', 'ListStatusTroubleID'],
  jexlar: ['ListVendorID', 'TypeOfDate', 'ListCustomerID', 'ListCATLocationID', 'ListCATPartnerID', 'ListStatusID', 'ListStatusTroubleID'],
  others: ['ListVendorID', 'TypeOfDate', 'ListCustomerID', 'ListCATLocationID', 'ListCATPartnerID', 'ListTransportModeID', 'ListStatusID', 'ListStatusTroubleID', 'ListServiceOfOrderID'],
}

export function useDeliveryFilters(apply: () => unknown) {
  const { IsTolveg, IsJexlar } = settingService.data
  const visit = useVisit()
  const tile = ref(Number(visit.params.statusId))
  const all: Record<Field, Omit<ManagerFilter, 'apply'>> = allFilters(tile, !!IsTolveg)
  const offered = offeredFilters[IsTolveg ? 'tolveg' : IsJexlar ? 'jexlar' : 'others']
  // Filters that are not offered here are sent as well, because they may have been chosen on a dashboard.
  const others = IsTolveg ? [] : offeredFilters.others.filter(field => !offered.includes(field))
  const sent = [...offered, ...others]
  const filters = useFilters(...sent.map(field => ({ ...all[field], apply, offered: offered.includes(field) })))
  const { clear } = filters
  /** Clearing the filters also takes off the status of the tile from which the list was opened. */
  filters.clear = () => {
    tile.value = -1
    renameVisit(visit, { statusId: '-1' })
    return clear()
  }
  return {
    filters,
    /** The choices, as fields of the request. */
    chosen: () => ({
      ...Object.fromEntries(sent.map(field => [field, chosenOf(all[field].choice)])),
      TypeOfDate: chosenOf(all.TypeOfDate.choice)[0] ?? 1,
    }),
  }
}
