import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { FeePeriod } from '@/records/earnings'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { dates } from '@/services/dates'

/** The field in which a driver chooses the month that he is paid for. */
export const feePeriodField = (choose: () => unknown): SelectOptions<FeePeriod> =>
  reactive({
    ...selectOne<FeePeriod>('Kỳ tính phí', 'Text', 'ValueInt'),
    placeholder: 'Chọn kỳ tính',
    onSelect: choose,
  })

export const loadFeePeriods = async (data = {}) =>
  unrefused(await apiService.call<FeePeriod[] | undefined>({ url: apiService.url.DOD.App_Schedule_List, data })) ?? []

/** The first and the last day of a period, at noon; nothing where its text does not say. */
export function daysOf({ Text }: FeePeriod): { from: Date; to: Date } | undefined {
  const range = dates.parseScheduleTextToDateRange(Text)
  // Each end is the day that it is in UTC.
  const noon = (end: Date) => new Date(end.getUTCFullYear(), end.getUTCMonth(), end.getUTCDate(), 12)
  return range ? { from: noon(range.dtfrom), to: noon(range.dtto) } : undefined
}
