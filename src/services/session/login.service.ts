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
  /** The user name without the site's name before it. Set after a change of site. */
  BaseUserName?: string
}

/** An account to which the user can switch without signing in. */
export type AccountRecord = UserInfo & { rememberAccount?: RememberAccount; authData: AuthData }

const group = 'MultiAccount'
const list = 'LoggedAccounts'
/** Where the list is kept while it can't be decrypted, because the phone did not give its key in this run. */
const setAside = 'LoggedAccounts~'
const read = (key: string) => cookiesService.get<AccountRecord[]>(group, key)
const accounts = () => distinctByField([...(read(list) ?? []), ...(read(setAside) ?? [])], 'Email')

function keepAccounts(kept: AccountRecord[]) {
  if (read(setAside)) cookiesService.remove(group, setAside)
  if (!read(list)) cookiesService.move(group, list, setAside)
  cookiesService.put(group, list, kept)
}
const others = (list: AccountRecord[], email: string) => list.filter(account => account.Email !== email)

/** The server leaves out empty lists. */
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
    // Without an e-mail address yet, the session's values belong to this user: his record is the first to arrive.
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

  /** Puts the signed-in account first in the remembered list, and keeps a copy of its stored values. */
  setAccountInfo() {
    const user = { ...session.userInfo }
    const authData = mgr.getUser()
    if (authData) {
      const rememberAccount = cookiesService.get<RememberAccount>('loginComponent', 'rememberAccount') ?? undefined
      keepAccounts([{ ...user, rememberAccount, authData }, ...others(accounts(), user.Email)])
    }
    // Leaves out the group with the list and the other accounts' copies: a copy must not hold earlier copies.
    const ownEntries = Object.entries(cookiesService.getAll()).filter(([name]) => !name.startsWith(group))
    cookiesService.put(group, `AccountCookies_${user.Email}`, Object.fromEntries(ownEntries))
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
