/*
 * Turns a stop of a delivery trip into the texts, icon and colour flags that the board draws for
 * it, without changing the trip or the stop. boardStop is the way in: it joins the line lists of
 * five helpers, so their order there is the order on the screen, and a helper with nothing to say
 * adds an empty list. The helpers draw on the same view of trip, settings, tenant and weight. That
 * weight comes from remainingWeight, which has to be worked out from the trip before the view is
 * built.
 */
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { dates, toDate } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/setting.service'
import { distinct, sum } from '@/services/values'
import { stopGoods } from '@/trips/stop-goods'
import { stopWord, type StopWord } from '@/trips/stop-status'
import { hourFirst } from '@/trips/times'
import { when } from '@/trips/trip-card'

export interface BoardView {
  trip: DITOMaster
  settings: SysSetting
  tenant: TenantSettings
  /**
   * The run variant adds the order count and OpsNote to stops that are not pick-ups, and the dock
   * where the settings allow it.
   */
  variant: 'distribution_status' | 'distribution_run'
  /** Tonnes on the road: see `remainingWeight`. */
  weight: number
}

export interface Line {
  text: string
  /** What needs the driver's eye. */
  red?: boolean
  /** What has been seen to. */
  blue?: boolean
}

/** A stop as the board shows it. */
export interface BoardStop {
  stop: DITOLocation
  mark: 'cancelled' | 'planned' | 'open' | 'left'
  icon: string
  name: string
  address: Line
  status: StopWord
  lines: Line[]
}

/**
 * Statuses that are missing here, such as those between planned and left, fall back to 'open' in
 * boardStop.
 */
const marks: Record<number, BoardStop['mark']> = { [stopStatus.cancelled]: 'cancelled', [stopStatus.planned]: 'planned', [stopStatus.left]: 'left' }
/**
 * An inspection stand overrides this table with its own icon, and a kind that is not listed gets
 * the same icon as a delivery.
 */
const icons: Record<number, string> = { [stopKind.stand]: 'flag-o', [stopKind.pickUp]: 'shop-o', [stopKind.delivery]: 'location-o', [stopKind.hub]: 'cluster-o' }

export function boardStop(stop: DITOLocation, view: BoardView): BoardStop {
  const { trip, tenant } = view
  return {
    stop,
    mark: marks[stop.DITOLocationStatusID] ?? 'open',
    icon: stop.IsInspectionStand ? 'certificate' : (icons[stop.LocationType] ?? 'location-o'),
    name: tenant.IsOraxel ? `${stop.LocationName} -- ${stop.LocationCode ?? ''}` : stop.LocationName,
    address: { text: stop.LocationAddress ?? '', red: stop.IsChangeLocation },
    status: stopWord(stop, trip, tenant),
    lines: [...notes(stop, view), ...times(stop, view), ...goods(stop, view), ...papers(stop, view), ...warnings(stop, view)],
  }
}

/**
 * Tenant flags and trip flags each switch on lines of their own. The last line shows a code only
 * if it has one to four characters: "KH01" appears, "KH001" does not.
 */
function notes(stop: DITOLocation, { tenant, trip }: BoardView): Line[] {
  const delivers = stop.LocationType === stopKind.delivery
  const code = stop.LocationCode ?? ''
  return [
    ...when(tenant.IsQuillbert && code, { text: code }),
    ...when(tenant.IsQuillbert && delivers && stop.OpsNote, { text: `${stop.IsWrongInfo ? 'Địa chỉ mới' : 'Ghi chú'}: ${stop.OpsNote}`, red: stop.IsWrongInfo }),
    ...when(tenant.IsKWF && delivers && stop.LocationNote1, { text: `Ghi chú điểm giao: ${stop.LocationNote1}`, red: true }),
    ...when(stop.TypeOfTOLocationName, { text: `${stop.TypeOfTOLocationName}${tenant.IsOraxel && stop.IsReturn ? ' - Chiều về' : ''}` }),
    ...when(trip.IsMobileTruckShowLocationCode && code && code.length < 5, { text: `Mã điểm: ${code}` }),
  ]
}

