/*
 * Turns a trip into the texts, stops, facts and tables of its card in the lists of new, accepted
 * and completed trips. The functions only derive values from the trip and the view, which carries
 * the list, the settings and whether the card is unfolded. Each section returns an array that is
 * empty when it doesn't apply, so sections can simply be spread together. Tenants differ mostly in
 * which quantities they see and in which unit.
 */
import { paidIn } from '@/records/cod'
import type { DITOLocation, DITOMasterRow } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import { dates } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/session/setting.service'
import { distinct, sum, when } from '@/services/values'
import { isInRepair, registersOnly } from '@/trips/rules'
import { dockTexts, hourFirst, isDue, shownTime } from '@/trips/cards/times'
import type { CardStop, CardTable, Fact, TripCard } from '@/trips/cards/trip-card'

export type TripList = 'distribution_new' | 'distribution_accept' | 'distribution_ran'

/** What decides about the entries of a card, beside the trip itself. */
export interface CardView {
  /**
   * Decides which sections a card gets, as the same trip record looks different in each list.
   */
  list: TripList
  tenant: TenantSettings
  settings: SysSetting
  expanded?: boolean
  /** Show all order codes, not only the first three. */
  allCodes?: boolean
  /**
   * Called by the button under the order codes, both to unfold and to fold them. The state itself
   * is kept by the owner of the view.
   */
  showCodes: () => void
}

const isNew = ({ list }: CardView) => list === 'distribution_new'
const isAccepted = ({ list }: CardView) => list === 'distribution_accept'
const isCompleted = ({ list }: CardView) => list === 'distribution_ran'
/**
 * Accepted trips are treated as unfolded even when `expanded` isn't set.
 */
const showsDetails = (view: CardView) => view.expanded || isAccepted(view)

/**
 * Leaves links, route map and buttons to the caller. A trip with `IsMasterRepair` set shows no
 * quantities, though results and payment still follow their own conditions.
 */
export function tripListCard(trip: DITOMasterRow, view: CardView): Omit<TripCard, 'links' | 'routeMap' | 'buttons'> {
  return {
    badges: [
      ...when(trip.IsPaused, 'Chuyến tạm dừng'),
      ...when(view.tenant.IsTolveg, trip.ApiStatusID === 1 ? 'Bao bì' : 'Thành phẩm'),
    ],
    code: trip.Code,
    plate: trip.VehicleRegNo ?? '',
    lines: headLines(trip, view),
    routeTitle: isCompleted(view) && trip.KMGPS ? `Lộ Trình: ${grouped(trip.KMGPS)} KM` : 'Lộ Trình',
    stops: shownStops(trip.ListLocation ?? [], view).map(stop => cardStop(stop, trip, view)),
    facts: [...(trip.IsMasterRepair ? [] : quantities(trip, view)), ...results(trip, view), ...payment(trip, view)],
    tables: [...codTable(trip, view), ...groupLevelTable(trip, view)],
  }
}

/**
 * Conditions decide which lines apply, and the filter at the end drops those whose value is
 * missing or empty.
 */
function headLines(trip: DITOMasterRow, view: CardView): string[] {
  const { tenant, settings } = view
  // For this combination the times of acceptance and completion take the place of service, repair
  // status and route.
  const completed7pk = isCompleted(view) && tenant.Is7pk
  const repaired = isInRepair(trip)
  const moment = dates.toDMYHM
  return [
    ...when(settings.IsMobileTripLoadByCATDriver, trip.VendorShortName),
    ...when(tenant.IsMeridox && trip.TripApprovedBy, `Người tạo chuyến: ${trip.TripApprovedBy}`),
    ...when(isNew(view) && (trip.DriverID2 ?? 0) > 0, `Phụ xe: ${trip.DriverName2}`),
    ...when(!repaired && !registersOnly(view) && !completed7pk, trip.OrderServiceName),
    ...when(repaired && !completed7pk, trip.StatusOfAssetTimeSheetName),
    ...when(tenant.IsShowCATRoutingName && !completed7pk, trip.CATRoutingName),
    ...when(completed7pk, `Nhận chuyến: ${moment(trip.ATD)}`, `Kết thúc: ${moment(trip.ATA)}`),
    ...when(tenant.IsShowMasterETDMasterETA, `ETD ${moment(trip.ETD)} ETA ${moment(trip.ETA)}`),
  ].filter(line => !!line) as string[]
}

