import type { Operation } from '@/app/endpoints'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import type { GateVehicle } from '@/records/dock'
import type { UserInfo } from '@/services/session/session'
import type { TenantSettings } from '@/services/session/setting.service'
import type { CardRow } from '../card-rows'
import { documentPhotos, singlePhotos } from './document-photos'
import type { GateFilters } from './gate-filters'
import { cancel, letIn, letOut, type Move } from './gate-moves'
import { dockHead, fewRows, historyHead, vehicleHead, vehicleRows } from './vehicle-card'

/** A list of vehicles at the gate. */
export interface Gate {
  /** The server's number for the list. */
  StatusID?: 1 | 2 | 3
  title?: (tenant: TenantSettings) => string
  /** The placeholder of the search field. */
  search: string
  filters: (tenant: TenantSettings) => GateFilters
  /** The list has a period to choose. */
  hasPeriod?: true
  /** The texts in the coloured band of a card. The `rows` stand below. */
  head: (vehicle: GateVehicle, tenant: TenantSettings) => string[]
  rows: CardRow<GateVehicle>[]
  moves: Move[]
  /** The user may decide about weight differences here. */
  decides?: true
  photos?: { owner: (vehicle: GateVehicle) => PhotoOwner; right?: keyof UserInfo; tap: 'view' | 'remove' }
}

export type GateState = 'vehicle_gate_in' | 'vehicle_gate_out' | 'vehicle_history'

const filters = (offered: GateFilters = {}): GateFilters => ({
  ListTypeTripID: true,
  ListStatusID: false,
  ListCATLocationID: true,
  ...offered,
})

export const gates: Record<GateState, Gate> = {
  vehicle_gate_in: {
    StatusID: 1,
    title: () => 'Xe chờ vào cổng',
    search: 'Tìm số xe',
    filters: () => filters({ ListTypeTripID: false }),
    head: vehicleHead,
    rows: vehicleRows,
    moves: [cancel('isViewVehicleGateIn_Cancel'), letIn],
  },
  vehicle_gate_out: {
    StatusID: 2,
    title: ({ IsRWQVixta }) => (IsRWQVixta ? 'Xe đã vào cổng' : 'Quản lý xe ra Dock'),
    search: 'Tìm số xe',
    filters: () => filters(),
    head: vehicleHead,
    rows: vehicleRows,
    moves: [cancel('isViewVehicleGateOut_Cancel'), letOut],
    decides: true,
    photos: { owner: documentPhotos, right: 'isViewVehicleGateOut_POD', tap: 'view' },
  },
  vehicle_history: {
    StatusID: 3,
    title: () => 'Lịch sử',
    search: 'Tìm số xe',
    filters: ({ IsRWQVixta }) => filters({ ListStatusID: !!IsRWQVixta }),
    hasPeriod: true,
    head: historyHead,
    rows: vehicleRows,
    moves: [],
  },
}

/** An older screen for letting vehicles out, which needs no rights. */
export const olderGate: Gate = {
  search: 'Nhập số xe',
  filters: () => ({ ListTypeTripID: true }),
  head: dockHead,
  rows: fewRows,
  moves: [
    {
      ...letOut,
      caption: 'Xe ra cổng >>',
      right: undefined,
      question: plate => `Bạn xác nhận cho xe ${plate} ra cổng?`,
    },
  ],
  photos: { owner: singlePhotos, tap: 'remove' },
}

export const isOlder = (gate: Gate) => gate === olderGate

/** The tenant's flags for a list. The older screen follows only one of them, which changes some names. */
export const tenantAt = (gate: Gate, tenant: TenantSettings): TenantSettings =>
  isOlder(gate) ? { IsQuillbert: tenant.IsQuillbert } : tenant

export const listOperation = ({ StatusID = 2 }: Gate, { IsBamquet, IsRWQVixta }: TenantSettings): Operation =>
  IsBamquet || (!IsRWQVixta && StatusID === 2) ? 'DockVehicleManage_PageLoadingFull' : 'DockManagement_List'
