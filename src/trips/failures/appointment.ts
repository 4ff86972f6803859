import { reactive, shallowReactive } from 'vue'
import { marksOf, type PickList } from '@/controls/pick-list'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { Reason } from '@/flows/ask'
import { stopStatus } from '@/records/distribution'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import { dates, toDate, type DateValue } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { top } from '@/services/navigation'
import { grouped } from '@/services/numbers'
import { tapTimer } from '@/services/tap-timer'
import { distinctByField, when } from '@/services/values'
import { needsNote, reasonsOf } from '../reasons'
import { taskOf, type Rule } from '../stop/controls'
import { statusOf } from '../stop/stop-facts'
import type { AtStop, Delivery } from '../stop/stop-session'
import { takeStep } from '../stop/take-step'
import AppointmentQuestion from './appointment-question.popup.vue'
import AppointmentPopup from './appointment.popup.vue'
import { closeStop, closeStopByRequest } from './close-stop'

/** A day, and the hours on it as "HH:mm". */
interface Hours {
  day: Date
  from: string
  to: string
}

/** The rules for one way to deliver at an agreed time. Some depend on the tenant. */
export interface Appointment {
  action: 'deliveryAfter_Redelivery2' | 'deliveryAfter_ReturnOrder2'
  /** The kind of the request to the dispatcher, where he has to allow it. */
  request: number
  asksDispatcher: Rule
  /** A hint for the driver. */
  hint?: string
  /** The form's first hours. */
  start(now: Date): Hours
  picksDay: Rule
  /** Orders that stand in red can't be chosen. */
  refusesRed?: boolean
  /** How often an order may be put off, how many days ahead, and until which day. Nothing is no limit. */
  times?(session: AtStop): number | undefined
  daysAhead?(session: AtStop): number | undefined
  lastDay?(session: AtStop): DateValue
  /** Why there is no appointment to be had here. */
  barred?(session: AtStop): string | undefined
  /** Asked in place of the usual question where the trip ends with it. */
  askEnd?(session: AtStop): Promise<object | undefined> | undefined
}

/** An order as the driver ticks it. */
export interface LaterOrder {
  OrderID: number
  OrderCode: string
  RoutePrice: number
  /** It has been put off as often as is allowed. */
  isOver: boolean
  isRed: boolean
}

/** What the driver fills in. */
interface Entry extends Hours {
  list: PickList<LaterOrder>
  reason: SelectOptions<Reason>
  note: string
}

export interface AppointmentForm {
  code: string
  hint?: string
  picksDay: boolean
  showsMoney: boolean
  entry: Entry
  showPapers: () => unknown
}

/** Orders are delivered later, at a time that is agreed with the customer. */
export const recordRedeliverInfo = (way: Appointment) => async (session: AtStop) => {
  const barred = way.barred?.(session)
  if (barred) return offerOthers(session, barred)
  const reasons = await reasonsOf('App_GroupReDeliveryReason_List')
  if (!reasons) return
  const opened = dates.getDateHM(new Date())
  const orders = ordersOf(session, way)
  const { kept } = top.value!
  const entry = (kept[way.action] as Entry | undefined) ?? newEntry(session, way, opened, reasons)
  Object.assign(entry.list, { rows: orders, search: orders.length > 12 ? 'Nhập mã đơn hàng' : undefined })

  async function confirm() {
    delete kept[way.action]
    const chosen = orders.filter(marksOf(entry.list).has)
    const agreed = { DateFrom: timeOf(entry, entry.from), DateTo: timeOf(entry, entry.to) }
    const refusal = refusalOf(session, way, { ...agreed, opened, chosen, entry })
    if (refusal) return dialogService.deny(refusal)
    const fields = {
      ListID: chosen.map(({ OrderID }) => OrderID),
      ReasonID: entry.reason.lstSelected[0].ID,
      ReasonNote: entry.note || undefined,
      ...agreed,
    }
    const asked = way.askEnd?.(session)
    if (!asked) return ask(session, way, fields, { chosen, total: orders.length })
    const end = await asked
    return !!end && closeStop(session, way.action, { ...fields, ...end })
  }
  function showPapers() {
    // They may lie on another screen.
    kept[way.action] = entry
    return taskOf<Delivery>()('onNavigateShowImage')(session)
  }
  const { tenant, trip } = session
  const form: AppointmentForm = {
    code: trip.Code,
    hint: way.hint,
    picksDay: !!way.picksDay(session),
    showsMoney: !tenant.IsQuillbert,
    entry,
    showPapers,
  }
  const buttons = [{ text: 'Hủy bỏ' }, { text: 'Xác nhận hẹn giao', main: true, onTap: confirm }]
  await dialogService.popup({
    title: 'Nhập thông tin hẹn giao',
    body: AppointmentPopup,
    popupdata: form,
    buttons,
    cssClass: 'full-screen',
  }).closed
  delete kept[way.action]
}

