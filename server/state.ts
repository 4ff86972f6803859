import { sampleAccounts } from './data/accounts.ts'
import { tenants } from './data/tenants.ts'
import type { Instead } from './line.ts'
import { createTenant, type Session } from './tenant.ts'

export interface Position {
  Lat: number
  Lng: number
  /** An instant, as ISO 8601 text. */
  GPSDate: string
}

/** What the services of one development server share. It starts anew with the process. */
export const createState = () => ({
  accounts: sampleAccounts(),
  tenants: tenants.map(createTenant),
  /** The users by their tokens. */
  sessions: new Map<string, Session>(),
  /** Answers and faults that a test or /dev/line puts in the place of the usual answers. */
  instead: new Map() as Instead,
  /** What vehicles and phones have reported, by GPS code and in order of time. */
  positions: new Map<string, Position[]>(),
})

export type ServerState = ReturnType<typeof createState>
