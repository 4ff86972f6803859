import { askNumber } from '@/flows/ask'
import { dialogService } from '@/services/dialogs/dialog.service'

/**
 * Refuses negative minutes of overtime, before ("đầu") or after ("cuối") the day. True if they were refused, which also
 * closes the question.
 */
export const isTooFew = (minutes: number, end: 'đầu' | 'cuối') =>
  minutes < 0 && !dialogService.deny(`Số phút ngoài giờ ${end} ngày không được nhỏ hơn 0`)

/** Asks for the minutes of overtime. True if the server has accepted them. */
export async function askOvertime(
  end: 'đầu' | 'cuối',
  value: number,
  save: (minutes: number) => Promise<unknown>,
): Promise<boolean> {
  let isSaved = false
  await askNumber({
    title: `Số phút ngoài giờ ${end} ngày`,
    value,
    integer: true,
    positive: false,
    close: 'Hủy Bỏ',
    async save(minutes) {
      if (isTooFew(minutes, end)) return true
      isSaved = !!(await save(minutes))
      return isSaved
    },
  })
  return isSaved
}
