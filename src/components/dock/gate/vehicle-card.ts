/*
 * Turns a GateVehicle into what its card displays: the colour and texts of the band, and the
 * labelled rows below it. The gate definitions pick one head function and one row list for their
 * screen, and the functions here keep no state. What appears depends on the vehicle's StatusID, on
 * the tenant's IsRWQVixta flag and, for the weight rows, on a setting. The `shown` predicates get
 * the vehicle and the host, so a row can depend on either.
 */
import { deepColours, vehicleColours } from '@/app/colours'
import { VEHICLE_STATUS, type GateVehicle } from '@/records/dock'
import { dates } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/session/setting.service'
import { when } from '@/services/values'
import type { CardRow, Host } from '../card-rows'

const { REGISTRY, WAITING_WEIGHT, GATE_OUT, CANCELLED } = VEHICLE_STATUS

export const gateStatuses = [
  { ID: REGISTRY, Name: 'Chờ vào cổng', Color: vehicleColours.DriverReject },
  { ID: WAITING_WEIGHT, Name: 'Đã vào cổng', Color: vehicleColours.Tendered },
  { ID: GATE_OUT, Name: 'Đã ra cổng', Color: vehicleColours.GpsOn },
  { ID: CANCELLED, Name: 'Đã hủy đăng ký', Color: vehicleColours.Closed },
]

/** Darker colours for one tenant, whose text on them is white. */
const deep: Record<number, string> = { [GATE_OUT]: deepColours.blue, [CANCELLED]: deepColours.red }

/**
 * A StatusID that gateStatuses doesn't list gives undefined. Then bandOf has no colour to return,
 * and historyHead ends with an empty text instead of failing.
 */
const statusOf = ({ StatusID }: GateVehicle) => gateStatuses.find(({ ID }) => ID === StatusID)

/** The colour of the band above a vehicle. */
export const bandOf = (vehicle: GateVehicle, { IsRWQVixta }: TenantSettings) =>
  (IsRWQVixta && deep[vehicle.StatusID]) || statusOf(vehicle)?.Color

/** The texts of the band, by which the guard recognises the vehicle in front of him. */
export const vehicleHead = ({ SortCode, VehicleRegNo, DockName }: GateVehicle, { IsRWQVixta }: TenantSettings) => [
  `STT: ${SortCode ?? ''}`,
  `XE: ${VehicleRegNo ?? ''}`,
  ...when(!IsRWQVixta, `DOCK ${DockName ?? ''}`),
]
/** The same with the name of the status, for a list of all statuses: not everybody can tell the colours apart. */
export const historyHead = (vehicle: GateVehicle, tenant: TenantSettings) => [
  ...vehicleHead(vehicle, tenant),
  statusOf(vehicle)?.Name ?? '',
]
export const dockHead = ({ DockName }: GateVehicle) => [`Dock ${DockName ?? ''}`]

/**
 * The exact opposite of isOther, so rows that use one and the other never appear together.
 */
const isVixta = (_: GateVehicle, { tenant }: Host) => tenant.IsRWQVixta
const isOther = (_: GateVehicle, { tenant }: Host) => !tenant.IsRWQVixta
const isWeighed = (_: GateVehicle, { settings }: Host) => settings.IsDockApplyCheckWeightDifferenceVehicleGateIn

/**
 * A missing DITOMasterID counts as 0 and fails the test. An OUTBOUND vehicle in WAITING_WEIGHT
 * with the number 57 passes, while the same vehicle with null or 0 doesn't.
 */
const hasInvoice = ({ StatusID, CategoryBusinessCode, DITOMasterID }: GateVehicle) =>
  StatusID === WAITING_WEIGHT && CategoryBusinessCode === 'OUTBOUND' && (DITOMasterID ?? 0) > 0

export const approvalLabel = 'Trạng thái kiểm duyệt'

/**
 * TypeOfProductLoading stands here twice under different labels. Because isOther and isVixta
 * exclude each other, a tenant gets just one of the two.
 */
export const vehicleRows: CardRow<GateVehicle>[] = [
  { label: 'Tài xế', value: row => row.DriverName },
  { label: 'SĐT', value: row => row.DriverTel },
  { label: 'CCCD/Bằng lái', value: row => row.DriverCard },
  { label: 'Số Container', value: row => row.ContainerNo, shown: isVixta },
  { label: 'Loại vận chuyển', value: row => row.TypeOfProductLoading, shown: isOther },
  { label: 'NPP/Kho', value: row => row.LocationToName, shown: isVixta },
  { label: 'Loại hàng', value: row => row.TypeOfProductLoading, shown: isVixta },
  { label: 'Nghiệp vụ kho', value: row => row.CategoryBusinessName, shown: isVixta },
  { label: 'Giờ đăng tài', value: row => dates.toDMYHM(row.RegisterDate), shown: isVixta },
  { label: 'Trọng tải', value: row => row.RegWeight, shown: isVixta },
  { label: 'Tổng kg đã xuất', value: row => grouped(row.TonLoad), shown: isVixta },
  {
    label: 'Số hóa đơn',
    value: row => row.InvoiceNo,
    shown: (row, host) => isVixta(row, host) && hasInvoice(row),
  },
  {
    label: '% Chênh lệch trọng lượng',
    // The sign is added only to a percentage other than zero: 12 gives the grouped number and '%',
    // whereas 0, null and undefined leave just what `grouped` returns.
    value: ({ DifferenceWeightPercent: percent }) => grouped(percent) + (percent ? '%' : ''),
    shown: isWeighed,
  },
  { label: approvalLabel, value: row => row.StatusApproveDifferenceWeightName, shown: isWeighed },
]

/** The rows on the older screen. */
export const fewRows: CardRow<GateVehicle>[] = [
  { label: 'Số xe', value: row => row.VehicleRegNo },
  { label: 'Tài xế', value: row => row.DriverName },
  { label: 'Loại vận chuyển', value: row => row.TypeOfProductLoading },
]

/** The CSS class for the state of a weight difference's approval. */
export function approvalMark({ StatusApproveDifferenceWeightID: id }: GateVehicle) {
  // Several numbers share a class: 2 and 3 both wait, 4 and 5 are both refused. Any other number,
  // or none, gives undefined and so no class.
  if (id === 1) return 'approved'
  if (id === 2 || id === 3) return 'waiting'
  return id === 4 || id === 5 ? 'refused' : undefined
}
