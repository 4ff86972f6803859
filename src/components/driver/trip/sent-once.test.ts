/*
 * Plays a driver's actions at a stop while the server's answer to one of them is lost, or the
 * request itself is cut, and checks what was posted in the end. The tables `flows` and `steps` say
 * where each action starts, how its popups are answered and which action the server must get.
 * `lose` opens the app, builds the stop, sets the fault and hands over to `drive`, which answers
 * one popup after another until none is left. A request that was cut still counts among the posted
 * ones, so sending it again gives two entries.
 */
import { expect, test } from 'vitest'
import { shallowReactive } from 'vue'
import { addHub, onDropHub } from '../distribution/board/hubs'
import { general } from '../distribution/stop/profile'
import type { PickList } from '@/controls/pick-list'
import { requestKind } from '@/records/action-request'
import { dialogService } from '@/services/dialogs/dialog.service'
import { closeLayers, layers, tapButton, type OpenLayer } from '@/services/dialogs/layers'
import { settingService } from '@/services/session/setting.service'
import { sampleTrips } from '../../../../server/data/trips'
import { postedActions } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { locationCancelGetByLocationTo } from '../distribution/stop/failures/cancel-pickup'
import { onProcessCancelDelivery } from '../distribution/stop/failures/failed-orders'
import { deliveryFailAction } from '../distribution/stop/failures/other-trip'
import { locationConfirmCOD } from '../distribution/stop/money/cod'
import { showPopupConfirmDelivery } from '../distribution/stop/money/confirm-delivery'
import { locationConfirmDirectPayment } from '../distribution/stop/money/freight'
import { requestReturn } from '../distribution/stop/request-approval'
import type { AtStop, StopStep } from './stop/stop-session'
import { loadListLocationTo } from '../distribution/stop/extras/delivery-points'
import { onReCordWorkingTime } from '../distribution/stop/extras/rental-shift'
import { loadTrip } from '@/trips/trip-record'

/** The driver's first try, and one in which he says something else. */
type Try = 1 | 2

/**
 * One action of the driver, with the stop where it happens. Places count from 1, so place 2 is the
 * second location of the trip.
 */
interface Flow {
  /** A sample trip, and the place of the stop in it. */
  at: [code: string, place: number]
  /**
   * Gets the number of the try as well, though a function that takes only the stop can stand here
   * directly.
   */
  start: (at: AtStop, time: Try) => unknown
  /**
   * The driver's part in a popup, beyond the usual: fills in its form, or answers an action in place of its main
   * button.
   */
  answer?: (form: Form, time: Try, at: AtStop) => unknown
  /**
   * The `ActionType` expected among the posts.
   */
  action: string
}

/** All that the popups below hold. */
type Form = Partial<PickList> & {
  /**
   * The popups are told apart by the members they hold, so an `answer` has to check for a member
   * before it uses it.
   */
  [Name in 'collected' | 'notCollected' | 'all' | 'confirm']?: (of?: unknown) => unknown
} & { item?: object; list?: PickList; text?: string; shift?: { data: object[]; lstSelected: object[] } }

/**
 * Enters a price of 1000 in the first try and 2000 in the second, so that the two differ. The
 * function returned is tapped in place of the main button, with the stop's first payment. For a
 * popup without the named method the result is undefined, and `drive` goes on to its usual answer.
 */
const payment = (name: 'collected' | 'notCollected' | 'all') => (form: Form, time: Try, at: AtStop) => {
  if (form.item) Object.assign(form.item, { Price: time * 1000, Note: `${time}` })
  return form[name] && (() => form[name]!(at.stop.ListPaymentDirect![0]))
}

/**
 * The keys become part of the test names. A flow without `answer` gets by with what `drive` does
 * in any popup.
 */
