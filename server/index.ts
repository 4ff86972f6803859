import { Hono } from 'hono'
import { createState, type ServerState } from './state.ts'

/** Each file of `services/` serves under its own name: `gps.ts` under /dev/gps. */
const services = import.meta.glob<(state: ServerState) => Hono>('./services/*.ts', { eager: true, import: 'default' })

/** All that the app talks to, in one process: the sign-in, the tenants' servers and the services beside them. */
export function createServer(previous?: ServerState) {
  const state = createState()
  // When the server's code has changed, the sample data starts anew, but users stay signed in, and faults of /dev/line stay set.
  for (const [reach, entry] of previous?.instead ?? []) state.instead.set(reach, entry)
  for (const [token, { account, tenant, temporary }] of previous?.sessions ?? []) {
    const sameAccount = state.accounts.find(({ userName }) => userName === account.userName)
    const sameTenant = state.tenants.find(({ id }) => id === tenant.id)
    if (sameAccount && sameTenant) state.sessions.set(token, { account: sameAccount, tenant: sameTenant, temporary })
  }
  const server = new Hono()
  for (const [path, service] of Object.entries(services))
    server.route(`/dev/${path.slice('./services/'.length, -'.ts'.length)}`, service(state))
  return { ...state, fetch: (request: Request) => server.fetch(request) }
}
