import { useFilters, type Filter } from '@/flows/lists/filters'
import { storedIDs } from '@/flows/lists/stored-marks'
import { apiService } from '@/services/api/api.service'
import type { TenantSettings } from '@/services/session/setting.service'
import { gateStatuses } from './vehicle-card'

/** By the names that the requests have for the choices. */
type Narrowing = 'ListTypeTripID' | 'ListStatusID' | 'ListCATLocationID'

/** What narrows a list, and whether it is chosen there: a choice made on one list narrows the others too. */
export type Narrowed = Partial<Record<Narrowing, boolean>>

interface Row {
  ID: number
  Name: string
  Color?: string
}

/** Own drivers and those from outside, in the words of the tenant. */
function vendorNames({ IsRWQVixta, IsQuillbert }: TenantSettings) {
  if (IsRWQVixta) return ['Xe tải', 'Xe cont/ngoài']
  return IsQuillbert ? ['Xe có chuyến DOD', 'Xe không có chuyến DOD'] : ['Tài xế nhà', 'Tài xế ngoài']
}

const filtersOf = (tenant: TenantSettings): Record<Narrowing, Omit<Filter<Row>, 'apply' | 'text' | 'choice'>> => ({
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

/** Where phones keep the choices. */
const keys: Record<Narrowing, string> = {
  ListTypeTripID: 'popupdataTypeOfVendor',
  ListStatusID: 'popupdataVehicleStatus',
  ListCATLocationID: 'popupdataStock',
}

export function useGateFilters(tenant: TenantSettings, narrowed: Narrowed, apply: () => unknown) {
  const all = filtersOf(tenant)
  const own = (Object.entries(narrowed) as [Narrowing, boolean][]).map(([name, offered]) => ({
    name,
    choice: storedIDs('dockVehicleManageComponent', keys[name]),
    offered,
  }))
  return {
    filters: useFilters(
      ...own.map(({ name, ...how }) => ({ ...all[name], ...how, text: ({ Name }: Row) => Name, apply })),
    ),
    /** What a request says of them. */
    chosen: () => Object.fromEntries(own.map(({ name, choice }) => [name, choice.value])),
  }
}
