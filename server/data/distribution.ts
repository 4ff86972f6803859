/*
 * Builds the delivery trips of a site's drivers and hands them to the store that byDriver makes,
 * from which the docks and the drives read them too. A plan gives the state, the places and the
 * start. From it makeTrip first makes the stops with their times, then the goods lines, which take
 * their status from those stops, then the totals, and last it lets the plan's own values win.
 * Quantities, products and customers follow from the trip's ID by remainders, so the same ID and
 * places give the same load.
 */
import { paidIn } from '../../src/records/cod.ts'
import {
  stopKind,
  stopStatus,
  tripStatus,
  type DITOLocation,
  type DITOMaster,
  type DITOMasterRow,
} from '../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { sum } from '../../src/services/values.ts'
import { coDriverOf, fullName, type Account } from './accounts.ts'
import { byDriver, type OfDriver } from './by-driver.ts'
import { carrierName, customers, products, truckOf } from './company.ts'
import { letterOf } from './number-of.ts'
import { placeFields, stands, type Place } from './places.ts'
import { paidOnTheRoad } from './trips/costs.ts'
import { addUp, round, routeOf } from './trip-load.ts'
import { sampleTrips } from './trips/index.ts'
import { usualDay } from './usual-day.ts'

/** Where a trip stands between the dispatcher and the driver. "rented": the shift of a rented truck, which has a screen of its own. */
export type TripState = 'new' | 'accepted' | 'running' | 'paused' | 'completed' | 'rejected' | 'rented'

/**
 * The state and the record are two views of one trip: makeTrip derives the record's status and
 * times from the state once, so code that changes the state later has to bring the record along
 * itself.
 */
export interface Trip extends OfDriver {
  /** The tenant's id. */
  site: string
  /**
   * Finer than the status in the record: makeTrip writes running and completed there as they are,
   * and planned for each other state, so "paused" or "rejected" can't be read back from the
   * record.
   */
  state: TripState
  /**
   * Change this object in place. A dock turn keeps a reference to it and reads plate, driver and
   * destination from it on each access, so a new object put here would leave the turn with the old
   * values.
   */
  record: DITOMaster & DITOMasterRow
  /** The stand that the driver chose to start from. */
  standID?: number
  /** What is missing when the trip is to start. */
  lacks?: 'stand' | 'stock'
  /** The driver had taken it before he refused it. */
  wasAccepted?: boolean
}

const minutes = 60_000
/**
 * ISO text in UTC with a fixed width, on which the slice in the default trip code relies. A time
 * that is not a number throws a RangeError.
 */
const at = (milliseconds: number) => new Date(milliseconds).toISOString()

/**
 * The overrides work at different depths. `atStops` lies beneath the computed IDs, order, status
 * and times and can't change them. `atLines` is laid over the lines before the totals are taken,
 * so a changed QuantityPlan counts. `fields` and then `adjust` come after the totals, which are
 * not taken again.
 */
export interface Plan {
  state: TripState
  /**
   * Must not be empty when there are deliveries: each delivery takes its load from one of these by
   * remainder, and with none makeLines would fail on an undefined place.
   */
  pickUps: Place[]
  /**
   * The index of a delivery becomes the last digit of its order number, so more than ten would run
   * into the numbers of the next trip. Name a place once only, since lines find their stop by the
   * place's id and take the first match.
   */
  deliveries: Place[]
  /** When the trip is to start. */
  start: number
  /** How many stops the driver has left already. */
  done?: number
  /** The driver's place among those of the site. */
  place?: number
  fields?: Partial<DITOMaster & DITOMasterRow>
  /** What all its stops have. */
  atStops?: Partial<DITOLocation>
  /** What all its goods lines have. */
  atLines?: Partial<DITOGroupProduct>
  /** `ActionConfigs` of its deliveries: what the driver may do there instead of delivering. */
  deliveryActions?: string[]
  /** The trip starts and ends in a yard. */
  yards?: true
  lacks?: Trip['lacks']
  /** Changes what the plan cannot say: one stop, one line. */
  adjust?(record: Trip['record']): void
}

