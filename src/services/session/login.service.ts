import type { ChatUser } from '@/records/chat'
import type { RightsReply } from '@/records/user'
import { cookiesService } from '../storage/cookies.service'
import { rightsOf } from './rights'
import { emptySession, session, userSettings, type UserInfo } from './session'
import { mgr, type AuthData } from './sign-in-client'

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
const accounts = () => cookiesService.get<AccountRecord[]>(group, 'LoggedAccounts')
const keepAccounts = (list: AccountRecord[]) => cookiesService.put(group, 'LoggedAccounts', list)
const others = (list: AccountRecord[], email: string) => list.filter(account => account.Email !== email)

export const loginService = {
  userInfo: session.userInfo,

  /** The remembered accounts, the last one signed in first. */
  accounts: () => accounts() ?? [],

  /** Applies the server's record of the user, or a remembered account's. */
  setInfo(reply: RightsReply) {
    const tenant = mgr.getUser(true)?.DomainName ?? ''
    const user = session.userInfo
    // What has arrived before the first record of a user is this user's.
    if (session.tenant !== tenant || (user.Email && user.Email !== reply.Email)) emptySession(tenant)
    const settings = reply.SYSSetting
    if (settings) for (const name of userSettings) Object.assign(user, { [name]: settings[name] })
    Object.assign(user, reply, {
      FullName: `${reply.LastName ?? ''} ${reply.FirstName ?? ''}`,
      avatar: reply.Image ?? '',
      isHasAvatar: !!reply.Image,
      IsRWQVixta: !!reply.IsRWQVixta,
      IsBamquet: !!reply.IsBamquet,
      ...rightsOf(reply.ListFunction ?? []),
    })
  },

  /** Puts the signed-in account first in the remembered list, with what it has stored on this phone. */
  setAccountInfo() {
    const user = { ...session.userInfo }
    const authData = mgr.getUser()
    if (authData) {
      const rememberAccount = cookiesService.get<RememberAccount>('loginComponent', 'rememberAccount') ?? undefined
      keepAccounts([{ ...user, rememberAccount, authData }, ...others(accounts() ?? [], user.Email)])
    }
    // Without the list and the other snapshots: a snapshot must not hold earlier ones.
    const own = Object.entries(cookiesService.getAll()).filter(([name]) => !name.startsWith(group))
    cookiesService.put(group, `AccountCookies_${user.Email}`, Object.fromEntries(own))
  },

  /** Makes a remembered account the current one: its record, its stored values and its session. */
  switchAccount(email: string) {
    const account = accounts()?.find(({ Email }) => Email === email)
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
    if (list) keepAccounts(others(list, Email))
    if (Email) cookiesService.remove(group, `AccountCookies_${Email}`)
  },
}