const flows: Record<string, Flow> = {
  'cash of an order': {
    at: ['TIEN-COD', 2],
    start: locationConfirmCOD,
    answer: payment('collected'),
    action: 'confirmpaymentcod',
  },
  'cash that was not collected': {
    at: ['TIEN-COD', 2],
    start: locationConfirmCOD,
    answer: payment('notCollected'),
    action: 'confirmpaymentcod',
  },
  'cash of all orders': {
    at: ['TIEN-COD', 2],
    start: locationConfirmCOD,
    answer: payment('all'),
    action: 'confirmpaymentcodall',
  },
  'freight that was not paid': {
    at: ['TIEN-CUOC', 2],
    start: locationConfirmDirectPayment,
    answer: payment('notCollected'),
    action: 'confirmnopaymentorder',
  },
  'an order with what it costs': {
    at: ['TIEN-DONG', 2],
    start: showPopupConfirmDelivery,
    // Confirms the lines that share the order of the last line. With lines of orders 1, 2 and 2,
    // those are the last two. Only the note differs between the tries.
    answer(form, time, { lines }) {
      if (form.item) Object.assign(form.item, { Note: `${time}` })
      return form.confirm && (() => form.confirm!(lines.filter(({ OrderID }) => OrderID === lines.at(-1)!.OrderID)))
    },
    action: 'confirmDeliveryAndCod',
  },
  'a request for goods that go back': {
    at: ['TIEN-COD', 2],
    // The request is made without a form, so a bare popup that holds `at` stands in for one. It
    // gives `drive` something to answer, and to answer again after the failure.
    start: at => dialogService.popup({ popupdata: { at } }),
    // The key `at` tells this popup from the failure message and others that may come up. The
    // quantity sent back is 1 in the first try and 2 in the second.
    answer: (form, time, at) =>
      'at' in form &&
      (async () =>
        !!(await requestReturn(at, requestKind.returnSameOrder, { ID: at.lines[0].OrderID, ReasonID: 1 }, [
          { ...at.lines[0], QuantityReturn: time },
        ]))),
    action: 'actionRequest',
  },
  'a request for another trip': { at: ['HONG-GIAO', 3], start: deliveryFailAction, action: 'actionRequest' },
  'a delivery by another trip': { at: ['HONG-GIAO', 2], start: deliveryFailAction, action: 'deliveryAfter_Failed' },
  'an order that is not taken': { at: ['HONG-GIAO', 2], start: onProcessCancelDelivery, action: 'deliveryFailed' },
  'goods that are not picked up': {
    at: ['HONG-NHAN', 1],
    start: locationCancelGetByLocationTo,
    action: 'locationcancelgetbylocationto',
  },
  'further points of a delivery': {
    at: ['DIEM-1', 4],
    start: loadListLocationTo,
    // The first try takes one point and the second takes two. This overrides the rows that `drive`
    // has chosen just before.
    answer(form, time) {
      if (form.list) form.list.chosen = form.list.rows.slice(0, time)
    },
    action: 'addLocationTo',
  },
  'shifts of a rented truck': {
    at: ['DIEM-4', 2],
    start: onReCordWorkingTime,
    // The number of the try serves as the number of trips. `Object.assign` returns the form, so
    // the same expression goes on to select the first shift.
    answer: (form, NumOfTrip) => {
      if (form.shift) Object.assign(form, { NumOfTrip }).shift!.lstSelected = form.shift.data.slice(0, 1)
    },
    action: 'recordRentalOrder',
  },
  'goods that are set down in a yard': { at: ['DIEM-1', 4], start: at => onDropHub(at.trip), action: 'dropHub' },
  'a yard on the way': { at: ['DIEM-1', 4], start: at => addHub(at.trip, at.stop, at.reload), action: 'addHub' },
}

/**
 * Makes a flow that posts its step directly, with no fields and no form to fill in.
 */
const step = (at: Flow['at'], action: StopStep): Flow => ({
  at,
  start: session => general.post({ step: action, session, fields: {} }),
  action,
})
/** There is nothing to say differently. */
const steps: Record<string, Flow> = {
  'an arrival': step(['DIEM-1', 4], 'locationcome'),
  'a departure': step(['HONG-GIAO', 2], 'locationleave'),
}

/** A stop that is never loaded again: the driver keeps his old view of it. */
async function standAt([code, place]: Flow['at']): Promise<AtStop> {
  // The trip is loaded through the app's own `loadTrip`, so the stop holds what the server sends.
  // Both assertions rely on the code being that of a sample trip.
  const trip = (await loadTrip(sampleTrips.find(trip => trip.code === code)!.id))!
  return shallowReactive({
    ...general.unknown(),
    trip,
    ...general.at(trip, trip.ListLocation[place - 1].ID),
    tenant: settingService.data,
    settings: {},
    profile: general,
    variant: 'distribution_running_detail',
    isInSight: () => true,
    reload: async () => {},
    leave: dialogService.closeAllPopup,
    moveTo: dialogService.closeAllPopup,
  } as unknown as AtStop)
}

/**
 * A popup whose body is a component, or that has no body, is known by its title.
 */
const textOf = ({ title, body }: OpenLayer) =>
  typeof body === 'string' ? body : body && 'markup' in body ? body.markup : String(title)
/**
 * Compared with the whole text of the popup, so it has to match the app's wording to the letter.
 */
const stored = 'Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.'
const fails = (text: string) => text.startsWith('Lỗi')

/**
 * After a failure, `repeated` gives the same answers again, and `corrected` gives those of the
 * second try in whatever is still open. `begun anew` closes all layers and starts the flow afresh
 * with the second answers.
 */
