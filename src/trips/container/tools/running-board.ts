import type { COTOMaster } from '@/records/container'
import type { SysSetting } from '@/records/settings'

/** The board of the running trip, as its tools see it. The trip may be loaded again under an open question. */
export interface RunningBoard {
  trip: COTOMaster
  settings: SysSetting
  reload: () => Promise<void>
}