function newEntry({ tenant }: AtStop, { refusesRed, start }: Appointment, now: Date, data: Reason[]): Entry {
  const list: Entry['list'] = {
    rows: [],
    heading: 'Mã đơn',
    chosen: [],
    pick: 'many',
    key: ({ OrderID }) => OrderID,
    lines: ({ OrderCode, RoutePrice }) => [
      OrderCode,
      ...when(!tenant.IsQuillbert, `Tiền cần thu: ${grouped(RoutePrice)}`),
    ],
    red: ({ isRed }) => isRed,
    locked: ({ isRed }) => !!refusesRed && isRed,
  }
  const reason = { ...selectOne('Chọn lý do hẹn giao', 'Name', 'ID', data), isRequire: true }
  return reactive({ ...start(now), list: shallowReactive(list), reason, note: '' })
}

/** The orders that are still to be delivered, the dearest first. */
function ordersOf(session: AtStop, { times }: Appointment): LaterOrder[] {
  const most = times?.(session) ?? 0
  const isOpen = (line: DITOGroupProduct) =>
    !line.IsCancelDelivery && line.DITOGroupProductStatusID !== lineStatus.delivered
  return distinctByField(session.lines.filter(isOpen), 'OrderID')
    .map(({ OrderID, OrderCode = '', RoutePrice, RescheduleCount, IsNotAllowToRedeliveryToStock }) => {
      const isOver = most > 0 && (RescheduleCount ?? 0) >= most
      return {
        OrderID,
        OrderCode,
        RoutePrice: RoutePrice ?? 0,
        isOver,
        isRed: isOver || !!IsNotAllowToRedeliveryToStock,
      }
    })
    .sort((a, b) => b.RoutePrice - a.RoutePrice)
}

/** No time, and a date that compares with none, where the field is empty. */
const timeOf = ({ day }: Hours, time: string) => new Date(`${dates.toYYMMDD(day)}T${time}`)

interface Made {
  DateFrom: Date
  DateTo: Date
  /** When the form was opened. */
  opened: Date
  chosen: LaterOrder[]
  entry: Entry
}

function refusalOf(
  session: AtStop,
  way: Appointment,
  { DateFrom, DateTo, opened, chosen, entry }: Made,
): string | undefined {
  const [reason] = entry.reason.lstSelected
  const days = way.daysAhead?.(session)
  const lastDay = toDate(way.lastDay?.(session))
  if (!chosen.length) return 'Vui lòng chọn ít nhất 1 đơn hàng.'
  if (!reason) return 'Vui lòng chọn lý do hẹn giao trước.'
  if (needsNote(reason) && !entry.note) return 'Vui lòng nhập ghi chú thêm.'
  if (DateFrom < opened) return 'Vui lòng chọn khoảng thời gian hẹn giao sau thời điểm hiện tại.'
  if (!(DateFrom < DateTo)) return 'Vui lòng chọn khoảng thời gian hẹn giao hợp lệ.'
  if (days && DateTo > dates.addDay(new Date(), days)) return `Đơn hàng bạn chọn đã hẹn giao quá ${days} ngày.`
  if (chosen.some(({ isOver }) => isOver))
    return 'Đơn hàng bạn chọn đã quá số lần hẹn giao, vui lòng thao tác Hủy giao hàng.'
  if (lastDay && dates.getDate(DateFrom) > dates.getDate(lastDay))
    return 'Ngày hẹn giao lớn hơn ngày PO hết hạn, vui lòng chọn lại ngày hẹn giao.'
}

interface Fields {
  ListID: number[]
  ReasonID: number
  ReasonNote?: string
  DateFrom: Date
  DateTo: Date
}

/** Shows the agreed time once more, and sends it. */
async function ask(session: AtStop, way: Appointment, fields: Fields, orders: { chosen: LaterOrder[]; total: number }) {
  const asksDispatcher = way.asksDispatcher(session)
  // The second half of a double tap agrees to nothing, and leads back to the form.
  const send = () =>
    tapTimer.run(() => (asksDispatcher ? request(session, way, fields) : closeStop(session, way.action, fields)))
  const buttons = [{ text: 'Hủy' }, { text: asksDispatcher ? 'Gửi đề nghị' : 'Xác nhận', main: true, onTap: send }]
  await dialogService.popup({
    title: 'Xác nhận hẹn hàng',
    body: AppointmentQuestion,
    popupdata: { ...fields, ...orders },
    buttons,
  }).closed
  return false
}

function request(session: AtStop, way: Appointment, fields: Fields) {
  const { ListID, ReasonID, ReasonNote, DateFrom: ETAFrom, DateTo: ETATo } = fields
  const orders = ListID.map(ID => ({ ID, ReasonID, ReasonNote, ETAFrom, ETATo }))
  return closeStopByRequest(session, way.request, orders, { request: { ETAFrom, ETATo }, fields })
}

/** The goods are delivered now, or not at all. */
function offerOthers(session: AtStop, why: string) {
  const instead = (run: (session: AtStop) => unknown) => () => {
    dialogService.closeAllPopup()
    void run(session)
  }
  const buttons = [
    { text: 'Hủy giao', takesAway: true, onTap: instead(taskOf<Delivery>()('onNavigateCancelDelivery')) },
    { text: 'Xác nhận giao', main: true, onTap: instead(deliver) },
  ]
  return dialogService.popup({ title: 'Thông báo', body: why, closeMark: true, buttons }).closed
}

async function deliver(session: AtStop) {
  if (statusOf(session) > stopStatus.planned) return takeStep(session, 'locationleave')
  if (await dialogService.tell('Vui lòng thao tác đến điểm trước..')) await takeStep(session, 'locationcome')
}
