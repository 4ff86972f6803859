/*
 * Supplies the manager's delivery list with its request, filters, search kinds and cards on top of
 * useManagedList. Search text and kind come from storage unless a dashboard's tile opened the
 * list, and find writes them back before it restarts the list. The tenant's flags decide which
 * search kinds exist, how a rating is named and which date a row shows. List and filters need each
 * other: the filters restart the list, and the list asks the filters for their choice on loading.
 */
import { VERSION_STRING } from '@/app/build'
import {
  deliveryCostStatuses,
  deliveryStatuses,
  searchKinds,
  type TripListRow,
  type TripListStop,
} from '@/records/trip-list'
import type { ServerDate } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { settingService } from '@/services/session/setting.service'
import { stored } from '@/services/storage/stored'
import { when } from '@/services/values'
import { rowDate, shortStops } from '@/trips/cards/trip-list-row'
import { noneFromTile, owner, useDeliveryFilters } from './delivery-filters'
import { useManagedList, type ManagedTripList, type SearchKind } from './managed-list'

/**
 * IsExpand and ListLocationShort exist for the screen only and are set by prepare.
 */
interface DeliveryTripRow extends TripListRow {
  DateMaster?: ServerDate
  IsExpand?: boolean
  ListLocationShort?: TripListStop[]
}

export function useDeliveryTrips(): ManagedTripList<DeliveryTripRow> {
  const tenant = settingService.data
  const kinds: SearchKind[] = [
    ...Object.values(searchKinds),
    ...when(tenant.IsJexlar, { ID: 4, Name: 'Ghi chú chuyến', placeholder: '' }),
    { ID: 5, Name: 'Tên tài xế', placeholder: '' },
  ]
  // A list opened from a tile starts with an empty search here, so that it counts the same trips
  // as the tile.
  const text = noneFromTile('filterText', '', stored(owner, 'filterText', ''))
  const kind = noneFromTile('selectedFilterTypeID', 0, stored(owner, 'selectedFilterTypeID', 0))

  const trips = useManagedList<DeliveryTripRow, object>({
    kind: 'DI',
    rateAction: tenant.IsTolveg ? 'rateMaster' : 'rateMasterTrip',
    // The kind may come from another site, which has more of them.
    search: { kind: kinds.some(({ ID }) => ID === kind.value) ? kind.value : 0, text: text.value },
    // deliveryFilters is declared further down, because it needs the list's restart. The arrow
    // function puts off the access, so useManagedList must not call it before this composable has
    // gone on to that line.
    choice: () => deliveryFilters.chosen(),
    load: (PageIndex, PageSize, { from, to, search, choice }) =>
      apiService.call({
        url: apiService.url.DOD.Manager_List_Distribution_PageLoadingFull_Change,
        data: {
          filter: {
            DateFrom: from,
            DateTo: to,
            PageIndex,
            PageSize,
            Filter: search.text,
            FilterType: search.kind,
            FilterOrderCode: '',
            ...choice,
            VersionString: VERSION_STRING,
          },
        },
      }),
    // Each loaded row starts folded, with its short list of stops worked out once.
    prepare: row => ({
      ...row,
      DateMaster: rowDate(row, tenant),
      IsExpand: false,
      ListLocationShort: shortStops(row.ListLocation),
    }),
  })
  const { list, search } = trips
  const deliveryFilters = useDeliveryFilters(list.restart)

  return {
    ...trips,
    filters: deliveryFilters.filters,
    kinds,
    keepsText: true,
    delivered: 6,
    // Text and kind are stored before the restart, so a return to the list finds the search that
    // was last run.
    find() {
      text.value = search.text
      kind.value = search.kind
      return list.restart()
    },
    // Unfolding is offered only if it would show more: with five stops and two in the short list
    // it is, with two and two it is not. A cost status that is not known leaves the bare label
    // without a colour.
    cardOf(row) {
      const { ListLocation, ListLocationShort = [], IsExpand, TroubleStatusID } = row
      const costs = deliveryCostStatuses.find(({ ID }) => ID === TroubleStatusID)
      return {
        card: {
          status: deliveryStatuses.find(({ ID }) => ID === row.TypeID),
          code: row.Code,
          plate: row.VehicleRegNo ?? '',
          date: dates.toDMYAtHM(row.DateMaster),
          lines: [row.DriverName1, row.CustomerShortName, row.Note],
          stops: IsExpand ? (ListLocation ?? []) : ListLocationShort,
          canExpand: (ListLocation?.length ?? 0) > ListLocationShort.length,
          expanded: IsExpand,
        },
        costs: {
          Name: `Phí phát sinh${costs ? `: ${costs.Name.toLowerCase()}` : ''}`,
          Color: costs?.Color ?? '',
          opens: TroubleStatusID !== 1,
        },
        expand: () => list.change(row, { IsExpand: !IsExpand }),
      }
    },
  }
}