/** The whole route or, on a folded card, its first and its last stop, which may be the same one. */
const shownStops = (stops: DITOLocation[], view: CardView) =>
  showsDetails(view) || !stops.length ? stops : [stops[0], stops[stops.length - 1]]

function cardStop(stop: DITOLocation, trip: DITOMasterRow, view: CardView): CardStop {
  const { settings } = view
  // Completed trips never show the dock, whatever the setting says.
  const dock = !isCompleted(view) && settings.IsMobileTruckIsShowDockInfo ? stop.DockGet : undefined
  // The time slot is shown for accepted trips and, to drivers who use the app only to register, on folded cards.
  const showsSlot =
    settings.IsMobileShowInfoTimeslotMasterLocation && (isAccepted(view) || (registersOnly(view) && !view.expanded))
  // The shipment type below depends on the slot too, so without a slot neither line appears.
  const slot = showsSlot ? stop.MasterTimeslotName : undefined
  return {
    key: stop.ID,
    kind: stop.IsInspectionStand ? 'inspection' : stop.IsStock ? 'stock' : 'delivery',
    name: stop.LocationName,
    address: stop.LocationAddress,
    lines: [
      ...(settings.IsMobileTruckShowLocationEstimateTime ? estimates(stop) : [timeOf(stop, trip, view)]),
      ...dockTexts(dock).map(text => ({ text })),
      ...when(slot, { text: `${isAccepted(view) ? 'Timeslot' : 'Khung timeslot'}: ${slot}` }),
      ...when(slot && settings.IsMobileShowInfoShipmentTypeNameMasterLocation, {
        text: `Loại hình: ${stop.ShipmentTypeName ?? ''}`,
      }),
    ],
  }
}

/**
 * Both lines are present even without an estimate, with a text saying that there is none.
 */
export const estimates = (stop: DITOLocation) => [
  { text: `Dự kiến đến: ${hourFirst(stop.DateComeEstimate) || 'không có'}` },
  { text: `Dự kiến rời: ${hourFirst(stop.DateLeaveEstimate) || 'không có'}` },
]

function timeOf(stop: DITOLocation, trip: DITOMasterRow, view: CardView) {
  // Offers the stop's own times and, from the trip, its ETD for stops that have none.
  const { date: shown } = shownTime([stop, 'DateLeave', 'DateCome', 'DateComeEstimate'], [trip, 'ETD'])
  // A requested time goes before the shown one: 08:00 requested and 09:30 shown read as "lúc 08:00
  // - 09:30".
  const request =
    trip.IsMobileLocationRequestTime && stop.DateComeRequest ? `${dates.toHM(stop.DateComeRequest)} - ` : ''
  // Drivers who only register see the date without a time. The warning is reserved for accepted
  // trips.
  return {
    text: registersOnly(view) ? dates.toDMY(shown) : `${dates.toDMY(shown)} lúc ${request}${dates.toHM(shown)}`,
    warning: isAccepted(view) && isDue(stop, trip),
  }
}

/**
 * Some trips come without goods lines, and the sums and lists below then work on an empty array.
 */
const lines = (trip: DITOMasterRow) => trip.ListGroupProduct ?? []
/**
 * Multiplies by 1000, so 1.25 tonnes become 1250. It serves for cubic metres to litres as well,
 * where 0.5 becomes 500.
 */
const inKilograms = (tonnes: number) => grouped(tonnes * 1000, 2)

