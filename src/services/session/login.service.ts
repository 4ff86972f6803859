import type { ChatUser } from '@/records/chat'
import type { RightsReply } from '@/records/user'
import { cookiesService } from '../storage/cookies.service'
import { rightsOf } from './rights'
import { emptySession, nameUser, session, userSettings, type UserInfo } from './session'
import { mgr, type AuthData } from './sign-in-client'
import { distinctByField } from '../values'

/** The sign-in that the phone remembers. */
export interface RememberAccount {
  UserName: string
  Password: string
  Domain: string
  /** The name without the tenant site's, after a change of site. */
  BaseUserName?: string
}

/** An account that can be taken up again without signing in. */
export type AccountRecord = UserInfo & { rememberAccount?: RememberAccount; authData: AuthData }

const group = 'MultiAccount'
const list = 'LoggedAccounts'
/** The list's values from before a run in which the phone did not give the key for them. */
const before = 'LoggedAccounts~'
const held = (key: string) => cookiesService.get<AccountRecord[]>(group, key)
const accounts = () => distinctByField([...(held(list) ?? []), ...(held(before) ?? [])], 'Email')

function keepAccounts(kept: AccountRecord[]) {
  if (held(before)) cookiesService.remove(group, before)
  if (!held(list)) cookiesService.move(group, list, before)
  cookiesService.put(group, list, kept)
}
const others = (list: AccountRecord[], email: string) => list.filter(account => account.Email !== email)

/** A list that the server leaves out is empty. */
const listOf = <Entry>(list?: Entry[] | null) => list ?? []

export const loginService = {
  userInfo: session.userInfo,

  /** The remembered accounts, the last one signed in first. */
  accounts,

  /** Applies the server's record of the user, or a remembered account's. */
  setInfo(reply: RightsReply) {
    const auth = mgr.getUser(true)
    const { DomainName: tenant = '' } = auth ?? {}
    const { Email } = reply
    const user = session.userInfo
    // Values that arrive before the first record of a user belong to this user.
    if (session.tenant !== tenant || (session.email && session.email !== Email)) emptySession(tenant)
    if (!session.email) nameUser(Email)
    if (auth && auth.Email !== Email) mgr.setUserAuthData(Object.assign(auth, { Email }))
    const ListFunction = listOf(reply.ListFunction).map(entry => ({ ...entry, ListAction: listOf(entry.ListAction) }))
    const settings = reply.SYSSetting
    if (settings) for (const name of userSettings) Object.assign(user, { [name]: settings[name] })
    Object.assign(user, reply, {
      FullName: `${reply.LastName ?? ''} ${reply.FirstName ?? ''}`,
      avatar: reply.Image ?? '',
      isHasAvatar: !!reply.Image,
      IsRWQVixta: !!reply.IsRWQVixta,
      IsBamquet: !!reply.IsBamquet,
      ListFunction,
      ...rightsOf(ListFunction),
    })
  },

  /** Puts the signed-in account first in the remembered list, with its stored values. */
  setAccountInfo() {
    const user = { ...session.userInfo }
    const authData = mgr.getUser()
    if (authData) {
      const rememberAccount = cookiesService.get<RememberAccount>('loginComponent', 'rememberAccount') ?? undefined
      keepAccounts([{ ...user, rememberAccount, authData }, ...others(accounts(), user.Email)])
    }
    // Without the list and the other snapshots: a snapshot must not hold earlier ones.
    const own = Object.entries(cookiesService.getAll()).filter(([name]) => !name.startsWith(group))
    cookiesService.put(group, `AccountCookies_${user.Email}`, Object.fromEntries(own))
  },

  /** Makes a remembered account the current one: its record, its stored values and its session. */
  switchAccount(email: string) {
    const account = accounts().find(({ Email }) => Email === email)
    if (!account) return
    const { rememberAccount, authData, ...user } = account
    mgr.setUserAuthData(authData)
    loginService.setInfo(user)
    const snapshot = cookiesService.get<Record<string, unknown>>(group, `AccountCookies_${email}`)
    for (const [name, value] of Object.entries(snapshot ?? {})) cookiesService.setRaw(name, value)
    cookiesService.put('loginComponent', 'rememberAccount', rememberAccount)
  },

  setWeavyUserInfo: (user: ChatUser, access_token: string) => void (session.weavyUserInfo = { ...user, access_token }),

  removeAccount({ Email }: { Email: string }) {
    const list = accounts()
    if (list.length) keepAccounts(others(list, Email))
    if (Email) cookiesService.remove(group, `AccountCookies_${Email}`)
  },
}
