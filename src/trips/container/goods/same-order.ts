/*
 * Lets the driver enter how much of the delivered goods goes back, line by line or by ticking a
 * whole container, and sends it with one reason. Lines with something delivered open in a quantity
 * form, whose edits are measured against the stored lines. On saving, the changed lines are
 * grouped by container and then by order. A permission of the stop decides whether they go out as
 * a request or as a direct update, and the trip is reloaded after a successful save.
 */
import { h, reactive, type Component } from 'vue'
import SelectField from '@/controls/SelectField.vue'
import { requestKind } from '@/records/action-request'
import type { COTOGroupProduct } from '@/records/container'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { grouped } from '@/services/numbers'
import { groupBy } from '@/services/values'
import { searchOfLong } from '@/trips/goods/columns'
import { enterQuantities, type QuantityView } from '@/flows/quantities/enter-quantities'
import { textOf } from '@/trips/goods/fields'
import { exact } from '@/flows/quantities/merge-lines'
import { reasonField } from '@/trips/reasons'
import { actOnContainer } from '../actions'
import { onceOnly } from '@/trips/once-only'
import { loadContainerTrip } from '../running-trip'
import type { AtContainerStop } from '../stop/container-kind'
import { allows } from '../stop/facts'
import WholeContainer from './WholeContainer.vue'

type Line = COTOGroupProduct

const done = 'Thao tác thành công !!!'
const isAsked = ({ StatusActionRequestID }: Line) => (StatusActionRequestID ?? 0) >= 1
const returned = ({ QuantityReturn }: Line) => QuantityReturn ?? 0
/** What was handed over, whether it has gone back already or not. */
const handedOver = (line: Line) => exact((line.QuantityBBGN ?? 0) + returned(line))

/** The containers of which something was delivered. Where the dispatcher looks at all of it already, there is nothing to add. */
const returnable = ({ containers }: AtContainerStop) =>
  containers
    .map(container => ({ ...container, lines: container.lines.filter(({ QuantityBBGN }) => (QuantityBBGN ?? 0) > 0) }))
    .filter(({ lines }) => lines.some(line => !isAsked(line)))

