/*
 * Describes the two kinds of registration, vehicles and drivers, as data of one shape, so that the
 * same code can list, search and decide both. The statuses and decisions below are shared by the
 * two kinds. A row's StatusID is the link between them: statusOf finds its caption and colour,
 * decisionsOn the buttons it may have.
 */
import type { Operation } from '@/app/endpoints'
import {
  registrationStatus,
  type DriverRegistration,
  type Registration,
  type RegistrationAction,
  type VehicleRegistration,
} from '@/records/registrations'
import { dates } from '@/services/dates'

/** What differs between the registrations of vehicles and those of drivers. */
export interface RegistrationKind<Row> {
  tab: string
  search: { Name: string; placeholder: string }
  list: Operation
  photos: Operation
  action: Operation
  /** What is registered, and by what it is known: the question before a decision and the search name it so. */
  noun: string
  name(row: Row): string
  /**
   * Pairs of label and value, in the order given here.
   */
  facts(row: Row): [string, string | number][]
}

export const vehicles: RegistrationKind<VehicleRegistration> = {
  tab: 'PHƯƠNG TIỆN',
  search: { Name: 'Số xe', placeholder: 'Nhập số xe' },
  list: 'CheckGPS_ManageVehicle_PageLoadingFull',
  photos: 'CheckGPS_ManageVehicle_PODFileList',
  action: 'CheckGPS_ManageVehicle_Action',
  noun: 'xe',
  name: ({ VehicleRegNo }) => VehicleRegNo,
  // The fallback applies to null and undefined alone, so a weight of 0 remains 0 and is not
  // blanked.
  facts: row => [
    ['Số xe:', row.VehicleRegNo],
    ['Loại xe:', row.TypeOfVehicleName ?? ''],
    ['Nhà xe:', row.VendorName ?? ''],
    ['Trọng tải tối đa:', row.MaxWeight ?? ''],
    ['Số khối tối đa:', row.MaxCapacity ?? ''],
    ['Ngày đến hạn đăng kiểm:', dates.toDMY(row.DateRegister)],
    ['Ngày đến hạn bảo hiểm:', dates.toDMY(row.DateInsurance)],
    ['Mã GPS:', row.GPSCode ?? ''],
    ['Ghi chú xe:', row.Note ?? ''],
  ],
}

export const drivers: RegistrationKind<DriverRegistration> = {
  tab: 'TÀI XẾ',
  search: { Name: 'Tên', placeholder: 'Nhập tên tài xế' },
  list: 'CheckGPS_ManageDriver_PageLoadingFull',
  photos: 'CheckGPS_ManageDriver_PODFileList',
  action: 'CheckGPS_ManageDriver_Action',
  noun: 'tài xế',
  name: ({ DriverName }) => DriverName,
  facts: row => [
    ['Họ tên tài xế:', row.DriverName],
    ['CMND:', row.DriverCard ?? ''],
    ['Số điện thoại:', row.DriverTel ?? ''],
    ['Nhà xe:', row.VendorName ?? ''],
    ['Loại bằng lái:', row.TypeOfLicenseName ?? ''],
    ['Ngày hết hạn bằng lái:', dates.toDMY(row.LicenseExpireDate)],
    ['Ghi chú tài xế:', row.Note ?? ''],
  ],
}

const { waiting, provisional, approved } = registrationStatus

/**
 * Name and heading word the same status differently: the filter offers the one, the card is headed
 * with the other.
 */
export const statuses = [
  { ID: waiting, Name: 'Chưa duyệt', Color: '#f6af08', heading: 'CHỜ DUYỆT' },
  { ID: provisional, Name: 'Duyệt tạm', Color: '#48ba52', heading: 'DUYỆT TẠM' },
  { ID: approved, Name: 'Đã duyệt', Color: '#678bfb', heading: 'ĐÃ DUYỆT' },
]
/**
 * Undefined for a status that is not in the list, so callers must allow for a row without caption
 * and colour.
 */
export const statusOf = ({ StatusID }: Registration) => statuses.find(({ ID }) => ID === StatusID)

interface Decision {
  type: RegistrationAction
  caption: string
  /** The beginning of the question that confirms the decision. */
  question: string
  /**
   * The statuses in which this decision is offered.
   */
  at: number[]
}
/** In the order of their buttons. */
const decisions: Decision[] = [
  { type: 'approveTemp', caption: 'DUYỆT TẠM', question: 'Xác nhận duyệt tạm', at: [waiting] },
  { type: 'unApprove', caption: 'HỦY DUYỆT', question: 'Xác nhận hủy duyệt', at: [provisional, approved] },
  { type: 'approve', caption: 'DUYỆT', question: 'Xác nhận duyệt', at: [waiting, provisional] },
]
/**
 * Filtering keeps the order of the buttons. A waiting row gets approveTemp and approve, a
 * provisional one unApprove and approve, an approved one unApprove alone. An unknown status gets
 * none.
 */
export const decisionsOn = ({ StatusID }: Registration) => decisions.filter(({ at }) => at.includes(StatusID))