/**
 * Gives either two lines, arrival and departure, each actual if known and otherwise estimated, or
 * a single line with one date.
 */
function times(stop: DITOLocation, { trip, settings }: BoardView): Line[] {
  if (trip.IsMobileTruckShowLocationEstimateTime) {
    const planned = (value?: string | null) => hourFirst(value) || 'không có'
    return [
      { text: stop.DateCome ? `Thực tế đến: ${hourFirst(stop.DateCome)}` : `Dự kiến đến: ${planned(stop.DateComeEstimate)}` },
      { text: stop.DateLeave ? `Thực tế rời: ${hourFirst(stop.DateLeave)}` : `Dự kiến rời: ${planned(stop.DateLeaveEstimate)}` },
    ]
  }
  // The latest step that has a time wins: leaving, then the end and start of loading, then
  // arrival. Before any of these the estimate stands in, and at last the departure of the whole
  // trip.
  const shown = stop.DateLeave ?? stop.LoadingEnd ?? stop.LoadingStart ?? stop.DateCome ?? stop.DateComeEstimate ?? trip.ETD
  const request = trip.IsMobileLocationRequestTime && stop.DateComeRequest ? `${dates.toHM(stop.DateComeRequest)} - ` : ''
  const hour = settings.IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister ? '' : dates.toHM(shown)
  // The requested hour stands between the date and the hour of the step. Trimming removes the
  // space that is left when both are empty.
  return [{ text: `${dates.toDMY(shown)} ${request}${hour}`.trim() }]
}

function goods(stop: DITOLocation, { trip, settings, tenant, variant }: BoardView): Line[] {
  const lines = stopGoods(trip, stop)
  const picksUp = stop.LocationType === stopKind.pickUp
  // The texts below are built even if there is no dock, because arguments are evaluated before the
  // call; hence the optional chaining on a value that the condition has already tested.
  const dock = variant === 'distribution_run' && settings.IsMobileTruckIsShowDockInfo ? stop.DockGet : undefined
  return [
    ...when(trip.IsMobileOwner && !trip.IsMasterRepair, {
      text: `Tấn: ${sum(lines, 'Ton').toFixed(2)} / ${settings.IsMobileTruckShowLitre ? 'Lít' : 'Khối'}: ${sum(lines, 'CBM').toFixed(2)} / Số lượng: ${grouped(sum(lines, 'Quantity'))}`,
    }),
    ...when(
      tenant.IsUXE,
      { text: `Tàu: ${stop.VesselName ?? ''}` },
      { text: picksUp ? `Vị trí lấy ${stop.DockFromName ?? ''}` : `Vị trí giao ${stop.DockToName ?? ''}` },
      { text: `Hình thức dỡ hàng: ${(picksUp ? stop.UnloadingEquipmentFromName : stop.UnloadingEquipmentToName) ?? ''}` },
    ),
    ...when(picksUp && settings.IsMobileShowInfoTimeslotMasterLocation && stop.MasterTimeslotName, { text: `Timeslot: ${stop.MasterTimeslotName}`, red: true }),
    ...when(picksUp && settings.IsMobileShowInfoTimeslotMasterLocation && stop.MasterTimeslotName && settings.IsMobileShowInfoShipmentTypeNameMasterLocation, { text: `Loại hình: ${stop.ShipmentTypeName ?? ''}`, red: true }),
    ...when(variant === 'distribution_run' && !picksUp, { text: `Số đơn hàng: ${distinct(lines.map(({ OrderID }) => OrderID)).length}` }, { text: `Ghi chú: ${stop.OpsNote ?? ''}` }),
    ...when(
      dock,
      { text: `Số Dock: ${dock?.DockName ?? ''}`, red: true },
      { text: `Thời gian yêu cầu vào kho: ${hourFirst(dock?.ETD, ', ')}`, red: true },
      { text: `Thời gian dự kiến rời kho: ${hourFirst(dock?.ETA, ', ')}`, red: true },
    ),
  ]
}

