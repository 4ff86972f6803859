/*
 * Builds the texts at the head of a stop's page: tripHead describes the trip, stopHead the stop
 * with its status, times and facts. Both read the session and return plain data. Rows are
 * collected by spreading when(...), which gives its rows if the condition holds and none
 * otherwise, so the order in the code is the order of the result. While the trip is not running,
 * stopHead leaves out status, times and warning but still collects the facts.
 */
import { stopKind, type DITOLocation } from '@/records/distribution'
import { dates } from '@/services/dates'
import { distinct, when } from '@/services/values'
import { stopName } from '@/trips/cards/board-stop'
import { registersOnly } from '@/trips/rules'
import { stopWord } from '@/trips/stop/stop-status'
import { comeAndLeave, isDue, plannedDate, stopTime } from '@/trips/cards/times'
import type { Line, StopHead, TripTitle } from '../../trip/stop/page'
import { isDelivery, isPickUp, isReturnStand, namesOrders } from '../../trip/stop/stop-facts'
import type { AtStop, StopSession } from '../../trip/stop/stop-session'
import { handlesGoods, isBeforeStart, isPlanned, isRunning } from './conditions'

/**
 * Turns a missing value into '' so that the row stays with its caption; 0 is kept as '0', because
 * ?? replaces only null and undefined.
 */
const lineOf = (caption: string, text: string | number | undefined): Line => ({ caption, text: String(text ?? '') })

/** The trip's code, with vehicle, vendor and crew. */
export function tripHead(session: StopSession): TripTitle {
  const { trip, tenant, settings, lines } = session
  if (tenant.Is7pk) {
    return {
      title: `Mã chuyến: ${trip.Code}`,
      lines: when(session.stop?.LocationType === stopKind.pickUp, lineOf('Xe', trip.VehicleRegNo)),
    }
  }
  const vendor = trip.VendorShortName ?? ''
  // Lines without a group are dropped and repeated names count once: '5T', '5T' and nothing give
  // '5T'. With no names the result is '', which leaves the row out below.
  const groups = distinct(lines.map(line => line.ORDGroupOfVehicleName).filter(Boolean)).join(',')
  // Empty parts are filtered out before joining, so a trip without a vehicle shows no dangling ' -
  // '.
  return {
    title: [trip.Code, trip.VehicleRegNo, ...when(isBeforeStart(session) && registersOnly(session), vendor)]
      .filter(Boolean)
      .join(' - '),
    lines: [
      ...when(registersOnly(session), lineOf('Ưu tiên', trip.IsPriorityForGateIn ? 'Có' : 'Không')),
      ...when(settings.IsMobileTripLoadByCATDriver && vendor, { text: vendor }),
      ...when(tenant.IsQuillbert && trip.ApiCode, { text: trip.ApiCode! }),
      ...when((trip.DriverID2 ?? 0) > 0, lineOf('Phụ lái', trip.DriverName2)),
      ...when(groups, { text: groups }),
      ...when(
        tenant.IsShowMasterETDMasterETA,
        lineOf('ETD', dates.toDMYAtHM(trip.ETD)),
        lineOf('ETA', dates.toDMYAtHM(trip.ETA)),
      ),
    ],
  }
}

/** The name, the status, the time and further facts of a stop. */
export function stopHead(session: AtStop): StopHead {
  const { trip, stop, tenant } = session
  const what: Record<number, string> = {
    [stopKind.stand]: isReturnStand(session) ? 'Kết thúc tại' : 'Bắt đầu tại',
    [stopKind.pickUp]: 'Nhận hàng tại',
    [stopKind.delivery]: 'Giao hàng tại',
  }
  const running = isRunning(session)
  // An unlisted LocationType gives an empty heading instead of undefined. The status is held back
  // for the 7pk tenant as long as isPlanned holds.
  return {
    what: what[stop.LocationType] ?? '',
    name: stopName(stop, tenant),
    code: tenant.IsQuillbert ? stop.LocationCode : undefined,
    address: stop.LocationAddress ?? '',
    status: running && !(tenant.Is7pk && isPlanned(session)) ? stopWord(stop, trip, tenant, 'Đã rời điểm') : undefined,
    time: running ? times(session) : [],
    warns: running && isDue(stop, trip),
    facts: facts(session),
  }
}

