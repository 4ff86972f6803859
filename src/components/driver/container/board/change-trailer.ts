/*
 * Reads the trailers on offer for the running trip, lets the driver choose one, posts the change
 * through `actOnContainer` and reloads the board after it.
 */
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { actOnContainer } from '../actions'
import { chooseTrailer, pull, type Trailer } from '../stop/trailers'
import { changesRun, type RunningBoard } from './running-board'

const { DOD } = apiService.url

interface FreeTrailer extends Trailer {
  COTOMasterRomoocID?: number | null
}

/** Takes another trailer in the middle of the trip. */
export async function changeRomooc(board: RunningBoard) {
  const { trip, reload } = board
  // List and action are picked as a pair. A null `IsRunningMaster1` counts as false and leads to
  // `changeMooc2`.
  const [url, ActionType] = trip.IsRunningMaster1
    ? ([DOD.App_Romooc_Available_List, 'changeMoocBusy'] as const)
    : ([DOD.App_Romooc_Available2_List, 'changeMooc2'] as const)
  const trailers = await read<FreeTrailer[]>(url, { masterID: trip.ID })
  // An empty list is not undefined and still reaches the choice.
  if (trailers === undefined) return
  // Filled by the callback while saving, because `changed` doesn't carry the reply's text.
  let success: ServerReply['Success']
  const changed = await chooseTrailer(trailers, {
    title: 'Romooc',
    agree: 'Đổi mooc',
    save: ({ ID, COTOMasterRomoocID }) =>
      actOnContainer(trip, ActionType, pull(board, { ID, COTOMasterRomoocID }), {
        ...changesRun(reply => (success = reply.Success)),
        once: {},
      }),
  })
  if (!changed) return
  if (success) await dialogService.tell(markup(success))
  await reload()
}
