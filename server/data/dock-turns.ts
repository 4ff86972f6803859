import { VEHICLE_STATUS, type ApprovalEntry } from '../../src/records/dock.ts'
import type { ItemRegister } from '../../src/records/dock-registration.ts'
import type { DITOLocation } from '../../src/records/distribution.ts'
import type { Tenant } from '../tenant.ts'
import { sampleAccounts } from './accounts.ts'
import { customers, drivers, products } from './company.ts'
import { tripsOf, type Trip } from './distribution.ts'
import { shops, warehouses, type Place } from './places.ts'

/**
 * One vehicle's turn at the docks of a warehouse, from its registration to the way out of the gate. The guard, the driver and
 * the docks' manager look at the same turns, and each sees what another has changed.
 */
export interface DockTurn {
  ID: number
  status: number
  /** On the ticket: a later vehicle has a higher one. */
  number: number
  priority: string
  registeredAt: string
  plate: string
  driver: { name: string; phone: string; licence: string }
  /** The stop for which one of the firm's own vehicles comes. Its driver finds the turn in his list. */
  at?: { trip: Trip; stop: DITOLocation }
  stock: Place
  /** Where the load goes. */
  to: Place
  dock: string
  goods: string
  /** Per cent by which the scales differ from the papers. */
  difference: number
  approval?: Approval
  decisions: ApprovalEntry[]
  /** The form as it was filled in. */
  filled?: ItemRegister
  /** Two trips came with one registration. */
  isCombined?: true
}

/** How the approval of a difference stands. */
export type Approval = 1 | 2 | 3 | 4 | 5
export const approvalNames: Record<Approval, string> = {
  1: 'Đã duyệt',
  2: 'Chờ duyệt cấp 1',
  3: 'Chờ duyệt cấp 2',
  4: 'Từ chối cấp 1',
  5: 'Từ chối cấp 2',
}
/** A difference of more than 3 % has to be approved by the second level, too. */
export const needsSecondLevel = ({ difference }: DockTurn) => difference > 3

export const turnStatusNames: Record<number, string> = {
  [VEHICLE_STATUS.WAITING_WEIGHT]: 'Đã vào cổng',
  [VEHICLE_STATUS.REGISTRY]: 'Chờ vào cổng',
  [VEHICLE_STATUS.OPEN]: 'Mới',
  [VEHICLE_STATUS.WAITING]: 'Đang chờ',
  [VEHICLE_STATUS.GATE_IN]: 'Đã gọi vào',
  [VEHICLE_STATUS.LOADING]: 'Đang làm hàng',
  [VEHICLE_STATUS.LOADING_COMPLETE]: 'Làm hàng xong',
  [VEHICLE_STATUS.GATE_OUT]: 'Đã ra cổng',
  [VEHICLE_STATUS.CANCELLED]: 'Đã hủy đăng ký',
}

const minutes = 60_000

/** What a trip says of the vehicle that comes for it. Getters, since the office may send another vehicle or driver. */
export const ofTrip = ({ record }: Trip): Pick<DockTurn, 'plate' | 'driver' | 'to'> => ({
  get plate() {
    return record.VehicleRegNo ?? ''
  },
  get driver() {
    return { name: record.DriverName1!, phone: record.DriverTel1!, licence: '790001046220' }
  },
  get to() {
    return shops.findLast(({ id }) => record.ListLocation.some(stop => stop.LocationID === id))!
  },
})

/**
 * Registers a vehicle at the end of the queue. Fields that are left out come from its trip, or are those of a vehicle
 * from outside.
 */
