import { computed, reactive, watch } from 'vue'
import type { Operation } from '@/app/endpoints'
import { openFilters, type Filter } from '@/flows/lists/filters'
import { storedRecords } from '@/flows/lists/stored-marks'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { usePages, type Pages } from '@/flows/lists/use-pages'
import type { FuelRow, FuelStation } from '@/records/fuel'
import { apiService } from '@/services/api/api.service'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { cookiesService } from '@/services/storage/cookies.service'
import { stored } from '@/services/storage/stored'
import { useRenewal } from '@/services/unsent'
import { fuelStations } from './fuel-receipts'

interface OfferedStatus {
  ID: number
  Name: string
  colour: string
}

/** What differs between the lists of fuel receipts. */
interface FuelListKind {
  /** The name under which the phone stores the filters. */
  owner: string
  url: Operation
  statuses: OfferedStatus[]
  /** A status that the filter of one tenant leaves out. There it is asked for when all other statuses are. */
  unnamed: number
  /** Reads the stored filter of an older version. */
  older?(kept: unknown): number[] | undefined
  /** The user may choose no status at all. Without this, an empty choice means all statuses. */
  allowsNone?: boolean
  window: Pick<Parameters<typeof useDateWindow>[0], 'start' | 'noon'>
  /** The list was opened from the salary, and shows its days. */
  ofSalary?: boolean
}

export type FuelList = ReturnType<typeof useFuelList>

export function useFuelList({
  owner,
  url,
  unnamed,
  older,
  allowsNone,
  window,
  ofSalary = false,
  ...kind
}: FuelListKind) {
  const { value: settings } = useSysSetting()
  const hidesUnnamed = !!settingService.data.IsWembrix
  const offered = kind.statuses.filter(({ ID }) => !hidesUnnamed || ID !== unnamed)
  const all = offered.map(({ ID }) => ID)

  const kept = stored<number[] | null>(owner, 'popupdataRequestStatus', null)
  if (!Array.isArray(kept.value)) kept.value = older?.(cookiesService.get(owner, owner)) ?? null
  const choice = computed({
    get() {
      const chosen = kept.value?.filter(id => all.includes(id))
      return chosen && (chosen.length || allowsNone) ? chosen : all
    },
    set: ids => (kept.value = ids),
  })
  // Statuses that are no longer offered drop out of the choice.
  if (!allowsNone && kept.value?.some(id => !all.includes(id))) kept.value = choice.value
  const isNarrowed = computed(() => choice.value.length !== all.length)
  const stations = storedRecords(owner, 'popupdataSupplier')

  const data = ofSalary ? { isViewDriverFee: true } : {}
  const list: Pages<FuelRow> = usePages({
    filter: () => ({
      DateFrom: period.from,
      DateTo: period.to,
      ListStatusID:
        hidesUnnamed && !isNarrowed.value ? [...all, unnamed].sort((one, other) => one - other) : choice.value,
      ListSupplierID: stations.value,
    }),
    async load(_page, _size, filter) {
      const rows = await apiService.call<FuelRow[]>({ url: apiService.url.DOD[url], data: { filter, ...data } })
      return Array.isArray(rows) && !ofSalary ? rows.sort((one, other) => other.ID - one.ID) : rows
    },
    paged: false,
    clears: allowsNone,
  })
  const period = useDateWindow({ ...window, ordered: false, changed: list.restart })
  useRenewal(list.renew)

  const statusFilter: Filter<OfferedStatus> = {
    entry: 'Trạng thái phiếu',
    title: 'Lọc theo trạng thái phiếu',
    rows: offered,
    text: ({ Name }) => Name,
    swatch: ({ colour }) => colour,
    choice,
    apply: list.restart,
  }
  const stationFilter: Filter<FuelStation> = {
    entry: 'Cây xăng',
    title: 'Lọc theo cây xăng',
    rows: () => fuelStations(data),
    empty: 'Không có dữ liệu cây xăng',
    search: 'Tìm kiếm cây xăng',
    text: ({ SupplierName, Name, FullName }) => SupplierName || Name || FullName || '',
    choice: stations,
    apply: list.restart,
  }

  function clear() {
    kept.value = null
    cookiesService.remove(owner, owner)
    stations.value = []
    void list.restart()
  }
  const hidesFilters = computed(() => settings.value.IsMobileHideFilterFuelRequestAndFuelHistory === true)
  watch(hidesFilters, hides => hides && clear(), { immediate: true })

  return reactive({
    list,
    period,
    ofSalary,
    hidesFilters,
    filters: {
      on: computed(() => (isNarrowed.value ? choice.value.length : 0) + stations.value.length),
      open: () => openFilters([statusFilter, stationFilter]),
      clear,
    },
    /** The cards say whether the tank was filled up. */
    hasFull: computed(
      () => !!settings.value.ListFuelSettings?.some(({ Code, IsHide }) => Code === 'IsFullFuel' && !IsHide),
    ),
  })
}
