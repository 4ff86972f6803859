/*
 * Collects the goods that start at the current stop on their way back, turns each line into a card
 * of labelled facts, and opens them in a popup.
 */
import type { DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import type { AtStop } from '../../../trip/stop/stop-session'
import ReturnCardsPopup from './return-cards.popup.vue'

/**
 * The order of the pairs is the order of the facts on a card. A missing code or name becomes an
 * empty text.
 */
const factsOf = ({
  OrderCode = '',
  ProductName = '',
  QuantityReturn,
  VCFTransfer,
  Ton,
  CBM,
}: DITOGroupProduct): [string, string][] => [
  ['Mã đơn hàng', OrderCode],
  ['Tên hàng hóa', ProductName],
  ['Số lượng trả về', grouped(QuantityReturn)],
  ['Số lượng chai thiếu', grouped(VCFTransfer)],
  ['Tấn', grouped(Ton)],
  ['Khối', grouped(CBM)],
]

/** Shows the goods that the distributor at this stop hands back. */
export function onShowReturnOrder({ trip, stop }: AtStop) {
  // For returned goods the distributor is the origin, hence the comparison with the from-location.
  // Lines whose delivery was cancelled are left out.
  const lines = (trip.ListGroupProductReturn ?? []).filter(
    line => line.CATLocationFromID === stop.LocationID && !line.IsCancelDelivery,
  )
  if (!lines.length) return dialogService.tell('Không có thông tin hàng trả về')
  const popupdata = { cards: lines.map(factsOf) }
  dialogService.popup({
    title: 'Hàng trả về từ nhà phân phối',
    body: ReturnCardsPopup,
    popupdata,
    buttons: [{ text: 'Đóng' }],
  })
}
