import { vehicleColours } from '@/app/colours'
import { VEHICLE_STATUS, type DockRegisterTurn } from '@/records/dock'
import type { SysSetting } from '@/records/settings'
import { dates } from '@/services/dates'
import type { CardRow } from '../card-rows'

const { REGISTRY, WAITING_WEIGHT, WAITING, GATE_IN, LOADING, LOADING_COMPLETE, GATE_OUT, CANCELLED } = VEHICLE_STATUS

/** Two further statuses of the server's, which only drivers see. */
const rejected = 1017
const putOff = 1031

/** The colours of the statuses. All others have the colour of a waiting vehicle. */
const colours: Record<number, string> = {
  [rejected]: vehicleColours.DriverReject,
  [WAITING_WEIGHT]: vehicleColours.Closed,
  [WAITING]: vehicleColours.Get,
  [GATE_IN]: vehicleColours.Closed,
  [LOADING]: vehicleColours.Delivery,
  [LOADING_COMPLETE]: vehicleColours.Loading,
  [GATE_OUT]: vehicleColours.Complete,
  [CANCELLED]: vehicleColours.Closed,
  [putOff]: vehicleColours.GateIn,
}
export const colourOf = (status: number) => colours[status] ?? vehicleColours.Tendered

export const mayCancel = ({ StatusID }: DockRegisterTurn) => StatusID === REGISTRY || StatusID === putOff

/** Whether the driver may scan the code of his dock now. */
export function mayEnter({ StatusID }: DockRegisterTurn, settings: SysSetting) {
  if (settings.IsDockMobileTruckScanQRDockStatusGateInOnly) return StatusID === GATE_IN
  return !!settings.IsDockMobileTruckScanQRDock && (StatusID === WAITING || StatusID === GATE_IN)
}

const place: CardRow<DockRegisterTurn> = { label: 'STT', value: turn => turn.SortOrder?.toString() }

/** Rows with an icon in place of a caption. The place in the queue is large, as drivers look for it first. */
export const usualRows: (CardRow<DockRegisterTurn> & { icon: string; isLarge?: true })[] = [
  { ...place, icon: 'bars', isLarge: true },
  {
    label: 'Ngày đăng tài',
    icon: 'clock-o',
    value: ({ RegisterDate }) => dates.toDMYAtHM(RegisterDate),
  },
  { label: 'Số xe', icon: 'logistics', value: turn => turn.RegNo },
  { label: 'Khách hàng', icon: 'friends-o', value: turn => turn.CustomerShortName },
  { label: 'Tên tài xế', icon: 'manager-o', value: turn => turn.DriverName },
  { label: 'Mã chuyến', icon: 'guide-o', value: turn => turn.MasterCode },
  { label: 'Kho', icon: 'wap-home-o', value: turn => turn.StockName },
]

/** Rows for tenants whose drivers use the app only to receive trips and to register. */
export const registrationRows: CardRow<DockRegisterTurn>[] = [
  place,
  { label: 'STT Ưu tiên', value: turn => turn.PriorityCode, shown: turn => turn.PriorityCode },
  { label: 'Ngày đăng tài', value: turn => dates.toDMY(turn.RegisterDate) },
  { label: 'Số xe/Số cont', value: turn => turn.RegNo },
  { label: 'Tên tài xế', value: turn => turn.DriverName },
  { label: 'Mã chuyến', value: turn => turn.MasterCode },
  { label: 'Luồng tài', value: turn => turn.DockSchedulingFlowName, shown: (_, { tenant }) => tenant.IsQIM },
  {
    label: 'Khung timeslot',
    value: turn => turn.TimeSlotCode,
    shown: (_, { settings }) => settings.IsMobileShowInfoTimeslotMasterLocation,
  },
  {
    label: 'Loại hình',
    value: turn => turn.ShipmentTypeName,
    shown: (_, { settings }) => settings.IsMobileShowInfoShipmentTypeNameMasterLocation,
  },
  { label: 'Điểm xuất', value: turn => turn.LocationExportName },
  { label: 'Điểm nhận', value: turn => turn.LocationImportName },
  { label: 'Tên dock', value: turn => turn.DockName, shown: turn => turn.DockName },
]