type Way = 'repeated' | 'corrected' | 'begun anew'

/** The driver answers every question, and goes on after a failure as `way` says. Answers the texts that he has read. */
async function drive({ start, answer }: Flow, at: AtStop, way: Way): Promise<string[]> {
  const read: string[] = []
  let time: Try = 1
  // Not awaited, because the flow may finish only after its popups have been answered in the loop
  // below.
  const begin = () => void Promise.resolve(start(at, time))
  begin()
  // Counts the turns without a layer. Any open layer sets the count back, so the drive ends after
  // about 15 empty turns of 2 ms each.
  for (let idle = 0; idle < 15; idle++) {
    await new Promise(resolve => setTimeout(resolve, 2))
    const layer = layers.at(-1)
    if (layer) idle = 0
    // An overlay asks nothing, and a busy layer is still at work on the last tap. Both are waited
    // for.
    if (!layer || layer.kind === 'overlay' || layer.busy) continue
    const text = textOf(layer)
    read.push(text)
    // He sees what is stored, and does not enter it once more.
    if (way === 'begun anew' && text === stored) return read
    // Open layers keep resetting `idle`, so without this limit a popup that keeps coming back
    // would hold the loop forever.
    if (read.length > 30) throw new Error(`The flow goes round: ${read.join(' → ')}`)
    if (fails(text)) {
      layer.close(true)
      if (way !== 'repeated') time = 2
      if (way === 'begun anew') closeLayers()
      // If the form is still open under the failure message, it is answered again in the next
      // turn. Otherwise the flow has to be started once more.
      if (!layers.length) begin()
      continue
    }
    const form = (layer.popupdata ?? {}) as Form
    // Another reason, another yard, but the same orders.
    for (const list of [form, form.list])
      if (Array.isArray(list?.rows)) list.chosen = [list.rows[list.pick === 'many' ? 0 : time - 1]]
    if ('text' in form) form.text = `${time}`
    // Comes after the general filling in, so that a flow can replace a choice made there.
    const own = answer?.(form, time, at)
    // The flow's own action goes first, then the `answer` of a pick list with the chosen rows, and
    // last the main button.
    const inPlace = typeof own === 'function' ? own : form.answer && (() => form.answer!(form.chosen!))
    const main = layer.buttons?.find(button => button.main)
    // Not awaited, since the tap may open another popup that this loop has to answer before the
    // tap can finish.
    void tapButton(layer, inPlace ? { text: '', onTap: inPlace as () => unknown } : (main ?? { text: '' }))
  }
  return read
}

async function lose(name: string, fault: 'lost' | 'cut', way: Way) {
  const flow = flows[name] ?? steps[name]
  const { tenant } = await openApp('KPI', { as: sampleTrips.find(({ code }) => code === flow.at[0])!.driver })
  const at = await standAt(flow.at)
  // Set after the stop has loaded, and for one call only, so the next try gets a normal answer.
  tenant.answer('Distribution_Action', { fault, times: 1 })
  const read = await drive(flow, at, way)
  // Exactly one failure shows that the fault did strike and that the second try went through.
  expect(read.filter(fails)).toHaveLength(1)
  return {
    posted: postedActions(tenant).map(({ ActionType }) => ActionType),
    /** A driver who has changed his answer since is told that the first version is stored. */
    isTold: read.includes(stored),
  }
}

const ways: Way[] = ['repeated', 'corrected', 'begun anew']
// Runs each flow in all three ways: 14 flows give 42 cases. The lost answer belongs to a post that
// the server has stored, hence the single entry. Only a driver who gives other answers is told so.
test.each(Object.keys(flows).flatMap(name => ways.map(way => [name, way] as const)))(
  '%s, %s after a lost answer, reaches the server once',
  async (name, way) =>
    expect(await lose(name, 'lost', way)).toEqual({ posted: [flows[name].action], isTold: way !== 'repeated' }),
)

test.each(Object.keys(steps))(
  '%s whose answer was lost counts as taken, and goes out again if it never arrived',
  async name => {
    const { action } = steps[name]
    // Each call of `lose` opens the app anew, so the posts of the first do not count in the
    // second.
    expect(await lose(name, 'lost', 'repeated')).toEqual({ posted: [action], isTold: false })
    expect(await lose(name, 'cut', 'repeated')).toEqual({ posted: [action, action], isTold: false })
  },
)

test.each(Object.keys(flows))('%s that never arrived goes out again', async name => {
  const { action } = flows[name]
  // Nothing was stored, so the corrected version goes out without the message about an earlier
  // one.
  expect(await lose(name, 'cut', 'corrected')).toEqual({ posted: [action, action], isTold: false })
})
