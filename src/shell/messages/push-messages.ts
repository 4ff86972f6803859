import { push, type ReceivedMessage } from '@/device/push'
import { signal } from '@/device/signal'
import type { DockTime, OrderPayment, PushMessage } from '@/records/push-message'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { layers, markup, openLayer, type LayerOptions } from '@/services/dialogs/layers'
import { goBack, goInRole, goState, top } from '@/services/navigation'
import { keepToken } from './push-token'
import { readNotify } from '@/services/api/read-notify'
import { session } from '@/services/session/session'
import { onSession } from '@/services/session/session-events'
import { mgr } from '@/services/session/sign-in-client'
import { holdsUnsent, refreshState } from '@/services/unsent'
import CodTotalPopup from './cod-total.popup.vue'
import DockTimePopup from './dock-time.popup.vue'
import { log } from '@/app/log'
import { roadOf } from './message-roads'
import OrderPaymentPopup from './order-payment.popup.vue'
import type { StateName } from '@/app/states'

export function installPushMessages() {
  push
    .start({ token: keepToken, message: receiveMessage })
    .catch((error: Error) => dialogService.alert({ message: `FirebaseMessaging: ${error.message}` }))
}

export function receiveMessage({ wasTapped, title, body = '', data }: ReceivedMessage) {
  // The server may have sent it before it learned that the user has signed out.
  if (!mgr.getUser()) return
  if (!wasTapped) signal()
  if (!data) {
    // Without data the message leads nowhere: it is only a text to read.
    if (!wasTapped) notice({ title: title || 'Thông báo', body: markup(body), buttons: ok() })
    return
  }
  const message = JSON.parse(data) as PushMessage
  if (wasTapped) openMessage(message)
  else showMessage(message, title, body)
}

// Tapped in the phone's list of notifications

/** The message that started the app: its screen needs the rights, which are still on their way. */
let waiting: { message: PushMessage; tappedAt?: StateName } | undefined

function openMessage(message: PushMessage) {
  if (!session.userInfo.Email) return void (waiting = { message, tappedAt: top.value?.state })
  const road = roadOf(message, 'phone')
  if (road) road()
  else goState('main')
}

onSession('started', () => {
  const { message, tappedAt } = waiting ?? {}
  waiting = undefined
  // If the user has opened another screen in the meantime, he stays there. A message without a screen of its own leads
  // to the home screen, where he is already.
  if (message && (inSight('main') || top.value?.state === tappedAt)) roadOf(message, 'phone')?.()
})
onSession('ended', () => (waiting = undefined))

// Received while the app is in front

interface MessageRule {
  types: number[]
  /** Holds only while a trip is running. */
  running?: true
  /** The message is ignored unless this screen is in sight. */
  only?: StateName
  /** Closes notices that are still open. */
  closes?: true
  /** Restarts the visible screen: any one, or only this one. */
  reloads?: true | StateName
  show?: (message: PushMessage) => unknown
}

const rules: MessageRule[] = [
  { types: [3], running: true, show: showTripChange },
  { types: [5, 6], running: true, closes: true, reloads: true, show: showOrderPayment },
  { types: [7], running: true, closes: true, reloads: true, show: showContent },
  { types: [8], running: true, closes: true, reloads: true, show: showDockTime },
  { types: [9], only: 'stock_list_check_master', closes: true, reloads: true },
  { types: [10], closes: true, reloads: 'stock_list_check_master', show: showContent },
  { types: [16], show: showCodTotal },
  { types: [111], closes: true, show: showRequestAnswer },
  { types: [112], closes: true, reloads: 'distribution_meridox_showStatusLocation', show: showStopChange },
  { types: [61], closes: true, show: showDockCall },
]

const inSight = (state: StateName) => top.value?.state === state

function showMessage(message: PushMessage, title?: string, body?: string) {
  log(message)
  session.newNotification = true
  const rule = rules.find(
    ({ types, running }) => types.includes(message.MessageTypeID) && (!running || session.trip.running),
  )
  if (!rule) return void showGeneral(message, title, body)
  const { only, closes, reloads, show } = rule
  if (only && !inSight(only)) return
  if (closes) closeNotices()
  if (reloads === true || (reloads && inSight(reloads))) void refreshState()
  show?.(message)
}

const closeNotices = () =>
  layers.filter(({ kind, notice }) => notice && kind === 'popup').forEach(layer => layer.close())
const notice = (options: LayerOptions) => openLayer('popup', { ...options, notice: true })
const ok = (onTap?: () => void) => [{ text: 'OK', main: true, onTap }]

/** Opens the screen that the message is about. With unsent entries the user stays where he is. */
const moveOn = (go: () => void) => (holdsUnsent() ? void refreshState() : go())

