import type { AtStop } from '../../../trip/stop/stop-session'
import { cancelLocation as cancel, undoCancelLocation as undo } from './skip-stop'

/** Leaves the stop out, or takes it up again, from its own screen. */
export async function cancelLocation({ trip, stop, leave }: AtStop) {
  if (await cancel(trip, stop)) leave()
}

export async function undoCancelLocation({ trip, stop, leave }: AtStop) {
  if (await undo(trip, stop, { message: 'Xác nhận THAO TÁC LẠI điểm này?', ActionNote: 'Thao tác lại điểm' })) leave()
}
