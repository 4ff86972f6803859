import type { Operation } from '../src/app/endpoints.ts'
import type { Account } from './data/accounts.ts'
import type { TenantRecord } from './data/tenants.ts'

export interface Session {
  account: Account
  tenant: Tenant
  /** Serves only to change the password. */
  temporary?: boolean
}

/** The input of an operation. */
export interface Request<Body = Record<string, unknown>> {
  body: Body
  account: Account
  tenant: Tenant
  /** Codes of what the user may do in the function entered last. */
  rights: string[]
  session: Session
  /** Where this server is reached: addresses in a reply begin with it. */
  origin: string
}

/** From body to reply. The result is sent as JSON; undefined becomes an empty answer. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each operation names the body that it reads
export type Answer = (request: Request<any>) => unknown
export type Operations = Partial<Record<Operation, Answer>>

/** A reply with another status than 200. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {
    super(JSON.stringify(body))
  }
}

/** One tenant's server: its records change as they are used, and start anew with the process. */
export interface Tenant extends TenantRecord {
  /** Records of a subject, made when it is first asked for. */
  data<Data>(make: (tenant: Tenant) => Data): Data
  /** What has been asked, oldest first. */
  log: { operation: Operation; body: unknown; headers: Headers }[]
}

export function createTenant(record: TenantRecord): Tenant {
  const subjects = new Map<unknown, unknown>()
  return {
    ...record,
    log: [],
    data<Data>(make: (tenant: Tenant) => Data) {
      if (!subjects.has(make)) subjects.set(make, make(this))
      return subjects.get(make) as Data
    },
  }
}