function times(session: AtStop): Line[] {
  const { trip, stop, tenant, settings } = session
  const estimates = trip.IsMobileTruckShowLocationEstimateTime
  const redelivers = trip.IsMobileTruckRecordRedeliverInfo
  // With estimates switched on, a pick-up loses this caption, but a delivery keeps it if
  // redelivery info is recorded, since span then still fills the row.
  const caption =
    isPickUp(session) && !estimates
      ? 'Dự kiến nhận'
      : isDelivery(session) && (!estimates || redelivers)
        ? 'Dự kiến giao'
        : undefined
  // One tenant shows the planned time even after the arrival.
  const planned = tenant.IsMeridox ? plannedDate(stop, trip) : undefined
  // Redelivery info wins over the estimates flag. With estimates alone the text is empty, so this
  // row is dropped and only those of comeAndLeave remain.
  const text = redelivers ? span(stop) : estimates ? '' : stopTime(stop, trip, settings, planned)
  return [...when(text, { caption, text }), ...when(estimates, ...comeAndLeave(stop))]
}

/**
 * Adds the end only if it exists and differs from the start: 08:00 and 10:00 are joined by ' Tới
 * ', while 08:00 and 08:00 give one time.
 */
const span = ({ DateComeEstimate: from, DateLeaveEstimate: to }: DITOLocation) =>
  [dates.toDMYHM(from), ...when(to && to !== from, dates.toDMYHM(to))].join(' Tới ')

function facts(session: AtStop): Line[] {
  const { trip, stop, lines, tenant, settings } = session
  const picksUp = isPickUp(session)
  const partner = isRunning(session) && namesOrders(session) ? lines[0]?.PartnerName : undefined
  // Read further down by the stop's constraint type: 2 gives 'QRCode tĩnh', while a missing or
  // unlisted type falls back to 'Không có QRCode'.
  const codes: Record<number, string> = { 1: 'QRCode động', 2: 'QRCode tĩnh' }
  const namesPartner = tenant.IsGwendora && isRunning(session) && isDelivery(session)
  // The captioned distributor row stays even if the name is empty or repeats the stop's. Otherwise
  // a partner equal to the stop's name is left out, as that name already stands in the head.
  return [
    ...(namesPartner
      ? [lineOf('Nhà phân phối của điểm', partner)]
      : when(partner && partner !== stop.LocationName, { text: partner! })),
    ...when(stop.OpsNote, lineOf(stop.IsStock ? 'Ghi chú nhận hàng' : 'Ghi chú giao hàng', stop.OpsNote)),
    ...when(
      tenant.IsQuillbert,
      lineOf('Trạng thái xác thực tọa độ', stop.LocationConfirmStatusID === 1 ? 'Đã xác thực' : 'Chưa xác thực'),
    ),
    ...when(
      tenant.IsUXE && handlesGoods(session),
      lineOf(picksUp ? 'Vị trí lấy' : 'Vị trí giao', picksUp ? stop.DockFromName : stop.DockToName),
      lineOf('Hình thức dỡ hàng', picksUp ? stop.UnloadingEquipmentFromName : stop.UnloadingEquipmentToName),
    ),
    ...when(
      tenant.IsQuillbert && isDelivery(session) && stop.IsQRCodeComeConstraint,
      lineOf('Loại QRCode', codes[stop.TypeOfQRCodeConstraintID ?? 0] ?? 'Không có QRCode'),
    ),
    ...when(tenant.IsCorvanta, lineOf('Số thùng', stop.BoxInfo)),
    ...when(
      settings.IsMobileTruckConfirmStockProduct && isDelivery(session) && stop.IsConfirmStockProductRequired,
      lineOf('Trạng thái xác nhận nhận hàng', stop.ConfirmStatusID === 2 ? 'Đã xác nhận' : 'Chưa xác nhận'),
    ),
    ...when(trip.IsMobileTruckShowTypeOfContractPayment && !stop.IsLocationHub && stop.PaymentNote, {
      text: stop.PaymentNote!,
    }),
    ...when(settings.IsMobileTruckUseEPOD && stop.EPODMessage, { text: stop.EPODMessage!, warning: true }),
    ...when(
      settings.IsMobileShowInfoTimeslotMasterLocation && stop.MasterTimeslotName,
      lineOf('Timeslot', stop.MasterTimeslotName),
    ),
  ]
}
