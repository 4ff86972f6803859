import type { ScheduledTurn } from '@/records/dock'
import { dialogService } from '@/services/dialogs/dialog.service'
import ChooseVehiclePopup from './choose-vehicle.popup.vue'

export interface VehicleChoice {
  turns: ScheduledTurn[]
  /** Calls a vehicle. False: it was not accepted, and the manager knows why. */
  call(turn: ScheduledTurn): Promise<object | false>
}

/** Shows the waiting vehicles, so that the manager can call one of them. */
export const chooseVehicle = (turns: ScheduledTurn[], call: (turn: ScheduledTurn) => Promise<object | undefined>) =>
  dialogService.popup({
    title: 'Danh sách xe chờ vào dock',
    body: ChooseVehiclePopup,
    popupdata: { turns, call: async turn => (await call(turn)) ?? false } satisfies VehicleChoice,
    buttons: [{ text: 'Đóng' }],
  }).closed
