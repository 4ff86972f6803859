/*
 * Turns a trip row and the view around it into the plain data of a card, without asking the server
 * or changing the row. containerCard puts the card together from small functions that each supply
 * one section. Two questions steer them: whether the row is a free container, which gets an alert,
 * barer stops and its own tables, and whether details show, which depends on the list and on
 * `expanded`. Optional entries are spread from `when`, so a condition that fails leaves no gap in
 * the array.
 */
import { freeContainer, type ContainerMasterRow, type COTOContainer, type COTOLocation } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { dates } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/session/setting.service'
import { when } from '@/services/values'
import { isInRepair } from '@/trips/rules'
import { shownTime } from '@/trips/cards/times'
import type { CardLine, CardStop, CardTable, Fact, TripCard } from '@/trips/cards/trip-card'
import { cutOff, hidesDate, isEmptyReturn, returnBy, stopIcon, takeBy } from '@/trips/container/stop-words'

export type ContainerList = 'container_new' | 'container_accept' | 'container_ran'

/** What decides about the entries of a card, beside the trip itself. */
export interface ContainerCardView {
  list: ContainerList
  tenant: TenantSettings
  settings: SysSetting
  /**
   * Left out, it counts as folded. The accepted list shows the details either way.
   */
  expanded?: boolean
}

const isCompleted = ({ list }: ContainerCardView) => list === 'container_ran'
const isAccepted = ({ list }: ContainerCardView) => list === 'container_accept'
const showsDetails = (view: ContainerCardView) => view.expanded || isAccepted(view)

/** Whether a row is a free container, not a trip. It becomes the trip of the first driver who accepts it. */
export const isFree = ({ TypeOfTripID }: ContainerMasterRow, list: ContainerList) =>
  list !== 'container_accept' && (TypeOfTripID === freeContainer.refused || TypeOfTripID === freeContainer.dropped)

/**
 * The result lacks links and buttons, which the type leaves to the caller. The helpers ask isFree
 * again with the same list, so `free` here and their own answers can't differ within one card.
 */
export function containerCard(trip: ContainerMasterRow, view: ContainerCardView): Omit<TripCard, 'links' | 'buttons'> {
  const free = isFree(trip, view.list)
  return {
    alert: free && view.list === 'container_new' ? 'Cont có thể nhận' : undefined,
    badges: free ? [] : tripKinds(trip),
    code: trip.Code ?? '',
    plate: '',
    lines: headLines(trip, view),
    routeTitle: isCompleted(view) && trip.KMGPS ? `Lộ Trình: ${grouped(trip.KMGPS)} KM` : 'Lộ Trình',
    routeState: view.list === 'container_new' ? startState(trip, view) : undefined,
    stops: shownStops(trip, view),
    facts: free ? [] : facts(trip, view),
    tables: free ? freeTables(trip) : tables(trip, view),
  }
}

/** The special features of a trip, shown as badges. */
export const tripKinds = (
  trip: Pick<
    ContainerMasterRow,
    'IsBreakRomooc' | 'IsContainerDown' | 'IsContainerSwap' | 'Is2Container' | 'IsContainerBorrowEmpty'
  >,
): string[] => [
  ...when(trip.IsBreakRomooc, 'Đơn cắt mooc'),
  ...when(trip.IsContainerDown, 'Đơn hạ cont'),
  ...when(trip.IsContainerSwap, 'Đơn swap'),
  ...when(trip.Is2Container, 'Đơn kẹp 2 cont'),
  ...when(trip.IsContainerBorrowEmpty, 'Đơn tăng bo'),
]

/**
 * The order of the entries is the order of the lines. A co-driver is named only for new trips with
 * a DriverID2 above 0.
 */
function headLines(trip: ContainerMasterRow, view: ContainerCardView): string[] {
  // During a repair the status of the repair takes the place of the service name. A trip with one
  // container for 'Nhập khẩu' shows that name, but in repair it shows 'Sửa chữa'; a free container
  // in repair shows neither.
  const isRepaired = isInRepair(trip)
  const lines = [
    ...when(!isAccepted(view) && view.settings.IsMobileTripLoadByCATDriver, trip.VendorShortName),
    ...when(view.list === 'container_new' && (trip.DriverID2 ?? 0) > 0, `Phụ lái: ${trip.DriverName2 ?? ''}`),
    ...when(isCompleted(view), trip.StatusOfCOTOMasterName),
    ...when(trip.ListContainer.length === 1 && !isRepaired, trip.ListContainer[0]?.OrderTypeOfServiceName),
    ...when(isRepaired && !isFree(trip, view.list), trip.StatusOfAssetTimeSheetName),
    ...when(view.tenant.IsZanfir, trip.StatusOfCOContainerName),
  ]
  // The conditions above don't check whether the name itself is there, so missing and empty names
  // are dropped here. Otherwise they would become blank lines.
  return lines.filter(line => !!line) as string[]
}

const startStates: Record<number, string> = { 1: 'Chuyến trước chưa hoàn thành', 2: 'Có thể bắt đầu chuyến' }

/** Whether the trip can start. With one tenant the text comes from the server. */
function startState(trip: ContainerMasterRow, { tenant, list }: ContainerCardView): CardLine | undefined {
  // A missing ID is looked up as 0, which has no text. With any ID but 1 and 2 the card therefore
  // shows no state, even if the server sent a text.
  const usual = startStates[trip.StartStatusID ?? 0]
  // A free container keeps the usual text: with StartStatusID 2 and the name 'Xe sẵn sàng' it
  // still says 'Có thể bắt đầu chuyến', while a trip of this tenant says 'Xe sẵn sàng'.
  const serverText = tenant.IsZanfir && !isFree(trip, list) ? trip.StartStatusName : undefined
  return usual ? { text: serverText || usual, warning: trip.StartStatusID === 1 } : undefined
}

