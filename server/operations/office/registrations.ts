/*
 * Lets the office look through the registrations of vehicles and drivers and decide on them.
 * Sample registrations are derived from the company's vehicles and drivers and held as tenant
 * data. One factory builds the list, decision and photo requests for both kinds; a decision
 * changes the held row in place, so the next list shows it. The photos are made up from names and
 * do not depend on the held rows.
 */
import {
  registrationActions,
  type DriverRegistration,
  type Registration,
  type RegistrationAction,
  type VehicleRegistration,
} from '../../../src/records/registrations.ts'
import { carrierName, drivers, vehicles } from '../../data/company.ts'
import { isBetween } from '../../data/distribution.ts'
import { holds, isChosen } from '../../data/searched.ts'
import type { Answer, Operations, Request } from '../../tenant.ts'

/**
 * The time of arrival and the carrier's id stand beside the row because the list filters by them
 * but answers with the row alone.
 */
interface Registered<Row extends Registration> {
  row: Row
  at: Date
  carrier: number
}

const day = 86_400_000
const inDays = (days: number) => new Date(Date.now() + days * day).toISOString()
/** Two registrations came in each day; most of them still wait for a decision. */
const daysAgo = (i: number) => new Date(Date.now() - (i * day) / 2 - day / 24)
/**
 * Repeats in fives: 0, 1 and 2 give status 0, then 3 gives 1 and 4 gives 2.
 */
const statusOf = (i: number) => (i % 5 === 3 ? 1 : i % 5 === 4 ? 2 : 0)

/**
 * The position in the list decides the varying values. Position 3 gets ID 3003 and StatusID 1,
 * came a day and a half and one hour ago, and counts as a 15-ton truck because 3 divides by 3.
 */
const registeredVehicles = (): Registered<VehicleRegistration>[] =>
  vehicles.map(({ id, plate, carrier }, i) => ({
    at: daysAgo(i),
    carrier,
    row: {
      ID: 3000 + i,
      StatusID: statusOf(i),
      VehicleRegNo: plate,
      TypeOfVehicleName: i % 3 ? 'Xe tải 5 tấn' : 'Xe tải 15 tấn',
      VendorName: carrierName(carrier),
      MaxWeight: i % 3 ? 5.25 : 15,
      MaxCapacity: i % 3 ? 28.5 : 52,
      DateRegister: inDays(30 + i * 9),
      DateInsurance: inDays(80 + i * 7),
      GPSCode: `51C${id}`,
      Note: i % 4 ? '' : 'Thùng kín, có bửng nâng',
    },
  }))

/**
 * The doubled position spreads the drivers to one a day. Their ids start at 4000, apart from those
 * of the vehicles.
 */
const registeredDrivers = (): Registered<DriverRegistration>[] =>
  drivers.map(({ name, phone, licence, carrier }, i) => ({
    at: daysAgo(i * 2),
    carrier,
    row: {
      ID: 4000 + i,
      StatusID: statusOf(i),
      DriverName: name,
      DriverCard: `0${licence}`,
      DriverTel: phone,
      VendorName: carrierName(carrier),
      TypeOfLicenseName: i % 2 ? 'C' : 'FC',
      LicenseExpireDate: inDays(200 + i * 40),
      Note: '',
    },
  }))

interface Asked {
  DateFrom: string
  DateTo: string
  SearchText: string
  PageIndex: number
  PageSize: number
  ListVendorID: number[]
  ListStatusID: number[]
}

/** The same three operations for every kind of registration. */
function operationsOn<Row extends Registration>(
  registered: () => Registered<Row>[],
  nameOf: (row: Row) => string,
  papers: string[],
): Record<'list' | 'act' | 'photos', Answer> {
  return {
    // Date and carrier are tested before `map` drops them. Paging comes last and counts from 1, so
    // a page is cut from the matches and not from the whole list.
    list: ({ body: { filter }, tenant }: Request<{ filter: Asked }>) =>
      tenant
        .data(registered)
        .filter(({ at }) => isBetween(at, filter.DateFrom, filter.DateTo))
        .filter(({ carrier }) => isChosen(filter.ListVendorID, carrier))
        .map(({ row }) => row)
        .filter(({ StatusID }) => isChosen(filter.ListStatusID, StatusID))
        .filter(row => holds(nameOf(row), filter.SearchText))
        .slice((filter.PageIndex - 1) * filter.PageSize, filter.PageIndex * filter.PageSize),

    act({ body: { action }, tenant }: Request<{ action: { ActionType: RegistrationAction; ID: number } }>) {
      // Searches all held rows, whatever the list was filtered by, and changes the found object
      // itself.
      const row = tenant.data(registered).find(({ row }) => row.ID === action.ID)?.row
      if (!row) return { Error: 'Hồ sơ không còn tồn tại.' }
      row.StatusID = registrationActions[action.ActionType]
      return {}
    },

    // One address for each kind of paper, numbered from 1. For registration 3003 the first vehicle
    // photo ends in dang-kiem-3003.jpg. An unknown ID gets addresses as well.
    photos: ({ body: { filter }, origin }: Request<{ filter: { ID: number } }>) =>
      papers.map((name, i) => ({ ID: i + 1, AttachmentFile: `${origin}/dev/files/sample/${name}-${filter.ID}.jpg` })),
  }
}

/**
 * List and act of one kind hand the same function to tenant.data, which is how they share their
 * rows.
 */
const ofVehicles = operationsOn(registeredVehicles, ({ VehicleRegNo }) => VehicleRegNo, [
  'dang-kiem',
  'bao-hiem',
  'dau-xe',
])
const ofDrivers = operationsOn(registeredDrivers, ({ DriverName }) => DriverName, ['bang-lai', 'can-cuoc'])

/** The vehicles and drivers with which carriers want to work here. */
export const registrations: Operations = {
  CheckGPS_ManageVehicle_PageLoadingFull: ofVehicles.list,
  CheckGPS_ManageVehicle_Action: ofVehicles.act,
  CheckGPS_ManageVehicle_PODFileList: ofVehicles.photos,
  CheckGPS_ManageDriver_PageLoadingFull: ofDrivers.list,
  CheckGPS_ManageDriver_Action: ofDrivers.act,
  CheckGPS_ManageDriver_PODFileList: ofDrivers.photos,
}
