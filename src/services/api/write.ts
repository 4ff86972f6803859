import type { ErrorReply, ServerReply } from '@/records/reply'
import { apiService } from './api.service'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { loading } from '../dialogs/toast'
import { ageRecords, renewScreen } from '../unsent'
import { warningToUpdateApp } from '../dialogs/update-notice'
import { top } from '../navigation'
import { session } from '../session/session'
import { earlierPost, isInDoubt, nothingEarlier, remember, type Earlier, type Once, type OnceOrStep } from './once'
import { refuse, type RefusalLook } from './refuse'

export interface WriteOptions<Reply extends ServerReply = ServerReply, About = Once<Reply>> {
  /** The toast that shows after a success. */
  done?: string
  /**
   * How the user learns of a refusal. With "caller" the caller gets the reply and handles it, for a check whose refusal
   * is a question. A function tells the user in its own way.
   */
  refusal?: RefusalLook | 'caller' | ((error: string, reply: ServerReply) => unknown)
  /** Tells of a failed request in its own way. If it throws, the caller gets the error. */
  failed?: (error: unknown) => unknown
  /** Refusals that steer the caller's flow: replies with these codes are handed back. */
  codes?: string[]
  /** Any other `ErrorCode` counts as a refusal too, even if `Error` is empty. */
  codeRefuses?: boolean
  /** The field in which the operation gives the reason of a refusal, if not `Error`. */
  reasonIn?: 'ErrorMessage' | 'OfferNoteError'
  /**
   * Runs after the server has accepted, even if the user has opened another screen. `isAsSent` is false if the server
   * holds an earlier version of the entries (see `once`); the user has been told.
   */
  accepted?: (reply: Reply, isAsSent: boolean) => unknown
  /** Hands the answer back even if the user has opened another screen. */
  anywhere?: boolean
  /** Without the overlay. */
  quiet?: boolean
  /** The post only asks whether something may be done: whoever has left needs no answer. */
  reads?: boolean
  isAccessTemp?: boolean
  /** Sends the data to another service, in place of the tenant server. */
  by?: (url: string, data: object) => Promise<Reply | undefined>
  /** For a post that must not reach the server twice. */
  once?: About
}

/**
 * Makes the body of a post from the newest records, just before it goes out. Undefined: there is nothing to post, and
 * the user knows why. `settled`: subjects of `once` that an earlier post has settled. `isAgain`: this may be the second
 * try of a step that has arrived, so it is no news to the user if the records show it.
 */
export type Making = (earlier: Earlier) => object | undefined | Promise<object | undefined>

/** Puts the fields of a post into its body, also where they are made only then. */
export const wrapped = (fields: object | Making, wrap: (fields: object) => object): object | Making =>
  typeof fields === 'function'
    ? async earlier => {
        const made = await (fields as Making)(earlier)
        return made && wrap(made)
      }
    : wrap(fields)

/** For a step that goes out again after a lost answer only if the records, which have been read since, don't show it. */
export const unless =
  (isDone: () => unknown, body: object | Making): Making =>
  earlier => {
    if (earlier.isAgain && isDone()) return undefined
    return typeof body === 'function' ? (body as Making)(earlier) : body
  }

/** The options of a post whose body is made just before it goes out: only such a post can be a step. */
export type StepOptions<Reply extends ServerReply = ServerReply> = WriteOptions<Reply, OnceOrStep<Reply>>

/** `Made` or `Ready`, as the body is; either where a helper passes on both. */
export type ByBody<Body, Made, Ready> = Body extends (...earlier: never) => unknown ? Made : Ready

/**
 * Sends a write to the server. Undefined: the server refused or did not answer and the user has been told, or he has
 * opened another screen meanwhile; the caller's flow ends there, and everything typed stays. An empty answer is {}.
 */