/** The stops of a trip in their order, each with its times. */
function makeStops(
  {
    state,
    pickUps,
    deliveries,
    start,
    done = state === 'completed' ? Infinity : 0,
    atStops,
    deliveryActions,
    yards,
  }: Plan,
  tripID: number,
) {
  // The position in this list decides ID, order and time of a stop. With yards the starting yard
  // is stop 1, so the first pick-up comes 90 minutes after the start, and `done` counts the yard
  // as well.
  return [
    ...(yards ? [makeYard(stands[0], 665)] : []),
    ...pickUps.map(place => makeStop(place, stopKind.pickUp)),
    ...deliveries.map(place => ({
      ...makeStop(place, stopKind.delivery),
      ...(deliveryActions && { ActionConfigs: deliveryActions }),
    })),
    ...(yards ? [makeYard(stands[1], 666)] : []),
  ].map((stop, i): DITOLocation => {
    // Stops follow each other every 90 minutes. With a start at 06:00 the third stop (i = 2) is
    // expected from 09:00 to 09:40. Once left, it shows 09:05 to 09:45, five minutes behind the
    // plan.
    const come = start + i * 90 * minutes
    // With `done` = 2 the stops at index 0 and 1 are left and the rest are planned. A completed
    // trip defaults to Infinity, so all its stops are left; a running one without `done` has left
    // none.
    const behind = i < done
    return {
      ...stop,
      ...atStops,
      ID: tripID * 100 + i + 1,
      SortOrder: i + 1,
      SortOrderReal: behind ? i + 1 : 0,
      DITOLocationStatusID: behind ? stopStatus.left : stopStatus.planned,
      DateComeEstimate: at(come),
      DateLeaveEstimate: at(come + 40 * minutes),
      DateComeRequest: at(come + 15 * minutes),
      ETARequest: stop.LocationType === stopKind.delivery ? at(come + 24 * 60 * minutes) : null,
      DateCome: behind ? at(come + 5 * minutes) : null,
      DateLeave: behind ? at(come + 45 * minutes) : null,
      DockGet: stop.DockGet && { ...stop.DockGet, ETD: at(come - 10 * minutes), ETA: at(come + 35 * minutes) },
      IsPODUploaded: behind,
    }
  })
}

/**
 * The default code is made of the driver's letter, year and month of the start in UTC, and the
 * last three digits of the ID: trip 12003 starting in May 2031 ends in "3105-003". Trips of the
 * usual day are numbered driverID * 1000 + 1 and up, so these digits are their place in the day.
 */
export function makeTrip(
  site: string,
  plan: Plan,
  ID: number,
  driver: Account,
  Code = `D${letterOf(driver.driverID, 'I')}${at(plan.start).slice(2, 7).replace('-', '')}-${String(ID % 1000).padStart(3, '0')}`,
): Trip {
  const { state, pickUps, deliveries, start, fields, atLines, lacks, adjust, place } = plan
  const completed = state === 'completed'
  const vehicle = truckOf(ID, place)
  // Has to come before the lines, which copy the stop's ID and read from its status whether goods
  // are loaded or delivered.
  const stops = makeStops(plan, ID)
  // Deliveries take the pick-ups in turn: with two pick-ups, the first and third delivery load at
  // the first one, the second at the other.
  const lines = deliveries
    .flatMap((shop, i) => makeLines(ID, i, pickUps[i % pickUps.length], shop, stops))
    .map(line => ({ ...line, ...atLines }))
  const quantity = sum(lines, 'QuantityPlan')
  // One slot of 90 minutes for each stop, yards included: four stops make a trip of six hours.
  const end = start + stops.length * 90 * minutes

  // ATD and the two GPS codes belong together: a drive is matched to its trip by either code and a
  // departure less than two minutes from the time asked for. KMGPS runs from 60 to 199, for ID
  // 12003 it is 60 + 103 = 163.
  const trip: Trip = {
    site,
    state,
    isFresh: state === 'new' || state === 'accepted',
    lacks,
    record: {
      ID,
      Code,
      StatusOfDITOMasterID: completed
        ? tripStatus.completed
        : state === 'running'
          ? tripStatus.running
          : tripStatus.planned,
      VehicleID: vehicle.id,
      VehicleRegNo: vehicle.plate,
      VehicleCode: vehicle.code,
      VehicleGPSCodeMobile: `M51C${vehicle.id}`,
      VehicleGPSCode: `51C${vehicle.id}`,
      VehicleBaseWeight: 5.2,
      VehicleMaxHeight: 3.4,
      VendorShortName: carrierName(vehicle.carrier),
      TripApprovedBy: 'Lê Thị Hạnh',
      DriverName1: fullName(driver),
      DriverTel1: driver.phone,
      ...coDriverOf(driver, ID),
      CUSDriverID: driver.userID,
      CUSVehicleID: vehicle.id,
      OrderServiceName: 'Giao hàng nội địa',
      CATRoutingName: routeOf(stops),
      ETD: at(start),
      ETA: at(end),
      ATD: state === 'running' || completed ? at(start) : null,
      ATA: completed ? at(end) : null,
      KMGPS: completed ? 60 + (ID % 140) : undefined,
      ListLocation: stops,
      ListGroupProduct: lines,
      ListBD10: deliveries.map(({ code }, i) => ({
        Code: `BD10-${ID}${i}`,
        LocationToCode: code,
        StatusID: 1,
        SortOrder: i + 1,
      })),
      OrderSuccessCount: completed ? deliveries.length : 0,
      QuantityTransfer: completed ? quantity : 0,
      QuantityBBGN: completed ? quantity : 0,
      QuantityDiff: 0,
      OrderCancelDeliveryCount: 0,
      OrderRedeliveryCount: 0,
      OrderRedeliveryInDayCount: 0,
      VesselName: 'Hậu Giang 08',
      MasterCodeSync: `SH${ID}`,
      TypeOfContractPaymentName: 'Tiền mặt',
      IsShowPaymentBy: true,
      PaymentBy: 'Người nhận',
      StatusDITOMasterTroubleName: 'Chi phí phát sinh',
      AllowRating: ID % 2 === 0,
      HasDeliveryPODConfig: ID % 4 === 0,
      IsHasOrderDocument: ID % 5 === 0,
      IsMobileTruckAllowMasterFileCompletedTrip: true,
      IsMobileTruckAllowLocationPODFileCompletedTrip: true,
      GPSTruckKMCome: 0.5,
      GPSTruckKMOut: 0.5,
      IsMobileTruckShowProduct: true,
      IsMobileTruckAllowDriverPauseTrip: true,
      ...(state !== 'new' && state !== 'accepted' && paidOnTheRoad(ID)),
    },
  }
  addUp(trip.record)
  // Read after addUp has worked on the record, since the literal above names no such list. Without
  // one the total below is taken over an empty list.
  const { ListCOD = [] } = trip.record
  // On a completed trip the driver has collected each amount in full. This must precede the total,
  // which sums CODByDriver and not CODPrice.
  if (completed) for (const cash of ListCOD) cash.CODByDriver = cash.CODPrice
  // `fields` stands last, so a plan may replace even the total just computed.
  Object.assign(trip.record, { CODPriceTotal: sum(ListCOD, 'CODByDriver') }, fields)
  adjust?.(trip.record)
  return trip
}

