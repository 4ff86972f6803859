import { watch } from 'vue'
import { dialogService } from '../dialogs/dialog.service'
import { layers, type asker, type OpenLayer } from '../dialogs/layers'
import { underOverlay, unseen } from '../dialogs/loading.service'
import { drawn, type Visit } from '../navigation'
import { session } from '../session/session'
import { holdsEntries, isReadSince, pause, readScreen, renewScreen } from '../unsent'
import { hasValue } from '../values'
import { attempt } from './read'

/**
 * The answer of a search: what the lost post has made, null if it has not arrived, "unclear" if nobody can tell.
 * Undefined: the record could not be read, and the user has been told.
 */
export type Found<Reply extends object = object> = Reply | 'unclear' | null | undefined

/**
 * For a step without entries that must not reach the server twice, even on a bad line: after a lost answer the screen's
 * records are read again, and its body is made from them.
 */
export interface Step {
  /** What the post is about, one subject or several. Posts about the same subject wait for each other. */
  subject: string | string[]
  /**
   * Further subjects that this post settles, as one about all orders does for each order. A later post about such a
   * subject checks this one first. This post does not check earlier ones about them.
   */
  covers?: string[]
}

/** For a post with entries that must not reach the server twice. */
export interface Once<Reply extends object = object, Sent = unknown> extends Step {
  /** The user's entries. Leave out times and positions, which differ with each try. */
  sent?: Sent
  /**
   * Called if the answer was lost, to look for the result of this very post: `trips/made.ts` makes such searches.
   * `lost` is a copy of `sent` as it went out.
   */
  find(lost: Sent): Promise<Found<Reply>>
  /**
   * Sends the user's later changes to the record that `find` has found. This request may be sent twice. If there is no
   * such function, the user is told that his first version is stored.
   */
  amend?(made: Reply, now: Sent): Promise<Reply | undefined>
  /**
   * For entries that the screen itself lists once they are stored, as a chat does: whether they still stand in their
   * field. If not, the next entry is a new one, and nobody has to be told about this one.
   */
  stands?(): boolean
  /** What the user is told if the post turns out to have arrived when its form has closed, in place of the usual text. */
  stored?: string
}

export type OnceOrStep<Reply extends object = object> = Step & Partial<Once<Reply>>

/** Where entries stand: a popup, or a screen. */
type Form = OpenLayer | Visit

/** A post whose answer has not arrived yet, was lost, or came after the user had opened another screen. */
interface Post extends Pick<OnceOrStep, 'sent' | 'find' | 'stands' | 'stored'> {
  /** What follows once the server has accepted: also if that turns out later. */
  accepted?: (made: object, isAsSent: boolean) => unknown
  /** The keys in `posts`, one for each subject, and those of `covers`. */
  keys: string[]
  covered: string[]
  /** Undefined: the entries were a popup's answer, and it had closed before they went out. */
  form?: Form
  answer: Promise<unknown>
  isLost?: boolean
  /** When the answer was lost, or came too late. */
  endedAt?: number
  /** What the post has made. `isFound`: it comes from `find`, not from the post's own answer. */
  made?: object
  isFound?: boolean
  /** `amend` has been called, so the server may have a later version than `sent`. */
  isAmended?: boolean
}

/** The posts whose outcome the user may not know. */
const posts = new Map<string, Post>()
export const forgetPosts = () => posts.clear()
const keyOf = (subject: string) => `${session.tenant} ${session.email} ${subject}`
const keysOf = (subject: Once['subject']) => [subject].flat().map(keyOf)
const isKnown = (post: Post) => post.keys.some(key => posts.get(key) === post)
function forget(post: Post, keys = post.keys) {
  for (const key of keys) if (posts.get(key) === post) posts.delete(key)
  if (!isKnown(post)) for (const key of post.covered) if (posts.get(key) === post) posts.delete(key)
}

/** Whether a post about the subject is under way, or its answer was lost. */
export const isInDoubt = (subject: Once['subject']) => keysOf(subject).some(key => posts.has(key))

/** Tells the user that the server has stored his first version, without his later changes. */
export const tellStored = (text = 'Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.') =>
  dialogService.tell(text)
const tellUnclear = () =>
  dialogService.tell('Không rõ nội dung gửi lần trước đã được lưu hay chưa. Vui lòng kiểm tra lại.')

type Asker = ReturnType<typeof asker>

function formOf({ popup, visit }: Asker): Form | undefined {
  const completed = popup?.completes ? layers.findLast(({ busy, completes }) => busy && !completes) : undefined
  const onTop = () => layers.findLast(({ kind, notice }) => kind === 'popup' && !notice)
  return completed ?? popup ?? onTop() ?? (holdsEntries() ? visit : undefined)
}

/** A form whose user has to sign in again waits for him, and is still open. */
const isOpen = ({ form }: Post) => !!form && ('close' in form ? !form.isClosed : drawn.value.includes(form))

const ask = (post: Post) => post.find!(post.sent)
const hasEntries = ({ sent, find }: Pick<Post, 'sent' | 'find'>) => !!find && hasValue(sent)

/** What is known of earlier posts when a new one is made. */
export interface Earlier {
  /** The subjects that an earlier post has settled: this one is about the others. */
  settled: string[]
  /** The answer to the same step was lost, so it may be done. The screen's records have been read since. */
  isAgain: boolean
}
export const nothingEarlier: Earlier = { settled: [], isAgain: false }

