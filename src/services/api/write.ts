import type { ErrorReply, ServerReply } from '@/records/reply'
import { apiService } from './api.service'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { loading } from '../dialogs/toast'
import { renewScreen } from '../unsent'
import { warningToUpdateApp } from '../dialogs/update-notice'
import { top } from '../navigation'
import { session } from '../session/session'
import { earlierPost, remember, type Once } from './once'
import { refuse, type RefusalLook } from './refuse'

export interface WriteOptions<Reply extends ServerReply = ServerReply> {
  /** The toast of a success. */
  done?: string
  /**
   * Who tells of a refusal. "caller" gets the reply, for a check whose refusal is a question. A function tells the user
   * in its own way.
   */
  refusal?: RefusalLook | 'caller' | ((error: string, reply: ServerReply) => unknown)
  /** Tells of a failed request in its own way. If it throws, the caller gets the error. */
  failed?: (error: unknown) => unknown
  /** Codes that steer the caller's flow: their replies are handed back, refusal or not. */
  codes?: string[]
  /** Any other code refuses too, also where the server gives no reason. */
  codeRefuses?: boolean
  /** Where the operation gives its reason, if not in `Error`. */
  reasonIn?: 'ErrorMessage' | 'OfferNoteError'
  /**
   * Follows the server's acceptance, also when the user has opened another screen. Not `isAsSent`: the server holds an
   * earlier version, see `once`, and the user knows.
   */
  accepted?: (reply: Reply, isAsSent: boolean) => unknown
  /** Belongs to no screen: the answer is handed back wherever the user is. */
  anywhere?: boolean
  /** Without the overlay. */
  quiet?: boolean
  isAccessTemp?: boolean
  /** Another service takes it, not the tenant's server. */
  by?: (url: string, data: object) => Promise<Reply | undefined>
  /** It must not reach the server twice. */
  once?: Once<Reply>
}

/**
 * The one road for writes. Undefined ends the caller's flow: the server refused or did not answer and the user has been
 * told, or he has gone elsewhere meanwhile. Nothing that was typed is lost. An empty answer is {}.
 */
export async function write<Reply extends ServerReply>(
  url: string,
  data: object,
  how: WriteOptions<Reply> = {},
): Promise<Reply | undefined> {
  const asking = asker()
  // It may take a trip from one list to another.
  session.tripRows = {}
  const before = how.once ? earlierPost(how.once, asking) : 'post'
  const earlier = before === 'post' ? before : await before
  if (earlier !== 'post') {
    if (!earlier.reply) return undefined
    return conclude(earlier.reply, how, asking.hasLeft(), earlier.isAsWanted)
  }
  const post = how.once && remember(how.once, asking)
  let reply: Reply
  try {
    const answer = how.by?.(url, data) ?? apiService.call<Reply>({ url, data, isAccessTemp: how.isAccessTemp })
    reply = (await (how.quiet ? answer : underOverlay(answer))) || ({} as Reply)
    if (how.reasonIn) reply = { ...reply, Error: reply.Error || reply[how.reasonIn] || undefined }
  } catch (error) {
    const isLost = !!(error as ErrorReply | undefined)?.Reload
    post?.[isLost ? 'lost' : 'refused']()
    if (error === alreadyTold) return undefined
    if (how.failed) await how.failed(error)
    else void dialogService.alertErr(error, true)
    // The server may have taken it all the same.
    if (isLost) void renewScreen()
    return undefined
  }
  const isTaken = isAccepted(reply, how)
  if (isTaken && !reply.Error) post?.accepted(reply)
  else post?.refused()
  return isTaken ? conclude(reply, how, asking.hasLeft()) : undefined
}

function conclude<Reply extends ServerReply>(
  reply: Reply,
  how: WriteOptions<Reply>,
  hasLeft: boolean,
  isAsSent = true,
) {
  // A list that has been read meanwhile knows nothing of it.
  session.tripRows = {}
  if (!reply.Error) {
    how.accepted?.(reply, isAsSent)
    if (how.done && isAsSent) loading.show({ template: how.done })
  }
  if (how.anywhere || !hasLeft) return reply
  // The screen in sight may have been drawn before the server had it.
  void renewScreen()
  return undefined
}

function isAccepted(
  reply: ServerReply,
  { codes = [], codeRefuses, refusal = 'alert' }: Pick<WriteOptions, 'codes' | 'codeRefuses' | 'refusal'>,
): boolean {
  if (reply.ErrorCode && codes.includes(reply.ErrorCode)) return true
  if (reply.ErrorCode === 'AppExpire') {
    warningToUpdateApp()
    return false
  }
  if (refusal === 'caller') return true
  const error = reply.Error || (codeRefuses && reply.ErrorCode)
  if (error) void tell(error, reply, refusal)
  return !error
}

/** Somebody else may have changed the record meanwhile: once the user has read the refusal, he sees how it stands now. */
async function tell(error: string, reply: ServerReply, refusal: Exclude<WriteOptions['refusal'], 'caller'>) {
  const visit = top.value
  await (typeof refusal === 'function' ? refusal(error, reply) : refuse(error, refusal))
  if (top.value === visit) void renewScreen()
}
