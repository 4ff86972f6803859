import type { Sending } from './request'
import { session } from './session'
import type { AuthData } from './sign-in-client'

/** Address and headers of a request to the tenant server, in the name of a session. */
export function tenantRequest(auth: AuthData, path: string, data: object | null | undefined): [address: string, sending: Sending] {
  return [
    `${auth.Domain}/${path}`,
    {
      headers: { 'Content-Type': 'application/json; charset=utf-8', ...tenantHeaders(auth) },
      body: JSON.stringify(data ?? {}),
    },
  ]
}

export const tenantHeaders = (auth: AuthData) => ({
  Authorization: auth.HeaderKey || auth.HeaderKeyTemp || '',
  d: auth.Domain,
  ListActionCode: session.rights.join(','),
})
