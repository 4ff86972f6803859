import { outside } from '@/app/addresses'
import type { ChatUser } from '@/records/chat'
import { apiService } from './api/api.service'
import { Failure } from './api/failure'
import { loginService } from './session/login.service'
import { session } from './session/session'
import { hasValue } from './values'

const { Endpoint, APIKey } = apiService.url.Weavy

/** Asks the hosted chat service for the one user whom all users of the app share there. Undefined: it knows none. */
export async function findChatUser(): Promise<{ user: ChatUser; token: string } | undefined> {
  const grant = await apiService.callExternal<{ access_token?: string } | undefined>({
    url: `${Endpoint}api/users/${outside.chatUser}/tokens`,
    data: { expires_in: 3_456_000 },
    token: APIKey,
  })
  if (!grant?.access_token) return undefined
  const user = await apiService.callExternal<ChatUser | undefined>({
    url: `${Endpoint}api/user`,
    type: 'GET',
    token: grant.access_token,
  })
  return user && hasValue(user) ? { user, token: grant.access_token } : undefined
}

/** The chat user's token. The menu has stored it, unless the screen was opened before a new sign-in and kept since. */
async function token(): Promise<string> {
  if (!session.weavyUserInfo) {
    const account = await findChatUser()
    // Without a token the service would answer 401, which counts as an expired session.
    if (!account) throw new Failure()
    loginService.setWeavyUserInfo(account.user, account.token)
  }
  return session.weavyUserInfo!.access_token
}

/** Asks the chat service; with `data` it posts. */
export const askChat = async <Reply>(path: string, data?: object): Promise<Reply | undefined> =>
  apiService.callExternal({ url: Endpoint + path, type: data ? 'POST' : 'GET', data, token: await token() })
