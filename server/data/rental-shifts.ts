/*
 * Keeps the truck rental shifts of a site and files a trip alongside each one. beginShift builds a
 * record, appends it to the list and adds a trip with the same ID and code; shiftsOf fills a list
 * by calling beginShift for four past days. Fields given by the caller win over the defaults, so
 * one function makes both running and finished shifts.
 */
import { shiftStatus, type ItemRental } from '../../src/records/rental.ts'
import type { Tenant } from '../tenant.ts'
import { fullName, sampleAccounts, type Account } from './accounts.ts'
import { customers, drivers, vehicles } from './company.ts'
import { makeTrip, addTrip, type Plan } from './distribution.ts'
import { shops, warehouses } from './places.ts'

export interface RentalShift {
  /** The driver's user name. */
  driver: string
  record: ItemRental
}

const hours = 3_600_000
const statusNames = {
  [shiftStatus.running]: 'Đang chạy',
  [shiftStatus.completed]: 'Đã kết thúc',
  [shiftStatus.approved]: 'Đã xác nhận',
}
export const statusFields = (StatusID: keyof typeof statusNames) => ({ StatusID, StatusName: statusNames[StatusID] })
/**
 * An id that matches no driver, null included, is kept as it is and gets an empty name.
 */
export const userOfTruck = (id?: number | null) => ({
  CUSDriverID: id,
  CUSDriverName: drivers.find(user => user.id === id)?.name ?? '',
})

/** What the site wants photographed: tests change it. */
export const odometerRules = () => ({
  IsMobileTruckRentalTripConstraintPODStart: true,
  IsMobileTruckRentalTripConstraintPODComplete: true,
})

const first = 700_001

/** A new shift that has just begun. Its driver finds the trip under which its costs are kept. */
export function beginShift(
  tenant: Tenant,
  driver: Account,
  { CustomerID, VehicleID, ...fields }: Partial<ItemRental>,
  all = tenant.data(shiftsOf),
): RentalShift {
  // The length of the list numbers the shifts, so IDs stay unique only while nothing is removed
  // from it. An empty list gives 700001 and the code TX0001.
  const ID = first + all.length
  const Code = `TX${String(ID).slice(-4)}`
  // Stops are numbered from ten times the shift's ID: 7000010 to 7000012 for the first shift.
  const shift: RentalShift = {
    driver: driver.userName,
    record: {
      ID,
      Code,
      ...statusFields(shiftStatus.running),
      CustomerID,
      CustomerName: customers.find(({ id }) => id === CustomerID)?.name,
      VehicleID,
      VehicleCode: vehicles.find(({ id }) => id === VehicleID)?.code,
      DriverName: fullName(driver),
      Note: 'Tân Tạo - Bến Lức - Tân An',
      ETD: new Date().toISOString(),
      PHTGroupOfLocationID: null,
      StatusTroubleName: 'Chi phí phát sinh',
      ListLocation: ['Kho khách hàng', 'Điểm giao', 'Bãi xe'].map((TypeOfTOLocationName, i) => ({
        ID: ID * 10 + i,
        TypeOfTOLocationName,
        DateCome: null,
        KM: null,
        Note: null,
      })),
      ...tenant.data(odometerRules),
      ...fields,
    },
  }
  all.push(shift)
  const plan: Plan = {
    state: 'rented',
    pickUps: [warehouses[0]],
    deliveries: [shops[0]],
    start: Date.now(),
    fields: { ListTrouble: [], VehicleRegNo: vehicles.find(({ id }) => id === VehicleID)?.plate },
  }
  addTrip(tenant, driver, makeTrip(tenant.id, plan, ID, driver, Code))
  return shift
}

/** The shifts of a site, the first one first: a week of the sample driver's, none of which runs. */
export function shiftsOf(tenant: Tenant): RentalShift[] {
  const all: RentalShift[] = []
  const driver = sampleAccounts().find(({ userName }) => userName === 'driver')!
  const morning = new Date().setHours(7, 0, 0, 0)
  for (const day of [5, 4, 2, 1]) {
    // Hours count from seven in the morning local time, so at(10.2) is 17:12 unless the clocks
    // change in between.
    const at = (hour: number) => new Date(morning - day * 24 * hours + hour * hours).toISOString()
    const isApproved = day > 2
    // Each day back lowers the start by 140 while a shift covers 128, so readings never overlap:
    // day 5 ends at 45328 and day 4 begins at 45340.
    const KMStart = 45_900 - day * 140
    // The list is passed in because the default would ask the tenant for shiftsOf while it is
    // still running.
    beginShift(
      tenant,
      driver,
      {
        CustomerID: customers[day % 3].id,
        VehicleID: vehicles[0].id,
        ...userOfTruck(drivers[day].id),
        ...statusFields(isApproved ? shiftStatus.approved : shiftStatus.completed),
        ETD: at(0),
        ApprovedDate: at(0.5),
        PHTGroupOfLocationID: 1,
        Note3: day % 2 ? 'Đúng giờ' : '',
        Note4: isApproved ? 'Đủ giờ' : '',
        Note5: day === 4 ? 'Kẹt xe ở cầu Bến Lức, khách đã biết.' : '',
        ETDRequest: at(1),
        ETARequest: at(9),
        ETA: at(10),
        DateStart: day % 2 ? at(10.2) : null,
        DateEnd: day % 2 ? at(11) : null,
        KMStart,
        KMEnd: KMStart + 128,
        DOStart: 0,
        DOEnd: day * 15,
      },
      all,
    )
  }
  return all
}
