import { outside } from '@/app/addresses'
import { text } from '@/app/texts'
import type { ErrorReply } from '@/records/reply'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { Failure, reasonOf } from './failure'
import type { Answer } from './request'
import { endSession, type SessionEnd } from '../session/session-end'
import { mgr, type AuthData } from '../session/sign-in-client'
import { warningToUpdateApp } from '../dialogs/update-notice'

/** How the outcome of a request is read. */
interface Road {
  /** Statuses whose body is the answer. */
  resolves: number[]
  /** How a 401 ends the session that sent the request. */
  expired?: SessionEnd
  /** Whether the answer "AppExpire" shows the notice that asks for an update. */
  notice?: boolean
  /** Whether the user of a locked account is told so, and not just that his session has expired. */
  locked?: boolean
}

const roads: Record<'session' | 'entry' | 'files' | 'external', Road> = {
  session: { resolves: [200, 204], expired: 'expired', notice: true, locked: true },
  // 'noRights': the account stays among the remembered ones.
  files: { resolves: [200, 204], expired: 'noRights' },
  // Its key is the other service's own: a 401 says nothing about the user's session.
  external: { resolves: [200, 201, 204], notice: true },
  // The session is not in force yet: the sign-in itself tells why it fails.
  entry: { resolves: [200, 204], notice: true },
}

/** Besides any 5xx, the statuses with which a gateway answers for a server that it does not reach, or protects. */
const passing = [404, 408, 429]

/**
 * Answers the body, or rejects with a `Failure`; it settles in every case. `sender` is the session that sent the
 * request, by default the one in force.
 */
export async function replyFrom<Reply>(
  answer: Promise<Answer>,
  name: keyof typeof roads,
  sender = mgr.getUser(),
): Promise<Reply> {
  const road = roads[name]
  const { status, body } = await answer
  if (road.resolves.includes(status)) return body as Reply
  const message = (body as ErrorReply | undefined)?.ErrorMessage
  // Without a reason it comes from a gateway, not from the server: it counts as a lost connection.
  const isPassing = status >= 500 || passing.includes(status)
  if (status === 0 || (isPassing && !reasonOf(body as ErrorReply | undefined)))
    throw new Failure({ ErrorMessage: text('Popup_DataError'), Reload: true })
  if (status === 401 && road.expired) {
    void sessionExpired(sender, road.expired, road.locked && message)
    throw alreadyTold
  }
  if (status === 401 && name === 'entry') throw new Failure(whyExpired(sender, message))
  if (status === 400 && road.notice && message === 'AppExpire') {
    warningToUpdateApp()
    throw alreadyTold
  }
  throw new Failure(isPage(body) ? 'Unexpected error' : (body as ErrorReply | string))
}

/** Whether a server in between has sent a page in place of an answer. Its text means nothing to a user. */
const isPage = (body: unknown) => body === undefined || (typeof body === 'string' && /^\s*</.test(body))

const whyExpired = (sender?: AuthData, message?: unknown) =>
  message === 'UserLockedByAutoInActive' && sender?.DomainName.includes('quillbert')
    ? `Tài khoản đã bị khóa do không đăng nhập trong 180 ngày, vui lòng liên hệ lại phòng SCM ở địa chỉ ${outside.supportMail}`
    : 'Phiên đăng nhập đã hết hạn hoặc tài khoản đã đăng nhập ở thiết bị khác, vui lòng đăng nhập lại!'

/** The alert that the session has expired is open. */
let isTelling = false

export const isSessionOver = () => isTelling || !mgr.getUser()

/** Shows one alert, and only if the sender's session is still in force: a late answer must not end the next session. */
async function sessionExpired(sender: AuthData | undefined, end: SessionEnd, message?: unknown) {
  if (isTelling || !sender || mgr.getUser(true)?.HeaderKey !== sender.HeaderKey) return
  isTelling = true
  await dialogService.alert({ title: 'Thông báo', notice: true, message: whyExpired(sender, message) })
  isTelling = false
  const now = mgr.getUser(true)
  if (!now || now.HeaderKey === sender.HeaderKey) await endSession(end)
}
