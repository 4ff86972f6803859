/*
 * Describes how vendor, vehicle, driver, co-driver and loader of a delivery trip are listed, shown
 * and changed. Each entry of `parts` can be written alone through `change`. The joint change goes
 * through `save`, which checks the choice, has `isAgreed` ask the user and then posts vendor,
 * vehicle and driver together. For some trips `isAgreed` itself writes first, to have the orders
 * follow the new kind of vehicle, so it has to come after all the checks.
 */
import { tripStatus } from '@/records/distribution'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { may } from '../sheet'
import { ifStill, type TripPage } from '../use-managed-trip'
import { complain, driverName, type Choice, type Part, type ResourceForm, type ResourceRow } from './resource-form'
import type { ResourceKind } from './use-resources'

type Page = TripPage<ManagerDITOMaster>
const { DOD } = apiService.url

/**
 * A row can carry two ids. `key` is compared with the driver that the trip holds, while `ID` is
 * what a single change sends. If `DriverID` is undefined, `ID` serves as both.
 */
const personOf = ({ ID, DriverID = ID, DriverName = '' }: ResourceRow): Choice => ({
  key: DriverID,
  ID,
  name: DriverName,
})

/**
 * The request nests its fields in a second `data`. The trip is handed to `fields` too, because a
 * change of vehicle also names the vendor.
 */
const change =
  (fields: (choice: Choice, trip: ManagerDITOMaster) => object): Part<ManagerDITOMaster>['write'] =>
  ({ trip }, choice) => ({
    url: DOD.Manager_Distribution_InfoAction,
    data: { data: { MasterID: trip.ID, ...fields(choice, trip) } },
  })
const changeDriver = (TypeOfDriverChange: 'main' | 'ex' | 'load') =>
  change(({ ID }) => ({ ActionType: 'changeDriver', DriverID: ID, TypeOfDriverChange }))

const parts: Part<ManagerDITOMaster>[] = [
  {
    name: 'vehicle',
    title: 'Số xe',
    list: 'vehicles',
    // The vehicle brings the id of its usual driver along, in the terms of the drivers' `key`.
    choice: ({ ID, Regno = '', CATDriverID }) => ({ key: ID, ID, name: Regno, driverID: CATDriverID }),
    held: ({ VehicleID, VehicleRegNo }) => ({ key: VehicleID, name: VehicleRegNo }),
    together: true,
    write: change(({ ID }, { VendorID }) => ({ ActionType: 'changeVehicle', VehicleID: ID, VendorID })),
  },
  {
    name: 'driver',
    title: 'Tài xế',
    list: 'drivers',
    // The name is joined from its two halves. An empty half is dropped, so no stray blank remains.
    choice: ({ ID, DriverID = ID, LastName, FirstName }) => ({
      key: DriverID,
      ID,
      name: [LastName, FirstName].filter(Boolean).join(' '),
    }),
    held: trip => ({ key: trip.CATDriverID, name: driverName(trip) }),
    together: true,
    write: changeDriver('main'),
  },
  {
    name: 'coDriver',
    title: 'Phụ lái',
    list: 'drivers',
    choice: personOf,
    held: ({ CATDriverID2, DriverName2 }) => ({ key: CATDriverID2, name: DriverName2 }),
    write: changeDriver('ex'),
  },
  {
    name: 'loader',
    title: 'Bốc xếp',
    list: 'drivers',
    choice: personOf,
    // The trip gives no name for the loader here, so there is just the key to find him by.
    held: ({ CATDriverID3 }) => ({ key: CATDriverID3 }),
    write: changeDriver('load'),
  },
]

const noVehicles = 'Không có dữ liệu xe'
const lacking = { noVehicles, noVehicle: 'Xe không tồn tại', failed: 'Lỗi lấy dữ liệu xe' }

