import { tripStatus } from '@/records/distribution'
import { goState } from '@/services/navigation'
import { when } from '@/services/values'
import type { BarAction } from '@/look/ActionBar.vue'
import { may, type SheetEntry } from '../sheet'
import type { Line, Page } from './change-load'
import { dropGoods, dropReturns } from './drop-goods'
import { lineSheet, returnSheet } from './line-sheet'

/** The goods that a trip delivers, or those that it returns. */
interface LineGroup {
  title: string
  lines: Line[]
  /** What can be done with one line. */
  sheet: (page: Page, line: Line) => SheetEntry[]
  /** The buttons for all lines together. */
  actions: BarAction[]
}

/** The groups of order lines that the user has the right to see. */
export function lineGroups(page: Page): LineGroup[] {
  const { id, status, trip } = page
  const group = (
    { right, isReturn }: { right: string; isReturn: boolean },
    drop: (page: Page) => unknown,
    shown: Omit<LineGroup, 'actions'>,
  ) =>
    when(may(right), {
      ...shown,
      actions: [
        ...when(status === tripStatus.running && shown.lines.length && may(`${right}_Edit`), {
          caption: 'Rã hàng',
          run: () => drop(page),
        }),
        ...when(may(`${right}_Add`), {
          caption: 'Thêm đơn',
          run: () => goState('manager_distribution_detail_add_group_product', { id, isReturn }),
        }),
      ],
    })
  return [
    ...group({ right: 'ViewGroupProduct', isReturn: false }, dropGoods, {
      title: 'Hàng giao',
      lines: trip.ListGroupProduct,
      sheet: lineSheet,
    }),
    ...group({ right: 'ViewGroupProductReturn', isReturn: true }, dropReturns, {
      title: 'Hàng trả về',
      lines: trip.ListGroupProductReturn,
      sheet: returnSheet,
    }),
  ]
}
