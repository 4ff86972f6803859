import { reactive } from 'vue'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { dates, toDate } from '@/services/dates'

export const timeNames = ['ETD', 'ETA', 'ATD', 'ATA'] as const
type TimeName = (typeof timeNames)[number]
export type TripTimes = Partial<Record<TimeName, Date>>

/** The four times of a trip as its page shows them. They count as they stand there, saved or not. */
export function usePageTimes() {
  const times = reactive({
    shown: {} as TripTimes,
    /** Changed here, and not yet taken by the server. */
    edited: new Set<TimeName>(),

    edit(name: TimeName, date: Date) {
      times.shown[name] = date
      times.edited.add(name)
    },

    /** As a request has them. */
    toSend() {
      const { ETD = null, ETA = null, ATD = null, ATA = null } = times.shown
      return { ETD, ETA, ATD, ATA }
    },
    /**
     * `before` and `now` are the trip's status. With another status edited times are dropped; one that has gone back
     * also clears the times of the later steps.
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
