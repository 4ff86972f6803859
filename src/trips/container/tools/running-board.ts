import type { COTOMaster } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { onceOnly } from '@/trips/once-only'
import { loadContainerTrip } from '../running-trip'

/** The board of the running trip, as its tools see it. The trip may be loaded again under an open question. */
export interface RunningBoard {
  trip: COTOMaster
  settings: SysSetting
  reload: () => Promise<void>
}

/** For an action that may end the run, or go on with another trip: after it, or after a lost answer, the phone asks which trip runs. */
export function changesRun(
  accepted?: (reply: ServerReply) => unknown,
  tell = (error: unknown): unknown => dialogService.alertErr(error, true),
): Pick<WriteOptions, 'accepted' | 'failed'> {
  const forget = () => apiService.setIDCOTOMaster(-1)
  return {
    accepted(reply) {
      forget()
      accepted?.(reply)
    },
    failed(error) {
      forget()
      tell(error)
    },
  }
}

/** For what must not be done twice. After a lost answer the trip tells whether it has been: what `count` counts has grown. */
export const onceOnTrip = (trip: COTOMaster, count: (trip: COTOMaster) => number) =>
  onceOnly(async () => {
    const now = await attempt(loadContainerTrip(trip.ID))
    return now && count(now) > count(trip)
  })