export const deliveryResources: ResourceKind<ManagerDITOMaster> = {
  resources: {
    vendors: { url: DOD.Manager_Distribution_Vendor_List },
    // Unlike the lists of a container trip, these depend on the vendor alone.
    lists: vendorID => ({
      drivers: { url: DOD.Manager_Distribution_DriverByVendor_List, data: { vendorID } },
      vehicles: { url: DOD.Manager_Distribution_VehicleByVendor_List, data: { vendorID } },
    }),
    parts,
    bringsDriver: true,
    noVehicles,
  },
  onPage: { ...lacking, noVendors: 'Không có dữ liệu nhà xe', noVendor: 'Nhà xe không tồn tại' },
  inPopup: { ...lacking, noVendors: 'Không có dữ liệu thầu', noVendor: 'Thầu không tồn tại' },
  // The status plays no part in this lock, and the vendor is exempt from it. `mayChange` below is
  // what ties the joint change to a planned trip.
  isLocked: (_, select) => select !== 'vendor' && !may('ViewInfo_Edit'),
  title: 'Đổi xe',
  mayChange: ({ status }) => status === tripStatus.planned && may('ActEdit'),
  save,
}

async function save(page: Page, { keyOf, isVehicleThere }: ResourceForm<ManagerDITOMaster>) {
  const [VendorID, VehicleID, CATDriverID] = [keyOf('vendor'), keyOf('vehicle'), keyOf('driver')]
  if (VehicleID < 0) return complain('Chưa chọn xe')
  // A vehicle can be chosen and yet be missing from the list, so its key alone is not enough.
  if (!isVehicleThere()) return complain(lacking.noVehicle)
  // Vendor -1 needs a driver. For another vendor a negative key passes and is sent as it is.
  if (VendorID === -1 && CATDriverID < 0) return complain('Chưa chọn tài xế')
  // From here on something may be written, so a choice that is incomplete has to be turned away
  // above.
  if (!(await isAgreed(page, VehicleID))) return false
  const action = {
    ActionType: 'changeVendor',
    DITOMasterID: page.id,
    DistributionItem: { VendorID, VehicleID, CATDriverID },
  }
  const body = ifStill(page, () => ({ action }))
  return !!(await write(DOD.Manager_Distribution_Action, body, { done: 'Đổi thông tin thành công' }))
}

/**
 * A check with `IsError`, or without a text in `NoteConfirm`, leads to the plain question.
 */
interface VehicleCheck {
  IsError?: boolean
  NoteConfirm?: string | null
}

/**
 * Asks before a change of vehicle. For orders of a whole truck, the user may have the new kind of vehicle entered, too.
 */
async function isAgreed(page: Page, vehicleId: number): Promise<boolean> {
  const plain = { title: 'Thông báo', message: 'Xác nhận đổi thông tin chuyến' }
  if (!page.trip.IsFTLAllowUpdateORDTypeOfVehicle) return dialogService.confirm(plain)
  const checks = await read<VehicleCheck[]>(DOD.Manager_Distribution_FTLGroupOfVehicle_Check, {
    masterId: page.id,
    vehicleId,
  })
  // Undefined stops the change without a question. Null or an empty list is an answer, and leads
  // to the plain question below.
  if (checks === undefined) return false
  // The first check alone decides what is asked, but the whole list is sent back if the user
  // agrees.
  const [first] = checks ?? []
  if (!first || first.IsError || !first.NoteConfirm) return dialogService.confirm(plain)
  // Both buttons change the vehicle. "Đồng ý" also changes the orders.
  const answer = await dialogService.popup({
    title: 'Thông báo',
    body: markup(first.NoteConfirm),
    buttons: [
      { text: 'Hủy', onTap: () => 'vehicle alone' },
      { text: 'Đồng ý', main: true, onTap: () => 'orders too' },
    ],
  }).closed
  // 'vehicle alone' gives true, so `save` goes on without touching the orders. A popup closed
  // without a button gives no answer, hence false, and nothing is changed.
  if (answer !== 'orders too') return !!answer
  const body = ifStill(page, () => ({ data: checks }))
  // If this write fails, the result is false and `save` stops, so the vehicle does not change
  // without the orders that were to follow it.
  return !!(await write(DOD.Manager_Distribution_FTLGroupOfVehicle_Update, body, { anywhere: true }))
}
