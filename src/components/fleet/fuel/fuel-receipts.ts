/*
 * Holds the server calls of the fuel pages: reading one receipt or a list, acting on a receipt,
 * and fetching the stations, vehicles, fuels and places to choose from. The lists go through
 * `rowsOf`, which deals with refusals and empty replies in one place, while changes go through
 * `actOnFuel`.
 */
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
import { unrefused } from '@/services/api/read'
import { wrapped, write, type Making, type StepOptions } from '@/services/api/write'
import { askForRecord, since, type FleetReply } from '../receipts/fleet-requests'

const { DOD } = apiService.url

/** The statuses at which the driver may change his request: nobody has approved it. */
export const openAt: number[] = [fuelStatus.new, fuelStatus.toCorrect, fuelStatus.corrected]

/**
 * Every change uses the same endpoint, and `ActionType` tells them apart, for example 'add',
 * 'edit' or 'complete'. The item is nested as `{ action: { ActionType, Item } }`.
 */
export const actOnFuel = (ActionType: string, item: object | Making, how?: StepOptions<FleetReply>) =>
  write<FleetReply>(
    DOD.Mobile_Driver_ReceiptMaterial_Action,
    wrapped(item, Item => ({ action: { ActionType, Item } })),
    how,
  )

export const askForFuel = (receiptID: number) =>
  askForRecord<FuelReceipt>(DOD.Mobile_Driver_ReceiptMaterial_Item, receiptID)

/**
 * A reply without rows becomes an empty list, so callers can filter it without a check.
 */
const rowsOf = async <Row>(url: string, data = {}): Promise<Row[]> =>
  unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []

/**
 * Asks for every status in `fuelStatus` and names no supplier; `since` derives the rest of the
 * filter from the receipt.
 */
export const listFuel = (receipt: FuelReceipt) =>
  rowsOf<FuelRow>(DOD.Mobile_Driver_ReceiptMaterial_List, {
    filter: { ...since(receipt), ListStatusID: Object.values(fuelStatus), ListSupplierID: [] },
  })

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
/**
 * Without a station there is nothing to ask for, so no request is sent.
 */
export const placesOf = async (supplierID?: number) =>
  supplierID ? await rowsOf<FuelPlace>(DOD.App_SupplierLocationBySupplierID, { supplierID }) : []
