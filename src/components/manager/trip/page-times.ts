import { reactive } from 'vue'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { dates, toDate, type DateValue } from '@/services/dates'
import { isNews } from '@/trips/if-seen'

export const timeCaptions = {
  ETD: 'Dự kiến đi',
  ETA: 'Dự kiến đến',
  ATD: 'Thực tế đi',
  ATA: 'Thực tế đến',
}
export type TimeName = keyof typeof timeCaptions
export const timeNames = Object.keys(timeCaptions) as TimeName[]
export type TripTimes = Partial<Record<TimeName, Date>>
type TimesOf = Pick<ManagerDITOMaster, TimeName>
const textOf = (name: TimeName, date: DateValue) => `${timeCaptions[name]} · ${dates.toDMYHM(date) || 'Chưa có'}`

/**
 * The four times of a trip as the page shows them. Steps of the trip use the shown times, even if they are not saved.
 */
export function usePageTimes() {
  /** The times that are no news to the user, as texts. */
  const known = new Set<string>()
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
    /** Names the times that were changed here, and by others too since the page showed theirs. */
    changesIn(now: TimesOf): string[] {
      return [...times.edited].flatMap(name => {
        const text = textOf(name, now[name])
        return isNews(known, text, textOf(name, times.shown[name])) ? text : []
      })
    },
    /**
     * Shows the times of a newly loaded trip. `before` and `now` are its old and its new status. If the status has
     * changed, unsaved times are dropped. If the trip was taken back, the times of the later steps are cleared as well.
     */
    take(trip: TimesOf, before: number | undefined, now: number) {
      if (before !== now) times.edited.clear()
      const isReopened = before !== undefined && now < before
      for (const name of timeNames) {
        const date = dates.getDateHMS(toDate(trip[name]))
        if (!times.edited.has(name)) known.add(textOf(name, date))
        if (isReopened || (date && !times.edited.has(name))) times.shown[name] = date
      }
    },
  })
  return times
}
export type PageTimes = ReturnType<typeof usePageTimes>
