import { outside } from '@/app/addresses'
import { text } from '@/app/texts'
import type { ErrorReply } from '@/records/reply'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { Failure } from './failure'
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
  /** Whether an outdated app is told so here. */
  notice?: boolean
  /** Whether a locked account has a text of its own. */
  locked?: boolean
}

const roads: Record<'session' | 'entry' | 'files' | 'external', Road> = {
  session: { resolves: [200, 204], expired: 'expired', notice: true, locked: true },
  // The account stays among the remembered ones.
  files: { resolves: [200, 204], expired: 'noRights' },
  external: { resolves: [200, 201, 204], expired: 'expired', notice: true, locked: true },
  // The session is not in force yet: the sign-in itself tells why it fails.
  entry: { resolves: [200, 204], notice: true },
}

/**
 * Takes the answer apart: the body, or a rejection with a `Failure`. It settles in every case. Another service is
 * asked on behalf of the session in force.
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
  // A gateway's page speaks for no server of ours: the line is as good as broken.
  if (status === 0 || (status >= 500 && !message))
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

/** A page of a server in between, instead of an answer: it means nothing to a user. */
const isPage = (body: unknown) => body === undefined || (typeof body === 'string' && /^\s*</.test(body))

const whyExpired = (sender?: AuthData, message?: unknown) =>
  message === 'UserLockedByAutoInActive' && sender?.DomainName.includes('quillbert')
    ? `Tài khoản đã bị khóa do không đăng nhập trong 180 ngày, vui lòng liên hệ lại phòng SCM ở địa chỉ ${outside.supportMail}`
    : 'Phiên đăng nhập đã hết hạn hoặc tài khoản đã đăng nhập ở thiết bị khác, vui lòng đăng nhập lại!'

let telling = false

/** The session is over, or its user reads just now that it is. */
export const isSessionOver = () => telling || !mgr.getUser()

/** One alert, and only for the session that is still in force: a late answer must not end the next one. */
async function sessionExpired(sender: AuthData | undefined, end: SessionEnd, message?: unknown) {
  if (telling || !sender || mgr.getUser(true)?.HeaderKey !== sender.HeaderKey) return
  telling = true
  await dialogService.alert({ title: 'Thông báo', notice: true, message: whyExpired(sender, message) })
  telling = false
  const now = mgr.getUser(true)
  if (!now || now.HeaderKey === sender.HeaderKey) await endSession(end)
}
