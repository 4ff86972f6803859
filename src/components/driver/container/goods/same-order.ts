/*
 * Lets the driver give delivered goods back on the order they belong to. `returnable` chooses the
 * lines, one dialog takes the quantities and a reason, and `send` either sets the returned
 * quantities or puts a request to the dispatcher, depending on what the stop allows. While the
 * dialog is open, `stored` holds the lines as last read, `answered` the lines that the driver has
 * dealt with and `whole` the ticked containers. Only answered lines are sent.
 */
import { h, reactive, type Component } from 'vue'
import SelectField from '@/controls/SelectField.vue'
import { requestKind } from '@/records/action-request'
import type { COTOGroupProduct, COTOMaster } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { exact, groupBy } from '@/services/values'
import { enterQuantities, type QuantityView } from '@/flows/quantities/enter-quantities'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { fromNow } from '@/trips/if-offered'
import { changedInContainerTrip } from '@/trips/made'
import { reasonField } from '@/trips/reasons'
import { searchOfLong } from '../../trip/goods/columns'
import { textOf } from '../../trip/goods/fields'
import { stopNow } from '../../trip/stop/stop-now'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'
import { allows } from '../stop/facts'
import WholeContainer from './WholeContainer.vue'

type Line = COTOGroupProduct

const done = 'Thao tác thành công !!!'
/**
 * A missing status counts as 0, that is, not asked.
 */
const isAsked = ({ StatusActionRequestID }: Line) => (StatusActionRequestID ?? 0) >= 1
const returned = ({ QuantityReturn }: Line) => QuantityReturn ?? 0
/** The handed-over quantity, including goods that have gone back already. */
const handedOver = (line: Line) => exact((line.QuantityBBGN ?? 0) + returned(line))

/** The containers with delivered goods, without those whose goods are all in a request to the dispatcher already. */
const returnable = ({ containers }: AtContainerStop) =>
  containers
    .map(container => ({ ...container, lines: container.lines.filter(({ QuantityBBGN }) => (QuantityBBGN ?? 0) > 0) }))
    .filter(({ lines }) => lines.some(line => !isAsked(line)))

/** Returns delivered goods on their own order: a part of them, or whole containers, for one reason. */
export async function onReturnSameOrder(session: AtContainerStop) {
  const containers = returnable(session)
  if (!containers.length) return dialogService.tell('Không có hàng hóa cần trả về.')
  const lines = containers.flatMap(({ lines }) => lines)
  // Quantities are worked out from these lines, not from the edited ones: an edited line already
  // has its new return beside the old delivered quantity, and their sum would be too high.
  const stored = new Map(lines.map(line => [line.ID, line]))
  const storedOf = ({ ID }: Line) => stored.get(ID)!
  /** Lines for which the driver has entered a quantity, even the same one as before. */
  const answered = new Set<number>()
  /** Containers that go back as a whole. */
  const whole = reactive(new Set<number>())
  const reason = reasonField('App_GroupDeliveryReason_List', 'Chọn lý do trả về')

  // Moves goods between delivered and returned while their sum stays as stored. With 10 delivered
  // and 2 returned, 12 were handed over; entering 4 leaves 8 delivered. An entry above 12 gives 0
  // delivered, not a negative number.
  function change(line: Line, QuantityReturn: number) {
    answered.add(line.ID)
    Object.assign(line, {
      QuantityReturn,
      QuantityBBGN: Math.max(0, exact(handedOver(storedOf(line)) - QuantityReturn)),
    })
  }
  // Ticking answers each line of the container with its full handed-over quantity. Unticking only
  // unlocks the fields: the quantities stay filled in and still count as answered. `lines` must
  // not be empty, as the first one names the container.
  function tick(lines: Line[], ticked: boolean) {
    const [{ OPSContainerID }] = lines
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
      // Grouping by container lets the checkbox above a group act on that container's lines.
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
        // In a whole container the full quantity is set again, whatever the field holds.
        edited: line => change(line, whole.has(line.OPSContainerID) ? handedOver(storedOf(line)) : returned(line)),
        limit(line, loaded) {
          if (whole.has(line.OPSContainerID)) return undefined
          // A missing transferred quantity sets no limit of its own, so the handed-over quantity
          // decides. With 10 handed over and 8 transferred, 9 is too much.
          const isOver = returned(line) > Math.min(handedOver(loaded), loaded.QuantityTranfer ?? Infinity)
          // A return that is stored already is accepted even above the limit, as it is no new
          // entry.
          if (!isOver || returned(line) === returned(loaded)) return
          Object.assign(line, { QuantityReturn: loaded.QuantityReturn, QuantityBBGN: loaded.QuantityBBGN })
          // The refused entry is undone completely: if the line stayed in `answered`, its old
          // quantity would go out as if it had been entered.
          answered.delete(line.ID)
          return 'Không cho phép nhập số lớn hơn sản lượng giao.'
        },
        locked: ({ OPSContainerID }) => whole.has(OPSContainerID),
        text: line => grouped(line.QuantityReturn),
      },
    ],
    below: () => h('div', { class: 'form' }, h(SelectField as Component, { options: reason })),
  }

  const saved = await enterQuantities(lines, {
    title: 'Nhập sản lượng trả về',
    view,
    agree: requires(session) ? 'Gửi đề nghị' : 'Lưu',
    async now() {
      const lines = await stopNow(session, ({ trip }) => trip.ListGroupProduct.filter(({ ID }) => stored.has(ID)))()
      // From here on, sums and limits start from the newly read quantities. If the reading gave
      // nothing, the earlier ones stay.
      for (const line of lines ?? []) stored.set(line.ID, line)
      return lines
    },
    async save(entered) {
      // Zero quantities are removed after the grouping, so a container answered only with zeros
      // remains as an empty list. Entries of 0 in container 1 and 3 in container 2 give one empty
      // and one filled list, and the next check refuses that.
      const changed = groupBy(
        entered.filter(({ ID }) => answered.has(ID)),
        ({ OPSContainerID }) => OPSContainerID,
      ).map(lines => lines.filter(returned))
      const [chosen] = reason.lstSelected
      if (changed.some(lines => !lines.length)) return dialogService.deny('Không có hàng trả về.')
      if (!chosen) return dialogService.deny('Vui lòng chọn lý do trả về')
      // Reached when no line was answered at all: `changed` is then empty, and the check for empty
      // containers above finds nothing to refuse.
      if (!changed.length) return dialogService.deny('Không có hàng trả về.')
      return send(session, changed, chosen.ID, whole)
    },
  })
  if (saved) await session.reload()
}

