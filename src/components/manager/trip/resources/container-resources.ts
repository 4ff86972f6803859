/*
 * Describes how vendor, tractor, trailer and drivers of a container trip are listed, shown and
 * changed. The table `parts` ties each resource to its list, to the field of the trip that holds
 * it now and to the request that changes it alone. `save` handles the joint change instead: it
 * takes the chosen keys from the form, asks the user and sends them in one post. Which of these
 * ways is open depends on the status of the trip and on the user's rights.
 */
import { tripStatus } from '@/records/container'
import type { ManagerCOTOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { may } from '../sheet'
import { ifStill, type TripPage } from '../use-managed-trip'
import { complain, driverName, type Choice, type Part, type ResourceForm, type ResourceRow } from './resource-form'
import type { ResourceKind } from './use-resources'

type Page = TripPage<ManagerCOTOMaster>
const { DOD } = apiService.url

/**
 * A negative vendor, such as -1, counts as the own fleet. A missing one becomes 0 and does not.
 */
const drivesItself = ({ VendorID }: ManagerCOTOMaster) => (VendorID ?? 0) < 0
const personOf = ({ ID, DriverName = '' }: ResourceRow): Choice => ({ key: ID, ID, name: DriverName })

/**
 * Builds the writer of a single part. `field` names the property that carries the id, so
 * `update('romooc', 'RomoocID')` posts `{ RomoocID: ID }` beside the trip's id.
 */
const update =
  (ActionType: string, field: string): Part<ManagerCOTOMaster>['write'] =>
  (page, { ID }) => ({
    url: DOD.Manager_Container_MasterUpdateInfo_Action,
    data: { COTOMasterID: page.id, ActionType, [field]: ID },
  })

/**
 * The parts marked `together` are those whose keys `save` reads. The co-driver has no such mark
 * and goes out through its own `write`.
 */
const parts: Part<ManagerCOTOMaster>[] = [
  {
    name: 'vehicle',
    title: 'Đầu kéo',
    list: 'vehicles',
    choice: ({ ID, TractorRegNo = '' }) => ({ key: ID, ID, name: TractorRegNo }),
    held: ({ VehicleID, VehicleRegNo }) => ({ key: VehicleID, name: VehicleRegNo }),
    together: true,
    write: update('tractor', 'VehicleID'),
  },
  {
    name: 'trailer',
    title: 'Romooc',
    list: 'trailers',
    choice: ({ ID, RomoocRegNo = '' }) => ({ key: ID, ID, name: RomoocRegNo }),
    held: ({ RomoocID, RomoocRegNo }) => ({ key: RomoocID, name: RomoocRegNo }),
    together: true,
    write: update('romooc', 'RomoocID'),
  },
  {
    name: 'driver',
    title: 'Tài xế',
    list: 'drivers',
    choice: personOf,
    // The driver's id stands in another field when an outside vendor drives. With the wrong one,
    // the present driver would not be found in the list.
    held: trip => ({ key: drivesItself(trip) ? trip.DriverID1 : trip.CUSDriverID1, name: driverName(trip) }),
    together: true,
    write: update('drivermain', 'DriverID1'),
  },
  {
    name: 'coDriver',
    title: 'Phụ lái',
    list: 'drivers',
    choice: personOf,
    held: trip => ({ key: drivesItself(trip) ? trip.DriverID2 : trip.CUSDriverID2, name: trip.DriverName2 }),
    write: update('driverex', 'DriverID2'),
  },
]

export const containerResources: ResourceKind<ManagerCOTOMaster> = {
  resources: {
    vendors: { url: DOD.Manager_Container_VendorList },
    // The ids of the tractor and the trailer now held go along with the vendor, each to its own
    // list.
    lists: (vendorID, held) => ({
      drivers: { url: DOD.Manager_Container_DriverByVendorList, data: { vendorID } },
      vehicles: {
        url: DOD.Manager_Container_TractorByVendorList,
        data: { vendorID, chosenVehicleID: held('vehicle') },
      },
      trailers: {
        url: DOD.Manager_Container_RomoocByVendorList,
        data: { vendorID, chosenRomoocID: held('trailer') },
      },
    }),
    parts,
    takesFirst: true,
    noVehicles: 'Không có dữ liệu đầu kéo',
  },
  onPage: {},
  inPopup: { noVendors: 'Không có dữ liệu nhà xe', noVendor: 'Nhà xe không tồn tại', failed: 'Lỗi lấy dữ liệu' },
  // Before the trip runs, everything is open; while it runs, nothing is. The right to edit is
  // needed in each case.
  isLocked({ status }, select) {
    // On a completed trip only the drivers can still be corrected.
    const isOpen =
      status === tripStatus.completed ? select === 'driver' || select === 'coDriver' : status < tripStatus.running
    return !isOpen || !may('ViewInfo_Edit')
  },
  title: 'Đổi nhà xe',
  mayChange: ({ status }) => status === tripStatus.planned && may('ActEdit'),
  save,
}

async function save(page: Page, { keyOf }: ResourceForm<ManagerCOTOMaster>) {
  const [VendorID, VehicleID, RomoocID, driver] = [keyOf('vendor'), keyOf('vehicle'), keyOf('trailer'), keyOf('driver')]
  // A key below 0 means that nothing is chosen.
  if (VehicleID < 0) return complain('Chưa chọn đầu kéo')
  // Vendor -1 needs a driver. With another vendor the change may go out without one.
  if (VendorID === -1 && driver < 0) return complain('Chưa chọn tài xế')
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Xác nhận đổi thông tin chuyến' }))) return false
  const body = ifStill(page, ({ id, trip }) => {
    // If no driver is chosen, the trip keeps its driver, provided that the vendor is the same.
    const usual = VendorID === (trip.VendorID || -1) ? trip.FLMDriverID || trip.CUSDriverID || -1 : -1
    // Say the trip has vendor 12, no `FLMDriverID` and `CUSDriverID` 7, and no driver is chosen
    // (-1). If 12 stays the vendor, 7 is sent. With vendor 13, `usual` is -1 and the field is left
    // out of the post.
    const DriverID1 = driver > 0 ? driver : usual
    return {
      COTOMasterID: id,
      ActionType: 'vendorNew',
      VehicleID,
      VendorID,
      ...(RomoocID > 0 && { RomoocID }),
      ...(DriverID1 > 0 && { DriverID1 }),
    }
  })
  // `body` is a function of the trip, so the usual driver is worked out when the post is made, not
  // when the user confirms.
  return !!(await write(DOD.Manager_Container_MasterUpdateInfo_Action, body, { done: 'Đổi thông tin thành công' }))
}
