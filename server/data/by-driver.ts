import type { Tenant } from '../tenant.ts'
import { sampleAccounts, type Account } from './accounts.ts'

const may = ({ functions }: Account, ...codes: string[]) => functions.some(({ Code }) => codes.includes(Code))
const isDriver = (account: Account) => may(account, 'MobileDriverTruck', 'MobileDriverContainer')
/** Also looks after the trips of others. */
const isOffice = ({ functions }: Account) => functions.some(({ Code }) => /^Mobile(OPS|Customer|Vendor|POS)/.test(Code))

/**
 * Records that each driver of a site has for himself, such as his trips. They are made when somebody first asks for
 * them, and everybody gets the same ones. `job` is the function without which a driver has none.
 */
export function byDriver<Row extends { record: { ID: number } }>(
  job: string,
  make: (tenant: Tenant, driver: Account) => Row[],
) {
  const own = () => new Map<string, Row[]>()
  const drivers = ({ id }: Tenant) =>
    sampleAccounts().filter(account => account.tenants.includes(id) && may(account, job))

  function ofDriver(tenant: Tenant, driver: Account): Row[] {
    const all = tenant.data(own)
    if (!all.has(driver.userName)) all.set(driver.userName, may(driver, job) ? make(tenant, driver) : [])
    return all.get(driver.userName)!
  }
  const ofSite = (tenant: Tenant) => tenant.data(drivers).flatMap(driver => ofDriver(tenant, driver))

  return {
    /** All of a site. */
    ofSite,
    /** Those that an account sees: a driver his own, everybody else all of the site. */
    seenBy: (tenant: Tenant, account: Account) => (isDriver(account) ? ofDriver : ofSite)(tenant, account),
    /**
     * The record of this number, if the account may open it: a driver only his own, unless he works in the office too.
     */
    find: ({ tenant, account }: { tenant: Tenant; account: Account }, id: number | string | undefined) =>
      (isDriver(account) && !isOffice(account) ? ofDriver : ofSite)(tenant, account).find(
        ({ record }) => record.ID === Number(id),
      ),
    /** All that its driver has, in the same order for everybody. */
    besides: (tenant: Tenant, row: Row) => [...tenant.data(own).values()].find(rows => rows.includes(row)) ?? [],
  }
}