/** `reply`: the earlier post was this one, and has arrived. Undefined: the flow ends here, and the user knows why. */
type Outcome<Reply> = { reply?: Reply; isAsWanted?: boolean }

/** Finds out what became of earlier posts about the same subjects. `makesRest`: the new one can leave some of them out. */
export async function earlierPost<Reply extends object>(
  once: OnceOrStep<Reply>,
  asking: Asker,
  makesRest: boolean,
): Promise<Earlier | Outcome<Reply>> {
  const subjects = [once.subject].flat()
  const settled: string[] = []
  let isAgain = false
  const held = subjects.map(subject => posts.get(keyOf(subject)))
  for (const post of new Set(held)) {
    const result = post ? await outcomeOf(post, once, asking) : 'post'
    if (result === 'again') isAgain = true
    else if (result !== 'post') {
      settled.push(...subjects.filter((_, i) => held[i] === post))
      if (!result.reply || !makesRest || settled.length === subjects.length) return result
    }
  }
  return { settled, isAgain }
}

/** Ends the doubt and the user's flow: he looks at the record, and his next tap posts. */
async function end(post: Post, tell: () => Promise<unknown>) {
  forget(post)
  await tell()
  void renewScreen()
  return { reply: undefined }
}

async function outcomeOf<Reply extends object>(
  post: Post,
  { subject, sent, amend }: OnceOrStep<Reply>,
  asking: Asker,
): Promise<'post' | 'again' | Outcome<Reply>> {
  await underOverlay(post.answer)
  const isStep = !hasEntries(post)
  // The user has seen for himself what became of it, or it was refused.
  const isSeen = post.stands ? !post.stands() : post.endedAt && (isStep || !post.isLost) && isReadSince(post.endedAt)
  if (isSeen) forget(post)
  if (isSeen || !(post.isLost || post.made)) return 'post'
  if (!post.find) {
    // A screen that can only be built anew shows the truth by itself: the user goes on from there.
    if (!(await attempt(readScreen())) || asking.hasLeft()) return { reply: undefined }
    forget(post)
    return 'again'
  }
  const isSecondTry = isStep || (isOpen(post) && post.form === formOf(asking))
  // Only a search answers the record that can be amended.
  if (post.isLost || (isSecondTry && amend && !post.isFound)) {
    const found = await attempt(ask(post))
    if (found === null) {
      forget(post)
      return 'post'
    }
    // The search in the background may have ended the doubt meanwhile: then it has told the user.
    if (!found || (post.isLost && !isKnown(post))) return { reply: undefined }
    if (found === 'unclear') return end(post, tellUnclear)
    Object.assign(post, { made: found, isFound: true, isLost: false })
  }
  const made = post.made as Reply
  if (!isSecondTry) {
    if (post.isFound) post.accepted?.(made, false)
    return end(post, () => tellStored(post.stored))
  }
  const isSame = !post.isAmended && JSON.stringify(post.sent) === JSON.stringify(sent)
  if (isSame || !amend) {
    forget(post, keysOf(subject))
    if (!isSame) await tellStored()
    return { reply: made, isAsWanted: isSame }
  }
  post.isAmended = true
  const amended = await amend(made, sent)
  if (amended) forget(post)
  return { reply: amended, isAsWanted: true }
}

/** Remembers a post until its user knows the outcome. */
export function remember(
  { subject, covers = [], sent, find, stands, stored }: OnceOrStep,
  asking: Asker,
  accepted?: Post['accepted'],
) {
  let answered = () => {}
  const post: Post = {
    keys: keysOf(subject),
    covered: keysOf(covers),
    // The user goes on typing in the record that he has sent.
    sent: sent === undefined ? sent : JSON.parse(JSON.stringify(sent)),
    find,
    stands,
    stored,
    accepted,
    form: formOf(asking),
    answer: new Promise<void>(resolve => (answered = resolve)),
  }
  for (const key of [...post.keys, ...post.covered]) posts.set(key, post)
  function conclude(outcome: Partial<Post>) {
    Object.assign(post, outcome, { endedAt: Date.now() })
    if (!post.isLost && !(post.made && asking.hasLeft())) forget(post)
    answered()
    if (post.isLost && hasEntries(post) && !stands) void settleWhenClosed(post)
  }
  return {
    accepted: (made: object) => conclude({ made }),
    refused: () => conclude({}),
    lost: () => conclude({ isLost: true }),
  }
}

/** Once the form of a lost post has closed, the user is told if the post has arrived. His next entry is a new one. */
async function settleWhenClosed(post: Post) {
  if (isOpen(post)) await new Promise(resolve => watch(() => isOpen(post), resolve, { once: true, flush: 'sync' }))
  for (let wait = 1000; isKnown(post); wait = Math.min(wait * 2, 30_000)) {
    const isHis = post.keys[0].startsWith(keyOf(''))
    const found = post.made ?? (isHis ? await unseen(() => ask(post)).catch(() => undefined) : undefined)
    if (found === undefined) await pause(wait)
    else if (isKnown(post)) {
      forget(post)
      if (found && found !== 'unclear') post.accepted?.(found, false)
      if (found) await (found === 'unclear' ? tellUnclear() : tellStored(post.stored))
    }
  }
}