export async function write<Reply extends ServerReply, Body extends object | Making = object | Making>(
  url: string,
  data: Body,
  options?: ByBody<Body, StepOptions<Reply>, WriteOptions<Reply>>,
): Promise<Reply | undefined> {
  const how = (options ?? {}) as StepOptions<Reply>
  const asking = asker()
  // The rows kept for the trip lists are out of date: a write may move a trip from one list to another.
  session.tripRows = {}
  const isMade = typeof data === 'function'
  if (import.meta.env.DEV && how.once && (how.once.find ? how.once.sent === undefined : !isMade))
    throw new Error(`${String(how.once.subject)}: a search needs what was \`sent\`, a step a body that is made then`)
  const earlier = how.once && isInDoubt(how.once.subject) ? await earlierPost(how.once, asking, isMade) : nothingEarlier
  if ('reply' in earlier) return earlier.reply && conclude(earlier.reply, how, asking.hasLeft(), earlier.isAsWanted)
  const { isAgain } = earlier as Earlier
  // Known before its body is made: another tap on the same waits for it.
  const post = how.once && remember(how.once as Once, asking, how.accepted as never)
  let body: object | undefined
  try {
    body = isMade ? await data(earlier as Earlier) : data
  } catch (error) {
    // Nothing has gone out. Whether an earlier try of the same step has arrived is still open.
    post?.[isAgain ? 'lost' : 'refused']()
    if (error === alreadyTold) return undefined
    throw error
  }
  if (!body) {
    post?.refused()
    // What the popup asks may be done by now.
    if (isAgain) asking.popup?.close()
    return undefined
  }
  let reply: Reply
  try {
    const { isAccessTemp, reads } = how
    const answer = how.by?.(url, body) ?? apiService.call<Reply>({ url, data: body, isAccessTemp, waits: !reads })
    // Whoever has gone elsewhere while the body was made does not wait for it there.
    const isAwaited = !how.quiet && top.value === asking.visit
    reply = (await (isAwaited ? underOverlay(answer) : answer)) || ({} as Reply)
    if (how.reasonIn) reply = { ...reply, Error: reply.Error || reply[how.reasonIn] || undefined }
  } catch (error) {
    session.tripRows = {}
    const isLost = !!(error as ErrorReply | undefined)?.Reload
    post?.[isLost ? 'lost' : 'refused']()
    if (error === alreadyTold || (how.reads && asking.hasLeft())) return undefined
    if (how.failed) await how.failed(error)
    else void dialogService.alertErr(error, true)
    // The server may have done its work although the answer was lost.
    if (isLost) void renewScreen()
    return undefined
  }
  if (whyRefused(reply, how)) post?.refused()
  else post?.accepted(reply)
  return conclude(reply, how, asking.hasLeft())
}

function conclude<Reply extends ServerReply>(reply: Reply, how: StepOptions<Reply>, hasLeft: boolean, isAsSent = true) {
  const { refusal = 'alert', codes = [] } = how
  const goesOn = how.anywhere || !hasLeft
  const why = whyRefused(reply, how)
  if (!why) {
    // Once more: a list that was read during the write holds the old state.
    session.tripRows = {}
    ageRecords()
    how.accepted?.(reply, isAsSent)
    if (how.done && isAsSent) loading.show({ template: how.done })
    if (goesOn) return reply
    // The user has opened another screen, which may have loaded its records before the write took effect.
    void renewScreen()
    return undefined
  }
  const isCallers = refusal === 'caller' || codes.includes(reply.ErrorCode ?? '')
  if (reply.ErrorCode === 'AppExpire') warningToUpdateApp()
  else if (isCallers && goesOn) return reply
  // Whoever has left reads what the caller would have asked him about.
  else if (!(how.reads && hasLeft) && !(how.quiet && isCallers)) void tell(why, reply, isCallers ? 'alert' : refusal)
  return undefined
}

/** The text, or else the code, with which the server has refused. */
function whyRefused(
  { Error, ErrorCode }: ServerReply,
  { codes = [], codeRefuses }: Pick<WriteOptions, 'codes' | 'codeRefuses'>,
) {
  const isCodeEnough = codeRefuses || ErrorCode === 'AppExpire' || codes.includes(ErrorCode ?? '')
  return Error || (isCodeEnough && ErrorCode)
}

/** Shows the refusal, then loads the screen's records again: somebody else may have changed them. */
async function tell(error: string, reply: ServerReply, refusal: Exclude<WriteOptions['refusal'], 'caller'>) {
  const visit = top.value
  await (typeof refusal === 'function' ? refusal(error, reply) : refuse(error, refusal))
  if (top.value === visit) void renewScreen()
}
