import { reactive, shallowReactive } from 'vue'
import type { SelectOptions } from '@/controls/select'
import type { Reason } from '@/flows/ask'
import { requestKind } from '@/records/action-request'
import { stopKind, stopStatus } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import type { ReturnLine } from '@/records/return-line'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import { act } from '@/trips/actions'
import { reasonField } from '@/trips/reasons'
import { requestReturn } from '../request-approval'
import { namesOrders, needsRequest, statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { enterReturns, namesReturns } from '../../../trip/returns/enter-returns'
import { goodsGroups } from '../../../trip/returns/return-pickers'
import { takenBack } from '../../../trip/returns/taken-back'
import ProductReturnPopup from './product-return.popup.vue'

/** The goods that the driver takes back here, with his buttons. */
export interface ProductReturn {
  /** Lines that the server has. */
  stored: ReturnLine[]
  /** Lines that are not sent yet: goods of other orders are collected first. */
  collected: ReturnLine[]
  collectedAt: number
  ofOtherOrder: boolean
  namesProducts: boolean
  /** Why they go back, where the dispatcher has to allow it. */
  reason?: ReasonForm
  add(): unknown
  addByItself?(): unknown
  edit(line: ReturnLine): unknown
  remove(line: ReturnLine): unknown
}

/** The open popup, with what its flows need. */
interface OpenReturn {
  session: AtStop
  list: ProductReturn
  goods: ReturnType<typeof takenBack>
  /** The collected lines of the last try, and the driver's changes since. */
  tried: Set<ReturnLine>
}

interface ReasonForm {
  options: SelectOptions<Reason>
  note: string
  /** How often the reason was refused. Each refusal scrolls it into sight. */
  refusals: number
}

/** Goods that go back with the driver: empties, what a customer hands over, or goods of another order. */
export async function productReturn(session: AtStop, ofOtherOrder = false) {
  if (statusOf(session) <= stopStatus.planned)
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này!!!')
  const { trip, stop } = session
  const reason = ofOtherOrder && needsRequest(session, 'ReturnOtherOrder') ? reasonForm() : undefined
  const list: ProductReturn = shallowReactive({
    stored: [],
    collected: [],
    collectedAt: 0,
    ofOtherOrder,
    namesProducts: namesReturns(session, ofOtherOrder),
    reason,
    add: () => fillIn(open),
    edit: line => fillIn(open, line),
    addByItself: trip.IsMobileTruckAllowDriverToGetCombineProduct ? () => addByItself(open) : undefined,
    remove: line => remove(list, line),
  })
  const goods = takenBack(list, {
    place: `${trip.ID} ${stop.ID}`,
    url: apiService.url.DOD.Distribution_GroupReturn_List,
    masterID: trip.ID,
    // Those that a return holds already don't show.
    isListed: line => line.CATLocationFromID === stop.LocationID && (line.ReturnID ?? null) === null,
  })
  const open: OpenReturn = { session, list, goods, tried: new Set() }
  if (!(await goods.readAgain())) return
  // A request to the dispatcher only holds new goods.
  if (reason) list.stored = []
  const send = () => (reason ? request(session, list, reason) : saveCollected(open))
  // The second half of a double tap on the form's button hits this button: it must not send.
  const sends = {
    text: reason ? 'Gửi đề nghị' : 'Lưu',
    main: true,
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

/** Has the driver fill in new lines that the server prepares, or change one that was collected before. */
async function fillIn(open: OpenReturn, line?: ReturnLine) {
  const { session, list } = open
  const { trip, stop } = session
  const { ofOtherOrder } = list
  if (!((trip.MobileTruckOrderReturnType ?? 0) > 0))
    return dialogService.tell('Chưa thiết lập phương thức nhập hàng trả về.')
  if (!(await goodsGroups(session, ofOtherOrder))) return
  // Stores nothing: the server only makes lines for the form.
  const made = await act(trip, 'gengroupreturn', { IsHub: stop.LocationType === stopKind.hub }, { stop })
  if (!made) return
  const filled = await enterReturns(
    session,
    ofOtherOrder,
    line ? [line] : (made.ListReturn ?? []),
    lines => ofOtherOrder || save(open, lines),
  )
  if (!ofOtherOrder || !filled) return filled
  const fresh = filled.map(line => ({ ...line, IsNew: true }))
  if (line && open.tried.has(line)) fresh.forEach(line => open.tried.add(line))
  list.collectedAt = Date.now()
  list.collected = line
    ? list.collected.flatMap(other => (other === line ? fresh : [other]))
    : [...list.collected, ...fresh]
}

const save = async (
  { session: { trip, stop }, goods }: OpenReturn,
  ListGroupReturn: ReturnLine[],
  taken?: (isAsSent: boolean) => void,
) => {
  const { body, how } = goods.adds({ ListGroupReturn }, ListGroupReturn)
  const done = 'Thêm hàng lấy về thành công !!!'
  const accepted = (_: object, isAsSent: boolean) => {
    void how.accepted()
    taken?.(isAsSent)
  }
  return !!(await act(trip, 'addgroupreturn', body, { stop, done, ...how, accepted }))
}

/** If an earlier try has arrived, lines that were collected later are still to be sent. */
async function saveCollected(open: OpenReturn) {
  const { list, tried } = open
  open.tried = new Set([...tried, ...list.collected])
  const isSaved = await save(open, list.collected, isAsSent => {
    list.collected = isAsSent ? [] : list.collected.filter(line => !tried.has(line))
  })
  return isSaved && !list.collected.length
}

/** The server works out the returns for the delivered goods. */
async function addByItself({ session, goods }: OpenReturn) {
  const { trip, stop, lines } = session
  if (namesOrders(session) && lines.some(line => line.DITOGroupProductStatusID < lineStatus.delivered)) {
    return dialogService.tell(
      'Có đơn hàng chưa xác nhận giao hàng, không thể thêm hàng lấy về tự động theo hàng thành phẩm.',
    )
  }
  const done = 'Thêm hàng lấy về tự động thành công !!!'
  const { body, how } = goods.adds({})
  await act(trip, 'genCombineProductReturn', body, { stop, done, ...how })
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
  const lines = [...stored, ...collected]
  const [order] = session.lines
  const [reason] = options.lstSelected
  if (!lines.length) return dialogService.deny('Không có hàng trả về.')
  if (!reason || (reason.IsNoteRequired && !note)) {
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
