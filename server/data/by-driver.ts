import type { Tenant } from '../tenant.ts'
import { fullName, sampleAccounts, type Account } from './accounts.ts'

export const may = ({ functions }: Account, ...codes: string[]) => functions.some(({ Code }) => codes.includes(Code))
export const isDriver = (account: Account) => may(account, 'MobileDriverTruck', 'MobileDriverContainer')
/** Whether an account looks after the trips of others, too. */
const isOffice = ({ functions }: Account) => functions.some(({ Code }) => /^Mobile(OPS|Customer|Vendor|POS)/.test(Code))

export interface OfDriver {
  state: string | number
  /** Nobody had begun it when the server started. */
  isFresh?: boolean
  record: { ID: number; ETD?: string | Date | null; StatusCanceledID?: number | null; DriverID2?: number | null }
}

/** Lists show rows in this order: a new one stands where its hour puts it, among the new and the paused. */
function insert<Row extends OfDriver>(rows: Row[], row: Row) {
  const hour = ({ record: { ETD } }: Row) => Date.parse(String(ETD))
  const before = rows.findLastIndex(
    other => (other.state === row.state || other.state === 'paused') && hour(other) <= hour(row),
  )
  rows.splice(before + 1, 0, row)
}

/**
 * Records that each driver of a site has for himself, such as his trips. They are made when somebody first asks for
 * them, and everybody gets the same ones. `job` is the function without which a driver has none, `place` his place among
 * those of the site who have it.
 */
export function byDriver<Row extends OfDriver>(
  job: string,
  make: (tenant: Tenant, driver: Account, place: number) => Row[],
) {
  const rowsByDriver = () => new Map<string, Row[]>()
  const drivers = ({ id }: Tenant) =>
    sampleAccounts().filter(account => account.tenants.includes(id) && may(account, job))

  function ofDriver(tenant: Tenant, driver: Account): Row[] {
    const all = tenant.data(rowsByDriver)
    const place = tenant.data(drivers).findIndex(({ userName }) => userName === driver.userName)
    if (!all.has(driver.userName)) all.set(driver.userName, may(driver, job) ? make(tenant, driver, place) : [])
    return all.get(driver.userName)!
  }
  const ofSite = (tenant: Tenant) => tenant.data(drivers).flatMap(driver => ofDriver(tenant, driver))
  /** The driver's user name, with all his rows. */
  const whose = (tenant: Tenant, row: Row) =>
    [...tenant.data(rowsByDriver)].find(([, rows]) => rows.includes(row)) ?? ['', []]

  /** Gives a row to another driver, or again to one who refused it: he has still to accept it. Answers why that can't be. */
  function give(tenant: Tenant, row: Row, id?: number | null): string | undefined {
    const driver = tenant.data(drivers).find(({ userID }) => userID === id)
    if (!driver) return 'Tài xế không còn làm việc.'
    if (row.record.StatusCanceledID) return 'Chuyến đã bị hủy.'
    const [[, from], to] = [whose(tenant, row), ofDriver(tenant, driver)]
    if (from === to && row.state !== 'rejected') return undefined
    if (row.state === 'running' && to.some(({ state }) => state === 'running'))
      return `Tài xế <b>${fullName(driver)}</b> đang chạy chuyến khác.`
    from.splice(from.indexOf(row), 1)
    if (row.state === 'accepted' || row.state === 'paused' || row.state === 'rejected') row.state = 'new'
    insert(to, row)
    // Whoever went along drives now.
    const alone = row.record.DriverID2 === id && { DriverID2: 0, DriverName2: '' }
    Object.assign(row.record, { CUSDriverID: id, DriverName1: fullName(driver), DriverTel1: driver.phone, ...alone })
    return undefined
  }

  return {
    /** All rows of a site. */
    ofSite,
    /** Gives a driver one more row. */
    add: (tenant: Tenant, driver: Account, row: Row) => insert(ofDriver(tenant, driver), row),
    /** The rows that an account sees: a driver his own, everybody else all of the site. */
    seenBy: (tenant: Tenant, account: Account) => (isDriver(account) ? ofDriver : ofSite)(tenant, account),
    /** The row with this id, if the account may open it: a driver only his own, unless he works in the office too. */
    find: ({ tenant, account }: { tenant: Tenant; account: Account }, id: number | string | undefined) =>
      (isDriver(account) && !isOffice(account) ? ofDriver : ofSite)(tenant, account).find(
        ({ record }) => record.ID === Number(id),
      ),
    /** All rows of the driver who has this one, in the same order for everybody. */
    besides: (tenant: Tenant, row: Row) => whose(tenant, row)[1],
    driverOf: (tenant: Tenant, row: Row) =>
      tenant.data(drivers).find(({ userName }) => userName === whose(tenant, row)[0]),
    give,
    /** Who can be given a row: everybody but those who were made for sample trips. */
    drivers: (tenant: Tenant) => tenant.data(drivers).filter(({ isForSamples }) => !isForSamples),
  }
}
