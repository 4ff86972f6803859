import { dialogService } from '../dialogs/dialog.service'
import type { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { session } from '../session/session'

/** For a post that must not reach the server twice, whatever the line does. */
export interface Once<Reply extends object = object, Sent = unknown> {
  /** What it is about: posts about the same thing wait for each other. */
  subject: string
  /** What the user wants to be stored, without the times and positions that differ with each try. */
  sent: Sent
  /** Looks for what the lost post made: null, it is not there; undefined, nobody can tell, and the user has been told. */
  find(lost: Sent): Promise<Reply | null | undefined>
  /** Sends what the user has changed since. Without it he is told that the first version is stored. */
  amend?(made: Reply, now: Sent): Promise<Reply | undefined>
}

/** A post whose answer is still to come, was lost, or came when its user had gone elsewhere. */
interface Post {
  sent: unknown
  answer: Promise<unknown>
  /** What the server made of it, and when the user could first have seen that. */
  made?: { reply: object; at: number }
  isLost?: boolean
}

/** They outlive the form and the screen; after a restart nobody remembers them. */
const posts = new Map<string, Post>()
const keyOf = (subject: string) => `${session.tenant} ${session.email} ${subject}`

/** The user has read what the server holds of it since: nothing is in doubt any more. */
export const noDoubt = (subject: string) => void posts.delete(keyOf(subject))

type Asker = ReturnType<typeof asker>

/**
 * What became of an earlier post about the same thing. "post": nothing that the server has kept, or nothing that this user
 * still waits for. `reply`: it is there, and counts as done. Neither: the flow ends here.
 */
export function earlierPost<Reply extends object>(once: Once<Reply>, { openedAt }: Asker) {
  const post = posts.get(keyOf(once.subject))
  return post ? outcomeOf(post, once, openedAt) : 'post'
}

async function outcomeOf<Reply extends object>(
  post: Post,
  { subject, sent, find, amend }: Once<Reply>,
  openedAt: number,
): Promise<'post' | { reply?: Reply; isAsWanted?: boolean }> {
  const key = keyOf(subject)
  await underOverlay(post.answer)
  if (post.isLost) {
    const found = await find(post.sent)
    if (found === undefined) return {}
    post.isLost = false
    post.made = found ? { reply: found, at: Date.now() } : undefined
  }
  if (!post.made || openedAt > post.made.at) {
    posts.delete(key)
    return 'post'
  }
  const made = post.made.reply as Reply
  if (JSON.stringify(post.sent) === JSON.stringify(sent)) {
    posts.delete(key)
    return { reply: made, isAsWanted: true }
  }
  if (!amend) {
    posts.delete(key)
    await dialogService.tell('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')
    return { reply: made }
  }
  const amended = await amend(made, sent)
  if (amended) posts.delete(key)
  return { reply: amended, isAsWanted: true }
}

/** Remembers a post until its user knows what became of it. */
export function remember({ subject, sent }: Pick<Once, 'subject' | 'sent'>, { hasLeft }: Asker) {
  const key = keyOf(subject)
  let settle = () => {}
  const post: Post = { sent, answer: new Promise<void>(resolve => (settle = resolve)) }
  posts.set(key, post)
  function end(outcome: Partial<Post>) {
    Object.assign(post, outcome)
    if (!post.isLost && !(post.made && hasLeft()) && posts.get(key) === post) posts.delete(key)
    settle()
  }
  return {
    accepted: (reply: object) => end({ made: { reply, at: Date.now() } }),
    refused: () => end({}),
    lost: () => end({ isLost: true }),
  }
}
