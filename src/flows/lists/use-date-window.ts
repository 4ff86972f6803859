import { reactive } from 'vue'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { storedDate } from '@/services/storage/stored'

interface DateWindowOptions {
  /** The period at first: from and to midnight so many days from today, or two dates. */
  start: [from: number, to: number] | (() => [from: Date, to: Date])
  /**
   * Whether lists share the period. "both": this list takes it over and hands it on; "write": it only hands it on. With
   * an `owner`, the screen of that name keeps the period for itself, also over a restart.
   */
  shared?: 'both' | 'write' | 'none' | { owner: string }
  /** Whether the first day must not be after the last. A text replaces the usual message. */
  ordered?: boolean | string
  /** Sets the days to noon, so that their text in UTC names the same day in every time zone. */
  noon?: boolean
  /** How long the period may be. `resets`: if it is longer, it goes back to the one at first. */
  limit?: { days: number; text?: string; resets?: boolean }
  /** Called when a new period has been accepted. */
  changed: () => unknown
}

export interface DateWindow {
  /** The accepted period. Requests must use this one. */
  from: Date
  to: Date
  /** The days in the two fields, which may have been refused. */
  shown: { from: Date; to: Date }
}

/** The period that a list shows, for `DateWindow.vue`. */
export function useDateWindow({
  start,
  shared = 'both',
  ordered = true,
  noon,
  limit,
  changed,
}: DateWindowOptions): DateWindow {
  const midnight = (days: number) => dates.getDate(dates.addDay(new Date(), days))
  const startWindow = () => (typeof start === 'function' ? start() : start.map(midnight))

  const [first, last] = startWindow()
  const { startTime, endTime } = shared === 'both' ? apiService.getTimeFilter() : {}
  const adjusted = (day: Date) => (noon ? dates.setHour(day, 12) : day)
  // A period that comes from a list with days at noon begins at midnight here.
  const [from, to] = (startTime && endTime ? [startTime, endTime].map(dates.getDate) : [first, last]).map(adjusted)
  const storedPeriod =
    typeof shared === 'object'
      ? { from: storedDate(shared.owner, 'dateStart', from), to: storedDate(shared.owner, 'dateEnd', to) }
      : undefined
  const accepted = reactive({ from: storedPeriod?.from.value ?? from, to: storedPeriod?.to.value ?? to })
  const fields = reactive({ ...accepted })

  function accept() {
    Object.assign(accepted, fields)
    // New dates, so that both are stored, also the one that has not changed. Otherwise that one would move with each
    // day.
    if (storedPeriod) [storedPeriod.from.value, storedPeriod.to.value] = [new Date(fields.from), new Date(fields.to)]
    if (shared === 'both' || shared === 'write') apiService.setTimeFilter(fields.from, fields.to)
    changed()
  }

  async function check() {
    if (ordered && fields.from > fields.to)
      return dialogService.tell(
        typeof ordered === 'string' ? ordered : 'Vui lòng chọn [Từ ngày] không lớn hơn [Đến ngày]',
      )
    if (!limit || fields.to <= dates.addDay(fields.from, limit.days)) return accept()
    await dialogService.tell(limit.text ?? `Vui lòng chỉ chọn trong khoảng thời gian ${limit.days} ngày`)
    if (!limit.resets) return
    ;[fields.from, fields.to] = startWindow()
    accept()
  }

  const choose = (end: 'from' | 'to', day: Date) => {
    fields[end] = adjusted(day)
    void check()
  }
  return {
    get from() {
      return accepted.from
    },
    get to() {
      return accepted.to
    },
    shown: {
      get from() {
        return fields.from
      },
      set from(day) {
        choose('from', day)
      },
      get to() {
        return fields.to
      },
      set to(day) {
        choose('to', day)
      },
    },
  }
}