/**
 * Order codes can come from here for completed trips and from `details` for the others, so a card
 * doesn't show them twice.
 */
function quantities(trip: DITOMasterRow, view: CardView): Fact[] {
  const { tenant, settings } = view
  return [
    ...when(isCompleted(view) && settings.IsMobileTruckShowOrderCodeInTabTripCompleted, orderCodes(trip, view)),
    ...cargo(trip, view),
    ...(showsDetails(view) && !tenant.Is7pk && !tenant.IsOraxel ? details(trip, view) : []),
  ]
}

/** The quantities that the trip carries, in the units of the tenant. */
function cargo(trip: DITOMasterRow, view: CardView): Fact[] {
  // The cases are tried from top to bottom and the first match wins, so their order matters where
  // a tenant has several flags.
  const { tenant, settings } = view
  const amount: Fact = ['SỐ LƯỢNG', grouped(trip.QuantityTotal)]
  const volume: Fact = [settings.IsMobileTruckShowLitre ? 'SỐ LÍT' : 'SỐ KHỐI', grouped(trip.CBMTotal)]
  if (isCompleted(view) && tenant.IsOraxel)
    return [
      ['TỔNG TÚI, KIỆN', trip.QuantityTotal ?? ''],
      ['KHỐI LƯỢNG', trip.TonTotal ?? ''],
    ]
  // Stands before the check for accepted trips, so this tenant sees these four facts there as
  // well.
  if (!isCompleted(view) && tenant.IsZHQ)
    return [['SỐ KIỆN', packages(trip)], amount, ['SỐ KG', grouped((trip.TonTotal ?? 0) * 1000)], volume]
  // Past this point the trip is either new, or completed for a tenant without `Is7pk`.
  if (isAccepted(view) || (isCompleted(view) && tenant.Is7pk)) return []
  const counts = !registersOnly(view)
  // In kilograms the weight is summed from the goods lines. In tonnes it is the trip's own total.
  const weight: Fact = tenant.Is7pk
    ? ['SỐ KG', inKilograms(sum(lines(trip), 'Ton'))]
    : ['SỐ TẤN', grouped(trip.TonTotal)]
  // Drivers who only register get no customer, amount or weight, but volume still appears for
  // `IsMeridox`. The litres from the goods lines are for `Is7pk` alone, so the two volumes never
  // stand side by side.
  return [
    ...when<Fact>(counts, ['KHÁCH HÀNG', values(trip, 'CustomerShortName')], amount, weight),
    ...when(tenant.IsMeridox || (counts && !tenant.Is7pk), volume),
    ...when<Fact>(counts && tenant.Is7pk && !tenant.IsMeridox, ['SỐ LÍT', inKilograms(sum(lines(trip), 'CBM'))]),
    ...when<Fact>(tenant.IsMeridox && collectsCash(trip) && (trip.TripCODPriceTotal ?? 0) > 0, [
      'SỐ TIỀN COD',
      grouped(trip.TripCODPriceTotal, 0),
    ]),
  ]
}

/**
 * Completed trips compare received with delivered quantities and return early. Everything after
 * that describes new and accepted trips.
 */
