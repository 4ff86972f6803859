import {
  fuelStatus,
  type Fuel,
  type FuelPlace,
  type FuelReceipt,
  type FuelRow,
  type FuelStation,
  type FuelVehicle,
} from '@/records/fuel'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { aroundToday, askForRecord, newestSince, type FleetReply } from '../receipts/fleet-requests'

const { DOD } = apiService.url

const { new: asked, requestApproved, toCorrect, corrected } = fuelStatus
/** The statuses of receipts whose fuel is not filled yet. */
const openStatuses: number[] = [asked, requestApproved, toCorrect, corrected]

export const actOnFuel = (ActionType: string, Item: object, how?: WriteOptions<FleetReply>) =>
  write<FleetReply>(DOD.Mobile_Driver_ReceiptMaterial_Action, { action: { ActionType, Item } }, how)

export const askForFuel = (receiptID: number) =>
  askForRecord<FuelReceipt>(DOD.Mobile_Driver_ReceiptMaterial_Item, receiptID)

/** Finds the receipt that a post has made, after its answer was lost. */
export async function findMadeFuel(lost: FuelReceipt & { itemVehicle?: FuelVehicle }, sentAt: number) {
  const filter = { ...aroundToday(), ListStatusID: openStatuses, ListSupplierID: [] }
  const rows = await read<FuelRow[]>(DOD.Mobile_Driver_ReceiptMaterial_List, { filter })
  if (rows === undefined) return undefined
  return newestSince(
    (rows ?? []).filter(row => row.VehicleCode === lost.itemVehicle?.VehicleCode),
    lost,
    sentAt,
  )
}

const rowsOf = async <Row>(url: string, data = {}): Promise<Row[]> =>
  unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []

/** The suppliers that sell fuel. The server's list also has repair shops. */
export const fuelStations = async (data?: object) =>
  (await rowsOf<FuelStation>(DOD.App_Supplier_List, data)).filter(
    ({ TypeOfSupplier }) => (TypeOfSupplier ?? 'TypeOfSupplierMaterial') === 'TypeOfSupplierMaterial',
  )
export const fuelVehicles = () => rowsOf<FuelVehicle>(DOD.App_Vehicle_List)
/** The fuels of a vehicle; the usual one comes first. */
export const fuelsFor = async (vehicleID?: number) =>
  vehicleID
    ? (await rowsOf<Fuel>(DOD.App_Material_SortByQuota_All_List, { vehicleID })).filter(fuel => !fuel.IsDisabled)
    : []
export const placesOf = async (supplierID?: number) =>
  supplierID ? await rowsOf<FuelPlace>(DOD.App_SupplierLocationBySupplierID, { supplierID }) : []
