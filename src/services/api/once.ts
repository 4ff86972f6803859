import { dialogService } from '../dialogs/dialog.service'
import type { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { session } from '../session/session'

/** For a post that must not reach the server twice, whatever the line does. */
export interface Once<Reply extends object = object, Sent = unknown> {
  /** What it is about, one thing or several: posts about the same thing wait for each other. */
  subject: string | string[]
  /** What it settles besides, as "all orders" does each of them: a post about that looks for this one first, not the reverse. */
  covers?: string[]
  /** What the user wants to be stored, without the times and positions that differ with each try. */
  sent: Sent
  /**
   * Looks for what this very post made, should its answer be lost: what stood there before it may be kept beside it. It went
   * out `at`, in milliseconds since 1970. Null, it is not there; undefined, nobody can tell, and the user has been told.
   */
  find(lost: Sent, at: number): Promise<Reply | null | undefined>
  /**
   * Sends what the user has changed since, for what `find` has found. It may go out twice. Without it he is told that the
   * first version is stored.
   */
  amend?(made: Reply, now: Sent): Promise<Reply | undefined>
}

/** A post whose answer is still to come, was lost, or came when its user had gone elsewhere. */
interface Post {
  /** All that it is known by. */
  keys: string[]
  sent: unknown
  sentAt: number
  find: (lost: unknown, at: number) => Promise<object | null | undefined>
  answer: Promise<unknown>
  /** What the server made of it, and when the user could first have seen that. `isFound`: it is not the answer itself. */
  made?: { reply: object; at: number; isFound?: boolean }
  lostAt?: number
  /** The server may have a later version than `sent`. */
  isAmended?: boolean
}

/** They outlive the form and the screen; after a restart nobody remembers them. */
const posts = new Map<string, Post>()
const keyOf = (subject: string) => `${session.tenant} ${session.email} ${subject}`
const keysOf = (subject: Once['subject']) => [subject].flat().map(keyOf)

/** The user reads what the server holds of it, as it stood at `since`: what was in doubt then is so no more. */
export function noDoubt(subject: string, since = Date.now()) {
  const post = posts.get(keyOf(subject))
  // One that is still under way may reach the server later.
  if ((post?.lostAt ?? post?.made?.at ?? Infinity) <= since) posts.delete(keyOf(subject))
}

/** A post about it is under way, or nobody knows what became of it. */
export const isInDoubt = (subject: Once['subject']) => keysOf(subject).some(key => posts.has(key))

/** The first version is there, not what the user has made of it since. */
export const tellStored = () => dialogService.tell('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')

/** Whoever gives up a form after a lost answer is told if it has arrived: what he enters from then on is something new. */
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
 * What became of an earlier post about the same thing. "post": nothing that the server has kept, or nothing that this user
 * still waits for. `reply`: it is there, and counts as done. Neither: the flow ends here.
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
  const settled = () => forget(post, keysOf(subject))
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
    settled()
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
  if (amended) settled()
  return { reply: amended, isAsWanted: true }
}

/** Remembers a post until its user knows what became of it. */
export function remember({ subject, covers = [], sent, find }: Omit<Once, 'amend'>, { hasLeft }: Asker) {
  const keys = [...keysOf(subject), ...covers.map(keyOf)]
  let settle = () => {}
  const post: Post = { keys, sent, sentAt: Date.now(), find, answer: new Promise<void>(resolve => (settle = resolve)) }
  keys.forEach(key => posts.set(key, post))
  function end(outcome: Partial<Post>) {
    Object.assign(post, outcome)
    if (!post.lostAt && !(post.made && hasLeft())) forget(post)
    settle()
  }
  return {
    accepted: (reply: object) => end({ made: { reply, at: Date.now() } }),
    refused: () => end({}),
    lost: () => end({ lostAt: Date.now() }),
  }
}
