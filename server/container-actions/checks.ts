/*
 * Stores a driver's answers about a container trip in its record: notes, crew, inspection and the
 * port of delivery. The crew's names come from the same `nameOf` as on delivery trips, but here
 * the trip must be accepted and not yet running.
 */
import { nameOf } from '../actions/tools.ts'
import { atStop, refuse, stopStatus, type Asked, type AtStop, type Rules } from './rules.ts'

/** What the driver notes, answers and changes about a trip and its stops. */
export const checks: Rules = {
  editlocationdrivernote: atStop(
    ({ stop, action: { DriverNote } }: AtStop<{ DriverNote?: string }>) => void (stop.DriverNote = DriverNote),
  ),

  changeDriverEx({
    trip,
    tenant,
    action: { DriverID2, DriverID3 },
  }: Asked<{ DriverID2?: number; DriverID3?: number }>) {
    const name = nameOf(tenant, DriverID2 ?? DriverID3)
    if (trip.state !== 'accepted' || !name) return refuse('Không đổi được tài xế của chuyến này.')
    Object.assign(trip.record, DriverID2 ? { DriverID2, DriverName2: name } : { SubDriverName2: name })
  },

  updateInspection: atStop(
    ({
      stop,
      action: { HubStatusID, IsCompleteLocation },
    }: AtStop<{ HubStatusID?: number; IsCompleteLocation?: boolean }>) => {
      // A stop that was left can still be changed, but only by a request that sets
      // `IsCompleteLocation`.
      if (stop.COTOLocationStatusID === stopStatus.left && !IsCompleteLocation)
        return refuse('Điểm kiểm hóa đã hoàn thành.')
      stop.HubStatusID = HubStatusID
    },
  ),
  /** The driver confirms the port that the containers really go to. */
  updateDelivery({ trip: { record }, action }: Asked<{ DeliveryStatusID?: number; CATLocationID?: number }>) {
    const asked = record.ListLocation.filter(({ IsUpdateDeliveryStatus }) => IsUpdateDeliveryStatus)
    // The named port comes first, even if it was answered before. Otherwise the first unanswered
    // stop is taken: if 301 is answered and 302 is not, an unknown place ends up at 302.
    const stop =
      asked.find(({ LocationID }) => LocationID === action.CATLocationID) ??
      asked.find(({ DeliveryStatusID }) => !DeliveryStatusID)
    if (!stop) return refuse('Không có cảng nào cần xác nhận.')
    stop.DeliveryStatusID = action.DeliveryStatusID
  },
}