/** Whether the delivery documents have been photographed, where somebody asks for them. */
function papers(stop: DITOLocation, { trip, settings }: BoardView): Line[] {
  // One of these four flags is enough to ask for the documents; without any, a delivery gets no
  // line about them.
  const asked = trip.IsMobilePODLocationLeave || trip.IsMobilePODReturnLocationLeave || settings.IsMobileTruckConstraintPODByLocationTo || settings.IsTruckMonitorReasonDelivery
  return when(stop.LocationType === stopKind.delivery && asked, { text: `Trạng thái chứng từ: ${stop.IsPODUploaded ? 'Đã upload' : 'Chưa upload'}`, red: !stop.IsPODUploaded, blue: stop.IsPODUploaded })
}

function warnings(stop: DITOLocation, view: BoardView): Line[] {
  const { trip, tenant, weight } = view
  // The weight is that of the vehicle now, so goods for earlier stops count until those are done.
  // A limit of 0 or none means no warning, and an equal weight passes: with a limit of 10 tonnes,
  // 10 is silent and 10.2 warns.
  const tooHeavy = stop.LocationType === stopKind.delivery && stop.DITOLocationStatusID < stopStatus.loaded && !!stop.LocationGrossWeight && stop.LocationGrossWeight < weight
  // Both heights must be known and not 0, and the warning ends once the stop is no longer planned.
  const tooHigh = stop.DITOLocationStatusID === stopStatus.planned && !!stop.LocationVehicleMaxHeight && !!trip.VehicleMaxHeight && stop.LocationVehicleMaxHeight < trip.VehicleMaxHeight
  return [
    ...expiry(stop, tenant),
    ...when(tooHeavy, { text: `Trọng tải xe và hàng còn lại: ${grouped(weight, 3)} tấn`, red: true }),
    ...when(tooHigh, { text: `Chiều cao tối đa của điểm: ${stop.LocationVehicleMaxHeight?.toFixed(1)} m`, red: true }),
  ]
}

/** The day of the estimated arrival against the day by which the order wants it. */
function expiry(stop: DITOLocation, { IsQuillbert }: TenantSettings): Line[] {
  const estimate = toDate(stop.DateComeEstimate)
  const request = toDate(stop.ETARequest)
  if (stop.LocationType !== stopKind.delivery || !estimate || !request) return []
  // This is a difference of timestamps, not a number of days; only its sign and whether it is 0
  // matter. An estimate on the 12th for a request on the 12th gives 0 and the "near" text, the
  // 13th gives "over", and the 11th gives no line.
  const days = dates.getDate(estimate).getTime() - dates.getDate(request).getTime()
  const near = IsQuillbert ? 'Sắp hết hạn PO' : 'Đơn sắp hết hạn giao'
  const over = IsQuillbert ? 'Đã hết hạn PO' : 'Đơn đã hết hạn giao'
  return when(days >= 0, { text: `${days ? over : near}: ${dates.toDMY(request)}`, red: true })
}

/** What the vehicle weighs now: itself, and the goods that are on it. */
export function remainingWeight(trip: DITOMaster): number {
  const weightOf = (stop: DITOLocation) => sum(stopGoods(trip, stop), 'Ton')
  // Collects what is not on the vehicle: goods still to be picked up and goods already delivered.
  // With a base weight of 5 tonnes and 4 tonnes of goods, the result is 5 before the pick-up, 9
  // after it, and 7.5 once 1.5 tonnes are delivered.
  const gone = trip.ListLocation.reduce((total, stop) => {
    const done = stop.DITOLocationStatusID >= stopStatus.loaded
    const counts = (stop.LocationType === stopKind.pickUp && !done) || (stop.LocationType === stopKind.delivery && done)
    return total + (counts ? weightOf(stop) : 0)
  }, 0)
  return (trip.VehicleBaseWeight ?? 0) + sum(trip.ListGroupProduct, 'Ton') - gone
}