function details(trip: DITOMasterRow, view: CardView): Fact[] {
  const { tenant, settings } = view
  if (isCompleted(view)) {
    return [
      ['SL NHẬN', grouped(trip.QuantityTransfer, 0)],
      ['SL GIAO', grouped(trip.QuantityBBGN, 0)],
      ['CHÊNH LỆCH', grouped(trip.QuantityDiff, 0)],
      ...when<Fact>(trip.IsMobileTruckShowProduct, ['HÀNG HÓA', '']),
    ]
  }
  // Names need both the general setting and an entry for this list. Otherwise the code is shown.
  const product = settings.IsMobileTruckShowProductName && namesProducts(view) ? 'ProductName' : 'ProductCode'
  return [
    ...when<Fact>(
      !tenant.IsZHQ && !registersOnly(view),
      ['SỐ ĐƠN', trip.OrderCount ?? ''],
      ['LOẠI XE ĐH', values(trip, 'ORDGroupOfVehicleName')],
    ),
    ...when<Fact>(tenant.IsUXE, ['TÀU', trip.VesselName ?? '']),
    ...when(settings.IsMobileTruckShowOrderCodeInTabTripNew, orderCodes(trip, view)),
    ...when<Fact>(!tenant.IsZHQ && tenant.IsCorvanta, ['SỐ THÙNG', trip.TotalBox ?? '']),
    ...when<Fact>(!tenant.IsZHQ && !trip.IsMobileTruckTabNewHideGroupProductCode, [
      'MÃ N.HÀNG',
      values(trip, 'GroupOfProductCode'),
    ]),
    ...when<Fact>(!tenant.IsZHQ && tenant.IsGAK, ['SỐ SHIPMENT', trip.MasterCodeSync ?? '']),
    ...when<Fact>(trip.IsMobileTruckShowProduct, ['HÀNG HÓA', values(trip, product, '\n')]),
  ]
}

/** Whether this list shows products by their names. The settings say which lists do. */
function namesProducts({ list, settings }: CardView) {
  // Completed trips don't get here, so two codes are enough.
  const code = list === 'distribution_new' ? 'NewTrip' : 'AcceptedTrip'
  return !!settings.ListMobileTruckShowProductName?.some(({ ViewCode }) => ViewCode === code)
}

/** The results of a completed trip, which only tenant `7pk` shows. */
function results(trip: DITOMasterRow, view: CardView): Fact[] {
  const { tenant } = view
  if (!isCompleted(view) || !tenant.Is7pk || !view.expanded) return []
  // Sums what the driver collected for each order, which is 0 when there is no COD list.
  const collected = sum(trip.ListCOD ?? [], 'CODByDriver')
  // Planned and collected cash are shown only if some goods line is paid in cash, and each of them
  // only above 0.
  const cod = tenant.IsMeridox && collectsCash(trip)
  return [
    ['Tổng đơn', trip.OrderCount ?? ''],
    ['Thành công', trip.OrderSuccessCount ?? ''],
    tenant.IsMeridox ? ['Số KG', inKilograms(sum(lines(trip), 'Ton'))] : ['Số tấn', grouped(trip.TonTotal, 2)],
    ['Hủy giao', trip.OrderCancelDeliveryCount ?? ''],
    ['Điểm giao', trip.NumOfLocationTo ?? ''],
    ...when<Fact>(!tenant.IsMeridox, ['COD đã thu', grouped(trip.CODPriceTotal, 0)]),
    ['Hẹn giao khác chuyến', trip.OrderRedeliveryCount ?? ''],
    ['Hẹn giao cùng chuyến', trip.OrderRedeliveryInDayCount ?? ''],
    ...when<Fact>(cod && (trip.TripCODPriceTotal ?? 0) > 0, ['COD kế hoạch', grouped(trip.TripCODPriceTotal, 0)]),
    ...when<Fact>(cod && collected > 0, ['COD thực thu', grouped(collected, 0)]),
  ]
}

function payment(trip: DITOMasterRow, view: CardView): Fact[] {
  // Payment matters only on accepted trips, and the trip itself has to allow it.
  if (!isAccepted(view) || !trip.IsMobileTruckShowTypeOfContractPayment) return []
  return [
    ['HÌNH THỨC THANH TOÁN', trip.TypeOfContractPaymentName ?? ''],
    ...when<Fact>(trip.IsShowPaymentBy, ['NGƯỜI THANH TOÁN', trip.PaymentBy ?? '']),
    ...when<Fact>(view.tenant.IsMeridox && trip.Note, ['GHI CHÚ CHUYẾN', trip.Note ?? '']),
  ]
}

