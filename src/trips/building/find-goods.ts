import { shallowReactive } from 'vue'
import type { OrderLine } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import FindGoodsPopup from './find-goods.popup.vue'
import { putChosen, type Gathering } from './put-chosen'

interface FindGoods extends Gathering {
  title: string
  /** The goods behind a code; without one, all that there are. Undefined: the user has been told why none came. */
  search: (code: string) => Promise<OrderLine[] | undefined>
}

/** The result of one search, until the next one. */
export interface FoundGoods {
  lines: OrderLine[]
  find: (code: string) => Promise<void>
}

/** Lets the user choose goods, grouped by delivery point, for a trip that is being put together. */
export function findGoods({ title, search, ...gathering }: FindGoods) {
  const found: FoundGoods = shallowReactive({
    lines: [],
    async find(code) {
      const lines = await search(code)
      if (!lines) return
      found.lines = lines.map(line => shallowReactive({ ...line }))
      if (!lines.length) void dialogService.tell('Không có hàng hóa')
    },
  })
  return dialogService.popup({
    title,
    body: FindGoodsPopup,
    popupdata: found,
    buttons: [{ text: 'Hủy Bỏ' }, { text: 'Đồng ý', main: true, onTap: () => putChosen(found.lines, gathering) }],
  }).closed
}
