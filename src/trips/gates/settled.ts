import { watch } from 'vue'
import type { Layer } from '@/services/dialogs/layers'
import type { AtStop } from '../stop/stop-session'

/**
 * The popup's answer. The server may have acted on one whose reply was lost: the popup then closes when the trip, loaded
 * again, shows it. The stop itself may be gone from it.
 */
export async function answerOf(popup: Layer, session: AtStop, outcome: (session: AtStop) => unknown): Promise<unknown> {
  const unwatch = watch(
    () => session.stop && outcome(session),
    () => popup.close(),
  )
  const answer = await popup.closed
  unwatch()
  return answer
}
