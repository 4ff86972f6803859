import { computed, ref, type Ref } from 'vue'
import { chosenOf, useFilters } from '@/flows/lists/filters'
import { storedMarks } from '@/flows/lists/stored-marks'
import { dateTypes, deliveryCostStatuses, deliveryStatuses, goodsTypes } from '@/records/trip-list'
import { renameVisit, useVisit } from '@/services/navigation'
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

/** A list that was opened from a tile shows the tile's statuses. Another choice is stored for the next time. */
const unlessOf = (tile: () => number[] | undefined, own: Ref<number[]>) =>
  computed({ get: () => tile() ?? own.value, set: ids => (own.value = ids) })

/** A tile counts goods of all kinds: a choice from before waits until there is another one. */
function laidAside(own: Ref<number[]>) {
  const waits = ref(true)
  return computed({
    get: () => (waits.value ? [] : own.value),
    set(ids) {
      waits.value = false
      own.value = ids
    },
  })
}

const fixed = { text: nameOf, close: 'Đóng' }
const coloured = { ...fixed, swatch: ({ Color }: { Color?: string }) => Color! }

/** Tenants call their carriers by another name, and keep them in another list. */
const ownCarriers = {
  ...catalogue('Nhà thầu', 'Manager_Distribution_VendorOfVehicle_List'),
  search: 'Nhập tên nhà thầu',
}

/**
 * All that delivery trips can be narrowed by, under the names that the request has for it. `tile`: the number of the dashboard's
 * tile that has opened the list, if above 0.
 */
function records(tile: Readonly<Ref<number>>, isTolveg: boolean) {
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
      choice: unlessOf(() => (tile.value > 0 ? daysOfTile.value : undefined), days.choice),
      one: true,
      always: true,
    },
    ListStatusID: {
      ...coloured,
      entry: 'Trạng thái chuyến',
      title: 'Lọc theo trạng thái chuyến',
      rows: deliveryStatuses,
      choice: unlessOf(() => tileStatuses[tile.value], idsIn('popupdataMasterStatus')),
    },
    ListStatusTroubleID: {
      ...coloured,
      entry: 'Trạng thái chi phí phát sinh',
      title: 'Lọc theo trạng thái chi phí phát sinh',
      rows: deliveryCostStatuses,
      choice: idsIn('popupdataTroubleStatus'),
    },
    ListTransportModeID: heldFilters.mode,
    ListVendorID: withHeldRows({
      ...heldFilters.vendor,
      ...(isTolveg ? { search: 'Nhập tên nhà vận tải' } : ownCarriers),
    }),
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
      choice: tile.value > 0 ? laidAside(goods.choice) : goods.choice,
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

export function useDeliveryFilters(apply: () => unknown) {
  const { IsTolveg, IsJexlar } = settingService.data
  const visit = useVisit()
  const tile = ref(Number(visit.params.statusId))
  const all: Record<Field, Omit<ManagerFilter, 'apply'>> = records(tile, !!IsTolveg)
  const offered = sheets[IsTolveg ? 'tolveg' : IsJexlar ? 'jexlar' : 'others']
  // Filters that are not offered here may have been chosen on a dashboard: they are sent too.
  const others = IsTolveg ? [] : sheets.others.filter(field => !offered.includes(field))
  const sent = [...offered, ...others]
  const filters = useFilters(...sent.map(field => ({ ...all[field], apply, offered: offered.includes(field) })))
  const { clear } = filters
  /** "Clear" also takes off the status of the tile through which the list was opened. */
  filters.clear = () => {
    tile.value = -1
    renameVisit(visit, { statusId: '-1' })
    return clear()
  }
  return {
    filters,
    /** As the request carries it. */
    chosen: () => ({
      ...Object.fromEntries(sent.map(field => [field, chosenOf(all[field].choice)])),
      TypeOfDate: chosenOf(all.TypeOfDate.choice)[0] ?? 1,
    }),
  }
}
