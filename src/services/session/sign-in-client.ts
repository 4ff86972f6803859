import { outside } from '@/app/addresses'
import { applyRemoteConfiguration } from './remote-configuration'
import { exchange } from '../api/request'
import { sealedEntries } from '../storage/vault'

/** What a request to the tenant server carries of the sign-in. */
export interface AuthData {
  /** Value of the `Authorization` header: a scheme, a blank and the token. */
  HeaderKey: string
  /** Takes its place while a new password is demanded. */
  HeaderKeyTemp?: string
  /** The tenant server's base address, without a slash at its end. */
  Domain: string
  DomainName: string
  TenantID?: string
  ReportDomain?: string
  /** The user, once his record has come. */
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

/** Why a sign-in was refused; an empty record when the service did not answer. */
export interface SignInRefusal {
  /** Why a new password is demanded first. */
  rule?: string
  /** Serves only to change the password. */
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
  /** Minutes without use. */
  expired_time: 4320,
  isAppTest: false,
}

const stored = sealedEntries('sign-in.')
let session: AuthData | null = null
let redirect = () => {}

/** Late options reach the requests that follow; a sign-in waits for them for a second at the most. */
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
  await stored.remove('session')
  session = null
}

/** The maker's sign-in service, and the session that it opens on this phone. */
export const mgr = {
  /** The session of the last run, if it still holds. */
  restore() {
    session = stored.get('session') as AuthData | null
    return mgr.checkUser()
  },

  auth4: {
    /** Answers a session that is not in force yet. Rejects with a `SignInRefusal`. */
    async ask(username: string, password: string, code?: TwoFactor): Promise<SignIn> {
      await configured
      const { client_id, client_secret, tenant } = options
      const { status, body } = await exchange(`${mgr.getOptions().authority}/connect/token`, {
        data: { client_id, client_secret, tenant, username, password, ...code },
      })
      const reply = (typeof body === 'object' && body ? body : {}) as TokenReply
      const token = reply.access_token && `Bearer ${reply.access_token}`
      const forced = status !== 200
      const session = token
        ? { ...sessionOf(reply), ...(forced ? { HeaderKeyTemp: token } : { HeaderKey: token }) }
        : undefined
      if (forced || !session) throw Object.assign(new Error(), { ...reply, session } satisfies SignInRefusal)
      return { domain: reply.domain, userInfo: { auth_time: reply.auth_time }, session }
    },
    /** The same, in force at once: where there is no other session to keep until then. */
    async login(username: string, password: string): Promise<SignIn> {
      const signedIn = await mgr.auth4.ask(username, password)
      keep(signedIn.session)
      return signedIn
    },
    setIsAppTest(isAppTest: boolean) {
      options.isAppTest = isAppTest
    },
  },

  /** The session in force. A temporary one, which only serves to change the password, answers only when asked for. */
  getUser(isAccessTemp = false): AuthData | undefined {
    if (!session || !(session.HeaderKey || (isAccessTemp && session.HeaderKeyTemp))) return undefined
    const unused = (Date.now() - (session.LastUsed ?? 0)) / 60_000
    if (unused > options.expired_time) {
      session = null
      redirect()
      return undefined
    }
    // Use renews it: no driver is signed out on the road. Storing that every ten minutes is enough.
    if (unused > 10) keep(session)
    return session
  },

  /** Whether somebody is signed in on a tenant server. */
  checkUser: () => !!mgr.getUser()?.Domain,

  /** This session comes into force in the place of the one before. */
  setUserAuthData: keep,

  signoutRedirect: forget,

  /** Called when a session turns out to have run out. */
  changeRedirectUri(handler: () => void) {
    redirect = handler
  },

  getTenantID: () => session?.TenantID,
  getReportDomain: () => session?.ReportDomain ?? '',
  getOptions: () => ({ ...options, authority: options.isAppTest ? options.authorityTest : options.authority }),
}
