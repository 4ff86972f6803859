/*
 * Turns one stop of a running trip into a row of the board: mark, icon, name, address, status and
 * a list of texts. `boardStop` calls the builders in `lines` one after another with the same stop
 * and `BoardView`, and joins what they return, so their order is the order on the row and an empty
 * array adds nothing. `remainingWeight` works out a vehicle weight from the whole trip;
 * `BoardView.weight` brings such a figure to `warnings`, which compares it with the limit of the
 * stop.
 */
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { dates, toDate } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/session/setting.service'
import { distinct, sum, when } from '@/services/values'
import { stopGoods } from '../stop/stop-goods'
import { stopWord } from '../stop/stop-status'
import { comeAndLeave, dockTexts, stopTime } from './times'
import type { StopLine, StopRow } from './stop-row'

export interface BoardView {
  trip: DITOMaster
  settings: SysSetting
  tenant: TenantSettings
  /**
   * `distribution_run` adds texts in `goods`: the number of orders and the note at stops other
   * than pick-ups, and the dock if the settings ask for it.
   */
  variant: 'distribution_status' | 'distribution_run'
  /** Tonnes, see `remainingWeight`. */
  weight: number
}

export interface BoardStop extends StopRow {
  stop: DITOLocation
}

/**
 * A status without an entry here makes the row 'open'.
 */
const marks: Record<number, BoardStop['mark']> = {
  [stopStatus.cancelled]: 'cancelled',
  [stopStatus.planned]: 'planned',
  [stopStatus.left]: 'left',
}
/**
 * Kinds without an entry get 'location-o'. An inspection stand has its own icon, whatever its
 * kind.
 */
const icons: Record<number, string> = {
  [stopKind.stand]: 'flag-o',
  [stopKind.pickUp]: 'shop-o',
  [stopKind.hub]: 'cluster-o',
}

export const stopName = ({ LocationName, LocationCode }: DITOLocation, { IsOraxel }: TenantSettings) =>
  IsOraxel && LocationCode ? `${LocationName} -- ${LocationCode}` : LocationName

/**
 * The shape that a text builder must have to go into the `lines` of `boardStop`. A caller that
 * passes its own list replaces the default one as a whole.
 */
type LinesOf = (stop: DITOLocation, view: BoardView) => StopLine[]

/** A stop as a row of the board. `lines` make the texts below its name. */
export function boardStop(
  stop: DITOLocation,
  view: BoardView,
  lines: LinesOf[] = [notes, times, goods, papers, warnings],
): BoardStop {
  const { trip, tenant } = view
  return {
    stop,
    mark: marks[stop.DITOLocationStatusID] ?? 'open',
    icon: stop.IsInspectionStand ? 'certificate' : (icons[stop.LocationType] ?? 'location-o'),
    name: stopName(stop, tenant),
    address: { text: stop.LocationAddress ?? '', warning: stop.IsChangeLocation },
    status: stopWord(stop, trip, tenant),
    lines: lines.flatMap(linesOf => linesOf(stop, view)),
  }
}

/**
 * Each text has its own condition, so a stop may show several of them or none. The last one is for
 * short codes: one of four characters shows, one of five does not.
 */
export function notes(stop: DITOLocation, { tenant, trip }: BoardView): StopLine[] {
  const delivers = stop.LocationType === stopKind.delivery
  const code = stop.LocationCode ?? ''
  return [
    ...when(tenant.IsQuillbert && code, { text: code }),
    ...when(tenant.IsQuillbert && delivers && stop.OpsNote, {
      text: `${stop.IsWrongInfo ? 'Địa chỉ mới' : 'Ghi chú'}: ${stop.OpsNote}`,
      warning: stop.IsWrongInfo,
    }),
    ...when(tenant.IsKWF && delivers && stop.LocationNote1, {
      text: `Ghi chú điểm giao: ${stop.LocationNote1}`,
      warning: true,
    }),
    ...when(stop.TypeOfTOLocationName, {
      text: `${stop.TypeOfTOLocationName}${tenant.IsOraxel && stop.IsReturn ? ' - Chiều về' : ''}`,
    }),
    ...when(trip.IsMobileTruckShowLocationCode && code && code.length < 5, { text: `Mã điểm: ${code}` }),
  ]
}

/**
 * Gives two rows, arrival and departure, if the trip asks for estimates, else a single one from
 * `stopTime`. `isTime` is set on all of them, as the row draws times differently from other texts.
 */
const times = (stop: DITOLocation, { trip, settings }: BoardView): StopLine[] =>
  trip.IsMobileTruckShowLocationEstimateTime
    ? comeAndLeave(stop).map(({ caption, text }) => ({ text: `${caption}: ${text}`, isTime: true }))
    : [{ text: stopTime(stop, trip, settings), isTime: true }]

