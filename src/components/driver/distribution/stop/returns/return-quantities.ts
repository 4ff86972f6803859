/*
 * Lets the driver enter what a customer gives back of one order, and then either stores it or
 * sends it to the dispatcher as a request. The form works on copies of the session's lines: the
 * view's columns and tools change these in place, the check looks at them, and saving sends them.
 * For each copy the given quantity stays fixed, while the returned and the kept quantity move
 * against each other. A photo may have to be stored before anything is sent, and the session is
 * loaded again once the save went through.
 */
import { h, reactive } from 'vue'
import type { Reason } from '@/flows/ask'
import { addPhotos } from '@/flows/photos/add-photos'
import { requestKind } from '@/records/action-request'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { exact, when } from '@/services/values'
import { act } from '@/trips/actions'
import { enterQuantities, type QuantityView } from '@/flows/quantities/enter-quantities'
import { askReasonOf, reasonsOf } from '@/trips/reasons'
import { productColumn, reads, searchByName } from '../../../trip/goods/columns'
import { returnPhotos } from '../papers/stop-photos'
import { requestReturn, returnEntry } from '../request-approval'
import { allows, needsRequest } from '../../../trip/stop/stop-facts'
import { stopNow } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import WholeOrder from './WholeOrder.vue'

/** A goods line of which something may go back. */
export interface ReturnedLine extends DITOGroupProduct {
  /** The driver has entered something for this line. */
  HasChangedQuantityReturn?: boolean
  /** What the customer was given, including goods that he has given back already. */
  given: number
}

const returns = ({ QuantityReturn }: ReturnedLine) => (QuantityReturn ?? 0) > 0
/**
 * Giving back everything is allowed: of 10 given, 10 passes and 11 is too much. A missing quantity
 * counts as 0.
 */
const isTooMuch = ({ QuantityReturn, given }: ReturnedLine) => (QuantityReturn ?? 0) > given
const tooMuch = 'Không cho phép nhập số lớn hơn sản lượng giao.'
const hasReason = ({ ReasonDeliveryID }: ReturnedLine) => (ReasonDeliveryID ?? 0) > 0
const isLacking = (line: ReturnedLine) => returns(line) && !hasReason(line)
/**
 * For a whole order the message names the order, otherwise the products that still lack a reason.
 * It reads `lines[0]`, so the list must not be empty.
 */
function reasonWanted(lines: ReturnedLine[], isWhole: boolean) {
  const names = lines.filter(isLacking).map(({ ProductName }) => ProductName)
  const subject = isWhole ? `đơn hàng ${lines[0].OrderCode ?? ''}` : `hàng hóa: ${names.join(', ')}`
  return `Vui lòng nhập lý do trả về cho ${subject}`
}
export const reasonCaption = (line?: ReturnedLine) => (line && hasReason(line) ? 'Thay đổi lý do' : 'Chọn lý do trả về')

const isSameOrder = (session: AtStop) => allows(session, 'ReturnSameOrder')
/**
 * The dispatcher is asked only if both hold: the stop allows returns on the same order, and these
 * need a request.
 */
const asksDispatcher = (session: AtStop) => isSameOrder(session) && needsRequest(session, 'ReturnSameOrder')

/** Asks what a customer gives back of one order: each line with its quantity and a reason. */
export async function enterReturned(session: AtStop, OrderID: number) {
  // Without the reasons no returned line could pass the check, so the form doesn't open.
  const reasons = await reasonsOf('App_GroupDeliveryReason_List')
  if (!reasons) return
  // Used for the first lines and again for the stop's current state, so both are worked out alike.
  // If 8 were kept and 2 returned before, `given` is 10. The spread makes copies: what is typed
  // doesn't touch the session's lines.
  const linesOf = ({ lines }: AtStop): ReturnedLine[] =>
    lines
      .filter(line => line.OrderID === OrderID && !line.IsCancelDelivery)
      .map(line => ({ ...line, given: exact((line.QuantityBBGN ?? 0) + (line.QuantityReturn ?? 0)) }))
  const lines = linesOf(session)
  // Shared by the view, which locks the quantities while it is ticked, and by the check, which
  // words its message by it.
  const whole = reactive({ ticked: false })
  const saved = await enterQuantities(lines, {
    title: 'Nhập sản lượng trả về',
    view: viewOf(session, lines, reasons, whole),
    agree: asksDispatcher(session) ? 'Gửi đề nghị' : 'Lưu',
    // The office may have lowered what the customer was given.
    check: (line, all) => (isTooMuch(line) ? tooMuch : isLacking(line) ? reasonWanted(all, whole.ticked) : undefined),
    now: stopNow(session, linesOf),
    save: (entered, mayAsk) => save(session, entered, mayAsk),
  })
  if (saved) await session.reload()
}

