import type { COTOMaster } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'

/** The board of the running trip, as its tools see it. The trip may be loaded again under an open question. */
export interface RunningBoard {
  trip: COTOMaster
  settings: SysSetting
  reload: () => Promise<void>
}

/**
 * For an action after which another trip may run, or none. Also after a lost answer, the phone asks the server anew
 * which one.
 */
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
