import { outside } from '@/app/addresses'
import type { ChatUser } from '@/records/chat'
import type { ErrorReply } from '@/records/reply'
import { apiService } from './api/api.service'
import { Failure } from './api/failure'
import { alreadyTold, dialogService } from './dialogs/dialog.service'
import { goBack, top } from './navigation'
import { loginService } from './session/login.service'
import { session } from './session/session'
import { holdsEntries } from './unsent'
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
    if (!account) throw new Failure()
    loginService.setWeavyUserInfo(account.user, account.token)
  }
  return session.weavyUserInfo!.access_token
}

/**
 * Asks the chat service; with `data` it posts. If the service refuses to be read, since it no longer takes the token for
 * instance, the user is told and the chat closes, but not over a message that he has typed.
 */
export async function askChat<Reply>(path: string, data?: object): Promise<Reply | undefined> {
  const visit = top.value
  try {
    return await apiService.callExternal<Reply>({
      url: Endpoint + path,
      type: data ? 'POST' : 'GET',
      data,
      token: await token(),
    })
  } catch (error) {
    if (data || (error as ErrorReply).Reload || top.value !== visit || holdsEntries()) throw error
    await dialogService.alertErr(error, true)
    if (top.value === visit) goBack()
    throw alreadyTold
  }
}
