/*
 * Works out what a driver has earned in a period, from his completed trips and his receipts. Trips
 * of both kinds run through the same filter and the same pay formula, so the fee summary and the
 * salary lists agree. Receipts are sorted by what was decided about them and become at most one
 * row per group. Fuel figures reuse both paths, with the period derived from a schedule number
 * such as 202403. Nothing is stored: each request computes its figures again.
 */
import type {
  ContainerSalaryTrip,
  DeliverySalaryTrip,
  DriverFee,
  DriverKPI,
  FeePeriod,
} from '../../../src/records/earnings.ts'
import { costStatus } from '../../../src/records/costs.ts'
import { dates } from '../../../src/services/dates.ts'
import { sum } from '../../../src/services/values.ts'
import { containerTripsOf, type ContainerTrip } from '../../data/container.ts'
import { tripsOf, type Trip } from '../../data/distribution.ts'
import { receiptKinds, receiptsOf, type Receipt } from '../../data/receipts.ts'
import type { Operations, Request } from '../../tenant.ts'
import { isWithin } from '../fleet/fleet-requests.ts'

interface Period {
  dtfrom: string
  dtto: string
}

/** What a completed trip has earned its driver: he is paid by stops and kilometres, and gets back what he has paid. */
function payOf({ record: { ID, ListLocation, KMGPS = 0, ListTrouble, ListStation } }: Trip | ContainerTrip) {
  const costs = ListTrouble ?? []
  // Costs still waiting are kept apart from the decided ones. Every other status counts as
  // decided, so for a decided cost of 200,000 with 150,000 approved, the remaining 50,000 is
  // unapproved.
  const waiting = costs.filter(({ TroubleCostStatusID }) => TroubleCostStatusID === costStatus.waiting)
  const decided = costs.filter(cost => !waiting.includes(cost))
  const approved = sum(decided, 'ApprovedCost')
  // A trip with ID 6, three stops and 40 km earns 150,000 + 135,000 + 60,000 + 20,000 = 365,000.
  // The last part depends just on the remainder of the ID by four, and a trip without KMGPS counts
  // as 0 km.
  return {
    SalaryDriverMaster: 150_000 + ListLocation.length * 45_000 + KMGPS * 1500 + (ID % 4) * 10_000,
    SalaryStationMaster: sum(ListStation ?? [], 'Price'),
    SalaryTroubleMaster: approved,
    PendingTroubleMaster: sum(waiting, 'Cost'),
    unapproved: sum(decided, 'Cost') - approved,
  }
}

/**
 * Takes the period first and returns the test, so it can be handed straight to filter for trips of
 * either kind.
 */
const isPlannedIn =
  ({ dtfrom, dtto }: Period) =>
  ({ record: { ETD } }: Trip | ContainerTrip) =>
    isWithin(ETD as string, { DateFrom: dtfrom, DateTo: dtto })

/**
 * The filters make a new array, so sorting it in place leaves the caller's list in its order. ETD
 * is compared as text, which is order of time as long as the dates are written alike with the year
 * first.
 */
const completed = <Any extends Trip | ContainerTrip>(trips: Any[], period: Period) =>
  trips
    .filter(({ state }) => state === 'completed')
    .filter(isPlannedIn(period))
    .sort((one, other) => String(one.record.ETD).localeCompare(String(other.record.ETD)))

const deliveries = ({ tenant, account, body }: Request<Period>) => completed(tripsOf(tenant, account), body)
const containers = ({ tenant, account, body }: Request<Period>) => completed(containerTripsOf(tenant, account), body)

