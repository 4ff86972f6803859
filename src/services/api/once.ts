import { dialogService } from '../dialogs/dialog.service'
import type { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { session } from '../session/session'

/** For a post that must not reach the server twice, even on a bad line. */
export interface Once<Reply extends object = object, Sent = unknown> {
  /** The subject, one or several: posts with the same subject wait for each other. */
  subject: string | string[]
  /**
   * Subjects that this post settles as well, as "all orders" settles each order: a post about one of those looks for
   * this one first, but not the reverse.
   */
  covers?: string[]
  /** The user's own entries, without times and positions, which differ with each try. */
  sent: Sent
  /**
   * Looks for the result of this very post, should its answer be lost. To tell it from older records, remember what was
   * there before. The post went out `at`, in milliseconds since 1970. Null: it has not arrived. Undefined: nobody can
   * tell, and the user knows.
   */
  find(lost: Sent, at: number): Promise<Reply | null | undefined>
  /**
   * Sends the changes that the user has made since, to the record that `find` has found. It may go out twice. Without
   * it the user is told that his first version is stored.
   */
  amend?(made: Reply, now: Sent): Promise<Reply | undefined>
}

/** A post whose answer has not come, was lost, or came after its user had opened another screen. */
interface Post {
  /** All that it is known by. */
  keys: string[]
  sent: unknown
  sentAt: number
  find: (lost: unknown, at: number) => Promise<object | null | undefined>
  answer: Promise<unknown>
  /**
   * The result on the server, and the first moment at which the user could see it. `isFound`: it comes from `find`, not
   * from the post's own answer.
   */
  made?: { reply: object; at: number; isFound?: boolean }
  lostAt?: number
  /** The server may have a later version than `sent`. */
  isAmended?: boolean
}

/** They outlive the form and the screen; after a restart nobody remembers them. */
const posts = new Map<string, Post>()
const keyOf = (subject: string) => `${session.tenant} ${session.email} ${subject}`
const keysOf = (subject: Once['subject']) => [subject].flat().map(keyOf)

/** The screen has loaded the server's records as of `since`: the user sees whether his earlier post has arrived. */
export function noDoubt(subject: string, since = Date.now()) {
  const post = posts.get(keyOf(subject))
  // One that is still under way may reach the server later.
  if ((post?.lostAt ?? post?.made?.at ?? Infinity) <= since) posts.delete(keyOf(subject))
}

/** A post about it is under way, or its answer was lost. */
export const isInDoubt = (subject: Once['subject']) => keysOf(subject).some(key => posts.has(key))

/** The server has the first version, without the user's later changes. */
export const tellStored = () => dialogService.tell('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')

/** When a user closes a form after a lost answer, he is told if the post has arrived. His next entry is a new one. */
export async function settleDoubt(subject: string) {
  const post = posts.get(keyOf(subject))
  await post?.answer
  // Any other answer has told him.
  if (!post?.lostAt && !post?.made?.isFound) return
  const found = post.made ?? (await post.find(post.sent, post.sentAt))
  if (found !== undefined) forget(post)
  if (found) await tellStored()
}

const forget = (post: Post, keys = post.keys) =>
  keys.filter(key => posts.get(key) === post).forEach(key => posts.delete(key))

type Asker = ReturnType<typeof asker>

/**
 * The outcome of an earlier post about the same subject. "post": it has not arrived, or its user is no longer waiting
 * for it, so send. `reply`: it has arrived, and counts as done. Neither: the flow ends here.
 */
export const earlierPost = <Reply extends object>(once: Once<Reply>, { openedAt }: Asker) =>
  isInDoubt(once.subject) ? outcome(once, openedAt) : 'post'

type Outcome<Reply> = Promise<'post' | { reply?: Reply; isAsWanted?: boolean }>

async function outcome<Reply extends object>(once: Once<Reply>, openedAt: number): Outcome<Reply> {
  for (const key of keysOf(once.subject)) {
    const post = posts.get(key)
    const came = post ? await outcomeOf(post, once, openedAt) : 'post'
    if (came !== 'post') return came
  }
  return 'post'
}

async function outcomeOf<Reply extends object>(
  post: Post,
  { subject, sent, amend }: Once<Reply>,
  openedAt: number,
): Outcome<Reply> {
  const clear = () => forget(post, keysOf(subject))
  await underOverlay(post.answer)
  async function look() {
    const found = await post.find(post.sent, post.sentAt)
    if (found === undefined) return false
    post.lostAt = undefined
    post.made = found ? { reply: found, at: Date.now(), isFound: true } : undefined
    return true
  }
  if (post.lostAt && !(await look())) return {}
  if (!post.made || openedAt > post.made.at) {
    forget(post)
    return 'post'
  }
  const isSame = !post.isAmended && JSON.stringify(post.sent) === JSON.stringify(sent)
  if (isSame || !amend) {
    clear()
    if (!isSame) await tellStored()
    return { reply: post.made.reply as Reply, isAsWanted: isSame }
  }
  if (!post.made.isFound && !(await look())) return {}
  if (!post.made) {
    forget(post)
    return 'post'
  }
  post.isAmended = true
  const amended = await amend(post.made.reply as Reply, sent)
  if (amended) clear()
  return { reply: amended, isAsWanted: true }
}

/** Remembers a post until its user knows the outcome. */
export function remember({ subject, covers = [], sent, find }: Omit<Once, 'amend'>, { hasLeft }: Asker) {
  const keys = [...keysOf(subject), ...covers.map(keyOf)]
  let answered = () => {}
  const post: Post = {
    keys,
    sent,
    sentAt: Date.now(),
    find,
    answer: new Promise<void>(resolve => (answered = resolve)),
  }
  keys.forEach(key => posts.set(key, post))
  function end(outcome: Partial<Post>) {
    Object.assign(post, outcome)
    if (!post.lostAt && !(post.made && hasLeft())) forget(post)
    answered()
  }
  return {
    accepted: (reply: object) => end({ made: { reply, at: Date.now() } }),
    refused: () => end({}),
    lost: () => end({ lostAt: Date.now() }),
  }
}