/**
 * Decides both the label of the button and the way `send` goes, so the two can't disagree.
 */
const requires = (session: AtContainerStop) => allows(session, 'ReturnSameOrder_RequireRequest')

/** The goods by order. The orders stand in the sequence of their first lines. */
const customListOrder = (lines: Line[]) =>
  groupBy(lines, ({ OrderID }) => OrderID).map(lines => ({
    OrderID: lines[0].OrderID,
    ListGroupProduct: lines.map(({ ID, QuantityReturn }) => ({ ID, QuantityReturn })),
  }))

/** Returns the goods of each container, or asks the dispatcher to allow it. That request goes out only once. */
function send(session: AtContainerStop, containers: Line[][], ReasonID: number, whole: Set<number>) {
  const { trip, stop } = session
  const ListContainer = containers.map(lines => {
    const [{ OPSContainerID }] = lines
    return { OPSContainerID, IsReturnAll: whole.has(OPSContainerID), ListOrder: customListOrder(lines) }
  })
  const ActionRequest = { TypeOfRequestID: requestKind.returnSameOrder, ReasonID, ReasonNote: '', ListContainer }
  const how = { stop, codeRefuses: true, done }
  // Without a request this sets the returned quantities: a second try does no harm.
  if (!requires(session)) return actOnContainer(trip, 'updateQuantityReturnSameOrder', { ActionRequest }, how)
  // The goods tell whether the dispatcher has been asked, unless he had been asked for all of them before.
  const ids = containers.flat().map(({ ID }) => ID)
  // The sent lines that the given trip record shows as not yet in a request. Lines that are no
  // longer in the record are left out.
  const unasked = (now: COTOMaster) =>
    ids.filter(id => now.ListGroupProduct.some(line => line.ID === id && !isAsked(line)))
  const { fields, once } = fromNow({
    load: () => loadContainerTrip(trip.ID),
    sent: ActionRequest,
    fields: { ActionRequest },
    // If some sent line was unasked before, the request counts as made once none is left. If all
    // had been asked for already, the record looks the same before and after, so the outcome can
    // only be 'unclear'.
    find: before =>
      unasked(before).length
        ? changedInContainerTrip(before, { part: unasked, isMade: lines => !lines.length })
        : async () => 'unclear',
  })
  return actOnContainer(trip, 'actionRequest', fields, { ...how, once })
}
