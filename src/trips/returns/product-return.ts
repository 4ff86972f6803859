/*
 * Runs the popup where a driver enters goods that go back with him; the popup and the functions
 * here share one list. Goods of this stop's own orders are posted by `save` as they are entered,
 * and the stored rows are then read again. Goods of another order gather in `collected` and go out
 * together on a tap of the button: through `save`, or through `request` where the dispatcher has
 * to allow it. The list is shallow reactive, so its arrays have to be replaced: a change inside
 * one would go unnoticed.
 */
import { reactive, shallowReactive } from 'vue'
import type { SelectOptions } from '@/controls/select'
import type { Reason } from '@/flows/ask'
import { requestKind } from '@/records/action-request'
import { stopKind, stopStatus } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import type { ReturnLine } from '@/records/return-line'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { when } from '@/services/values'
import { act } from '../actions'
import { reasonField } from '../reasons'
import { requestReturn } from '../requests/request-approval'
import { namesOrders, needsRequest, statusOf } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'
import { enterReturns, namesReturns } from './enter-returns'
import ProductReturnPopup from './product-return.popup.vue'
import { goodsGroups } from './return-pickers'

/** The goods that the driver takes back here, and what he can do with them. */
export interface ProductReturn {
  /** What the server has. */
  stored: ReturnLine[]
  /** What is still to go out: goods of other orders are collected first. */
  collected: ReturnLine[]
  collectedAt: number
  ofOtherOrder: boolean
  namesProducts: boolean
  /** Why they go back, where the dispatcher has to allow it. */
  reason?: ReasonForm
  /** Lines whose answer was lost: the server may have them. */
  lost?: string
  add(): unknown
  addByItself?(): unknown
  edit(line: ReturnLine): unknown
  remove(line: ReturnLine): unknown
}

interface ReasonForm {
  options: SelectOptions<Reason>
  note: string
  /** Each brings the reason into sight. */
  refusals: number
}

/** The stored lines of this stop that no return holds yet. */
async function linesHere({ trip, stop }: AtStop): Promise<ReturnLine[] | undefined> {
  // The answer covers the whole trip and is narrowed to this stop's place. Null becomes an empty
  // list, while undefined is passed on so that callers can stop. A ReturnID of 0 counts as held.
  const lines = await read<ReturnLine[]>(apiService.url.DOD.Distribution_GroupReturn_List, { masterID: trip.ID })
  return lines === undefined
    ? undefined
    : (lines ?? []).filter(line => line.CATLocationFromID === stop.LocationID && (line.ReturnID ?? null) === null)
}

/** Goods that go back with the driver: empties, what a customer hands over, or goods of another order. */
export async function productReturn(session: AtStop, ofOtherOrder = false) {
  if (statusOf(session) <= stopStatus.planned)
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này!!!')
  // Its presence switches the popup: the list opens without the stored lines, and the button sends
  // a request instead of saving.
  const reason = ofOtherOrder && needsRequest(session, 'ReturnOtherOrder') ? reasonForm() : undefined
  const stored = await linesHere(session)
  if (!stored) return
  const list: ProductReturn = shallowReactive({
    stored: reason ? [] : stored,
    collected: [],
    collectedAt: 0,
    ofOtherOrder,
    namesProducts: namesReturns(session, ofOtherOrder),
    reason,
    add: () => fillIn(session, list),
    edit: line => fillIn(session, list, line),
    addByItself: session.trip.IsMobileTruckAllowDriverToGetCombineProduct
      ? () => addByItself(session, list)
      : undefined,
    remove: line => remove(list, line),
  })
  const send = () => (reason ? request(session, list, reason) : save(session, list, list.collected))
  // A double tap on the button of the popup above it ends up here.
  const sends = {
    text: reason ? 'Gửi đề nghị' : 'Lưu',
    main: true,
    // A tap 300 ms after collecting gives false and sends nothing; one after 500 ms sends.
    onTap: () => Date.now() - list.collectedAt > 400 && send(),
  }
  const buttons = [{ text: 'Đóng' }, ...when(ofOtherOrder, sends)]
  const cssClass = ofOtherOrder ? 'full-screen' : undefined
  const sent = await dialogService.popup({
    title: 'Hàng lấy về',
    body: ProductReturnPopup,
    popupdata: list,
    buttons,
    cssClass,
  }).closed
  if (sent && reason) await session.reload()
}

const reasonForm = (): ReasonForm =>
  reactive({ options: reasonField('App_ReasonProductReturn_List', 'Chọn lý do trả về'), note: '', refusals: 0 })