/** What became of the driver's receipts of a period. */
function receiptFee({ tenant, account, body }: Request<Period>, FeeName: string, isOne: (receipt: Receipt) => boolean) {
  // A receipt counts if this driver made it, if it passes the caller's test and if its own date
  // lies in the period.
  const own = receiptsOf(tenant).filter(
    receipt =>
      receipt.driver.userName === account.userName &&
      isOne(receipt) &&
      isWithin(receipt.item.DateReceipt, { DateFrom: body.dtfrom, DateTo: body.dtto }),
  )
  const total = (rows: Receipt[]) =>
    sum(
      rows.map(({ item }) => item),
      'Amount',
    )
  const approved = own.filter(({ state }) => state === 'approved')
  const refused = own.filter(({ state }) => state === 'requestCancelled')
  // Whatever is neither approved nor cancelled is pending, so a new state would land here without
  // a change to this code.
  const pending = own.filter(receipt => !approved.includes(receipt) && !refused.includes(receipt))
  const row = {
    FeeName,
    ApprovedFee: total(approved),
    UnapprovedFee: total(refused),
    TotalPendingReceipt: pending.length,
    PendingFee: total(pending),
  }
  // No receipts give no row at all, rather than a row of zeros. Callers can spread the result
  // either way.
  return own.length ? [row] : []
}

function feeOf(request: Request<Period>): DriverFee {
  const pay = [...deliveries(request), ...containers(request)].map(payOf)
  const fee = (FeeName: string, ApprovedFee: number, UnapprovedFee = 0, PendingFee = 0) => ({
    FeeName,
    ApprovedFee,
    UnapprovedFee,
    PendingFee,
  })
  // With no completed trip in the period the three rows are left out. Only the row for extra costs
  // has refused and pending amounts; the others fall back to 0.
  const FeeByTrips = pay.length
    ? [
        fee('Lương chuyến', sum(pay, 'SalaryDriverMaster')),
        fee('Phí trạm', sum(pay, 'SalaryStationMaster')),
        fee('Phí phát sinh', sum(pay, 'SalaryTroubleMaster'), sum(pay, 'unapproved'), sum(pay, 'PendingTroubleMaster')),
      ]
    : []
  const FeeByReceiptRepairs = receiptFee(request, 'Phiếu sửa chữa', ({ kind }) => receiptKinds[kind].view === 2)
  const FeeByReceiptMaterials = receiptFee(request, 'Phiếu nhiên liệu', ({ kind }) => kind === 'fuel')
  // TotalFee adds up approved amounts alone, so pending and refused money shows in its row but not
  // in the total.
  return {
    ViewName: 'Lương và thưởng',
    // Container drivers are paid by the month, the others whenever they ask.
    IsFilterBySchedule: request.account.functions.some(({ Code }) => Code === 'MobileDriverContainer'),
    TotalFee: sum([...FeeByTrips, ...FeeByReceiptRepairs, ...FeeByReceiptMaterials], 'ApprovedFee'),
    FeeByTrips,
    FeeByReceiptRepairs,
    FeeByReceiptMaterials,
    IsHaveCOTOMasterData: containers(request).length > 0,
    IsHaveDITOMasterData: deliveries(request).length > 0,
  }
}

/**
 * Splits a number like 202403 into 2024 and 3 and gives 26 February to 25 March. Months count from
 * 0 in Date, hence the offsets of 2 and 1. For 202401 the month becomes -1, which Date carries
 * back to December 2023.
 */
const periodDays = (id: number) => {
  const [year, month] = [Math.floor(id / 100), id % 100]
  return [new Date(year, month - 2, 26), new Date(year, month - 1, 25)] as const
}

/** The month's days from the 26th on belong to the next fee period. */
function feePeriods(): FeePeriod[] {
  const today = new Date()
  // On 28 March 2024 this is 1, so the list starts with April, 202404, and goes back five months
  // from there.
  const next = today.getDate() > 25 ? 1 : 0
  return Array.from({ length: 6 }, (_, ago) => {
    // Without a day the date is the first of the month, so stepping back from a 31st cannot skip a
    // short month. A negative month runs into the year before.
    const month = new Date(today.getFullYear(), today.getMonth() + next - ago)
    const ValueInt = month.getFullYear() * 100 + month.getMonth() + 1
    // The first five characters keep day and month; the label cuts off the day instead and keeps
    // month and year.
    const [from, to] = periodDays(ValueInt).map(day => dates.toDMY(day).slice(0, 5))
    return { Text: `${dates.toDMY(month).slice(3)} (${from} - ${to})`, ValueInt }
  })
}

