import { reactive } from 'vue'
import { loading } from '@/services/dialogs/toast'

interface Stop {
  ID: number
}

/** Stops of which the server is just being told something, also where the driver has closed the popup meanwhile. */
const underWay = reactive(new Set<number>())
export const isUnderWay = ({ ID }: Stop) => underWay.has(ID)

export function tellOnce<Reply>({ ID }: Stop, post: Promise<Reply>): Promise<Reply> {
  underWay.add(ID)
  return post.finally(() => underWay.delete(ID))
}

/** True: an earlier tap has still to be answered, and the driver has been told. */
export function hasToWait(stop: Stop): boolean {
  const waits = isUnderWay(stop)
  if (waits) loading.show({ template: 'Đang xử lý...' })
  return waits
}
