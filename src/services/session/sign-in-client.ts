import { outside } from '@/app/addresses'
import { applyRemoteConfiguration } from './remote-configuration'
import { exchange } from '../api/request'
import { sealedEntries } from '../storage/vault'

/** What the sign-in has answered: with it requests reach the tenant server. */
export interface AuthData {
  /** Value of the `Authorization` header: a scheme, a blank and the token. */
  HeaderKey: string
  /** Stands in for `HeaderKey` while the user has to set a new password. */
  HeaderKeyTemp?: string
  /** The tenant server's base address, without a slash at its end. */
  Domain: string
  DomainName: string
  TenantID?: string
  ReportDomain?: string
  /** The user's address, once his record has arrived. */
  Email?: string
  /** Milliseconds since 1970. */
  LastUsed?: number
}

export interface TwoFactor {
  TwoFactorProvider: 'Email' | 'Phone'
  TwoFactorCode?: string
}

export interface SignIn {
  domain: string
  userInfo: { auth_time?: number }
  session: AuthData
}

/** Why a sign-in was refused. Empty if the service did not answer. */
export interface SignInRefusal {
  /** Why the user has to set a new password first. */
  rule?: string
  /** A session that serves only to change the password. */
  session?: AuthData
  error_description?: string
  TwoFactorProvider?: 'All' | 'Email' | 'Phone'
  Email?: string
  Phone?: string
}

interface TokenReply extends SignInRefusal {
  access_token?: string
  domain: string
  domain_name: string
  tenant_id: string
  report_domain: string
  auth_time?: number
}

const options = {
  authority: outside.signIn,
  authorityTest: outside.signInTest,
  tenant: '',
  client_id: outside.clientID,
  client_secret: outside.clientSecret,
  /** After so many minutes without use the session expires. */
  expired_time: 4320,
  isAppTest: false,
}

const stored = sealedEntries('sign-in.')
let session: AuthData | null = null
let redirect = () => {}

/** A sign-in waits for the remote options, but only for a second. If they come later, they hold for later requests. */
const configured = applyRemoteConfiguration(options)

const sessionOf = (reply: TokenReply): AuthData => ({
  HeaderKey: '',
  Domain: reply.domain,
  DomainName: reply.domain_name,
  TenantID: reply.tenant_id,
  ReportDomain: reply.report_domain,
})

function keep(data: AuthData) {
  session = Object.assign(data, { LastUsed: Date.now() })
  stored.put('session', data).catch(error => console.error('The session will not outlast the app:', error))
}

async function forget() {
  // If this tab's session has ended already, the stored one belongs to whoever has signed in since in another tab.
  if (session) await stored.remove('session')
  session = null
}

// Whoever signs out in one tab of a browser is signed out in all of them. Otherwise the next tab would store his session
// again.
addEventListener('storage', ({ key, newValue }) => {
  if (!session || newValue || !key?.endsWith('sign-in.session')) return
  session = null
  redirect()
})

/** The maker's sign-in service, and the session that it opens on this phone. */
export const mgr = {
  /** Takes up the session that the phone has stored. Answers whether it is still valid. */
  restore() {
    session = stored.get('session') as AuthData | null
    return mgr.checkUser()
  },

  auth4: {
    /** Signs in, and answers the session without putting it in force. Rejects with a `SignInRefusal`. */
    async ask(username: string, password: string, code?: TwoFactor): Promise<SignIn> {
      await configured
      const { client_id, client_secret, tenant } = options
      const { status, body } = await exchange(`${mgr.getOptions().authority}/connect/token`, {
        data: { client_id, client_secret, tenant, username, password, ...code },
      })
      const reply = (typeof body === 'object' && body ? body : {}) as TokenReply
      const token = reply.access_token && `Bearer ${reply.access_token}`
      const isRefused = status !== 200
      const session = token
        ? { ...sessionOf(reply), ...(isRefused ? { HeaderKeyTemp: token } : { HeaderKey: token }) }
        : undefined
      if (isRefused || !session) throw Object.assign(new Error(), { ...reply, session } satisfies SignInRefusal)
      return { domain: reply.domain, userInfo: { auth_time: reply.auth_time }, session }
    },
    /**
     * Signs in, and puts the session in force at once: for when there is no earlier one to keep until it is certain.
     */
    async login(username: string, password: string): Promise<SignIn> {
      const signedIn = await mgr.auth4.ask(username, password)
      keep(signedIn.session)
      return signedIn
    },
    setIsAppTest(isAppTest: boolean) {
      options.isAppTest = isAppTest
    },
  },

  /** The session in force. One that serves only to change the password is answered only with `isAccessTemp`. */
  getUser(isAccessTemp = false): AuthData | undefined {
    if (!session || !(session.HeaderKey || (isAccessTemp && session.HeaderKeyTemp))) return undefined
    const unused = (Date.now() - (session.LastUsed ?? 0)) / 60_000
    if (unused > options.expired_time) {
      session = null
      redirect()
      return undefined
    }
    // Each use renews the session, so that no driver is signed out on the way. It is stored every ten minutes at the
    // most.
    if (unused > 10) keep(session)
    return session
  },

  /** Whether somebody is signed in on a tenant server. */
  checkUser: () => !!mgr.getUser()?.Domain,

  /** Puts a session in force, in place of the former one. */
  setUserAuthData: keep,

  signoutRedirect: forget,

  /** Sets what happens when the session turns out to have expired. */
  changeRedirectUri(handler: () => void) {
    redirect = handler
  },

  getTenantID: () => session?.TenantID,
  getReportDomain: () => session?.ReportDomain ?? '',
  getOptions: () => ({ ...options, authority: options.isAppTest ? options.authorityTest : options.authority }),
}