export function addTurn(turns: DockTurn[], own: Partial<DockTurn>): DockTurn {
  const i = turns.length
  const turn: DockTurn = {
    ID: 81_001 + i,
    status: VEHICLE_STATUS.REGISTRY,
    number: i + 1,
    priority: i % 9 ? '' : `UT${1 + i / 9}`,
    registeredAt: new Date().toISOString(),
    plate: `${['51D', '62C', '65C'][i % 3]}-${214 + i * 7}.${10 + i}`,
    driver: drivers[i % drivers.length],
    stock: warehouses[i % 2],
    to: shops[i % shops.length],
    dock: `Dock ${1 + (i % 6)}`,
    goods: products[i % products.length].groupName,
    difference: 0,
    decisions: [],
    ...own,
  }
  if (own.at) Object.defineProperties(turn, Object.getOwnPropertyDescriptors(ofTrip(own.at.trip)))
  turns.push(turn)
  return turn
}

/** The drivers who have registered with the app, and where their vehicles stand. */
const withApp: Record<string, number> = {
  driver: VEHICLE_STATUS.REGISTRY,
  docks: VEHICLE_STATUS.GATE_IN,
  docksrwq: VEHICLE_STATUS.GATE_IN,
}

function addDrivers(tenant: Tenant, turns: DockTurn[], registeredAt: string) {
  for (const account of sampleAccounts()) {
    const status = withApp[account.userName]
    if (!status || !account.tenants.includes(tenant.id)) continue
    const trip = tripsOf(tenant, account).find(({ state }) =>
      status === VEHICLE_STATUS.REGISTRY ? state === 'accepted' : state === 'running',
    )
    const stop = trip?.record.ListLocation.find(({ DockGet }) => DockGet)
    if (!trip || !stop) continue
    addTurn(turns, {
      status,
      registeredAt,
      at: { trip, stop },
      stock: warehouses.find(({ id }) => id === stop.LocationID),
      dock: stop.DockGet!.DockName,
    })
  }
}

/** For how many minutes vehicles have been coming today. */
const busy = 300

/** The turns of a site, the first one first: some of yesterday, and a busy morning. */
export function turnsOf(tenant: Tenant): DockTurn[] {
  const turns: DockTurn[] = []
  const now = Date.now()
  const midnight = new Date(now).setHours(0, 0, 0, 0)
  /** So many minutes ago, and yet today: soon after midnight they come closer to each other. */
  const today = (ago: number) => new Date(now - ago * Math.min(minutes, (now - midnight) / busy)).toISOString()
  const add = (count: number, own: (i: number) => Partial<DockTurn>) =>
    Array.from({ length: count }, (_, i) => addTurn(turns, own(i)))

  add(12, i => ({
    status: i % 6 === 5 ? VEHICLE_STATUS.CANCELLED : VEHICLE_STATUS.GATE_OUT,
    registeredAt: new Date(midnight - (14 - i) * 30 * minutes).toISOString(),
  }))
  // Those who may leave the yard. Two differ in their weight, the first one by so much that both levels decide.
  add(25, i => ({
    status: i % 3 === 2 ? VEHICLE_STATUS.LOADING_COMPLETE : VEHICLE_STATUS.WAITING_WEIGHT,
    registeredAt: today(busy - i * 4),
    ...(i === 2 && { difference: 4.25, approval: 2 }),
    ...(i === 14 && { difference: 1.5, approval: 2 }),
  }))
  const { OPEN, WAITING, LOADING } = VEHICLE_STATUS
  add(6, i => ({ status: [OPEN, WAITING, LOADING][i % 3], registeredAt: today(180 - i * 5) }))
  add(4, i => ({ registeredAt: today(90 - i * 5) }))
  addDrivers(tenant, turns, today(60))
  add(8, i => ({ registeredAt: today(50 - i * 5) }))
  return turns
}

/** The customer for whom a vehicle comes. */
export const customerOf = ({ number }: DockTurn) => customers[number % customers.length].name

/** Moves the turn that was registered for a stop, when its driver takes a step there. */
export function moveTurn(tenant: Tenant, { ID }: DITOLocation, status: number) {
  const turn = tenant.data(turnsOf).find(({ at }) => at?.stop.ID === ID)
  if (turn) turn.status = status
}
