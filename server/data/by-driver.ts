import type { Tenant } from '../tenant.ts'
import { sampleAccounts, type Account } from './accounts.ts'

const may = ({ functions }: Account, ...codes: string[]) => functions.some(({ Code }) => codes.includes(Code))
const isDriver = (account: Account) => may(account, 'MobileDriverTruck', 'MobileDriverContainer')
/** Whether an account looks after the trips of others, too. */
const isOffice = ({ functions }: Account) => functions.some(({ Code }) => /^Mobile(OPS|Customer|Vendor|POS)/.test(Code))

export interface OfDriver {
  record: { ID: number }
  /** The office has given it to another driver, who has no account here. */
  isAnothers?: boolean
}

/**
 * Records that each driver of a site has for himself, such as his trips. They are made when somebody first asks for
 * them, and everybody gets the same ones. `job` is the function without which a driver has none.
 */
export function byDriver<Row extends OfDriver>(job: string, make: (tenant: Tenant, driver: Account) => Row[]) {
  const rowsByDriver = () => new Map<string, Row[]>()
  const drivers = ({ id }: Tenant) =>
    sampleAccounts().filter(account => account.tenants.includes(id) && may(account, job))

  function ofDriver(tenant: Tenant, driver: Account): Row[] {
    const all = tenant.data(rowsByDriver)
    if (!all.has(driver.userName)) all.set(driver.userName, may(driver, job) ? make(tenant, driver) : [])
    return all.get(driver.userName)!
  }
  const hisOwn = (tenant: Tenant, driver: Account) => ofDriver(tenant, driver).filter(({ isAnothers }) => !isAnothers)
  const ofSite = (tenant: Tenant) => tenant.data(drivers).flatMap(driver => ofDriver(tenant, driver))

  return {
    /** All rows of a site. */
    ofSite,
    /** Gives a driver one more row. */
    add: (tenant: Tenant, driver: Account, row: Row) => void ofDriver(tenant, driver).push(row),
    /** The rows that an account sees: a driver his own, everybody else all of the site. */
    seenBy: (tenant: Tenant, account: Account) => (isDriver(account) ? hisOwn : ofSite)(tenant, account),
    /** The row with this id, if the account may open it: a driver only his own, unless he works in the office too. */
    find: ({ tenant, account }: { tenant: Tenant; account: Account }, id: number | string | undefined) =>
      (isDriver(account) && !isOffice(account) ? hisOwn : ofSite)(tenant, account).find(
        ({ record }) => record.ID === Number(id),
      ),
    /** All rows of the driver who has this one, in the same order for everybody. */
    besides: (tenant: Tenant, row: Row) =>
      ([...tenant.data(rowsByDriver).values()].find(rows => rows.includes(row)) ?? []).filter(
        other => !other.isAnothers === !row.isAnothers,
      ),
  }
}