/**
 * Needs the accepted list, the trip's flag and at least one COD entry, so no table appears with a
 * head alone.
 */
function codTable(trip: DITOMasterRow, view: CardView): CardTable[] {
  if (!isAccepted(view) || !trip.IsMobileTruckShowCODByOrder || !trip.ListCOD?.length) return []
  if (view.tenant.IsMeridox) {
    // One row for each COD entry. A missing weight counts as 0.
    const rows = trip.ListCOD.map(({ OrderCode, OrderTon = 0, CODPrice }) => [
      OrderCode,
      inKilograms(OrderTon),
      grouped(CODPrice, 0),
    ])
    return [{ head: ['Mã đơn', 'Số Kg', 'Tiền cần thu'], rows }]
  }
  return [
    {
      head: ['Mã đơn', 'Số tấn', 'Tiền cần thu'],
      rows: trip.ListCOD.map(({ OrderCode, OrderTon = 0 }) => [OrderCode, grouped(OrderTon), '']),
    },
  ]
}

function groupLevelTable(trip: DITOMasterRow, view: CardView): CardTable[] {
  if (!view.tenant.IsMeridox || !showsDetails(view)) return []
  // Adds up tonnes by group and converts only at the end: A 0.5, B 1 and A 0.25 give A 750 and B
  // 1000. Rows keep the order in which the groups first occur, and lines without a group share an
  // empty name.
  const weights = new Map<string, number>()
  for (const { GroupLevelName4 = '', Ton = 0 } of lines(trip))
    weights.set(GroupLevelName4, (weights.get(GroupLevelName4) ?? 0) + Ton)
  return [
    { head: ['GROUP LEVEL 4', 'T.LƯỢNG (KG)'], rows: [...weights].map(([name, ton]) => [name, inKilograms(ton)]) },
  ]
}

/**
 * A single line paid in cash is enough for the whole trip.
 */
const collectsCash = (trip: DITOMasterRow) => lines(trip).some(line => line.TypeOfContractPaymentID === paidIn.cash)

/**
 * Repeated values appear once, in one text: A, B, A becomes "A, B".
 */
const values = (trip: DITOMasterRow, field: keyof DITOGroupProduct, between = ', ') =>
  distinct(lines(trip).map(line => line[field] ?? '')).join(between)

/** The number of packages of a trip. Each order counts with its first line that has a number. */
export function packages(trip: DITOMasterRow): number {
  // Keyed by order, because the number repeats on the lines of an order and must not be added up
  // again.
  const counts = new Map<number, number>()
  for (const { OrderID, UserDefine2 } of lines(trip)) {
    // `parseInt` takes the leading digits, so "2 thùng" counts as 2, and text without them as 0.
    // Order 1 with "3" and "5" and order 2 with "2 thùng" give 3 + 2 = 5.
    if (UserDefine2 && !counts.has(OrderID)) counts.set(OrderID, Number.parseInt(UserDefine2) || 0)
  }
  return [...counts.values()].reduce((total, count) => total + count, 0)
}

/** The codes of the orders. If there are more than three, the others are folded away. */
function orderCodes(trip: DITOMasterRow, { allCodes, showCodes }: CardView): Fact {
  // Lines of the same order share a code, so the limit of three applies to distinct codes.
  const codes = distinct(lines(trip).map(line => line.OrderCode ?? ''))
  const fitsFolded = codes.length <= 3
  // Five codes A to E read "A, B, C..." when folded and are listed in full once `allCodes` is set.
  // Exactly three are shown whole and get no button.
  const shown = fitsFolded || allCodes ? codes.join(', ') : `${codes.slice(0, 3).join(', ')}...`
  return fitsFolded
    ? ['MÃ ĐƠN HÀNG', shown]
    : ['MÃ ĐƠN HÀNG', shown, { text: allCodes ? 'Thu gọn' : 'Xem thêm', run: showCodes }]
}