/** The whole route or, on a folded card, its first and its last stop, which may be the same one. */
function shownStops(trip: ContainerMasterRow, view: ContainerCardView): CardStop[] {
  const stops = trip.ListLocation
  // `isBeginning` marks the first stop of a folded card. Its date shows even where hidesDate would
  // drop it, and of its deadlines only the one for taking the container remains.
  const row = (stop: COTOLocation, isBeginning: boolean): CardStop => {
    const { date } = shownTime([stop, 'DateLeave', 'DateCome', 'DateComeEstimate', 'ETD'])
    const time = when(date && (isBeginning || !hidesDate(stop, view.tenant)), { text: dates.toDMYAtHM(date) })
    // A free container leaves early: no type behind the name, a plain circle and no deadlines,
    // just the time.
    if (isFree(trip, view.list)) return { key: stop.ID, icon: 'circle', name: stop.LocationName, lines: time }
    const type = stop.TypeOfTOLocationName
    return {
      key: stop.ID,
      icon: stopIcon(stop),
      name: type ? `${stop.LocationName} - ${type}` : stop.LocationName,
      lines: [...time, ...(isBeginning ? takeBy(stop) : deadlines(stop, view))],
    }
  }
  // The check for an empty list matters: without it a folded card would build a row from an
  // undefined stop. Three stops give three rows with details, but only the first and the third
  // when folded.
  if (showsDetails(view) || !stops.length) return stops.map(stop => row(stop, false))
  return [row(stops[0], true), row(stops[stops.length - 1], false)]
}

/**
 * Cut-off comes before the time for taking the container. The deadline for the empty return needs
 * both the tenant and a stop of that kind.
 */
const deadlines = (stop: COTOLocation, { tenant }: ContainerCardView): CardLine[] => [
  ...cutOff(stop),
  ...takeBy(stop),
  ...(tenant.IsWembrix && isEmptyReturn(stop) ? returnBy(stop, stop.DateReturnEmpty) : []),
]

/**
 * Missing values become empty strings, so a label stays even if its value is unknown. A repair has
 * no customer, goods or container note, yet keeps its plates, and also its shipment number where
 * that applies.
 */
function facts(trip: ContainerMasterRow, view: ContainerCardView): Fact[] {
  const carries = !trip.IsMasterRepair
  const details = showsDetails(view)
  return [
    ...when<Fact>(!isAccepted(view), ['ĐẦU KÉO', trip.VehicleRegNo ?? ''], ['ROMOOC', trip.RomoocRegNo ?? '']),
    ...when<Fact>(
      carries && details,
      ['KHÁCH HÀNG', trip.CustomerName ?? ''],
      ['HÀNG HÓA', trip.ProductName ?? ''],
      ['MÃ NHÓM HÀNG', trip.GroupProductCode ?? ''],
    ),
    ...when<Fact>(carries, ['GHI CHÚ 3 THEO CONTAINER', trip.ContainerNote3 ?? '']),
    ...when<Fact>(details && view.tenant.IsGAK, ['SỐ SHIPMENT', trip.MasterCodeSync ?? '']),
    ...when<Fact>(
      details && isCompleted(view),
      ['SL NHẬN', grouped(trip.QuantityTransfer, 0)],
      ['SL GIAO', grouped(trip.QuantityBBGN, 0)],
      ['CHÊNH LỆCH', grouped(trip.QuantityDiff, 0)],
    ),
  ]
}

/**
 * Gives one row per container, in the order of ListContainer. Missing cells become empty strings,
 * so each row has as many cells as its callback returns.
 */
const table = (
  trip: ContainerMasterRow,
  head: string[],
  row: (container: COTOContainer, i: number) => (string | undefined)[],
): CardTable => ({ head, rows: trip.ListContainer.map((container, i) => row(container, i).map(value => value ?? '')) })

const numberTable = (trip: ContainerMasterRow) =>
  table(trip, ['SỐ CONT', 'SỐ SEAL'], ({ ContainerNo, SealNo1 }) => [ContainerNo, SealNo1])

/**
 * Without containers, or for a repair, there are no tables at all. A free container differs: its
 * three tables are built even if they have no rows.
 */
const tables = (trip: ContainerMasterRow, { tenant }: ContainerCardView): CardTable[] =>
  when(
    !trip.IsMasterRepair && trip.ListContainer.length,
    numberTable(trip),
    ...when(
      tenant.IsZanfir || tenant.IsMonbri,
      table(trip, ['SỐ BOOKING', 'SỐ BILL'], ({ Booking, Bill }) => [Booking, Bill]),
    ),
  )

/** The ID of the service for imports. These go by their bill, other containers by their booking. */
const imported = 26
/**
 * There is no fallback from one number to the other: a container with service 26 and no bill gives
 * an empty cell, even if it has a booking.
 */
const billOrBooking = ({ OrderTypeOfServiceID, Bill, Booking }: COTOContainer) =>
  OrderTypeOfServiceID === imported ? Bill : Booking

const freeTables = (trip: ContainerMasterRow): CardTable[] =>
  [
    numberTable(trip),
    table(trip, ['LOẠI CONT', 'KHÁCH HÀNG'], ({ PackingName, CustomerName }) => [PackingName, CustomerName]),
    // One trailer carries all containers, so it is named only in the first row.
    table(trip, ['SỐ BOOKING/BILL', 'ROMOOC'], (container, i) => [
      billOrBooking(container),
      i ? ' ' : trip.RomoocRegNo,
    ]),
  ].map(rows => ({ ...rows, empty: 'TRỐNG' }))
