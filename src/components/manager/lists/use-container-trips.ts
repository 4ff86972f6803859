/*
 * Supplies the manager's container list with its request, filters, search kinds and cards, and
 * leaves paging and searching to useManagedList. The chosen statuses live in apiService, not here,
 * so they outlast the screen and are read afresh whenever a choice is asked for. A changed filter
 * or a new search calls the list's restart, which leads to a new load with the current choice.
 * Trip and cost statuses share one filter on the screen but travel in two separate fields.
 */
import { computed } from 'vue'
import { chosenOf, useFilters } from '@/flows/lists/filters'
import { searchKinds, type TripListRow } from '@/records/trip-list'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { distinct } from '@/services/values'
import { rowDate } from '@/trips/cards/trip-list-row'
import { heldFilters, nameOf, type ManagerFilter } from '../held-filters'
import { useManagedList, type ManagedTripList } from './managed-list'

/**
 * Container fields may be null or absent, and the card leaves out what is empty. DateText and
 * HourText are filled in by prepare below.
 */
interface ContainerTripRow extends TripListRow {
  RomoocRegNo?: string | null
  ContainerNo?: string | null
  CustomerName?: string | null
  DateText?: string
  HourText?: string
}

/**
 * The statuses of a trip, with the text of the card's band and the name in the filter. A driver's refusal has no band.
 */
const statuses = [
  { ID: 3, Name: 'Trạng thái đã hoàn tất', band: 'ĐÃ GIAO HÀNG', Color: '#678bfb' },
  { ID: 2, Name: 'Trạng thái đang chạy', band: 'ĐANG CHẠY', Color: '#48ba52' },
  { ID: 1, Name: 'Trạng thái chờ vận chuyển', band: 'CHỜ VẬN CHUYỂN', Color: '#f6af08' },
  { ID: 4, Name: 'Trạng thái đã khóa toàn bộ', band: 'ĐÃ KHÓA TOÀN BỘ', Color: '#ff0a00' },
  { ID: 5, Name: 'Trạng thái đã khóa một phần', band: 'ĐÃ KHÓA MỘT PHẦN', Color: '#c39797' },
  { ID: 6, Name: 'Trạng thái tài xế từ chối', Color: '#d3d5d6' },
]
/**
 * The first entry doubles as the default for a row whose cost status is not found here, so it has
 * to stay first.
 */
const costStatuses = [
  { ID: 1, Name: 'Không có phí phát sinh', Color: '#D1D1D1' },
  { ID: 2, Name: 'Phí phát sinh chưa duyệt', Color: '#FFA742' },
  { ID: 3, Name: 'Phí phát sinh đã duyệt', Color: '#1F9949' },
]
/** Added to the IDs of cost statuses in the filter, which offers them in one list with the trip's own statuses. */
const costOffset = 100

const kinds = [
  ...Object.values(searchKinds),
  { ID: 10, Name: 'Số booking', placeholder: 'Nhập số booking' },
  { ID: 11, Name: 'Số container', placeholder: 'Nhập số container' },
]

export function useContainerTrips(): ManagedTripList<ContainerTripRow> {
  const { params, kept } = useVisit()
  // Without a statusId this is NaN, which is not greater than 0, so the earlier choice stays, as
  // it does for -1.
  const status = Number(params.statusId)
  // The status of the dashboard's tile is set only once, so that a restart of the screen keeps a later choice.
  if (status > 0 && !kept.isPreset) apiService.setFilterChoose([status], [])
  kept.isPreset = true

  const trips = useManagedList<ContainerTripRow, object>({
    kind: 'CO',
    reloads: 'lost',
    // Customers with an ID of 0 or less are left out, so such an entry does not narrow the list.
    choice() {
      const { listStatusID, listStatusTrobleID } = apiService.getFilterChoose()
      return {
        ListStatusID: listStatusID,
        ListStatusTroubleID: listStatusTrobleID,
        ListCustomerID: chosenOf('Customer').filter(id => id > 0),
        ListTransportModeID: chosenOf('TransportMode'),
      }
    },
    load(pageIndex, pageSize, { from, to, search, choice }) {
      // Other lists open with these days, even if the user has not changed them here.
      apiService.setTimeFilter(from, to)
      const data = {
        dtfrom: from,
        dtto: to,
        pageIndex,
        pageSize,
        filter: search.text,
        FilterType: search.kind,
        ...choice,
      }
      return apiService.call({ url: apiService.url.DOD.Manager_List_Cont_PageLoadingFull, data })
    },
    // Date and hour are worked out once per row as text. The rating test expects DateText to be
    // sent along as day, month and year.
    prepare: row => ({ ...row, DateText: dates.toDMY(rowDate(row)), HourText: dates.toHM(rowDate(row)) }),
  })

  const apply = trips.list.restart
  // One filter over two sets of IDs: a cost status 2 is offered as 102. This works as long as the
  // trip's own statuses stay below 100.
  const byStatus: ManagerFilter = {
    entry: 'Theo trạng thái',
    title: 'Lựa chọn trạng thái',
    rows: [...statuses, ...costStatuses.map(row => ({ ...row, ID: costOffset + row.ID }))],
    text: nameOf,
    swatch: ({ Color }) => Color!,
    close: 'Hủy Bỏ',
    returns: true,
    agree: 'Đồng ý',
    choice: computed({
      get() {
        const { listStatusID, listStatusTrobleID } = apiService.getFilterChoose()
        return [...listStatusID, ...listStatusTrobleID.map(id => costOffset + id)]
      },
      // Splits the ticked IDs again: [3, 102] becomes trip status [3] and cost status [2].
      set: ids =>
        apiService.setFilterChoose(
          ids.filter(id => id < costOffset),
          ids.filter(id => id > costOffset).map(id => id - costOffset),
        ),
    }),
    apply,
  }
  // The mode of transport is offered only where IsWembrix is exactly true. A missing flag hides
  // it.
  const filters = useFilters({ ...heldFilters.customer, entry: 'Theo khách hàng', close: 'Hủy Bỏ', apply }, byStatus, {
    ...heldFilters.mode,
    entry: 'Theo loại hình vận chuyển',
    offered: settingService.data.IsWembrix === true,
    apply,
  })

  return {
    ...trips,
    filters,
    kinds,
    delivered: 3,
    find: apply,
    // A status without a band, or an unknown one, leaves the card without a band. Short and full
    // customer name appear once if they are equal. A missing cost status counts as 1, which has no
    // costs to open.
    cardOf(row) {
      const status = statuses.find(({ ID }) => ID === row.TypeID)
      return {
        card: {
          status: status?.band ? { Name: status.band, Color: status.Color } : undefined,
          code: row.Code,
          plate: [row.VehicleRegNo, row.RomoocRegNo].filter(Boolean).join(' · '),
          date: dates.toDMYAtHM(rowDate(row)),
          lines: [
            row.ContainerNo,
            row.DriverName1,
            distinct([row.CustomerShortName, row.CustomerName]).filter(Boolean).join(' · '),
          ],
        },
        costs: {
          ...(costStatuses.find(({ ID }) => ID === row.TroubleStatusID) ?? costStatuses[0]),
          opens: (row.TroubleStatusID ?? 1) > 1,
        },
      }
    },
  }
}