function viewOf(
  session: AtStop,
  lines: ReturnedLine[],
  reasons: Reason[],
  whole: { ticked: boolean },
): QuantityView<ReturnedLine> {
  // Keeps the kept and the returned quantity adding up to `given`: with 10 given, returning 3
  // leaves 7. Returning 12 would leave less than nothing, so the kept quantity stops at 0 and the
  // column's limit has to turn the entry down.
  const changed = (line: ReturnedLine, QuantityReturn: number) =>
    Object.assign(line, {
      QuantityReturn,
      QuantityBBGN: Math.max(0, exact(line.given - QuantityReturn)),
      HasChangedQuantityReturn: true,
    })
  // Gives back each line in full, which leaves 0 as its kept quantity.
  const returnAll = (shown: ReturnedLine[]) => shown.forEach(line => changed(line, line.given))
  const same = isSameOrder(session)
  return {
    heading: `Mã đơn hàng: ${lines[0]?.OrderCode ?? ''}`,
    // `lines` are those that the form passes in, not the outer ones. The reason is asked without
    // `others`, so no tick is offered: it goes to all these lines anyway.
    above: ({ lines }: { lines: ReturnedLine[] }) =>
      h(WholeOrder, { lines, whole, returnAll, giveReason: () => giveReason(lines) }),
    search: searchByName,
    columns: [
      productColumn(session, 'Hàng hóa:', same ? 'RunningTrip_ReturnSameOrder' : 'RunningTrip_InputReturn'),
      reads(same ? 'Đơn vị bán:' : 'Đơn vị:', 'Unit'),
      reads('Sản lượng giao:', 'QuantityBBGN'),
      {
        caption: 'Sản lượng trả về:',
        edit: 'QuantityReturn',
        as: { grouped: true, positive: true },
        edited: line => changed(line, line.QuantityReturn ?? 0),
        // Puts all three fields back together, since `changed` sets them together. Restoring the
        // returned quantity alone would leave a kept quantity that no longer adds up to `given`.
        limit(line, { QuantityReturn, QuantityBBGN, HasChangedQuantityReturn }) {
          if (!isTooMuch(line)) return
          Object.assign(line, { QuantityReturn, QuantityBBGN, HasChangedQuantityReturn })
          return tooMuch
        },
        locked: () => whole.ticked,
        text: line => grouped(line.QuantityReturn),
      },
      {
        caption: 'Lý do trả về:',
        shown: line => returns(line) && hasReason(line),
        // The comparison is strict, so the line's ID is made a number first.
        text: line => reasons.find(({ ID }) => ID === Number(line.ReasonDeliveryID))?.Name,
      },
    ],
    // A line gets this button once something of it is returned, and it is marked as missing until
    // a reason is chosen.
    tools: (line, others) =>
      when(returns(line), {
        text: reasonCaption(line),
        missing: !hasReason(line),
        run: () => giveReason([line], others),
      }),
  }
}

/** Asks for one reason, beginning with that of the first line. `others` are lines that may get the same reason. */
async function giveReason(lines: ReturnedLine[], others?: ReturnedLine[]) {
  const reason = await askReasonOf('App_GroupDeliveryReason_List', {
    title: 'Lý do trả về',
    agree: 'Lưu',
    value: { ReasonID: lines[0]?.ReasonDeliveryID, ReasonNote: lines[0]?.ReasonDeliveryNote },
    missing: 'Vui lòng chọn loại lý do trả về trước.',
    noteMissing: 'Vui lòng nhập ghi chú thêm cho lý do trả về.',
    tick: others && 'Áp dụng lý do trả về cho tất cả hàng hóa có hàng trả về',
  })
  if (!reason) return
  const given = {
    ReasonDeliveryID: reason.ReasonID,
    ReasonDeliveryNote: reason.ReasonNote,
    HasChangedQuantityReturn: true,
  }
  // The tick is offered only when `others` was passed, so it is there whenever `ticked` is set.
  for (const line of reason.ticked ? others! : lines) Object.assign(line, given)
}

async function save(session: AtStop, lines: ReturnedLine[], mayAsk: () => boolean) {
  const returned = lines.filter(returns)
  const asks = asksDispatcher(session)
  // A request needs something to ask for. Saving directly doesn't: setting a line back to 0 is a
  // change too.
  if (asks && !returned.length) return dialogService.deny('Không có hàng trả về.')
  if (returned.length && !(await isPhotographed(session, lines[0], mayAsk))) return false
  if (asks) {
    // The request as a whole carries the reason of the first returned line.
    const [{ OrderCode, OrderID, ReasonDeliveryID, ReasonDeliveryNote }] = returned
    return requestReturn(
      session,
      requestKind.returnSameOrder,
      { OrderCode, ID: OrderID, ReasonID: ReasonDeliveryID, ReasonNote: ReasonDeliveryNote },
      returned,
    )
  }
  // Lines that were changed back to 0 are sent as well. If 2 were returned before and the driver
  // enters 0, leaving the line out would keep the 2 on the server. Such a line loses its reason,
  // and the nulls come last so that they win over those of `returnEntry`.
  const ListGroup = lines
    .filter(line => line.HasChangedQuantityReturn || returns(line))
    .map(line => ({
      ...returnEntry(line),
      ...(!returns(line) && { ReasonDeliveryID: null, ReasonDeliveryNote: null }),
    }))
  const done = 'Nhập sản lượng trả về thành công !!!'
  // Sets the returned quantities: a second try does no harm.
  return act(session.trip, 'updateQuantityReturn', { ListGroup }, { stop: session.stop, codeRefuses: true, done })
}

/** Some trips ask for one photo of the returned goods of each order. It stays, even if the step after it is refused. */
async function isPhotographed(session: AtStop, { OrderID }: ReturnedLine, mayAsk: () => boolean): Promise<boolean> {
  // Reads the session's lines at each call, because `accepted` replaces the array.
  const isStored = () => session.lines.some(line => line.OrderID === OrderID && line.HasUploadPODReturn)
  if (!session.trip.IsMobilePODReturnLocationLeave || isStored()) return true
  if (!mayAsk()) return false
  await dialogService.tell('Vui lòng chụp hình ảnh hàng trả về.')
  const photos = returnPhotos(session, OrderID)
  // Takes the place of the photos' own `accepted`, so it has to call that one itself. Marking the
  // order's lines spares the driver a second photo if the save is tried again.
  function accepted() {
    photos.accepted?.('added')
    session.lines = session.lines.map(line => (line.OrderID === OrderID ? { ...line, HasUploadPODReturn: true } : line))
  }
  await addPhotos({ ...photos, accepted })
  // Still false if the driver left without a photo, and then nothing is saved.
  return isStored()
}
