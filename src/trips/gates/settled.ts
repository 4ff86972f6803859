import { reactive, watch } from 'vue'
import type { Layer } from '@/services/dialogs/layers'

/** Stops of which the server is just being told something, also where the driver has closed the popup meanwhile. */
const underWay = reactive(new Set<number>())
export const isUnderWay = (stop: { ID: number }) => underWay.has(stop.ID)

export function tellOnce<Reply>({ ID }: { ID: number }, post: Promise<Reply>): Promise<Reply> {
  underWay.add(ID)
  return post.finally(() => underWay.delete(ID))
}

/** An answer may be lost that the server has acted on. The popup closes when the trip that is then loaded shows it. */
export async function closedBy(popup: Layer, change: () => unknown): Promise<unknown> {
  const unwatch = watch(change, () => popup.close())
  const answer = await popup.closed
  unwatch()
  return answer
}