/** The litres that a driver's trips of a period may use, and those that he has received. */
function fuelOf({ body, ...request }: Request<{ ScheduleID: number }>) {
  // The schedule number is turned into the same period fields that the other helpers expect, so
  // they can be called unchanged.
  const [dtfrom, dtto] = periodDays(body.ScheduleID).map(day => day.toISOString())
  const period = { ...request, body: { dtfrom, dtto } }
  const kilometres = sum(
    [...deliveries(period), ...containers(period)].map(({ record }) => record),
    'KMGPS',
  )
  // An empty result falls back to an empty object and then to 0, so a driver without fuel receipts
  // has received nothing instead of causing an error.
  const [{ ApprovedFee = 0 } = {}] = receiptFee(period, '', ({ kind }) => kind === 'fuel')
  // The quota is 0.285 litres a kilometre, so 100 km allow 28.5. Approved money is turned into
  // litres at 21,600 each: 2,160,000 gives 100. Both are rounded to three decimals.
  return { quota: Math.round(kilometres * 285) / 1000, received: Math.round((ApprovedFee ?? 0) / 21.6) / 1000 }
}

/** What drivers earn. */
export const earnings: Operations = {
  App_Schedule_List: feePeriods,
  Mobile_Driver_Fee: feeOf,
  Mobile_Driver_DITOMasterSalary: (request: Request<Period>) =>
    deliveries(request).map((trip): DeliverySalaryTrip => ({ ...trip.record, ...payOf(trip) })),
  Mobile_Driver_COTOMasterSalary: (request: Request<Period>) =>
    containers(request).map((trip): ContainerSalaryTrip => ({ ...trip.record, ...payOf(trip) })),
  Mobile_Driver_TrackingFuel(request: Request<{ ScheduleID: number }>) {
    const { quota, received } = fuelOf(request)
    return { QuantityByQuota: quota, QuantityByReceipt: received }
  },
  Mobile_Driver_TrackingFuel_New(request: Request<{ ScheduleID: number }>) {
    const { quota, received } = fuelOf(request)
    // What is left is the opening amount plus receipts less the use on trips: 180 + 100 - 28.5 =
    // 251.5. Rounding to three decimals removes the noise of floating point sums.
    const fuel = (MaterialName: string, QuantityRemain: number, QuantityTOMaster: number, QuantityReceipt: number) => ({
      MaterialName,
      QuantityRemain,
      QuantityTOMaster,
      QuantityReceipt,
      QuantityTotal: Math.round((QuantityRemain + QuantityReceipt - QuantityTOMaster) * 1000) / 1000,
    })
    // The second material has no receipts and is used at a twenty-fifth of the fuel quota: 28.5
    // litres of fuel take 1.14 of it.
    return [fuel('Dầu DO 0,05S', 180, quota, received), fuel('Nước xử lý khí thải', 12.5, quota / 25, 0)]
  },
  // Counts the trips planned in the period, whatever their state. A trip in none of the listed
  // states, such as a new one, appears in no total.
  KPI_Action({ tenant, account, body }: Request<Period>): DriverKPI {
    const own = [...tripsOf(tenant, account), ...containerTripsOf(tenant, account)].filter(isPlannedIn(body))
    // Rejected trips are split by whether the driver had accepted them before, so each falls into
    // exactly one of the two totals.
    const refused = own.filter(({ state }) => state === 'rejected')
    return {
      TotalAccept: own.filter(({ state }) => ['accepted', 'running', 'paused', 'completed'].includes(state)).length,
      TotalReject: refused.filter(({ wasAccepted }) => !wasAccepted).length,
      TotalReject_Accepted: refused.filter(({ wasAccepted }) => wasAccepted).length,
    }
  },
}
