import { outside } from '@/app/addresses'
import type { ChatUser } from '@/records/chat'
import { apiService } from './api/api.service'
import { Failure } from './api/failure'
import { loginService } from './session/login.service'
import { session } from './session/session'
import { hasValue } from './values'

const { Endpoint, APIKey } = apiService.url.Weavy

/** The app is one user of the hosted chat service. Undefined: the service does not know it. */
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

/** The menu has found the user; a screen that was there before a new sign-in finds him anew. */
async function token(): Promise<string> {
  if (!session.weavyUserInfo) {
    const known = await findChatUser()
    // Without a name the service would be taken for one that no longer knows the session.
    if (!known) throw new Failure()
    loginService.setWeavyUserInfo(known.user, known.token)
  }
  return session.weavyUserInfo!.access_token
}

/** Asks the chat service; with `data` it posts. */
export const askChat = async <Reply>(path: string, data?: object): Promise<Reply | undefined> =>
  apiService.callExternal({ url: Endpoint + path, type: data ? 'POST' : 'GET', data, token: await token() })
