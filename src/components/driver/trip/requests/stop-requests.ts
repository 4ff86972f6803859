/*
 * Loads the requests about one stop of the running trip and takes them back, for delivery and
 * container trips behind one interface. `load` finds the trip first and rejects if there is none,
 * then answers the rows together with a `withdraw` that is bound to that trip. Delivery trips post
 * once for each request, container trips once for all of them. Both read the list again before
 * they post, so that requests decided in the meantime drop out.
 */
import { versions } from '@/app/build'
import type { ActionRequest, RequestedGoods } from '@/records/action-request'
import type { DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import { attempt } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loadTrip } from '@/trips/trip-record'
import { runningContainerID } from '../../container/running-trip'
import { runningTripID } from '../running-trip'
import { requestsAt, rowsOf, stillOpen, withdraw, withdrawn } from './asked-once'

const { DOD } = apiService.url

/** The requests about one stop of the running trip. */
export interface StopRequests {
  /**
   * As they were when loaded; `withdraw` reads the list anew and leaves these as they are.
   */
  rows: ActionRequest[]
  /** Answers how many the server has taken back. The driver has been told of the others. */
  withdraw(requests: ActionRequest[]): Promise<number>
}

/** Delivery and container trips differ in their requests, and in some words. */
interface RequestScreen {
  load(stopID: number): Promise<StopRequests>
  /** The code stands above the kind. */
  codeFirst: boolean
  /**
   * By the kind of request. A kind may be missing, such as 92 at container trips.
   */
  names: Record<number, string>
  product(goods: RequestedGoods, settings: SysSetting): string | undefined
  quantity: { caption: string; field: 'QuantityBBGN' | 'QuantityReturn' }
}

const notFound = () => new Failure({ ErrorMessage: 'Không tìm thấy chuyến!' })

const names = {
  11: 'Huỷ giao',
  22: 'Giao 1 phần',
  33: 'Hẹn giao khác ngày, trả về kho',
  34: 'Hẹn giao sau (khác chuyến)',
  35: 'Hẹn giao trong ngày (cùng chuyến)',
  55: 'Chênh lệch COD',
  66: 'Giao 1 phần và chênh lệch COD',
  88: 'Trả về chênh lệch',
  89: 'Trả về cùng đơn',
  90: 'Thu hồi khác đơn',
}

/**
 * Uses the trip at hand if it contains the stop, and otherwise loads the running one. Where no
 * trip is running it falls back to the trip at hand, which lacks the stop, and so rejects.
 */
async function runningStop(id: number) {
  const stopIn = (trip?: DITOMaster) => trip?.ListLocation?.find(({ ID }) => ID === id)
  const held = apiService.getRunningItem() as DITOMaster | undefined
  const running = stopIn(held) ? undefined : await runningTripID()
  const trip = running ? await loadTrip(running) : held
  const stop = stopIn(trip)
  if (!trip || !stop) throw notFound()
  return { trip, stop }
}

const delivery: RequestScreen = {
  async load(stopID) {
    const place = await runningStop(stopID)
    return {
      rows: await requestsAt(place),
      async withdraw(requests) {
        // One reading and one message for all: the driver hears of a dead line, or of a decision, only once.
        const rows = await attempt(requestsAt(place), undefined, { anywhere: true })
        // Without a list nobody knows which requests are open, so nothing is posted.
        if (!rows) return 0
        const ids = requests.map(({ ID }) => ID)
        const open = stillOpen(rows, ids)
        let failure: unknown
        // The posts run side by side, and only the first failure is kept, so three refusals still
        // make one message.
        const how = { refusal: 'close', failed: (error: unknown) => (failure ??= error) } as const
        // With none left open the first ID is passed on all the same: `withdraw` finds it decided
        // in the same rows, posts nothing and tells the driver once.
        const posts = (open.length ? open : ids.slice(0, 1)).map(ID => withdraw(place, ID, how, async () => rows))
        const replies = await Promise.all(posts)
        if (failure) void dialogService.alertErr(failure, true)
        return replies.filter(Boolean).length
      },
    }
  },
  codeFirst: true,
  names: { ...names, 92: 'Cho phép xác nhận OTP giao hàng khi sản lượng giao ít hơn sản lượng chở' },
  // The name is shown only if the setting is on and its list of views includes this one; otherwise
  // the code is shown.
  product({ ProductName, ProductCode }, { IsMobileTruckShowProductName, ListMobileTruckShowProductName: views }) {
    return IsMobileTruckShowProductName && views?.some(({ ViewCode }) => ViewCode === 'RunningTrip_ActionRequest')
      ? ProductName
      : ProductCode
  },
  quantity: { caption: 'Sản lượng', field: 'QuantityBBGN' },
}

const container: RequestScreen = {
  async load(OPSLocationID) {
    const COTOMasterID = await runningContainerID()
    if (!COTOMasterID) throw notFound()
    const load = () =>
      rowsOf(DOD.Container_ActionRequest_List, { request: { COTOMasterID, OPSLocationID, ...versions } })
    return {
      rows: await load(),
      async withdraw(requests) {
        const ids = requests.map(({ ID }) => ID)
        // Filled when the body is built, after the second reading. If 7 and 8 are to go back and 7
        // has been decided, this becomes [8] and the answer is 1, so the caller can tell that not
        // all went back.
        let sent: number[] = []
        const body = withdrawn(load, ids, ListID => {
          sent = ListID
          return { action: { ActionType: 'cancelActionRequest', COTOMasterID, ListID, ...versions } }
        })
        // Fixed before the list is read again, so it also names requests that then drop out of the
        // body.
        const once = { subject: ids.map(id => `withdrawal of ${id}`) }
        return (await write(DOD.Container_Action, body, { refusal: 'close', once })) ? sent.length : 0
      },
    }
  },
  codeFirst: false,
  names,
  product: ({ ProductName }) => ProductName,
  quantity: { caption: 'Sản lượng trả về', field: 'QuantityReturn' },
}

export const requestScreens = { DI: delivery, CO: container }
