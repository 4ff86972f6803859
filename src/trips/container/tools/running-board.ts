import type { COTOMaster } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { ActOptions } from '@/trips/actions'
import { inContainerTrip } from '@/trips/made'

/** The board of the running trip, as its tools see it. The trip may be loaded again under an open question. */
export interface RunningBoard {
  trip: COTOMaster
  settings: SysSetting
  reload: () => Promise<void>
}

/** For an action that may end the run, or go on with another trip: after it, or after a lost answer, the phone asks which trip runs. */
export function changesRun(accepted?: (reply: ServerReply) => unknown): Pick<WriteOptions, 'accepted' | 'failed'> {
  const forget = () => apiService.setIDCOTOMaster(-1)
  return {
    accepted(reply) {
      forget()
      accepted?.(reply)
    },
    failed(error) {
      forget()
      void dialogService.alertErr(error, true)
    },
  }
}

/** A yard that joins the trip as a stop. */
export function joinsOnce(trip: COTOMaster, yard: number): ActOptions['once'] {
  const known = new Set(trip.ListLocation.map(({ ID }) => ID))
  return {
    find: inContainerTrip(trip, now =>
      now.ListLocation.some(({ ID, LocationID }) => LocationID === yard && !known.has(ID)),
    ),
  }
}

/** The trailer of a trip is another one from now on. */
export const pullsOnce = (trip: { ID: number }, trailer: number): ActOptions['once'] => ({
  subject: `trailer ${trailer} for ${trip.ID}`,
  find: inContainerTrip(trip, ({ RomoocID }) => RomoocID === trailer),
})