function showContent({ Content = '' }: PushMessage) {
  notice({ body: markup(Content), buttons: ok() })
}

function showTripChange({ Content = '', TypeID }: PushMessage) {
  const goOn = () => {
    if (TypeID === 1) moveOn(() => goInRole('distribution_status'))
    if (TypeID === 2) moveOn(() => goInRole('container_status'))
    if (TypeID === 3) moveOn(() => goInRole('distribution_status', { TabIndex: 3 }))
  }
  openLayer('alert', { title: 'Thông báo', body: markup(Content), buttons: ok(goOn), notice: true })
}

async function showOrderPayment(message: PushMessage) {
  const order = await getDataOrder(message)
  if (order)
    notice({ body: OrderPaymentPopup, popupdata: { ...order, MessageTypeID: message.MessageTypeID }, buttons: ok() })
}

async function showDockTime(message: PushMessage) {
  const dock = await getDockInfo(message)
  if (dock) notice({ body: DockTimePopup, popupdata: dock, buttons: ok() })
}

function showCodTotal({ DataNumber = 0 }: PushMessage) {
  if (DataNumber > 0) notice({ body: CodTotalPopup, popupdata: { COD: DataNumber }, buttons: ok() })
}

function showRequestAnswer({ Content = '' }: PushMessage) {
  const goOn = () => {
    closeNotices()
    if (inSight('distribution_meridox_sendRequest')) moveOn(goBack)
    if (inSight('distribution_meridox_showStatusLocation')) void refreshState()
  }
  notice({ body: markup(Content), buttons: ok(goOn) })
}

function showStopChange({ Content = '', ID }: PushMessage) {
  if (inSight('distribution_meridox_showStatusLocation')) return
  const goOn = () => {
    closeNotices()
    moveOn(() => goInRole('distribution_meridox_showStatusLocation', { ID }))
  }
  notice({ body: markup(Content), buttons: ok(goOn) })
}

function showDockCall(message: PushMessage) {
  const confirm = { text: 'Xác nhận', main: true, onTap: () => void markRead(message) }
  notice({
    title: 'Thông báo',
    body: markup(message.Content ?? ''),
    fixed: true,
    buttons: [{ text: 'Xem sau' }, confirm],
  })
}

let isGeneralOpen = false

/** Shows one message at a time: the user finds later ones in the list that its button opens. */
async function showGeneral(message: PushMessage, title?: string, body = '') {
  if (isGeneralOpen) return
  isGeneralOpen = true
  const { IsMustRead, IsRead } = message
  const isWorking = holdsUnsent()
  // An absent field is neither true nor false. A user with unsent entries may always read the message later.
  const mayWait = IsMustRead === false || IsRead === true || isWorking
  const mustMark = IsMustRead === true && IsRead === false
  void refreshState()
  const buttons = [
    // The button that stands out takes nothing away from the user.
    ...(mayWait ? [{ text: 'Xem sau', main: isWorking }] : []),
    { text: 'Xem thông báo', main: !isWorking, onTap: () => true },
  ]
  const opens = await notice({ title: title || 'Thông báo', body: markup(body), fixed: true, buttons }).closed
  isGeneralOpen = false
  if (!opens) return
  const visit = top.value
  // The overlay takes no taps, but a field may still have the focus.
  let hasTyped = false
  const note = () => void (hasTyped = true)
  addEventListener('input', note)
  const isRead = !mustMark || (await markRead(message))
  removeEventListener('input', note)
  // A late answer leads nobody away from another screen, or from what he has typed since his tap.
  if (!isRead || hasTyped || top.value !== visit) return
  goState('notification')
  apiService.setReadNewNotification()
}

// Requests

async function markRead({ MessageID }: PushMessage): Promise<boolean> {
  const isRead = await readNotify(MessageID)
  if (!isRead) void refreshState()
  return isRead
}

const getDataOrder = ({ MasterID, DataID }: PushMessage) =>
  load<OrderPayment>(apiService.url.DOD.Distribution_GetOrderInfoByTrip, { MasterID, OrderID: DataID })

const getDockInfo = ({ DataID }: PushMessage) =>
  load<DockTime>(apiService.url.DOD.Distribution_GetDockInfo, { ID: DataID })

/** Undefined: the request failed and the user has been told, or somebody else has signed in meanwhile. */
async function load<Reply>(url: string, filter: object): Promise<Reply | undefined> {
  const user = mgr.getUser()
  const failed = async (error: unknown) => {
    await dialogService.alertErr(error, true)
    void refreshState()
  }
  // `quiet`: the user did not ask for the message, so no overlay makes him wait for its details.
  const reply = await read<Reply>(url, { filter }, { loads: true, anywhere: true, quiet: true, failed })
  if (reply === null) await failed({})
  return reply && user === mgr.getUser() ? reply : undefined
}
