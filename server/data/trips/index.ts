/**
 * Sample trips that show what the usual day of `usual-day.ts` does not. Every file beside this one exports those of its subject,
 * under its own name. `cash.ts`:
 *
 *     export const cash: SampleTrip[] = [
 *       {
 *         code: 'TIEN-1', driver: 'cash', state: 'running', done: 1, pickUps: [warehouses[0]], deliveries: shops.slice(0, 2),
 *         fields: { IsMobileTruckConfirmCODDelivery: true }, atStops: {…}, atLines: {…}, settings: {…},
 *       },
 *     ]
 *
 * Sign in as `cash` to see them: a driver who is new here gets an account, and no other trips. One trip of a driver may run.
 * A test opens the app `as: 'cash'` and finds the trip by `tripID('TIEN-1')`. Trips of another file change neither.
 */
import type { SysSetting } from '../../../src/records/settings.ts'
import { namedExports } from '../../gather.ts'
import type { Role } from '../accounts.ts'
import type { Plan } from '../distribution.ts'
import { numberOf } from '../number-of.ts'

export interface SampleTrip extends Omit<Plan, 'start'> {
  /** A short code that no other trip has. */
  code: string
  driver: string
  /** What the driver may do; "driver" when left out. */
  role?: Role
  /** The tenant's id; "taydo" when left out. */
  site?: string
  /** Hours from now; a trip that runs began an hour ago, one that is complete the day before. */
  startsIn?: number
  /** What the system settings say for this driver alone. */
  settings?: SysSetting
}

/** The trip's number, by its code. */
export const tripID = (code: string) => numberOf(code, 1_000_000, 8_000_000)

const hoursFromNow = { new: 3, accepted: 2, running: -1, paused: -1, completed: -24, rejected: 3, rented: 0 }

export const sampleTrips = namedExports<SampleTrip[]>(import.meta.glob(['./*.ts', '!./index.ts'], { eager: true }))
  .flatMap(([, own]) => own)
  .map(trip => ({ site: 'taydo', startsIn: hoursFromNow[trip.state], ...trip, id: tripID(trip.code) }))

for (const trip of sampleTrips) {
  const other = sampleTrips.find(({ id }) => id === trip.id)!
  if (other !== trip) throw new Error(`Sample trips ${other.code} and ${trip.code} need codes that differ more`)
}