/** A part of what was delivered goes back on its own order, or whole containers do, for one reason. */
export async function onReturnSameOrder(session: AtContainerStop) {
  const containers = returnable(session)
  if (!containers.length) return dialogService.tell('Không có hàng hóa cần trả về.')
  const lines = containers.flatMap(({ lines }) => lines)
  // The yardstick for the form: limits, changes and what remains delivered are all worked out from
  // these lines, found by ID.
  const stored = new Map(lines.map(line => [line.ID, line]))
  const storedOf = ({ ID }: Line) => stored.get(ID)!
  const isChanged = (line: Line) => returned(line) !== returned(storedOf(line))
  /** Containers that go back as a whole. */
  const whole = reactive(new Set<number>())
  const reason = reasonField('App_GroupDeliveryReason_List', 'Chọn lý do trả về')

  function change(line: Line, QuantityReturn: number) {
    // Starts from the stored sum, not from the line's current numbers, so repeated edits do not
    // pile up. With 8 delivered and 2 returned before, 10 were handed over: entering 5 leaves 5
    // delivered, and entering 12 stops at 0 instead of going negative.
    Object.assign(line, {
      QuantityReturn,
      QuantityBBGN: Math.max(0, exact(handedOver(storedOf(line)) - QuantityReturn)),
    })
  }
  function tick(lines: Line[], ticked: boolean) {
    const [{ OPSContainerID }] = lines
    // Unticking only unlocks the quantities; the full amounts that the tick filled in stay until
    // the driver changes them.
    if (!ticked) return whole.delete(OPSContainerID)
    whole.add(OPSContainerID)
    for (const line of lines) change(line, handedOver(storedOf(line)))
  }
  function nameOf(id: number) {
    const { ContainerNo, STTCont } = containers.find(({ ID }) => ID === id)!
    return ContainerNo || `Cont ${STTCont}`
  }
  const view: QuantityView<Line> = {
    search: searchOfLong(lines),
    groups: {
      key: ({ OPSContainerID }) => OPSContainerID,
      head: ({ OPSContainerID }) => [`Số container: ${nameOf(OPSContainerID)}`],
      open: true,
      above: ({ lines }: { lines: Line[] }) =>
        h(WholeContainer, {
          ticked: whole.has(lines[0].OPSContainerID),
          onTick: (ticked: boolean) => void tick(lines, ticked),
        }),
    },
    columns: [
      { caption: 'Mã đơn hàng:', text: textOf('OrderCode') },
      { caption: 'Hàng hóa:', text: textOf('ProductName') },
      { caption: 'Đơn vị bán:', text: textOf('Unit') },
      { caption: 'Sản lượng giao:', text: textOf('QuantityBBGN') },
      {
        caption: 'Sản lượng trả về:',
        edit: 'QuantityReturn',
        as: { grouped: true, positive: true },
        // The line already holds the new return quantity here; this brings the delivered quantity
        // into step and turns a missing value into 0.
        edited: line => change(line, returned(line)),
        locked: ({ OPSContainerID }) => whole.has(OPSContainerID),
        text: line => grouped(line.QuantityReturn),
      },
    ],
    below: () => h('div', { class: 'form' }, h(SelectField as Component, { options: reason })),
  }
  // Made once per opened form, not per tap, so that repeated attempts to save share one guard
  // against sending twice.
  const send = sender(session, lines)

  const saved = await enterQuantities(lines, {
    title: 'Nhập sản lượng trả về',
    view,
    agree: requires(session) ? 'Gửi đề nghị' : 'Lưu',
    check(line) {
      // A ticked container may return all that was handed over, but a line entered by hand must
      // also stay within QuantityTranfer, if it has one. With 10 handed over and a QuantityTranfer
      // of 6, entering 7 by hand is refused, while 10 passes under a tick.
      const isOver =
        returned(line) > handedOver(storedOf(line)) ||
        (!whole.has(line.OPSContainerID) && returned(line) > (line.QuantityTranfer ?? Infinity))
      return isChanged(line) && isOver ? 'Không cho phép nhập số lớn hơn sản lượng giao.' : undefined
    },
    async save(entered) {
      // Zeros drop out only after the grouping, so a container whose changed lines are all 0
      // leaves an empty group, which the next check refuses. A single line taken from 3 to 0 gives
      // one such group.
      const changed = groupBy(entered.filter(isChanged), ({ OPSContainerID }) => OPSContainerID).map(lines =>
        lines.filter(returned),
      )
      const [chosen] = reason.lstSelected
      if (changed.some(lines => !lines.length)) return dialogService.deny('Không có hàng trả về.')
      if (!chosen) return dialogService.deny('Vui lòng chọn lý do trả về')
      if (!changed.length) return dialogService.deny('Không có hàng trả về.')
      return send(changed, chosen.ID, whole)
    },
  })
  if (saved) await session.reload()
}

const requires = (session: AtContainerStop) => allows(session, 'ReturnSameOrder_RequireRequest')

/** The goods of each order, in the order in which they begin. */
const customListOrder = (lines: Line[]) =>
  groupBy(lines, ({ OrderID }) => OrderID).map(lines => ({
    OrderID: lines[0].OrderID,
    ListGroupProduct: lines.map(({ ID, QuantityReturn }) => ({ ID, QuantityReturn })),
  }))

/** Returns the goods of each container, or asks the dispatcher to allow it. */
function sender(session: AtContainerStop, lines: Line[]) {
  const { trip, stop } = session
  const action = requires(session) ? 'actionRequest' : 'updateQuantityReturnSameOrder'

  /** Whether lines that nobody had asked about are asked about now. A change without a request may go out again. */
  async function hasArrived(): Promise<boolean | undefined> {
    if (!requires(session)) return false
    const now = await attempt(loadContainerTrip(trip.ID))
    // Without a loaded trip the answer is undefined, not false, because nothing is known then.
    // Lines already asked about when the form opened prove nothing; one that has turned from
    // unasked to asked is enough.
    const isThere =
      now &&
      lines.some(line => !isAsked(line) && now.ListGroupProduct.some(other => other.ID === line.ID && isAsked(other)))
    if (isThere) loading.show({ template: done })
    return isThere
  }
  const once = onceOnly(hasArrived)

  return (containers: Line[][], ReasonID: number, whole: Set<number>) => {
    const ListContainer = containers.map(lines => {
      const [{ OPSContainerID }] = lines
      // IsReturnAll follows the tick alone; entering the full quantity line by line does not set
      // it.
      return { OPSContainerID, IsReturnAll: whole.has(OPSContainerID), ListOrder: customListOrder(lines) }
    })
    const ActionRequest = { TypeOfRequestID: requestKind.returnSameOrder, ReasonID, ReasonNote: '', ListContainer }
    return once(ActionRequest, failed =>
      actOnContainer(trip, action, { ActionRequest }, { stop, codeRefuses: true, done, failed }),
    )
  }
}
