import { codStatus, packageStatus, paidIn, type CODOrder, type CODPackage } from '../../src/records/cod.ts'
import { distinctByField, sum } from '../../src/services/values.ts'
import type { Tenant } from '../tenant.ts'
import type { Account } from './accounts.ts'
import { tripsOf, type Trip } from './distribution.ts'
import { daysOf } from './site-trips.ts'

/** What an order brings, and when it was planned and driven. */
export interface Collected {
  trip: Trip
  order: CODOrder
}

/** What a package is made of. Its sums follow from the orders that name it. */
export type Package = Pick<CODPackage, 'ID' | 'Code' | 'StatusID' | 'CreatedBy' | 'CreatedDate'>

interface Handover {
  collected: Collected[]
  packages: Package[]
}

const handovers = () => new Map<string, Handover>()

const cashOf = (trip: Trip): Collected[] =>
  distinctByField(trip.record.ListGroupProduct, 'OrderID').map(
    ({ OrderID, OrderCode, SOCode, LocationToName, TypeOfContractPaymentID }) => {
      const lines = trip.record.ListGroupProduct.filter(line => line.OrderID === OrderID)
      const CODPlan = sum(lines, 'RoutePrice')
      return {
        trip,
        order: {
          ID: OrderID * 10 + 7,
          OrderID,
          OrderCode: OrderCode!,
          SOCode,
          LocationToName,
          CODPlan,
          CODActual: CODPlan,
          ConfirmNote: '',
          StatusID: codStatus.collected,
          TypeOfContractPaymentID: TypeOfContractPaymentID === paidIn.cash ? paidIn.cash : paidIn.transfer,
          CODConfirmationID: null,
          ApprovedDate: null,
        },
      }
    },
  )

const hours = 3_600_000
const ago = (count: number) => new Date(Date.now() - count * hours).toISOString()

/** The cash of the trips that a driver has behind him. Some of it stands in packages already, some has not come in. */
function begin(trips: Trip[], firstID: number, by: string): Handover {
  const collected = trips.filter(({ state }) => state === 'completed').flatMap(cashOf)
  const cash = collected.filter(({ order }) => order.TypeOfContractPaymentID === paidIn.cash)
  const packages = Object.values(packageStatus).map((StatusID, i): Package => {
    const ID = firstID + i
    // The latest orders are still to be packed.
    for (const { order } of cash.slice(8 + i * 3, 11 + i * 3)) {
      order.CODConfirmationID = ID
      if (StatusID !== packageStatus.created) order.StatusID = codStatus.sent
      if (StatusID === packageStatus.completed)
        Object.assign(order, { StatusID: codStatus.completed, ApprovedDate: ago(2) })
    }
    return { ID, Code: `GOI-${ID}`, StatusID, CreatedBy: by, CreatedDate: ago(6 + i) }
  })
  for (const [i, { order }] of collected.entries())
    if (i % 5 === 4 && !order.CODConfirmationID)
      Object.assign(order, { StatusID: codStatus.notCollected, CODActual: 0 })
  return { collected, packages }
}

export const nameOf = ({ lastName, firstName }: Account) => `${lastName} ${firstName}`

/** What a driver has collected, and the packages in which he hands it in. */
export function handoverOf(tenant: Tenant, driver: Account): Handover {
  const all = tenant.data(handovers)
  if (!all.has(driver.userName))
    all.set(driver.userName, begin(tripsOf(tenant, driver), driver.userID * 100 + 1, nameOf(driver)))
  return all.get(driver.userName)!
}

const days = { 1: 'ETD', 2: 'ETA', 3: 'ATD', 4: 'ATA' } as const

/** The day of an order that a list goes by, by `TypeOfDate`. */
export const dayOf = ({ trip }: Collected, type: keyof typeof days) => daysOf(trip)[days[type]]
