import { exchange, type Answer } from './request'
import { session } from '../session/session'
import type { AuthData } from '../session/sign-in-client'

/** Asks the tenant server on behalf of a session. The rights default to those in force. */
export const askTenant = (auth: AuthData, path: string, data?: object | null, rights?: string[]): Promise<Answer> =>
  // None of its answers begins like a page.
  exchange(`${auth.Domain}/${path}`, { headers: tenantHeaders(auth, rights), data: data ?? {}, page: /^\s*</ })

export const tenantHeaders = (auth: AuthData, rights = session.rights) => ({
  Authorization: auth.HeaderKey || auth.HeaderKeyTemp || '',
  d: auth.Domain,
  ListActionCode: rights.join(','),
})
