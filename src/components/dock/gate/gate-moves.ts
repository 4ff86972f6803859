import type { Operation } from '@/app/endpoints'
import type { BarAction } from '@/look/ActionBar.vue'
import type { GateVehicle } from '@/records/dock'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { UserInfo } from '@/services/session/session'
import type { TenantSettings } from '@/services/session/setting.service'
import { ifOffered } from '@/trips/if-offered'

/** A step that takes a vehicle out of its list at the gate. */
export interface Move {
  caption: string
  ActionType: (tenant: TenantSettings) => string
  /** The right that the user needs. The older screen needs none. */
  right?: keyof UserInfo
  /** The question before the step. */
  question: (plate?: string) => string
  main?: true
  takesAway?: true
}

export const cancel = (right: keyof UserInfo): Move => ({
  caption: 'Hủy đăng ký',
  ActionType: () => 'Cancel',
  right,
  question: plate => `Bạn xác nhận hủy đăng ký cho xe ${plate} ?`,
  takesAway: true,
})
export const letIn: Move = {
  caption: 'Cho xe vào cổng',
  ActionType: () => 'GateIn',
  right: 'isViewVehicleGateIn_GateIn',
  question: plate => `Bạn xác nhận cho xe ${plate} vào cổng ?`,
  main: true,
}
export const letOut: Move = {
  caption: 'Xe ra cổng',
  ActionType: ({ IsRWQVixta }) => (IsRWQVixta ? 'GateOut' : 'gateOut'),
  right: 'isViewVehicleGateOut_GateOut',
  question: plate => `Bạn xác nhận cho xe ${plate} ra cổng ?`,
  main: true,
}

interface Host {
  tenant: TenantSettings
  /** The older screen sends the vehicle's record, but no separate ID. */
  isOlder?: boolean
  /** Takes the vehicle out of the list. */
  moved(vehicle: GateVehicle): void
  /** The vehicle as the server lists it now. The docks' manager and its driver move it, too. */
  now(vehicle: GateVehicle): Promise<GateVehicle | undefined>
}

export const moveAction = (vehicle: GateVehicle, move: Move, host: Host): BarAction => ({
  caption: move.caption,
  main: move.main,
  takesAway: move.takesAway,
  run: () => run(vehicle, move, host),
})

async function run(vehicle: GateVehicle, move: Move, { tenant, isOlder, moved, now }: Host) {
  const { question, takesAway } = move
  if (!(await dialogService.confirm({ title: 'Xác nhận', message: question(vehicle.VehicleRegNo ?? ''), takesAway })))
    return
  const { ID, StatusID } = vehicle
  const ActionType = move.ActionType(tenant)
  const action = ifOffered(async () => {
    const item = await now(vehicle)
    return item?.StatusID === StatusID && { action: { ActionType, ...(!isOlder && { ID }), item } }
  }, 'xe')
  const operation: Operation = tenant.IsRWQVixta ? 'DockManagement_Action' : 'DockVehicleManage_Action'
  await write(apiService.url.DOD[operation], action, {
    done: 'Thao tác thành công!',
    accepted: () => moved(vehicle),
    once: { subject: `vehicle ${ID} at the gate` },
  })
}