/** New lines as the server prepares them, or one that was collected before. */
async function fillIn(session: AtStop, list: ProductReturn, line?: ReturnLine) {
  const { trip, stop } = session
  const { ofOtherOrder } = list
  if (!((trip.MobileTruckOrderReturnType ?? 0) > 0))
    return dialogService.tell('Chưa thiết lập phương thức nhập hàng trả về.')
  if (!(await goodsGroups(session, ofOtherOrder))) return
  // Also called for an edit, where the answer only decides whether to go on: the given line is
  // entered then, not `ListReturn`.
  const made = await act(trip, 'gengroupreturn', { IsHub: stop.LocationType === stopKind.hub }, { stop })
  if (!made) return
  const filled = await enterReturns(
    session,
    ofOtherOrder,
    line ? [line] : (made.ListReturn ?? []),
    lines => ofOtherOrder || save(session, list, lines),
  )
  if (!filled || !ofOtherOrder) return
  const fresh = filled.map(line => ({ ...line, IsNew: true }))
  list.collectedAt = Date.now()
  // An edited line gives way to its new rows in the same place: A, B, C with B entered as two rows
  // becomes A, B1, B2, C. It is found by identity, so `line` must be the very object that
  // `collected` holds.
  list.collected = line
    ? list.collected.flatMap(other => (other === line ? fresh : [other]))
    : [...list.collected, ...fresh]
}

async function save(session: AtStop, list: ProductReturn, ListGroupReturn: ReturnLine[]): Promise<boolean> {
  const { trip, stop } = session
  const done = 'Thêm hàng lấy về thành công !!!'
  const sent = JSON.stringify(ListGroupReturn)
  // The same lines again after a lost answer. With 2 rows known and 3 read now, the earlier
  // attempt counts as made and nothing is posted; with 2 read, they go out again. If the rows
  // can't be read it stops, since a second post might store the goods twice.
  if (list.lost === sent) {
    // Counted first, because `readAgain` replaces the stored rows.
    const before = list.stored.length
    if (!(await readAgain(session, list))) return false
    if (list.stored.length > before) {
      loading.show({ template: done })
      return true
    }
  }
  function failed(error: unknown) {
    list.lost = sent
    void dialogService.alertErr(error, true)
  }
  return !!(await act(
    trip,
    'addgroupreturn',
    { ListGroupReturn },
    { stop, done, failed, accepted: () => void readAgain(session, list) },
  ))
}

/** Answers whether the list has come. */
async function readAgain(session: AtStop, list: ProductReturn): Promise<boolean> {
  // After a failure the old rows stay; an empty answer clears them.
  const stored = await linesHere(session)
  if (stored) list.stored = stored
  return !!stored
}

/** The server works out what goes back for the goods that have been delivered. */
async function addByItself(session: AtStop, list: ProductReturn) {
  const { trip, stop, lines } = session
  // Where `namesOrders` holds, a single line below delivered stops the whole call.
  if (namesOrders(session) && lines.some(line => line.DITOGroupProductStatusID < lineStatus.delivered)) {
    return dialogService.tell(
      'Có đơn hàng chưa xác nhận giao hàng, không thể thêm hàng lấy về tự động theo hàng thành phẩm.',
    )
  }
  const done = 'Thêm hàng lấy về tự động thành công !!!'
  if (await act(trip, 'genCombineProductReturn', {}, { stop, done })) await readAgain(session, list)
}

async function remove(list: ProductReturn, line: ReturnLine) {
  const agreed = await dialogService.confirm({
    title: 'Xác nhận',
    message: 'Xóa hàng hóa?',
    cancelText: 'Đóng',
    okText: 'Xóa',
    takesAway: true,
  })
  if (agreed) list.collected = list.collected.filter(other => other !== line)
}

async function request(session: AtStop, { stored, collected }: ProductReturn, form: ReasonForm) {
  const { options, note } = form
  // The list opens without stored lines when a reason is needed, but `addByItself` can fill them
  // in, so both kinds go along.
  const lines = [...stored, ...collected]
  // The request is filed under the order of the first goods line, even if the session has lines of
  // several.
  const [order] = session.lines
  const [reason] = options.lstSelected
  if (!lines.length) return dialogService.deny('Không có hàng trả về.')
  if (!reason || (reason.IsNoteRequired && !note)) {
    // A counter and not a flag, so that a second refusal in a row is a change too.
    form.refusals++
    return dialogService.deny(reason ? 'Vui lòng nhập ghi chú thêm cho lý do trả về.' : 'Vui lòng chọn lý do trả về.')
  }
  if (!order) return dialogService.deny('Điểm giao không có hàng hóa!!')
  const asked = { OrderCode: order.OrderCode, ID: order.OrderID, ReasonID: reason.ID, ReasonNote: note }
  return !!(await requestReturn(
    session,
    requestKind.returnOtherOrder,
    asked,
    lines.map(line => ({ ...line, QuantityBBGN: line.Quantity })),
  ))
}
