/*
 * Holds the filters of the customer's trip list and turns their choices into fields of the list
 * request. The list's own choices are stored under one owner name, while those given as a plain
 * name, such as `Vendor`, are left to `useFilters` and `chosenOf` to resolve. Both the filters and
 * `chosen` work on the same choice objects, so what the user picks is what the next request
 * carries. A tenant flag decides which fields are sent and whether sorting is offered.
 */
import { computed } from 'vue'
import { chosenOf, useFilters, type Filter } from '@/flows/lists/filters'
import { storedIDs, storedMarks, storedRecords } from '@/flows/lists/stored-marks'
import { dateTypes, deliveryStatuses, goodsTypes } from '@/records/trip-list'
import { settingService } from '@/services/session/setting.service'

/** The name under which the phone stores the choices of this list. */
const owner = 'distributionListCustomerComponent'

/** The orders in which the list can be sorted. `Key` is the server's name. */
const orders = [
  ['MasterDesc', 'Mã chuyến: Lớn - Bé nhất'],
  ['Master', 'Mã chuyến: Bé - Lớn nhất '],
  ['MasterETDDesc', 'ETD-Ngày dự kiến bắt đầu vận chuyển: Gần - Xa nhất'],
  ['MasterETD', 'ETD-Ngày dự kiến bắt đầu vận chuyển: Xa nhất - Gần'],
  ['MasterETADesc', 'ETA-Ngày dự kiến giao hàng: Gần - Xa nhất'],
  ['MasterETA', 'ETA-Ngày dự kiến giao hàng: Xa nhất - Gần'],
  ['MasterATDDesc', 'ATD-Ngày thực tế bắt đầu vận chuyển: Gần - Xa nhất'],
  ['MasterATD', 'ATD-Ngày thực tế bắt đầu vận chuyển: Xa nhất - Gần'],
  ['MasterATADesc', 'ATA-Ngày thực tế giao hàng: Gần - Xa nhất'],
  ['MasterATA', 'ATA-Ngày thực tế giao hàng: Xa nhất - Gần'],
].map(([Key, Name], i) => ({ ID: i + 1, Key, Name }))

type Row = { ID: number; Name: string; Color?: string }
const text = ({ Name }: Row) => Name
/** Filters that apply here, but can only be changed on other screens. */
const elsewhere = { entry: '', title: '', rows: [], text, offered: false }

export function useTripFilters(apply: () => unknown) {
  const { IsTolveg, IsQuillbert } = settingService.data
  const days = storedMarks(owner, 'popupdataTypeOfDate', { list: 'listTypeOfDate', rows: dateTypes })
  const storedSort = storedMarks(owner, 'popupdataSortBy', { list: 'listTypeOfSort', has: 'isHasSort', rows: orders })
  /** One tenant's list starts with the newest trip, unless the user has chosen another order. */
  const sort = computed({
    // With nothing stored, the tenant with the default gets [1], so the request sorts by
    // `MasterDesc`; for the others the choice stays empty and `DataFieldSort` is null. The default
    // is computed here and not written to the phone.
    get: () => (storedSort.choice.value.length || !IsQuillbert ? storedSort.choice.value : [orders[0].ID]),
    set: ids => (storedSort.choice.value = ids),
  })
  const goods = storedMarks(owner, 'popupdataTypeGroupProduct', {
    list: 'listTypeGroupProduct',
    ids: 'listTypeGroupProductID',
    rows: goodsTypes,
  })

  // Shared by the date type and the sorting, of which `chosen` sends just the first mark. The
  // status filter does without it, because its whole choice is sent.
  const one = { text, one: true, always: true, apply }
  const dateType: Filter<Row> = {
    ...one,
    entry: 'Loại ngày',
    title: 'Chọn loại ngày',
    rows: days.rows,
    choice: days.choice,
  }
  const status: Filter<Row> = {
    entry: 'Trạng thái chuyến',
    title: 'Lọc theo trạng thái chuyến',
    rows: deliveryStatuses,
    text,
    // The assertion rests on the rows of `deliveryStatuses` having a colour, which `Row` itself
    // leaves optional.
    swatch: ({ Color }) => Color!,
    close: 'Đóng',
    choice: storedIDs(owner, 'popupdataMasterStatus'),
    apply,
  }
  const sorting: Filter<Row> = {
    ...one,
    entry: 'Sắp xếp theo',
    title: 'Chọn loại sắp xếp',
    rows: orders,
    choice: sort,
  }

  /** The choices of the other filters, by their fields in the request. */
  const others: Record<string, Filter<Row>['choice']> = {
    ListTransportModeID: 'TransportMode',
    ...(IsTolveg
      ? {
          ListLocationFromID: 'LocationFrom',
          ListLocationToID: 'LocationTo',
          ListAreaLocationToID: 'AreaLocationTo',
          ListVendorID: 'Vendor',
          ListTypeGroupProductID: goods.choice,
        }
      : {
          ListCustomerID: 'Customer',
          ListCATLocationID: storedRecords(owner, 'popupdataCATLocation'),
          ListCATPartnerID: storedRecords(owner, 'popupdataCATPartner'),
        }),
    ListStatusTroubleID: storedIDs(owner, 'popupdataTroubleStatus'),
  }

  // The filters from `others` must be passed along too, though this screen does not offer them,
  // since their choices also narrow the request. A sort choice of [3] is sent as `MasterETDDesc`,
  // and a missing date type as 1.
  return {
    filters: useFilters(
      dateType,
      status,
      ...(IsTolveg ? [] : [sorting]),
      ...Object.values(others).map((choice): Filter<Row> => ({ ...elsewhere, choice, apply })),
    ),
    /** The choices, as fields of the request. */
    chosen: () => ({
      TypeOfDate: days.choice.value[0] ?? 1,
      ...(!IsTolveg && { DataFieldSort: orders.find(({ ID }) => ID === sort.value[0])?.Key ?? null }),
      ListStatusID: chosenOf(status.choice),
      ...Object.fromEntries(Object.entries(others).map(([field, choice]) => [field, chosenOf(choice)])),
    }),
  }
}
