import type { Operation } from '@/app/endpoints'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import type { GateVehicle } from '@/records/dock'
import type { UserInfo } from '@/services/session/session'
import type { TenantSettings } from '@/services/session/setting.service'
import type { CardRow } from '../card-rows'
import { documentPhotos, singlePhotos } from './document-photos'
import type { Narrowed } from './gate-filters'
import { cancel, letIn, letOut, type Move } from './gate-moves'
import { dockHead, fewRows, historyHead, vehicleHead, vehicleRows } from './vehicle-card'

/** A list of vehicles at the gate. */
export interface Gate {
  /** The server's number for it. */
  StatusID?: 1 | 2 | 3
  title?: (tenant: TenantSettings) => string
  /** What its search field says. */
  search: string
  narrowed: (tenant: TenantSettings) => Narrowed
  /** It shows a period. */
  hasPeriod?: true
  /** What a card says, in its band and below. */
  head: (vehicle: GateVehicle, tenant: TenantSettings) => string[]
  rows: CardRow<GateVehicle>[]
  moves: Move[]
  /** Weight differences are decided about here. */
  decides?: true
  photos?: { owner: (vehicle: GateVehicle) => PhotoOwner; right?: keyof UserInfo; tap: 'view' | 'remove' }
}

export type GateState = 'vehicle_gate_in' | 'vehicle_gate_out' | 'vehicle_history'

const narrowed = (offered: Narrowed = {}): Narrowed => ({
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
    narrowed: () => narrowed({ ListTypeTripID: false }),
    head: vehicleHead,
    rows: vehicleRows,
    moves: [cancel('isViewVehicleGateIn_Cancel'), letIn],
  },
  vehicle_gate_out: {
    StatusID: 2,
    title: ({ IsRWQVixta }) => (IsRWQVixta ? 'Xe đã vào cổng' : 'Quản lý xe ra Dock'),
    search: 'Tìm số xe',
    narrowed: () => narrowed(),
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
    narrowed: ({ IsRWQVixta }) => narrowed({ ListStatusID: !!IsRWQVixta }),
    hasPeriod: true,
    head: historyHead,
    rows: vehicleRows,
    moves: [],
  },
}

/** The way out as an older screen has it, which needs no rights. */
export const olderGate: Gate = {
  search: 'Nhập số xe',
  narrowed: () => ({ ListTypeTripID: true }),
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

/** The older screen knows one firm's words, and no other exception. */
export const tenantAt = (gate: Gate, tenant: TenantSettings): TenantSettings =>
  isOlder(gate) ? { IsQuillbert: tenant.IsQuillbert } : tenant

export const listOperation = ({ StatusID = 2 }: Gate, { IsBamquet, IsRWQVixta }: TenantSettings): Operation =>
  IsBamquet || (!IsRWQVixta && StatusID === 2) ? 'DockVehicleManage_PageLoadingFull' : 'DockManagement_List'
