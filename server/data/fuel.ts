import { fuelStatus, type FuelReceipt } from '../../src/records/fuel.ts'
import type { SysSetting } from '../../src/records/settings.ts'
import { vehicles } from './company.ts'
import { stands } from './places.ts'
import type { ReceiptState } from './receipts.ts'

/** How the driver sees a receipt for fuel, by the state in which all receipts stand. */
export const fuelStates: Record<ReceiptState, { ID: number; Name: string }> = {
  new: { ID: fuelStatus.new, Name: 'Mới tạo' },
  requestApproved: { ID: fuelStatus.requestApproved, Name: 'Đã duyệt' },
  requestCancelled: { ID: fuelStatus.cancelled, Name: 'Hủy' },
  toCorrect: { ID: fuelStatus.toCorrect, Name: 'Yêu cầu sửa' },
  corrected: { ID: fuelStatus.corrected, Name: 'Đã chỉnh sửa' },
  approved: { ID: fuelStatus.approved, Name: 'Đã duyệt' },
  done: { ID: fuelStatus.filled, Name: 'Đã đổ' },
}

/** Further fields of the forms, beside station, fuel, vehicle and quantity. */
export const fuelFields = {
  ListFuelSettingsRequestCreate: [{ Code: 'Location' }, { Code: 'IsFullFuel' }, { Code: 'DriverNote' }],
  ListFuelSettingsRequestApproved: [
    { Code: 'Location' },
    { Code: 'IsFullFuel' },
    { Code: 'CurrentKM', IsConstraint: true },
    { Code: 'ConfirmCode', IsConstraint: true },
    { Code: 'DateMaterial' },
    { Code: 'DriverNote' },
  ],
  ListFuelSettings: [{ Code: 'IsFullFuel' }],
} satisfies SysSetting

export const suppliers = [
  { ID: 701, Name: 'Trạm dầu nội bộ Tân Tạo', TypeOfSupplier: 'TypeOfSupplierMaterial', IsFleet: true },
  { ID: 702, Name: 'Cửa hàng xăng dầu Bến Lức', TypeOfSupplier: 'TypeOfSupplierMaterial', IsFleet: false },
  { ID: 703, Name: 'Gara Hưng Phú', TypeOfSupplier: 'TypeOfSupplierRepair', IsFleet: false },
  { ID: 704, Name: 'Vật tư Tây Đô', TypeOfSupplier: null, IsFleet: false },
].map(supplier => ({ ...supplier, SupplierName: supplier.Name, FullName: supplier.Name }))

export const fuels = ['Dầu DO 0,05S', 'Dầu DO 0,001S', 'Xăng RON 95', 'Nước xử lý khí thải'].map((Name, i) => ({
  ID: i + 1,
  Name,
  IsDisabled: i === 2,
}))

/** The fuels of a vehicle, the usual one first. Only vehicles with an even id take the one with more sulphur. */
export const fuelsOf = (vehicle: number) => (vehicle % 2 ? fuels.slice(1) : [fuels[0], fuels[3]])

export const placesOf = (supplier: number) =>
  stands.map(({ name }, i) => ({ LocationID: supplier * 10 + i, LocationName: `Trụ bơm ${name}` }))

/** The code with which a driver fills up at the station, once his request is approved. */
export const stationCode = (id: number) => `DAU${id}`

export function sampleFuel(state: ReceiptState, id: number, vehicle: number): Partial<FuelReceipt> {
  const asked = 60 + (id % 5) * 10
  const isFilled = state === 'done' || state === 'approved'
  return {
    SupplierID: suppliers[1].ID,
    SupplierLocationID: placesOf(suppliers[1].ID)[0].LocationID,
    MaterialID: fuelsOf(vehicle)[0].ID,
    VehicleID: vehicle,
    QuantityRequest: asked,
    Amount: asked * 21_600,
    IsFullFuel: id % 2 === 0,
    DriverNote: 'Đầy bình trước chuyến Cần Thơ.',
    ...(isFilled && {
      Quantity: asked - 1.5,
      KMEnd: 128_400 + id,
      InvoiceNo: `000${id}`,
      DateMaterial: new Date(Date.now() - 3_600_000).toISOString(),
    }),
  }
}

const nameOf = (rows: { ID: number; Name: string }[], id?: number) => rows.find(({ ID }) => ID === id)?.Name ?? ''

/** The record holds numbers, the lists want their names. */
export const fuelNames = ({ SupplierID = 0, SupplierLocationID, MaterialID, VehicleID }: Partial<FuelReceipt>) => ({
  SupplierName: nameOf(suppliers, SupplierID),
  SupplierLocationName: placesOf(SupplierID).find(({ LocationID }) => LocationID === SupplierLocationID)?.LocationName,
  MaterialName: nameOf(fuels, MaterialID),
  MaterialNote: 'lít',
  VehicleCode: vehicles.find(({ id }) => id === VehicleID)?.code ?? '',
})

/** What is asked for, or what has been filled: the office decides about both. */
function litresOf({ Quantity, QuantityRequest, ...fuel }: Partial<FuelReceipt>) {
  const litres = Quantity ? `Đã đổ ${Quantity}` : QuantityRequest
  return litres ? `${litres} lít ${fuelNames(fuel).MaterialName}` : ''
}

/** The fields of a receipt for fuel that the office reads on receipts of every kind. */
export const officeFuel = (fuel: Partial<FuelReceipt>) => ({
  AssetID: fuel.VehicleID,
  Amount: fuel.Amount,
  Note1: litresOf(fuel),
  Note: fuel.DriverNote,
})
