import { reactive } from 'vue'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { storedDate } from '@/services/storage/stored'

interface DateWindowOptions {
  /** Where the period starts afresh: midnights so many days from today, or moments of its own. */
  start: [from: number, to: number] | (() => [from: Date, to: Date])
  /**
   * Whether the period goes along from list to list: taken over and handed on, or only handed on. Or the name of the
   * screen that keeps it for itself, over a restart too.
   */
  shared?: 'both' | 'write' | 'none' | { owner: string }
  /** False lets the first day lie after the last; a text refuses it in words of its own. */
  ordered?: boolean | string
  /** Days stand at noon: in any zone their text in UTC names the same day. */
  noon?: boolean
  /** The longest period. `resets`: after a longer one the period goes back to the start. */
  limit?: { days: number; text?: string; resets?: boolean }
  /** A new period has been accepted. */
  changed: () => unknown
}

export interface DateWindow {
  /** The accepted period, the only one that a request may carry. */
  from: Date
  to: Date
  /** The days in the two fields, also when they were refused. */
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
  const stand = (day: Date) => (noon ? dates.setHour(day, 12) : day)
  const [from, to] = (startTime && endTime ? [startTime, endTime] : [first, last]).map(stand)
  const kept =
    typeof shared === 'object'
      ? { from: storedDate(shared.owner, 'dateStart', from), to: storedDate(shared.owner, 'dateEnd', to) }
      : undefined
  const accepted = reactive({ from: kept?.from.value ?? from, to: kept?.to.value ?? to })
  const fields = reactive({ ...accepted })

  function accept() {
    Object.assign(accepted, fields)
    // New dates, so that the end that was left alone is kept as well: on another day it would start elsewhere.
    if (kept) [kept.from.value, kept.to.value] = [new Date(fields.from), new Date(fields.to)]
    if (shared === 'both' || shared === 'write') apiService.setTimeFilter(fields.from, fields.to)
    changed()
  }

  async function judge() {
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
    fields[end] = stand(day)
    void judge()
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
