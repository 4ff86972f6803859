import { useFilters, type Filter } from '@/flows/lists/filters'
import { storedIDs, storedRecords } from '@/flows/lists/stored-marks'
import { apiService } from '@/services/api/api.service'
import type { TenantSettings } from '@/services/session/setting.service'
import { gateStatuses } from './vehicle-card'

/** The filters, by the names of their fields in the requests. */
type FilterName = 'ListTypeTripID' | 'ListStatusID' | 'ListCATLocationID'

/**
 * The filters of a list, and whether the user can change them there. A filter that he can't change still applies, with
 * the choice made on another list.
 */
export type GateFilters = Partial<Record<FilterName, boolean>>

interface Row {
  ID: number
  Name: string
  Color?: string
}

/** The tenant's names for its own drivers and for those from outside. */
function vendorNames({ IsRWQVixta, IsQuillbert }: TenantSettings) {
  if (IsRWQVixta) return ['Xe tải', 'Xe cont/ngoài']
  return IsQuillbert ? ['Xe có chuyến DOD', 'Xe không có chuyến DOD'] : ['Tài xế nhà', 'Tài xế ngoài']
}

const filtersOf = (tenant: TenantSettings): Record<FilterName, Omit<Filter<Row>, 'apply' | 'text' | 'choice'>> => ({
  ListTypeTripID: {
    entry: 'Loại chuyến đăng tài',
    title: 'Lọc theo loại chuyến đăng tài',
    rows: vendorNames(tenant).map((Name, i) => ({ ID: i + 1, Name })),
  },
  ListStatusID: {
    entry: 'Trạng thái đăng tài',
    title: 'Trạng thái đăng tài',
    rows: gateStatuses,
    swatch: ({ Color }) => Color!,
  },
  ListCATLocationID: {
    entry: 'Chọn Kho',
    title: 'Lọc theo kho',
    rows: () => apiService.call({ url: apiService.url.DOD.DockVehicleManage_DockRegister_ListStock, data: {} }),
  },
})

/** The names under which phones store the choices. */
const keys: Record<FilterName, string> = {
  ListTypeTripID: 'popupdataTypeOfVendor',
  ListStatusID: 'popupdataVehicleStatus',
  ListCATLocationID: 'popupdataStock',
}

export function useGateFilters(tenant: TenantSettings, listFilters: GateFilters, apply: () => unknown) {
  const all = filtersOf(tenant)
  const entries = (Object.entries(listFilters) as [FilterName, boolean][]).map(([name, offered]) => ({
    name,
    choice: (name === 'ListCATLocationID' ? storedRecords : storedIDs)('dockVehicleManageComponent', keys[name]),
    offered,
  }))
  return {
    filters: useFilters(
      ...entries.map(({ name, ...filter }) => ({ ...all[name], ...filter, text: ({ Name }: Row) => Name, apply })),
    ),
    /** The choices, as fields of a request. */
    chosen: () => Object.fromEntries(entries.map(({ name, choice }) => [name, choice.value])),
  }
}
