/*
 * Leads a vehicle through a dock, confirms a receiver by code, and merges deliveries to one place.
 * The dock rules pass through atDock, which requires an open stop and the dock's own name as
 * barcode; enter and leave then update the stop and move its turn in the tenant's queue. The queue
 * number is computed from the stop's ID, so 1234 gives 74 each time, and the number shown by the
 * check can be compared when the driver confirms it.
 */
import { VEHICLE_STATUS } from '../../src/records/dock.ts'
import { moveTurn } from '../data/dock-turns.ts'
import type { Tenant } from '../tenant.ts'
import { atStop, isOpen, refuse, stopKind, stopStatus, type AtStop, type Outcome, type Rules } from './rules.ts'

type Scanned = AtStop<{ Barcode?: string; InputInt1?: number }>

/** The QR code at a dock is its name. */
const atDock = (rule: (asked: Scanned) => Outcome) =>
  atStop((asked: Scanned) => {
    const {
      stop,
      action: { Barcode },
    } = asked
    // Comes before the barcode check, so a driver who has not entered the stop is told that first.
    if (!isOpen(stop)) return refuse('Vui lòng vào điểm trước.')
    return Barcode === stop.DockGet?.DockName
      ? rule(asked)
      : refuse(`Mã này không phải của <b>${stop.DockGet?.DockName}</b>.`)
  })

const question = ({ stop }: Scanned) => `Xác nhận vào <b>${stop.DockGet?.DockName}</b> của ${stop.LocationName}?`
function enter({ stop, tenant }: Scanned) {
  // The two flags swap here: once inside, the phone offers the scan for leaving instead of the one
  // for entering.
  Object.assign(stop, { DockStatusID: 1, IsShowScanQRCode: false, IsShowScanQRCodeOUT: true })
  moveTurn(tenant, stop, VEHICLE_STATUS.LOADING)
}
function leave({ stop, tenant }: Scanned) {
  stop.IsShowScanQRCodeOUT = false
  moveTurn(tenant, stop, VEHICLE_STATUS.LOADING_COMPLETE)
}
/** The vehicle's number in the dock's queue. */
export const turnOf = ({ stop }: { stop: { ID: number } }) => (stop.ID % 90) + 10

/** The stops whose receivers have been sent a code. */
const sent = (_: Tenant) => new Set<number>()
/** No message leaves this server: every receiver reads out the same code. */
const oneTimeCode = '123456'

/** Docks, the receiver's one-time code, and several deliveries to one place. */
export const gates: Rules = {
  dockCome: atDock(({ stop }) => void (stop.DockStatusID = 1)),
  checkDockQR: atDock(asked => ({ OutputString1: question(asked) })),
  dockLoading: atDock(enter),
  checkDockQRAddAndInto: atDock(asked => ({
    OutputString1: `${question(asked)}<br>Số thứ tự: <b>${turnOf(asked)}</b>`,
    OutputInt1: turnOf(asked),
  })),
  dockLoadingQRAddAndInto: atDock(asked =>
    asked.action.InputInt1 === turnOf(asked) ? enter(asked) : refuse('Lượt đăng tài không còn hiệu lực.'),
  ),
  dockEndQROutDock: atDock(leave),

  genOTP: atStop(({ stop, tenant }) => void tenant.data(sent).add(stop.ID)),
  confirmOTP: atStop(({ stop, tenant, action: { Barcode } }: Scanned) => {
    // genOTP has to run for this stop first, since it puts the stop's ID into the set.
    if (!tenant.data(sent).has(stop.ID)) return refuse('Vui lòng gửi mã xác nhận trước.')
    if (Barcode?.trim() !== oneTimeCode) return refuse('Mã xác nhận <b>không đúng</b>.')
    stop.ConfirmStatusID = 1
  }),

  meregeLocationDelivery: atStop(
    ({ stop, trip: { record }, action: { ListLocation = [] } }: AtStop<{ ListLocation?: { ID: number }[] }>) => {
      const merged = record.ListLocation.filter(({ ID }) => ListLocation.some(chosen => chosen.ID === ID))
      // The place, kind and status must all agree, and the stop cannot be merged into itself.
      const fits = merged.every(
        other =>
          other !== stop &&
          other.LocationID === stop.LocationID &&
          other.LocationType === stopKind.delivery &&
          other.DITOLocationStatusID === stopStatus.planned,
      )
      // The test for an empty list is needed because every is true for one. Fewer matches than
      // posted stops means that some are no longer on the trip, and then none is merged.
      if (!merged.length || merged.length < ListLocation.length || !fits)
        return refuse('Điểm giao không còn gộp được, vui lòng tải lại chuyến.')
      record.ListLocation = record.ListLocation.filter(other => !merged.includes(other))
      // Lines of the merged stops move to the remaining one; otherwise they would point to stops
      // that are gone.
      for (const line of record.ListGroupProduct)
        if (merged.some(({ ID }) => ID === line.OPSLocationID)) line.OPSLocationID = stop.ID
    },
  ),
}