/**
 * ID, SortOrder and status are placeholders that makeStops overwrites, so another caller has to
 * number its stop itself. What is not a pick-up gets the values of a delivery in most places,
 * which is why makeYard replaces name, actions and contacts. Docks run from 1 to 6: a pick-up with
 * place id 8 gets 1 + 2, "Dock 3".
 */
export const makeStop = (place: Place, LocationType: number): DITOLocation => ({
  ID: 0,
  SortOrder: 0,
  DITOLocationStatusID: stopStatus.planned,
  ...placeFields(place),
  LocationType,
  TypeOfTOLocationName: LocationType === stopKind.pickUp ? 'Điểm lấy hàng' : 'Điểm giao hàng',
  IsStock: LocationType === stopKind.pickUp,
  Radius: 300,
  KMCome: 0.3,
  KMOut: 0.5,
  MasterTimeslotName: LocationType === stopKind.pickUp ? '08:00 - 10:00' : '',
  ShipmentTypeName: 'Pallet',
  VesselName: 'Hậu Giang 08',
  DockFromName: 'Cầu cảng 2',
  DockToName: 'Cầu cảng 5',
  UnloadingEquipmentFromName: 'Xe nâng',
  UnloadingEquipmentToName: 'Băng tải',
  OpsNote: LocationType === stopKind.delivery && place.id % 2 ? 'Giao ở cửa sau, gọi trước 15 phút.' : '',
  LocationNote1: place.id % 3 ? '' : 'Xe trên 5 tấn không vào được hẻm.',
  DockGet: LocationType === stopKind.pickUp ? { DockName: `Dock ${1 + (place.id % 6)}` } : undefined,
  ListPhone: [place.phone],
  ListCellPhone: [place.phone],
  ListContact: [{ ContactName: 'Thủ kho', ContactTelNo: place.phone }],
  ReceiveBy: LocationType === stopKind.pickUp ? 'Thủ kho' : 'Chị Hoa',
  ActionConfigs:
    LocationType === stopKind.pickUp ? ['CancelPickup'] : ['Redelivery', 'ReturnDelivery', 'CancelDelivery'],
})

/** The yard where a trip begins (`TypeOfTOLocationID` 665) or ends (666). */
export const makeYard = (place: Place, TypeOfTOLocationID: number): DITOLocation => ({
  ...makeStop(place, stopKind.stand),
  TypeOfTOLocationID,
  TypeOfTOLocationName: 'Bãi xe',
  ActionConfigs: [],
  DockGet: undefined,
  ListContact: [],
})

