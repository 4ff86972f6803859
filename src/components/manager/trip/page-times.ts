import { reactive } from 'vue'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { dates, toDate } from '@/services/dates'

export const timeNames = ['ETD', 'ETA', 'ATD', 'ATA'] as const
type TimeName = (typeof timeNames)[number]
export type TripTimes = Partial<Record<TimeName, Date>>

/**
 * The four times of a trip as the page shows them. Steps of the trip use the shown times, even if they are not saved.
 */
export function usePageTimes() {
  const times = reactive({
    shown: {} as TripTimes,
    /** Times that were changed here but are not saved yet. */
    edited: new Set<TimeName>(),

    edit(name: TimeName, date: Date) {
      times.shown[name] = date
      times.edited.add(name)
    },

    /** The times as fields of a request. */
    toSend() {
      const { ETD = null, ETA = null, ATD = null, ATA = null } = times.shown
      return { ETD, ETA, ATD, ATA }
    },
    /**
     * Shows the times of a newly loaded trip. `before` and `now` are its old and its new status. If the status has
     * changed, unsaved times are dropped. If the trip was taken back, the times of the later steps are cleared as well.
     */
    take(trip: Pick<ManagerDITOMaster, TimeName>, before: number | undefined, now: number) {
      if (before !== now) times.edited.clear()
      const isReopened = before !== undefined && now < before
      for (const name of timeNames) {
        const date = dates.getDateHMS(toDate(trip[name]))
        if (isReopened || (date && !times.edited.has(name))) times.shown[name] = date
      }
    },
  })
  return times
}
export type PageTimes = ReturnType<typeof usePageTimes>
