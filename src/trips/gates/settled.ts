import { reactive, watch } from 'vue'
import type { Layer } from '@/services/dialogs/layers'
import type { AtStop } from '../stop/stop-session'

/** Stops of which the server is just being told something, also where the driver has closed the popup meanwhile. */
const underWay = reactive(new Set<number>())
export const isUnderWay = (stop: { ID: number }) => underWay.has(stop.ID)

export function tellOnce<Reply>({ ID }: { ID: number }, post: Promise<Reply>): Promise<Reply> {
  underWay.add(ID)
  return post.finally(() => underWay.delete(ID))
}

/**
 * The popup's answer. The server may have acted on one whose reply was lost: the popup then closes when the trip, loaded
 * again, shows it. The stop itself may be gone from it.
 */
export async function answerOf(popup: Layer, session: AtStop, outcome: (session: AtStop) => unknown): Promise<unknown> {
  const unwatch = watch(() => session.stop && outcome(session), () => popup.close())
  const answer = await popup.closed
  unwatch()
  return answer
}
