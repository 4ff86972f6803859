/*
 * Lets the driver fold other planned deliveries at the same place into the current stop. The
 * candidates are filtered from the trip, turned into text rows and handed to a popup, which shares
 * one reactive set of chosen IDs with the confirm handler. That handler sends the chosen IDs, and
 * the session is reloaded only if the popup closes with a truthy result.
 */
import { reactive } from 'vue'
import { stopKind, stopStatus, type DITOLocation } from '@/records/distribution'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct } from '@/services/values'
import { act } from '@/trips/actions'
import { stopDate } from '@/trips/cards/times'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import MergeStopsPopup from './merge-stops.popup.vue'

export interface MergeForm {
  rows: { ID: number; goods: string; time: string }[]
  chosen: Set<number>
}

/** Other deliveries to the same place, to which the driver has not come yet. */
const others = ({ trip, stop }: AtStop) =>
  trip.ListLocation.filter(
    ({ ID, LocationID, LocationType, DITOLocationStatusID }) =>
      ID !== stop.ID &&
      LocationID === stop.LocationID &&
      LocationType === stopKind.delivery &&
      DITOLocationStatusID === stopStatus.planned,
  )

function rowOf(other: DITOLocation, { trip }: AtStop): MergeForm['rows'][number] {
  // Cancelled lines are left out, so a stop with nothing but cancelled lines gets the fallback
  // text for no goods.
  const lines = trip.ListGroupProduct.filter(
    ({ OPSLocationID, IsCancelDelivery }) => OPSLocationID === other.ID && !IsCancelDelivery,
  )
  return {
    ID: other.ID,
    goods:
      distinct(lines.map(({ ProductName }) => ProductName))
        .filter(Boolean)
        .join(', ') || 'Không có hàng hóa',
    time: dates.toDMYHM(stopDate(other, trip)) || 'Chưa có',
  }
}

/** Merges other stops at the same place into this one. */
export async function showPopupMergeLocation(session: AtStop) {
  const { trip, stop } = session
  // A shallow copy holds on to the trip and stop of the moment the popup opened, even if the
  // session's own fields are replaced later.
  const seen = { ...session }
  const rows = others(session).map(other => rowOf(other, session))
  if (!rows.length) return dialogService.tell('Không có điểm giao nào cùng địa chỉ để gộp.')
  // A single stop is already chosen.
  const form: MergeForm = { rows, chosen: reactive(new Set(rows.length === 1 ? [rows[0].ID] : [])) }
  async function merge() {
    const ListLocation = rows.filter(({ ID }) => form.chosen.has(ID)).map(({ ID }) => ({ ID }))
    if (!ListLocation.length) return dialogService.deny('Vui lòng chọn ít nhất một điểm giao để gộp.')
    // Counts the chosen stops that still qualify in the given session: of two chosen, one that has
    // since been reached drops out and leaves 1.
    const left = (now: AtStop) => others(now).filter(({ ID }) => form.chosen.has(ID)).length
    const body = ifAsSeen(seen, left, { ListLocation })
    const how = { stop, done: 'Gộp điểm giao thành công!', once: {} }
    return !!(await act(trip, 'meregeLocationDelivery', body, how))
  }
  const buttons = [{ text: 'HỦY' }, { text: 'ĐỒNG Ý', main: true, onTap: merge }]
  const merged = await dialogService.popup({
    title: 'CHỌN ĐIỂM GIAO MUỐN GỘP',
    body: MergeStopsPopup,
    popupdata: form,
    buttons,
  }).closed
  if (merged) await session.reload()
}
