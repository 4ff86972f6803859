import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { renewScreen } from '@/services/unsent'
import { when } from '@/services/values'
import { act } from '@/trips/actions'
import { unscannedLines, unsettledLines } from '../../../trip/stop/stop-facts'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { runOf } from '../../../trip/stop/take-step'

interface Answer {
  text: string
  question: string
  action: 'barcodescan' | 'deletegroup' | 'cancelgroup'
}

/**
 * The answers about goods that were not scanned: they are confirmed by hand, as loaded or as delivered, or they go
 * back.
 */
const sides = {
  stock: {
    missing: 'Còn hàng hóa chưa được nhận, vui lòng kiểm tra lại.',
    confirm: {
      text: 'Nhận nhanh',
      question: 'Bạn có chắc muốn nhận hết hàng hóa chưa quét barcode?',
      action: 'barcodescan',
    },
    giveBack: {
      text: 'Trả điều phối',
      question: 'Bạn có chắc muốn trả hết hàng hóa chưa quét barcode về điều phối?',
      action: 'deletegroup',
    },
    mayGiveBack: 'IsMobileTruckAllowCancelGroup',
    codeLength: 'ValidationBarcodeLength',
  },
  delivery: {
    missing: 'Còn hàng hóa chưa được giao, vui lòng kiểm tra lại.',
    confirm: {
      text: 'Giao nhanh',
      question: 'Bạn có chắc muốn giao hết hàng hóa chưa quét barcode?',
      action: 'barcodescan',
    },
    giveBack: {
      text: 'Trả về nhanh',
      question: 'Bạn có chắc muốn trả hết hàng hóa chưa quét barcode?',
      action: 'cancelgroup',
    },
    mayGiveBack: 'IsMobileTruckAllowCancelGroupLocationDelivery',
    codeLength: 'ValidationBarcodeToDeliveryLength',
  },
} as const

/** The rule by which the server confirms every line that it is given. */
const everyLine = 3

/** Has the driver settle all goods that were not scanned. After that he leaves the stop. */
export const quickGoods = (session: AtStop) => confirmAll(session, unscannedLines)

/**
 * The same for goods whose status is still open, scanned or not. Both answers are offered, and none leads to the
 * scanner.
 */
export const quickGoodsByStatus = (session: AtStop) => confirmAll(session, unsettledLines, true)

async function confirmAll(session: AtStop, linesOf: typeof unscannedLines, isFree = false) {
  const { trip, stop, settings } = session
  const { missing, confirm, giveBack, mayGiveBack, codeLength } = sides[stop.IsStock ? 'stock' : 'delivery']
  // Where the length of a code is tested, each one has to be scanned.
  const scans = !isFree && (settings[codeLength] ?? 0) > 0
  const answers = [
    ...when(isFree || trip[mayGiveBack], {
      text: giveBack.text,
      takesAway: true,
      onTap: () => confirmLines(session, giveBack, linesOf, isFree),
    }),
    {
      text: confirm.text,
      main: true,
      onTap: () =>
        scans
          ? goState('distribution_barcode', { ID: stop.ID, masterID: trip.ID, isContainer: false })
          : confirmLines(session, confirm, linesOf, isFree),
    },
  ]
  // If both answers are offered at a stock, the one that takes the goods along comes first.
  if (isFree && stop.IsStock) answers.reverse()
  const confirmed = await dialogService.popup({
    title: 'Thông báo',
    body: markup(`<b>${missing}</b>`),
    buttons: [{ text: 'Đóng' }, ...answers],
  }).closed
  if (!confirmed) return
  const hasLeft = await session.profile.post({ ...runOf(session), isQuick: true })
  // The goods have been settled even so, and the page has to show it.
  if (!hasLeft) void renewScreen()
}

async function confirmLines(
  session: AtStop,
  { question, action }: Answer,
  linesOf: typeof unscannedLines,
  isFree: boolean,
): Promise<boolean | undefined> {
  const { trip, stop } = session
  const takesAway = action !== 'barcodescan'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message: question, takesAway }))) return false
  const open = (now: AtStop) => linesOf(now).map(({ ID }) => ID)
  const ListID = open(session)
  if (!ListID.length) {
    void session.reload()
    return void dialogService.tell('Hàng hóa đã được xác nhận trước đó. Vui lòng kiểm tra lại.')
  }
  const fields = {
    ListID,
    IsStock: stop.IsStock,
    Barcode: '',
    DITOGroupProductID: -1,
    MobileTruckBarcodeRule: takesAway ? trip.MobileTruckBarcodeRule : everyLine,
    MobileTruckBarcodeField: trip.MobileTruckBarcodeField,
    IsMobileTruckAutoApplyOrder: trip.IsMobileTruckAutoApplyOrder,
    // The departure that follows says where the phone is.
    ...(isFree && { Lat: undefined, Lng: undefined }),
  }
  const once = { subject: `goods settled at ${stop.ID}` }
  const reply = await act(trip, action, ifAsSeen(session, open, fields, 'hàng hóa'), { stop, once })
  // A code without a refusal is only a warning.
  if (reply?.ErrorCode) void dialogService.tell(reply.ErrorCode)
  return !!reply
}
