import { reactive, shallowReactive, watchEffect } from 'vue'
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
import { needsNote, reasonsOf } from '@/trips/reasons'
import { taskOf, type Rule } from '../../../trip/stop/controls'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop, Delivery } from '../../../trip/stop/stop-session'
import { takeStep } from '../../../trip/stop/take-step'
import AppointmentQuestion from './appointment-question.popup.vue'
import AppointmentPopup from './appointment.popup.vue'
import { isPutOffTooOften } from '../orders/later-time'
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
  hint?: string
  /** The hours with which the form opens. */
  start(now: Date): Hours
  picksDay: Rule
  /** Orders that stand in red can't be chosen. */
  refusesRed?: boolean
  /** How often an order may be put off, how many days ahead, and until which day. Undefined: there is no limit. */
  times?(session: AtStop): number | undefined
  daysAhead?(session: AtStop): number | undefined
  lastDay?(session: AtStop): DateValue
  /** Why no appointment is possible at this stop. */
  barred?(session: AtStop): string | undefined
  /** Asks how the trip ends, in place of the usual question, if the appointment ends it. */
  askEnd?(session: AtStop): Promise<object | undefined> | undefined
}

/** An order in the list from which the driver chooses. */
export interface LaterOrder {
  OrderID: number
  OrderCode: string
  RoutePrice: number
  /** The order has been put off as often as is allowed. */
  isOver: boolean
  isRed: boolean
}

/** The driver's entries. */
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

/** Puts orders off to a time that is agreed with the customer. */
export const recordRedeliverInfo = (rules: Appointment) => async (session: AtStop) => {
  const barred = rules.barred?.(session)
  if (barred) return offerOthers(session, barred)
  const seen = { ...session }
  const reasons = await reasonsOf('App_GroupReDeliveryReason_List')
  if (!reasons) return
  const opened = dates.getDateHM(new Date())
  const { kept } = top.value!
  const entry = (kept[rules.action] as Entry | undefined) ?? newEntry(session, rules, opened, reasons)
  // The office may take an order away while the form is open.
  const unwatch = watchEffect(() => {
    const rows = ordersOf(session, rules)
    Object.assign(entry.list, { rows, search: rows.length > 12 ? 'Nhập mã đơn hàng' : undefined })
  })

  async function confirm() {
    delete kept[rules.action]
    const orders = entry.list.rows
    const chosen = orders.filter(marksOf(entry.list).has)
    const agreed = { DateFrom: timeOf(entry, entry.from), DateTo: timeOf(entry, entry.to) }
    const refusal = refusalOf(session, rules, { ...agreed, opened, chosen, entry })
    if (refusal) return dialogService.deny(refusal)
    const fields = {
      ListID: chosen.map(({ OrderID }) => OrderID),
      ReasonID: entry.reason.lstSelected[0].ID,
      ReasonNote: entry.note || undefined,
      ...agreed,
    }
    const asked = rules.askEnd?.(session)
    if (!asked) return ask(seen, rules, fields, { chosen, total: orders.length })
    const end = await asked
    return !!end && closeStop(seen, rules.action, { ...fields, ...end })
  }
  function showPapers() {
    // The papers may be on another screen: the entries are kept until the driver is back.
    kept[rules.action] = entry
    return taskOf<Delivery>()('onNavigateShowImage')(session)
  }
  const { tenant, trip } = session
  const form: AppointmentForm = {
    code: trip.Code,
    hint: rules.hint,
    picksDay: !!rules.picksDay(session),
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
  unwatch()
  delete kept[rules.action]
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
  const most = times?.(session)
  const isOpen = (line: DITOGroupProduct) =>
    !line.IsCancelDelivery && line.DITOGroupProductStatusID !== lineStatus.delivered
  return distinctByField(session.lines.filter(isOpen), 'OrderID')
    .map(line => {
      const { OrderID, OrderCode = '', RoutePrice, IsNotAllowToRedeliveryToStock } = line
      const isOver = isPutOffTooOften(line, most)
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

/** An empty field makes an invalid date, with which every comparison is false. */
const timeOf = ({ day }: Hours, time: string) => new Date(`${dates.toYYMMDD(day)}T${time}`)

interface Entered {
  DateFrom: Date
  DateTo: Date
  /** When the form was opened. */
  opened: Date
  chosen: LaterOrder[]
  entry: Entry
}

function refusalOf(
  session: AtStop,
  rules: Appointment,
  { DateFrom, DateTo, opened, chosen, entry }: Entered,
): string | undefined {
  const [reason] = entry.reason.lstSelected
  const days = rules.daysAhead?.(session)
  const lastDay = toDate(rules.lastDay?.(session))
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

/** Shows the agreed time once more, and posts it when the driver confirms. */
async function ask(
  session: AtStop,
  rules: Appointment,
  fields: Fields,
  orders: { chosen: LaterOrder[]; total: number },
) {
  const asksDispatcher = rules.asksDispatcher(session)
  // The second half of a double tap must not confirm anything: it leads back to the form.
  const send = () =>
    tapTimer.run(() => (asksDispatcher ? request(session, rules, fields) : closeStop(session, rules.action, fields)))
  const buttons = [{ text: 'Hủy' }, { text: asksDispatcher ? 'Gửi đề nghị' : 'Xác nhận', main: true, onTap: send }]
  await dialogService.popup({
    title: 'Xác nhận hẹn hàng',
    body: AppointmentQuestion,
    popupdata: { ...fields, ...orders },
    buttons,
  }).closed
  return false
}

function request(session: AtStop, rules: Appointment, fields: Fields) {
  const { ListID, ReasonID, ReasonNote, DateFrom: ETAFrom, DateTo: ETATo } = fields
  const orders = ListID.map(ID => ({ ID, ReasonID, ReasonNote, ETAFrom, ETATo }))
  return closeStopByRequest(session, rules.request, orders, { request: { ETAFrom, ETATo }, fields })
}

/** Where no appointment is possible, the driver can deliver now or cancel the delivery. */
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
