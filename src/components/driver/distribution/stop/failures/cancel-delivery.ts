/*
 * Gives up a delivery through a chain of questions. Checks on the pick-up, on a confirmation by
 * code and on money already taken come first, and the form for the reason opens only if they pass.
 * Saving the form asks for a last confirmation, which at the last stop can also settle how the
 * trip ends, and then posts through `closeStop`. Where the trip lets the driver choose a stock,
 * the form's extra field and the save share one reactive object, so the save reads whatever was
 * picked last.
 */
import { h, reactive } from 'vue'
import { chooseRow } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { askReasonOf } from '@/trips/reasons'
import { isFinished } from '@/trips/stop/stop-status'
import PickField from '../../../trip/returns/PickField.vue'
import { isLastLocationIncomplete } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { checkConfirmedCODOrders, isPickedUp, closeStop } from './close-stop'
import { askTripEnd } from './trip-end'

interface Stock {
  LocationID: number
  Name: string
  Address?: string
}

/** Cancels the delivery at this stop for good. */
export async function onNavigateCancelDelivery(session: AtStop) {
  const { trip, stop } = session
  // A shallow copy: it holds on to the trip, stop and lines as they were when the driver began,
  // while `session` can move on. `closeStop` needs this older state to notice what others have
  // changed.
  const seen = { ...session }
  if (!(await isPickedUp(session))) return
  if (stop.OTPRun === 1 && stop.ConfirmStatusID === 1)
    return dialogService.tell('Đã xác nhận giao hàng, không thể hủy giao hàng.')
  if (!(await checkConfirmedCODOrders(session, 'Hủy giao'))) return
  const stock = trip.IsMobileCancelDeliveryChooseStockReturn ? returnStock(session) : undefined
  await askReasonOf('App_GroupDeliveryReason_List', {
    title: 'HỦY GIAO HÀNG',
    above: stock?.field,
    agree: 'Lưu',
    missing: 'Vui lòng nhập lý do hủy giao hàng trước.',
    noteMissing: 'Vui lòng nhập ghi chú thêm.',
    trims: true,
    async save(reason) {
      // The ID is still -1 if the first goods line named no origin and the driver has picked no
      // stock.
      if (stock && stock.chosen.StockReturnID < 0) return dialogService.deny('Vui lòng chọn kho trả về trước.')
      // After a first try with a lost answer the stop may be finished already: then there is no trip to end.
      const end = isFinished(session.stop) ? {} : await agreedEnd(session)
      const fields = {
        ...reason,
        ReasonNote: reason.ReasonNote || undefined,
        StockReturnID: stock?.chosen.StockReturnID,
        ...end,
      }
      // `undefined` means that he declined, so nothing is posted. An empty object is a yes without
      // further fields, and is truthy.
      return !!end && closeStop(seen, 'locationcancel', fields)
    },
  })
}

/** The stock that the goods go back to: the one that they came from, or another. */
function returnStock({ trip, stop, lines: [line] }: AtStop) {
  // Only the stop's first goods line gives the default. Without a line the ID is -1, which the
  // save refuses.
  const chosen = reactive({ StockReturnID: line?.LocationFromID ?? -1, name: line?.LocationFromName ?? '' })
  async function pick() {
    const rows = await read<Stock[]>(apiService.url.DOD.App_Stock_List, {
      masterID: trip.ID,
      locationID: stop.LocationID,
    })
    // `undefined` ends the choice and leaves the old stock in place; `null` goes on with an empty
    // list.
    if (rows === undefined) return
    const stock = await chooseRow({
      title: 'Chọn kho trả về',
      rows: rows ?? [],
      key: ({ LocationID }) => LocationID,
      lines: ({ Name, Address = '' }) => [`Tên điểm: ${Name}`, `Địa chỉ: ${Address}`],
      selected: rows?.find(({ LocationID }) => LocationID === chosen.StockReturnID),
      search: 'Tìm theo địa chỉ',
    })
    if (stock) Object.assign(chosen, { StockReturnID: stock.LocationID, name: stock.Name })
  }
  return {
    chosen,
    // A function, so that each rendering reads `chosen.name` again and shows a newly picked stock.
    field: () => h('div', { class: 'form' }, h(PickField, { label: 'Chọn kho trả về *', value: chosen.name, pick })),
  }
}

/**
 * Asks for the last confirmation. At the last stop it asks how the trip ends, unless the goods have to go back to a
 * stock first.
 */
async function agreedEnd(session: AtStop): Promise<object | undefined> {
  const { trip } = session
  if (!isLastLocationIncomplete(trip.ListLocation) || trip.IsMobileCancelDeliveryChooseStockReturn) {
    const message = 'Xác nhận HỦY GIAO HÀNG điểm giao này?'
    return (await dialogService.confirm({ title: 'Thông báo', message, takesAway: true })) ? {} : undefined
  }
  if (!trip.IsMobileTruckEmpty) return askTripEnd(session, { text: 'Xác nhận HỦY GIAO HÀNG kết thúc chuyến?' })
  // Agreeing without a yard brings up this question. Declining it closes the list of yards too,
  // and leads back to the reason.
  const none = { text: 'Vui lòng chọn bãi xe trước.', as: 'question' as const, closes: true }
  return askTripEnd(session, {
    text: 'Xác nhận HỦY GIAO HÀNG điểm cuối',
    yard: { close: 'Đóng', skip: undefined, none },
  })
}
