import { dialogService } from '../dialogs/dialog.service'
import type { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { session } from '../session/session'

/** For a post that must not reach the server twice, even on a bad line. */
export interface Once<Reply extends object = object, Sent = unknown> {
  /** What the post is about, one subject or several. Posts about the same subject wait for each other. */
  subject: string | string[]
  /**
   * Further subjects that this post settles, as one about all orders does for each order. A later post about such a
   * subject checks this one first. This post does not check earlier ones about them.
   */
  covers?: string[]
  /** The user's entries. Leave out times and positions, which differ with each try. */
  sent: Sent
  /**
   * Called if the answer was lost, to look for the result of this very post. To tell it from older records, remember
   * which ones were there before. `at` is when the post was sent, in milliseconds since 1970. Null: the post has not
   * arrived. Undefined: that could not be found out, and the user has been told.
   */
  find(lost: Sent, at: number): Promise<Reply | null | undefined>
  /**
   * Sends the user's later changes to the record that `find` has found. This request may be sent twice. If there is no
   * such function, the user is told that his first version is stored.
   */
  amend?(made: Reply, now: Sent): Promise<Reply | undefined>
}

/** A post whose answer has not arrived yet, was lost, or arrived after the user had opened another screen. */
interface Post {
  /** The keys in `posts`, one for each subject. */
  keys: string[]
  sent: unknown
  sentAt: number
  find: (lost: unknown, at: number) => Promise<object | null | undefined>
  answer: Promise<unknown>
  /**
   * The result on the server, and when the user could first have seen it. `isFound`: it comes from `find`, not from the
   * post's own answer.
   */
  made?: { reply: object; at: number; isFound?: boolean }
  lostAt?: number
  /** `amend` has been called, so the server may have a later version than `sent`. */
  isAmended?: boolean
}

/** The posts whose outcome the user may not know. They stay when the form or screen closes, but not over a restart. */
const posts = new Map<string, Post>()
export const forgetPosts = () => posts.clear()
const keyOf = (subject: string) => `${session.tenant} ${session.email} ${subject}`
const keysOf = (subject: Once['subject']) => [subject].flat().map(keyOf)

/**
 * Call it when a screen has loaded the server's records as they were at `since`: the user now sees himself whether his
 * earlier post has arrived.
 */
export function noDoubt(subject: string, since = Date.now()) {
  const post = posts.get(keyOf(subject))
  // A post that is still under way stays: it may have reached the server only after that.
  if ((post?.lostAt ?? post?.made?.at ?? Infinity) <= since) posts.delete(keyOf(subject))
}

/** Whether a post about the subject is under way, or its answer was lost. */
export const isInDoubt = (subject: Once['subject']) => keysOf(subject).some(key => posts.has(key))

/** Tells the user that the server has stored his first version, without his later changes. */
export const tellStored = () => dialogService.tell('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')

/**
 * Call it when the user closes a form. If the answer to his post was lost but the post has arrived, he is told. His
 * next entry then counts as a new one.
 */
export async function settleDoubt(subject: string) {
  const post = posts.get(keyOf(subject))
  await post?.answer
  // If the answer was not lost, the user knows the outcome.
  if (!post?.lostAt && !post?.made?.isFound) return
  const found = post.made ?? (await post.find(post.sent, post.sentAt))
  if (found !== undefined) forget(post)
  if (found) await tellStored()
}

const forget = (post: Post, keys = post.keys) =>
  keys.filter(key => posts.get(key) === post).forEach(key => posts.delete(key))

type Asker = ReturnType<typeof asker>

/**
 * Finds out what became of an earlier post about the same subject. "post": send the new one, because the earlier one
 * has not arrived, or the user has opened the form only after its result could be seen. `reply`: the earlier one has
 * arrived, and this is its answer. Neither: the flow ends here.
 */
export const earlierPost = <Reply extends object>(once: Once<Reply>, { openedAt }: Asker) =>
  isInDoubt(once.subject) ? outcome(once, openedAt) : 'post'

type Outcome<Reply> = Promise<'post' | { reply?: Reply; isAsWanted?: boolean }>

async function outcome<Reply extends object>(once: Once<Reply>, openedAt: number): Outcome<Reply> {
  for (const key of keysOf(once.subject)) {
    const post = posts.get(key)
    const result = post ? await outcomeOf(post, once, openedAt) : 'post'
    if (result !== 'post') return result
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
  /** Asks the server for the result of the earlier post. Answers whether that is known now. */
  async function check() {
    const found = await post.find(post.sent, post.sentAt)
    if (found === undefined) return false
    post.lostAt = undefined
    post.made = found ? { reply: found, at: Date.now(), isFound: true } : undefined
    return true
  }
  if (post.lostAt && !(await check())) return {}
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
  if (!post.made.isFound && !(await check())) return {}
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
