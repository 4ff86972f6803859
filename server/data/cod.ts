import { codStatus, packageStatus, paidIn, type CODOrder, type CODPackage } from '../../src/records/cod.ts'
import { distinctByField, sum } from '../../src/services/values.ts'
import type { Tenant } from '../tenant.ts'
import { fullName, type Account } from './accounts.ts'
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
  distinctByField(
    trip.record.ListGroupProduct.filter(line => !line.IsCancelDelivery),
    'OrderID',
  ).map(({ OrderID, OrderCode, SOCode, LocationToName, TypeOfContractPaymentID: planned }) => {
    const lines = trip.record.ListGroupProduct.filter(line => line.OrderID === OrderID)
    const recorded = trip.record.ListCOD?.find(cash => cash.OrderCode === OrderCode)
    const CODPlan = recorded?.CODPlan ?? sum(lines, 'RoutePrice')
    const isCash = (recorded?.TypeOfContractPaymentID ?? planned) === paidIn.cash
    const CODActual = recorded?.CODActual ?? (isCash ? CODPlan : 0)
    return {
      trip,
      order: {
        ID: OrderID * 10 + 7,
        OrderID,
        OrderCode: OrderCode!,
        SOCode,
        LocationToName,
        CODPlan,
        CODActual,
        ConfirmNote: '',
        StatusID: CODActual || !CODPlan ? codStatus.collected : codStatus.notCollected,
        TypeOfContractPaymentID: isCash ? paidIn.cash : paidIn.transfer,
        CODConfirmationID: null,
        ApprovedDate: null,
      },
    }
  })

const hours = 3_600_000
const ago = (count: number) => new Date(Date.now() - count * hours).toISOString()

/** The cash of a driver's completed trips. Some of the earlier is in packages already, some was not collected. */
function begin(trips: Trip[], firstID: number, by: string): Handover {
  const collected = trips.filter(({ state }) => state === 'completed').flatMap(cashOf)
  const earlier = collected.filter(({ trip }) => !trip.isFresh)
  const cash = earlier.filter(({ order }) => order.TypeOfContractPaymentID === paidIn.cash)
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
  for (const [i, { order }] of earlier.entries())
    if (i % 5 === 4 && !order.CODConfirmationID)
      Object.assign(order, { StatusID: codStatus.notCollected, CODActual: 0 })
  return { collected, packages }
}

/** What a driver has collected, and the packages in which he hands it in. */
export function handoverOf(tenant: Tenant, driver: Account): Handover {
  const all = tenant.data(handovers)
  const trips = tripsOf(tenant, driver)
  if (!all.has(driver.userName)) all.set(driver.userName, begin(trips, driver.userID * 100 + 1, fullName(driver)))
  const handover = all.get(driver.userName)!
  // What he has collected since.
  const known = new Set(handover.collected.map(({ trip }) => trip))
  handover.collected.push(...trips.filter(trip => trip.state === 'completed' && !known.has(trip)).flatMap(cashOf))
  return handover
}

const days = { 1: 'ETD', 2: 'ETA', 3: 'ATD', 4: 'ATA' } as const

/** The day of an order that a list goes by, by `TypeOfDate`. */
export const dayOf = ({ trip }: Collected, type: keyof typeof days) => daysOf(trip)[days[type]]
