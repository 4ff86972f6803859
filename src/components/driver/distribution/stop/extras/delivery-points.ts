/*
 * Lets the driver send a stop's goods to chosen points of a distributor, or take that back. The
 * popup, the search and both buttons share one reactive form, and the stop is left only once the
 * server has accepted the choice.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import type { PickList } from '@/controls/pick-list'
import { dialogService } from '@/services/dialogs/dialog.service'
import { fold } from '@/services/fold'
import { act } from '@/trips/actions'
import { changedInTrip } from '@/trips/made'
import type { AtStop } from '../../../trip/stop/stop-session'
import DeliveryPointsPopup from './delivery-points.popup.vue'
import { pointMaker, pointsOf, type DeliveryPoint } from './new-point'

/**
 * What the popup edits. `address` filters the list and is also the address of a new point.
 */
export interface PointChoice {
  /** The address to search for. */
  address: string
  list: PickList<DeliveryPoint>
}

/** Asks to which delivery points of a distributor the goods go. */
export async function loadListLocationTo(session: AtStop) {
  const { trip, stop, lines } = session
  if (!lines.length) return dialogService.tell('Điểm giao không có hàng hóa!!')
  // The first line with a positive partner decides: of 0, 31 and 40 it is 31.
  const distributor = lines.find(({ PartnerID }) => (PartnerID ?? 0) > 0)?.PartnerID
  if (!distributor) return dialogService.tell('Điểm giao không phải nhà phân phối!!')
  const known = await pointsOf(distributor)
  // Only `undefined` ends it here; `null` goes on as an empty list, to which points can be added.
  if (known === undefined) return

  const points = shallowRef(known ?? [])
  const list: PickList<DeliveryPoint> = shallowReactive({
    // A getter, so that the rows follow the search. `found` is declared further down, which works
    // because nothing reads the rows before then.
    get rows() {
      return found.value
    },
    lines: ({ LocationName, LocationAddress }) => [
      `Tên điểm: ${LocationName ?? ''}`,
      `Địa chỉ: ${LocationAddress ?? ''}`,
    ],
    key: ({ LocationID }) => LocationID,
    chosen: [],
    pick: 'many',
  })
  const form: PointChoice = shallowReactive({ address: '', list })
  const found = computed(() =>
    points.value.filter(({ LocationAddress }) => fold(LocationAddress ?? '').includes(fold(form.address.trim()))),
  )
  // Passed as a function, so that points made earlier in this popup are known too.
  const make = pointMaker(distributor, () => points.value)

  /** Makes a new point, ticks it, and brings it into sight. */
  async function add() {
    const point = await make(form.address.trim())
    if (!point) return false
    // The arrays are replaced, not pushed to: shallow reactivity would miss a push.
    points.value = [...points.value, point]
    list.chosen = [...list.chosen, point]
    // The search takes over the stored address, or the filter could hide the new point.
    form.address = point.LocationAddress ?? ''
    return false
  }
  async function save() {
    if (!list.chosen.length) return dialogService.deny('Vui lòng chọn điểm giao cụ thể trước.')
    const ListID = list.chosen.map(({ LocationID }) => LocationID)
    // One more stop at each of the points.
    const find = changedInTrip(trip, {
      // Counts the trip's stops at each chosen place. With counts of 0 and 1 before, only 1 and 2
      // mean that the post arrived.
      part: now => ListID.map(place => now.ListLocation.filter(({ LocationID }) => LocationID === place).length),
      isMade: (now, before) => now.every((stops, i) => stops === before[i] + 1),
    })
    return (await act(trip, 'addLocationTo', { ListID }, { stop, once: { find } })) ?? false
  }
  const buttons = [{ text: 'Thêm mới', onTap: add }, { text: 'Đóng' }, { text: 'ĐỒNG Ý', main: true, onTap: save }]
  if (
    await dialogService.popup({ title: 'DANH SÁCH ĐIỂM GIAO', body: DeliveryPointsPopup, popupdata: form, buttons })
      .closed
  )
    session.leave()
}

/** Takes the added points back. Posting it twice changes nothing. */
export async function cancelAddLocationTo({ trip, stop, leave }: AtStop) {
  if (await act(trip, 'cancel_addLocationTo', {}, { stop })) leave()
}
