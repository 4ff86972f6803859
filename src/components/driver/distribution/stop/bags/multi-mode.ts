/*
 * Lets the driver make, remove and fill lists of bags that go on by other means of transport.
 * `showPopupListBD10MultiMode` opens the popup and hands it `createList` and `removeList` as
 * actions. If the popup closes with a list, `scanBD8` gathers the single bags of that list. All of
 * them share the session and read its trip at the moment of use, because the trip can be renewed
 * while a popup is open.
 */
import { shallowReactive } from 'vue'
import type { ReadCode } from '@/flows/scan-list'
import { stopStatus } from '@/records/distribution'
import type { PostalBag, SingleBag } from '@/records/postal'
import { unless } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { renewScreen } from '@/services/unsent'
import { act } from '@/trips/actions'
import { gatherBags } from '@/trips/postal/bags/gather-bags'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import CreateMultiModePopup from './create-multi-mode.popup.vue'
import { listMaker, receiverField, sayMissing, tellMade } from './make-list'
import MultiModePopup from './multi-mode.popup.vue'

export interface MultiModeLists {
  readonly lists: PostalBag[]
  readonly mayRemove: boolean
  /** True: the server has made a list. */
  create: () => Promise<boolean>
  /**
   * True: the server has accepted the removal.
   */
  remove: (list: PostalBag) => Promise<boolean>
}

export interface MultiModeForm {
  office: ReturnType<typeof receiverField>
  /**
   * Null until the driver has entered a number.
   */
  QuantityPackage: number | null
  /** True: for goods on their way back. False: for goods that come in. */
  IsReturn?: boolean
}

/** Lists can be removed until loading has ended. */
const mayRemove = (session: AtStop) => statusOf(session) < stopStatus.loaded

/** Shows the lists that were made at this stop, and that other means of transport carry on. */
export async function showPopupListBD10MultiMode(session: AtStop) {
  const popupdata: MultiModeLists = {
    // A getter, so that the popup sees the lists after one was made or removed, not those from
    // when it opened.
    get lists() {
      // The trip holds the lists of its other stops as well, so they are narrowed down to those
      // that start here. A trip without any gives an empty array.
      return (session.trip.ListBD10DPT ?? []).filter(({ LocationFromID }) => LocationFromID === session.stop.LocationID)
    },
    get mayRemove() {
      return mayRemove(session)
    },
    create: () => createList(session),
    remove: list => removeList(session, list),
  }
  const list = await dialogService.popup({
    title: 'Danh sách BD10',
    body: MultiModePopup,
    popupdata,
    buttons: [{ text: 'Đóng' }],
  }).closed
  // Closing the popup without a list ends here; with one, its bags are scanned next.
  if (list) await scanBD8(session, list as PostalBag)
}

async function createList(session: AtStop): Promise<boolean> {
  const form: MultiModeForm = shallowReactive({
    office: shallowReactive(receiverField(session)),
    QuantityPackage: null,
    IsReturn: undefined,
  })
  // These lists appear in `ListBD10DPT`, so that is where a new one is looked for after a lost
  // answer. Nothing has to follow a list that turns up late, so no `late` handler is passed.
  const make = listMaker(session, 'autoGenBD10Multi', ({ ListBD10DPT }) => ListBD10DPT)

  async function save(): Promise<boolean> {
    const {
      office: {
        lstSelected: [office],
      },
      QuantityPackage,
      IsReturn,
    } = form
    if (!office) return sayMissing('Vui lòng chọn mã bưu cục nhận')
    // An empty field counts as 0, so null, 0 and negative numbers are all refused. The `!` on the
    // quantity below relies on this.
    if (!((QuantityPackage ?? 0) > 0)) return sayMissing('Vui lòng nhập số lượng túi')
    // False is a valid choice here, so only undefined counts as missing.
    if (IsReturn === undefined) return sayMissing('Vui lòng chọn loại BD10 cần tạo')
    // Success is told only after the server has replied. Without a reply this gives false and the
    // entries are kept for another try.
    return !!(await make(office, QuantityPackage!, { IsReturn })) && tellMade()
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Lưu', main: true, onTap: save }]
  return !!(await dialogService.popup({ title: 'TẠO BD10', body: CreateMultiModePopup, popupdata: form, buttons })
    .closed)
}

async function removeList(session: AtStop, list: PostalBag): Promise<boolean> {
  const { trip, stop } = session
  const message = 'Xóa BD10 sẽ tự động xóa các BD8 (nếu có) của BD10 này. Bạn có chắc muốn xóa?'
  if (!(await dialogService.confirm({ title: 'Thông báo', message, takesAway: true }))) return false
  // Looks at the session's trip when it is called, not at the `trip` taken above. A trip without
  // any lists counts as gone too.
  const isGone = () => !session.trip.ListBD10DPT?.some(({ ID }) => ID === list.ID)
  const body = unless(isGone, { InputInt1: stop.LocationType, ListBD10: [list] })
  // The ID keeps the removals of different lists apart: list 7 gives `list 7 removed`.
  const once = { subject: `list ${list.ID} removed` }
  const reply = await act(trip, 'removeScanBD10Multi', body, { stop, once })
  if (reply) void renewScreen()
  return !!reply
}

const noCode = 'Vui lòng quét hoặc nhập tay mã BD8 trước.'

/** Gathers the single bags of one list. */
async function scanBD8(session: AtStop, { ID }: PostalBag) {
  const { stop } = session
  const fields = { InputInt1: stop.LocationType }
  // The default is evaluated at each call, so `stored()` reads the current trip, while `saved`
  // below passes in a trip of its own.
  const stored = (trip = session.trip) => trip.ListBD8DPT ?? []
  const read: ReadCode<SingleBag> = (Code, listed) => {
    const isCode = (bag: SingleBag) => bag.Code === Code
    // Checks run from the cheapest on: no code, then the codes on the screen, then those stored.
    // The last one covers the whole trip, so a BD8 stored under list 7 is refused for list 8 as
    // well.
    if (!Code) return noCode
    if (listed.some(isCode)) return 'Mã BD8 đã được quét.'
    return stored().some(isCode) ? 'Mã BD8 đã được quét trong chuyến này.' : [{ Code }]
  }

  const sent = await gatherBags<SingleBag>({
    title: 'Danh sách BD8',
    column: 'MÃ BD8',
    trip: () => session.trip,
    stop,
    // Unlike the check for duplicates, this shows only the bags of the list that was opened.
    saved: now => stored(now).filter(({ PackageID }) => PackageID === ID),
    scans: [
      { caption: 'SCAN MÃ BD8', kind: 'lines', read },
      { caption: 'SCAN QR BD8', kind: 'square', read },
    ],
    typed: { placeholder: 'Nhập tay mã BD8', read },
    removal: mayRemove(session)
      ? {
          // Whether removal is offered is settled once, when this screen opens.
          question: () => 'Bạn có chắc muốn xóa?',
          post: (bag, how) => act(session.trip, 'removeScanBD8Multi', { ...fields, ListBD8: [bag] }, how),
        }
      : undefined,
    send(bags, how) {
      // An empty selection is refused here and nothing is posted.
      if (!bags.length) return dialogService.deny(noCode)
      return act(
        session.trip,
        'confirmScanBD8Multi',
        { ...fields, DITOPackageID: ID, ListString1: bags.map(({ Code }) => Code) },
        how,
      )
    },
  })
  // Fetches the trip again, so that the stored bags are known to the next scan.
  if (sent) await session.reload()
}
