import { exchange, type Answer } from './request'
import { session } from '../session/session'
import type { AuthData } from '../session/sign-in-client'

/** One exchange with the tenant server, in the name of a session. */
export const askTenant = (auth: AuthData, path: string, data?: object | null): Promise<Answer> =>
  exchange(`${auth.Domain}/${path}`, { headers: tenantHeaders(auth), data: data ?? {} })

export const tenantHeaders = (auth: AuthData) => ({
  Authorization: auth.HeaderKey || auth.HeaderKeyTemp || '',
  d: auth.Domain,
  ListActionCode: session.rights.join(','),
})