function goods(stop: DITOLocation, { trip, settings, tenant, variant }: BoardView): StopLine[] {
  const lines = stopGoods(trip, stop)
  const picksUp = stop.LocationType === stopKind.pickUp
  // Stays undefined at other stops than pick-ups or while the setting is off. The shipment type
  // below depends on it too, so it never shows without a timeslot.
  const timeslot = picksUp && settings.IsMobileShowInfoTimeslotMasterLocation ? stop.MasterTimeslotName : undefined
  const volume = `${settings.IsMobileTruckShowLitre ? 'Lít' : 'Khối'}: ${sum(lines, 'CBM').toFixed(2)}`
  return [
    ...when(trip.IsMobileOwner && !trip.IsMasterRepair, {
      text: `Tấn: ${sum(lines, 'Ton').toFixed(2)} / ${volume} / Số lượng: ${grouped(sum(lines, 'Quantity'))}`,
    }),
    ...when(
      tenant.IsUXE,
      { text: `Tàu: ${stop.VesselName ?? ''}` },
      { text: picksUp ? `Vị trí lấy ${stop.DockFromName ?? ''}` : `Vị trí giao ${stop.DockToName ?? ''}` },
      {
        text: `Hình thức dỡ hàng: ${(picksUp ? stop.UnloadingEquipmentFromName : stop.UnloadingEquipmentToName) ?? ''}`,
      },
    ),
    ...when(timeslot, { text: `Timeslot: ${timeslot}`, warning: true }),
    ...when(timeslot && settings.IsMobileShowInfoShipmentTypeNameMasterLocation, {
      text: `Loại hình: ${stop.ShipmentTypeName ?? ''}`,
      warning: true,
    }),
    ...when(
      variant === 'distribution_run' && !picksUp,
      { text: `Số đơn hàng: ${distinct(lines.map(({ OrderID }) => OrderID)).length}` },
      { text: `Ghi chú: ${stop.OpsNote ?? ''}` },
    ),
    ...(variant === 'distribution_run' && settings.IsMobileTruckIsShowDockInfo ? dockTexts(stop.DockGet) : []).map(
      text => ({ text, warning: true }),
    ),
  ]
}

/** Says whether the delivery documents have been photographed, if trip or settings ask for them. */
function papers(stop: DITOLocation, { trip, settings }: BoardView): StopLine[] {
  // One of these four flags is enough. Even then the text appears at deliveries only.
  const asked =
    trip.IsMobilePODLocationLeave ||
    trip.IsMobilePODReturnLocationLeave ||
    settings.IsMobileTruckConstraintPODByLocationTo ||
    settings.IsTruckMonitorReasonDelivery
  const done = stop.IsPODUploaded
  const text = `Trạng thái chứng từ: ${done ? 'Đã upload' : 'Chưa upload'}`
  return when(stop.LocationType === stopKind.delivery && asked, { text, warning: !done, done })
}

function warnings(stop: DITOLocation, { trip, tenant, weight }: BoardView): StopLine[] {
  const { DITOLocationStatusID: status, LocationGrossWeight: maxWeight, LocationVehicleMaxHeight: maxHeight } = stop
  // A limit of 0 or none means no limit, and a weight equal to the limit does not warn: with a
  // limit of 10, 10 passes and 12.5 warns. From `loaded` on the warning goes.
  const tooHeavy =
    stop.LocationType === stopKind.delivery && status < stopStatus.loaded && !!maxWeight && maxWeight < weight
  // Needs both heights, and shows only while the stop is still planned.
  const tooHigh =
    status === stopStatus.planned && !!maxHeight && !!trip.VehicleMaxHeight && maxHeight < trip.VehicleMaxHeight
  return [
    ...expiry(stop, tenant),
    ...when(tooHeavy, { text: `Trọng tải xe và hàng còn lại: ${grouped(weight, 3)} tấn`, warning: true }),
    ...when(tooHigh, { text: `Chiều cao tối đa của điểm: ${maxHeight?.toFixed(1)} m`, warning: true }),
  ]
}

/** Warns if the estimated arrival is on the day by which the order wants its delivery, or later. */
function expiry(stop: DITOLocation, { IsQuillbert }: TenantSettings): StopLine[] {
  const estimate = toDate(stop.DateComeEstimate)
  const request = toDate(stop.ETARequest)
  if (stop.LocationType !== stopKind.delivery || !estimate || !request) return []
  // The difference is in milliseconds, and only its sign and whether it is 0 count. An estimate on
  // 2 January for a request of 2 January gives 0 and the "near" text; 3 January gives more than 0
  // and the "over" text; 1 January gives no warning.
  const days = dates.getDate(estimate).getTime() - dates.getDate(request).getTime()
  const near = IsQuillbert ? 'Sắp hết hạn PO' : 'Đơn sắp hết hạn giao'
  const over = IsQuillbert ? 'Đã hết hạn PO' : 'Đơn đã hết hạn giao'
  return when(days >= 0, { text: `${days ? over : near}: ${dates.toDMY(request)}`, warning: true })
}

/** The present weight of the vehicle, with the goods that are on it. */
export function remainingWeight(trip: DITOMaster): number {
  // Goods are off the vehicle once their delivery has reached `loaded`, or as long as their
  // pick-up has not.
  const isElsewhere = ({ LocationType, DITOLocationStatusID }: DITOLocation) =>
    DITOLocationStatusID >= stopStatus.loaded ? LocationType === stopKind.delivery : LocationType === stopKind.pickUp
  const elsewhere = trip.ListLocation.filter(isElsewhere).flatMap(stop => stopGoods(trip, stop))
  // Starts from all goods of the trip and takes off those elsewhere. A vehicle of 8 with goods of
  // 5 on board and 3 still to be picked up weighs 8 + 8 - 3 = 13.
  return (trip.VehicleBaseWeight ?? 0) + sum(trip.ListGroupProduct, 'Ton') - sum(elsewhere, 'Ton')
}
