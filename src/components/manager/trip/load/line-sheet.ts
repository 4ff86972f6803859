/*
 * Builds the entries that can be chosen for one order line, delivered or returned. Each entry
 * joins a caption to a right, which decides whether it is disabled, and to a change that receives
 * the page and line the sheet was built for. The rights are read while the sheet is built, whereas
 * nothing happens to the line until an entry is run.
 */
import { tripStatus } from '@/records/distribution'
import { settingService } from '@/services/session/setting.service'
import { when } from '@/services/values'
import { may, type SheetEntry } from '../sheet'
import { cancelPickUp, markUrgent, mergeLines, removeLine, removeReturn, splitLine } from './change-lines'
import type { Line, Page } from './change-load'
import { changePoints } from './change-points'
import { editQuantities, editReturned } from './edit-quantities'

/** What can be done with an order line. */
export function lineSheet(page: Page, line: Line): SheetEntry[] {
  // The right is only the ending of a name: 'Save' is looked up as ViewGroupProduct_Save. 'Delete'
  // also sets takesAway, so a new entry with that right gets the mark without asking for it.
  const entry = (text: string, right: string, change: (page: Page, line: Line) => unknown): SheetEntry => ({
    text,
    takesAway: right === 'Delete',
    disabled: !may(`ViewGroupProduct_${right}`),
    run: () => change(page, line),
  })
  return [
    entry('Hủy nhận', 'Delete', cancelPickUp),
    entry('Xóa đơn', 'Delete', removeLine),
    entry('Chỉnh sửa sản lượng', 'Save', editQuantities),
    entry('Đổi thông tin điểm', 'Save', changePoints),
    entry('Gộp đơn', 'Edit', mergeLines),
    entry('Tách đơn', 'Edit', splitLine),
    ...when(
      settingService.data.IsYelvo === true && page.status < tripStatus.completed,
      entry(
        line.IsUrgent ? 'Hủy xác nhận chi tiết đơn đi gấp' : 'Xác nhận chi tiết đơn đi gấp',
        'IsUrgent',
        markUrgent,
      ),
    ),
  ]
}

/** What can be done with a line of returned goods. */
export const returnSheet = (page: Page, line: Line): SheetEntry[] => [
  {
    text: 'Xóa đơn',
    takesAway: true,
    disabled: !may('ViewGroupProductReturn_Delete'),
    run: () => removeReturn(page, line),
  },
  {
    text: 'Chỉnh sửa sản lượng',
    disabled: !may('ViewGroupProductReturn_Save'),
    run: () => editReturned(page, line),
  },
]
