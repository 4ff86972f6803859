/*
 * Starts an accepted trip from its card, for one tenant only after two questions. The driver first
 * confirms the totals of orders and cash, then, if another trip on the list is planned earlier,
 * that this one should go first. A refusal at either point ends it before anything is started.
 */
import type { DITOMasterRow } from '@/records/distribution'
import { toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { settingService } from '@/services/session/setting.service'
import { distinct, sum } from '@/services/values'
import { startTrip } from '../../trip/start-trip'
import FastStartPopup from './fast-start.popup.vue'

/**
 * What the popup shows: an optional paragraph and lines with an emphasised part.
 */
export interface FastStartText {
  text?: string
  /** Lines of text, each with a bold part in its middle. */
  lines: [before: string, strong: string, after?: string][]
}

/**
 * Starts an accepted trip from its card. With one tenant the driver first confirms its figures, and that it is its
 * turn.
 */
export async function fastStart(trip: DITOMasterRow, trips: DITOMasterRow[]) {
  if (settingService.data.IsMeridox && !((await confirmFigures(trip)) && (await confirmTurn(trip, trips)))) return
  await startTrip(trip, 'fast')
}

/**
 * Only the main button yields true, so closing the popup in another way counts as a refusal.
 */
async function ask(title: string, popupdata: FastStartText, close: string, agree: string): Promise<boolean> {
  const buttons = [{ text: close }, { text: agree, main: true, onTap: () => true }]
  return (await dialogService.popup({ title, body: FastStartPopup, popupdata, buttons }).closed) === true
}

function confirmFigures({ ListGroupProduct, ListCOD }: DITOMasterRow) {
  // Several goods lines can belong to one order, so orders are counted by their distinct IDs:
  // lines of orders 7, 7 and 9 make 2.
  const orders = distinct((ListGroupProduct ?? []).map(({ OrderID }) => OrderID))
  const payments = ListCOD ?? []
  const text =
    'Tài xế vui lòng kiểm tra kĩ các thông tin trong chuyến. Nếu có sai sót vui lòng liên hệ điều phối để được điều chỉnh kịp thời trước khi rời điểm nhận hàng. ' +
    'Tài xế chịu trách nhiệm nếu không thông báo kịp thời và thao tác sai sót'
  const totals: FastStartText['lines'] = [
    ['- Tổng số đơn hàng của chuyến: ', grouped(orders.length)],
    ['- Tổng số đơn hàng COD của chuyến: ', grouped(payments.length)],
    ['- Tổng số tiền COD của chuyến: ', grouped(sum(payments, 'CODPrice'))],
  ]
  return ask('XÁC NHẬN', { text, lines: totals }, 'Quay lại', 'Xác nhận')
}

/** A trip without a planned start counts as the earliest. */
const planned = ({ ETD }: DITOMasterRow) => toDate(ETD)?.getTime() ?? 0

/**
 * Needs at least one trip in `trips`, since `reduce` has no initial value. On equal times the
 * later entry becomes `first`, but a trip that shares the earliest time still starts without a
 * question.
 */
async function confirmTurn(trip: DITOMasterRow, trips: DITOMasterRow[]): Promise<boolean> {
  const first = trips.reduce((earliest, other) => (planned(other) <= planned(earliest) ? other : earliest))
  if (planned(trip) <= planned(first)) return true
  return ask(
    'Thông báo',
    { lines: [['Chuyến ', first.Code, ' có ETD sớm hơn, bạn vẫn muốn bắt đầu chạy chuyến này?']] },
    'Đóng',
    'Bắt đầu chạy',
  )
}