/** One order for each delivery, of one to three products. */
function makeLines(trip: number, order: number, from: Place, to: Place, stops: DITOLocation[]): DITOGroupProduct[] {
  const customer = customers[(trip + order) % customers.length]
  // The type is compared as well, because the same place may also be a pick-up or a yard of this
  // trip.
  const stop = stops.find(({ LocationID, LocationType }) => LocationID === to.id && LocationType === stopKind.delivery)!
  // Goods count as loaded as soon as the truck has left a stop at their origin, even while their
  // delivery is still ahead.
  const loaded = stops.some(
    ({ LocationID, DITOLocationStatusID }) => LocationID === from.id && DITOLocationStatusID === stopStatus.left,
  )
  const delivered = stop.DITOLocationStatusID === stopStatus.left
  const OrderID = trip * 10 + order
  // Trip 12003 with order 1 gets 1 + 12004 % 3 = 2 lines, with the IDs 1200310 and 1200311.
  return Array.from({ length: 1 + ((trip + order) % 3) }, (_, i) => {
    const product = products[(trip + order + i) % products.length]
    // Between 40 and 150 in steps of ten. For trip 12003, order 1, the first line has 84034 % 12 =
    // 10, hence 140, and the second 84039 % 12 = 3, hence 70.
    const quantity = 40 + ((trip * 7 + order * 13 + i * 5) % 12) * 10
    return {
      ID: OrderID * 10 + i,
      OrderID,
      OrderCode: `SO${OrderID}`,
      SOCode: `SO${OrderID}`,
      CustomerID: customer.id,
      CustomerShortName: customer.name,
      PartnerName: to.name,
      PartnerCode: to.code,
      ProductCode: product.code,
      ProductName: product.name,
      GroupOfProductCode: product.group,
      GroupOfProductName: product.groupName,
      GroupLevelName4: product.level,
      Unit: product.unit,
      CATLocationFromID: from.id,
      CATLocationToID: to.id,
      OPSLocationID: stop.ID,
      LocationFromID: from.id,
      LocationFromName: from.name,
      LocationFromAddress: from.address,
      LocationFromCode: from.code,
      LocationToCode: to.code,
      LocationToName: to.name,
      LocationToAddress: to.address,
      QuantityPlan: quantity,
      QuantityProduct: quantity,
      Quantity: quantity,
      QuantityTranfer: loaded ? quantity : 0,
      QuantityBBGN: loaded ? quantity : 0,
      QuantityReturn: 0,
      Ton: round(quantity * product.ton),
      CBM: round(quantity * product.cbm),
      UserDefine2: String(quantity),
      DateFromLeave: stops.find(({ LocationID }) => LocationID === from.id)?.DateLeave,
      DITOGroupProductStatusID: delivered ? lineStatus.delivered : loaded ? lineStatus.picked : lineStatus.waiting,
      RoutePrice: quantity * 12_000,
      TypeOfContractPaymentID: order % 2 ? paidIn.cash : paidIn.nothing,
      ServiceOfOrderID: 1,
      ContractID: 9000 + customer.id,
      ORDGroupOfVehicleName: '5 tấn',
      Contact: { ContactName: 'Chị Hoa', ContactTelNo: to.phone },
      LocationToContact: 'Chị Hoa',
      LocationToPhone: to.phone,
    }
  })
}

/**
 * The trips of the site's drivers: each has a day of his own. A driver who was made for sample trips has only these.
 */
export const {
  ofSite: siteTrips,
  seenBy: tripsOf,
  add: addTrip,
  find: findTrip,
  besides: tripsBeside,
  drivers: tripDrivers,
  driverOf: driverOfTrip,
  give: giveTrip,
} = byDriver<Trip>('MobileDriverTruck', ({ id: site }, driver, place) => [
  ...(driver.isForSamples
    ? []
    : usualDay().map((plan, i) => makeTrip(site, { ...plan, place }, driver.driverID * 1000 + i + 1, driver))),
  ...sampleTrips
    .filter(trip => trip.site === site && trip.driver === driver.userName)
    .map(({ id, code, startsIn, ...plan }) =>
      makeTrip(site, { ...plan, place, start: Date.now() + startsIn * 60 * minutes }, id, driver, code),
    ),
])

/** Whether a time lies between two days. The last day counts in full. */
export const isBetween = (time: string | Date | null | undefined, from: string, to: string) =>
  String(time) >= from && Date.parse(String(time)) < Date.parse(to) + 86_400_000
/** Whether a trip is planned to start between two days. */
export const within = ({ record: { ETD } }: { record: { ETD?: string | Date | null } }, from: string, to: string) =>
  isBetween(ETD, from, to)
