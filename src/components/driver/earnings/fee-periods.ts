import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { FeePeriod } from '@/records/earnings'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { dates } from '@/services/dates'

/** The select field for the fee period. */
export const feePeriodField = (choose: () => unknown): SelectOptions<FeePeriod> =>
  reactive({
    ...selectOne<FeePeriod>('Kỳ tính phí', 'Text', 'ValueInt'),
    placeholder: 'Chọn kỳ tính',
    onSelect: choose,
  })

export const loadFeePeriods = async (data = {}) =>
  unrefused(await apiService.call<FeePeriod[] | undefined>({ url: apiService.url.DOD.App_Schedule_List, data })) ?? []

/** The first and the last day of a period, at noon. They are read from its text; undefined if that has no dates. */
export function daysOf({ Text }: FeePeriod): { from: Date; to: Date } | undefined {
  const range = dates.parseScheduleTextToDateRange(Text)
  // The dates are in UTC, and have to stay the same days in the phone's time zone.
  const noon = (end: Date) => new Date(end.getUTCFullYear(), end.getUTCMonth(), end.getUTCDate(), 12)
  return range ? { from: noon(range.dtfrom), to: noon(range.dtto) } : undefined
}
