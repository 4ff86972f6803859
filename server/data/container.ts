/*
 * Builds the sample container trips of the site's drivers out of the plans of a yard day. A plan
 * lists visits, and makeTrip turns it into a full record: the visits give the stops, the
 * containers look up their places among the same visits, and the goods lines are derived from the
 * containers, so these must exist first. The numbers of stops, containers and lines all grow out
 * of the trip's ID, which starts with the driver's ID, and remainders of those numbers vary the
 * sample values instead of chance. The finished trips are handed to byDriver, whose functions are
 * exported under container names.
 */
import {
  standFor,
  stopKind,
  stopStatus,
  stopType,
  tripStatus,
  type ContainerMasterRow,
  type COTOContainer,
  type COTOGroupProduct,
  type COTOLocation,
  type COTOMaster,
} from '../../src/records/container.ts'
import { sum } from '../../src/services/values.ts'
import { coDriverOf, fullName, type Account } from './accounts.ts'
import { byDriver, type OfDriver } from './by-driver.ts'
import { carrierName, customers, products, tractorOf, trailerOf } from './company.ts'
import { letterOf } from './number-of.ts'
import { placeFields, type Place } from './places.ts'
import { paidOnTheRoad } from './trips/costs.ts'
import { yardDay } from './yard-day.ts'

/**
 * Where a trip stands between the dispatcher and the driver. A "free" one belongs to the first driver who takes it. A
 * "duty" is no journey: it only holds the costs of a duty in the yard.
 */
export type ContainerState = 'new' | 'free' | 'accepted' | 'running' | 'completed' | 'rejected' | 'duty'

export interface ContainerTrip extends OfDriver {
  state: ContainerState
  record: COTOMaster & ContainerMasterRow
  /** What is missing when the trip is to start. */
  lacks?: 'trailer' | 'stock'
  /** The driver had taken it before he refused it. */
  wasAccepted?: boolean
}

/** One stop of a plan: what is done there, and where. */
export type Visit = [what: keyof typeof visits, where: Place]
/** The stops that are added when the driver takes trailer, tractor or both to a yard. */
export const visitsFor: Record<number, Visit[0][] | undefined> = {
  [standFor.trailer]: ['leaveTrailer'],
  [standFor.tractor]: ['end'],
  [standFor.both]: ['leaveTrailer', 'end'],
}

/**
 * A trip before it has an ID, a driver or vehicles; makeTrip adds those. The order of `visits` is
 * the order of the journey, and the times of the stops are counted from `start`.
 */
export interface ContainerPlan {
  /**
   * Decides more than the label: it sets the trip's status, the default of `done`, whether
   * container numbers may be blank and whether the goods count as delivered.
   */
  state: ContainerState
  visits: Visit[]
  /** When the trip is to start. */
  start: number
  /** How many stops the driver has left already. */
  done?: number
  /** The driver's place among those of the site. */
  place?: number
  /** How many containers it carries; one, when left out. */
  containers?: number
  /**
   * Spread over the finished record, so a value given here replaces the computed one, lists
   * included.
   */
  fields?: Partial<ContainerTrip['record']>
  lacks?: ContainerTrip['lacks']
  /** Changes what the plan cannot say: one stop, one container. */
  adjust?(record: ContainerTrip['record']): void
}

/** The fields by which the server tells the kinds of stops apart. */
const visits = {
  start: { isCheck: stopKind.stand, TypeOfTOLocationID: stopType.startStand, TypeOfTOLocationName: 'Bãi xuất phát' },
  takeTrailer: {
    isCheck: stopKind.trailer,
    TypeOfTOLocationID: stopType.trailerPickUp,
    TypeOfTOLocationName: 'Lấy romooc',
  },
  takeEmpty: {
    isCheck: stopKind.takeEmpty,
    TypeOfTOLocationID: stopType.emptyWithPhotos,
    TypeOfTOLocationName: 'Lấy rỗng',
  },
  load: { isCheck: stopKind.pickUp, TypeOfTOLocationID: stopType.pickUp, TypeOfTOLocationName: 'Lấy hàng' },
  deliver: { isCheck: stopKind.delivery, TypeOfTOLocationID: stopType.delivery, TypeOfTOLocationName: 'Giao hàng' },
  inspect: {
    isCheck: stopKind.other,
    TypeOfTOLocationID: stopType.inspection,
    TypeOfTOLocationName: 'Bãi kiểm hóa',
    IsInspectionStand: true,
  },
  returnEmpty: {
    isCheck: stopKind.returnEmpty,
    TypeOfTOLocationID: stopType.returnEmpty,
    TypeOfTOLocationName: 'Trả rỗng',
  },
  leaveTrailer: {
    isCheck: stopKind.trailer,
    TypeOfTOLocationID: stopType.trailerStand,
    TypeOfTOLocationName: 'Trả romooc',
  },
  hub: { isCheck: stopKind.other, TypeOfTOLocationID: stopType.hubFirst, TypeOfTOLocationName: 'Bãi trung chuyển' },
  end: { isCheck: stopKind.stand, TypeOfTOLocationID: stopType.tractorStand, TypeOfTOLocationName: 'Về bãi xe' },
} satisfies Record<string, Partial<COTOLocation>>

const hours = 3_600_000
const at = (milliseconds: number) => new Date(milliseconds).toISOString()
/**
 * Gives the place of the first visit of that kind, or undefined when the plan has none, as with a
 * trip that never returns an empty container.
 */
const placeOf = (plan: ContainerPlan, what: Visit[0]) => plan.visits.find(([kind]) => kind === what)?.[1].id

/**
 * The order of the spreads matters: the place comes first, then the defaults, and the fields of
 * the stop's kind last, so that these win. The stop starts as planned and without dates; makeStops
 * adds those.
 */
export const makeContainerStop = (what: Visit[0], place: Place, ID: number): COTOLocation => ({
  ID,
  ...placeFields(place),
  KMCome: 0.5,
  KMOut: 0.5,
  COTOLocationStatusID: stopStatus.planned,
  ReceiveBy: 'Thủ kho',
  CellPhone: place.phone,
  OrderNote: '',
  DriverNote: '',
  ...visits[what],
})

/**
 * When `done` is left out, a completed trip has left all its stops and any other trip none. A
 * `done` in the plan wins over both, so a running trip with 2 has its first two stops behind it.
 */
function makeStops(
  { visits, state, start, done = state === 'completed' ? Infinity : 0 }: ContainerPlan,
  trip: number,
): COTOLocation[] {
  return visits.map(([what, place], i) => {
    // Stops lie two hours apart and each takes one: the third (i = 2) is reached four hours after
    // the start and left after five.
    const come = start + i * 2 * hours
    const behind = i < done
    // Trip 7100 gets the stops 710001, 710002 and so on. The numbers stay distinct between
    // neighbouring trips as long as a trip has fewer than 100 stops.
    const stop = makeContainerStop(what, place, trip * 100 + i + 1)
    return {
      ...stop,
      ETD: at(start),
      DateComeEstimate: at(come),
      IsPODUploaded: behind,
      COTOLocationStatusID: behind ? stopStatus.left : stopStatus.planned,
      DateCome: behind ? at(come) : null,
      DateLeave: behind ? at(come + hours) : null,
      DateDelivery: what === 'takeEmpty' ? at(come + 4 * hours) : null,
      CutOffTime: what === 'returnEmpty' || what === 'deliver' ? at(come + 20 * hours) : null,
      WarningLevel: (trip + i) % 4,
      AllowAddHub: what === 'load',
      AllowAddStand: what === 'deliver',
      IsUnloadLoad: what === 'load',
    }
  })
}

/**
 * The remainder by three picks the prefix, and seven digits follow. Number 71000 leaves 2 and
 * gives 4700210 + 2627000 = 7327210, thus HLXU7327210. The slice keeps the length at seven once
 * the sum grows to eight digits.
 */
const containerNo = (number: number) =>
  `${['TCLU', 'MSKU', 'HLXU'][number % 3]}${String(4_700_210 + number * 37).slice(0, 7)}`

function makeContainers(plan: ContainerPlan, trip: number): COTOContainer[] {
  return Array.from({ length: plan.containers ?? 1 }, (_, i) => {
    // Trip 7100 carries 71000, 71001 and so on. More than ten containers would run into the
    // numbers of the next trip.
    const ID = trip * 10 + i
    const customer = customers[(trip + i) % customers.length]
    // On a new trip every fourth container has no number yet: 71000 is divisible by four and stays
    // blank, 71001 is not. In all other states the number is known. Without it there is no seal
    // either.
    const isKnown = plan.state !== 'new' || ID % 4 > 0
    return {
      ID,
      ContainerNo: isKnown ? containerNo(ID) : '',
      SealNo1: isKnown && ID % 3 ? `VN${ID * 7}` : '',
      SealNo2: '',
      SealNo3: '',
      PackingName: i ? "20' thường" : "40' cao",
      Ton: 18.5 + i,
      Bill: `HG26${ID}`,
      Booking: `BK${ID}`,
      VesselMasterCode: '026N',
      VesselMasterName: 'Hậu Giang 08',
      ContainerNote3: ID % 2 ? 'Kẹp chì trước khi rời kho' : '',
      OrderCode: `SC${trip}${i}`,
      OrderTypeOfServiceID: trip % 2 ? 26 : 25,
      OrderTypeOfServiceName: trip % 2 ? 'Nhập khẩu' : 'Xuất khẩu',
      CustomerID: customer.id,
      CustomerName: customer.name,
      CUSPartnerID: 651,
      SYSServiceOfOrderID: 2,
      ContractID: 9000 + customer.id,
      LocationFromID: placeOf(plan, 'load'),
      LocationToID: placeOf(plan, 'deliver'),
      LocationDepotID: placeOf(plan, 'takeEmpty'),
      LocationDepotReturnID: placeOf(plan, 'returnEmpty'),
    }
  })
}

/** Each container carries one product from where it is loaded to where it is delivered. */
const makeLines = (containers: COTOContainer[], delivered: boolean): COTOGroupProduct[] =>
  containers
    .filter(({ LocationFromID, LocationToID }) => LocationFromID && LocationToID)
    .map((container, i) => {
      // Both the ID and the index rise by one from container to container, so neighbours are two
      // products apart in the list, wrapping round at its end.
      const { code, name, group, unit } = products[(container.ID + i) % products.length]
      // Runs from 400 to 700 in steps of 50. Container 71000 leaves 6 when divided by 7 and so
      // gets 700.
      const quantity = 400 + (container.ID % 7) * 50
      return {
        ID: container.ID * 10,
        OPSContainerID: container.ID,
        OrderID: container.ID * 10 + 1,
        OrderCode: container.OrderCode,
        CustomerName: container.CustomerName,
        ProductID: 301 + products.findIndex(product => product.code === code),
        ProductCode: code,
        ProductName: name,
        GroupProductCode: group,
        Unit: unit,
        LocationFromID: container.LocationFromID!,
        LocationToID: container.LocationToID!,
        QuantityPlan: quantity,
        QuantityTranfer: delivered ? quantity : 0,
        QuantityBBGN: delivered ? quantity : 0,
        Ton: container.Ton,
        TonTransfer: delivered ? container.Ton : 0,
        TonBBGN: delivered ? container.Ton : 0,
        Bill: container.Bill,
        VesselMasterName: container.VesselMasterName,
        ConstraintBarCodeStatusID: 0,
        ConstraintBarCodeDeliveryStatusID: 0,
        HasUpload: delivered,
      }
    })

/**
 * `place` picks the tractor and, with the ID, the trailer. The readable code is made of the
 * driver's letter, year and month of the start, and a running number: ID 7100 gives 100 - 99 = 1,
 * written 001. Costs of the road are left out for new, free and accepted trips, because spreading
 * `false` adds no field.
 */
function makeTrip(plan: ContainerPlan, ID: number, driver: Account): ContainerTrip {
  const { state, start, fields, lacks, adjust, place = 0 } = plan
  const completed = state === 'completed'
  const vehicle = tractorOf(place)
  const trailer = trailerOf(ID, place)
  const ListLocation = makeStops(plan, ID)
  const ListContainer = makeContainers(plan, ID)
  // Needs the containers, whose places and weights it copies. A plan without both a loading and a
  // delivery, such as a duty, gets no lines, and the product fields of the record are then
  // undefined.
  const ListGroupProduct = makeLines(ListContainer, completed)
  // Summed before `fields` and `adjust` apply, so a plan that changes the lines there has to
  // change the totals of the record too.
  const quantity = sum(ListGroupProduct, 'QuantityPlan')
  const trip: ContainerTrip = {
    state,
    isFresh: state === 'new' || state === 'accepted',
    lacks,
    record: {
      ID,
      Code: `C${letterOf(driver.driverID, 'O')}${at(start).slice(2, 7).replace('-', '')}-${String((ID % 1000) - 99).padStart(3, '0')}`,
      StatusOfCOTOMasterID: completed
        ? tripStatus.completed
        : state === 'running' || state === 'duty'
          ? tripStatus.running
          : tripStatus.planned,
      StatusOfCOTOMasterName: completed ? 'Hoàn thành vận chuyển' : 'Kế hoạch',
      VehicleID: vehicle.id,
      VehicleCode: vehicle.code,
      VehicleRegNo: vehicle.plate,
      VehicleGPSCodeMobile: `M51C${vehicle.id}`,
      RomoocID: trailer.id,
      RomoocRegNo: trailer.plate,
      ListAssignRomoocID: [trailer.id],
      VendorOfVehicleID: trailer.carrier,
      VendorShortName: carrierName(trailer.carrier),
      DriverName1: fullName(driver),
      ...coDriverOf(driver, ID),
      CUSDriverID: driver.userID,
      CUSVehicleID: vehicle.id,
      CUSRomoocID: trailer.id,
      ETD: at(start),
      Note: 'Gọi điều độ cảng trước khi vào cổng.',
      Note1: '',
      GPSContainerKMCome: 0.5,
      GPSContainerKMOut: 0.5,
      KMGPS: completed ? 40 + (ID % 90) : 0,
      TripType: 'Thường',
      StartStatusID: 0,
      CustomerName: ListContainer[0]?.CustomerName,
      ProductName: ListGroupProduct[0]?.ProductName,
      GroupProductCode: ListGroupProduct[0]?.GroupProductCode,
      ContainerNote3: ListContainer[0]?.ContainerNote3,
      MasterCodeSync: `SH${ID}`,
      StatusOfCOContainerName: 'Có hàng',
      QuantityTransfer: completed ? quantity : 0,
      QuantityBBGN: completed ? quantity : 0,
      QuantityDiff: 0,
      AllowRating: ID % 2 === 0,
      StatusCOTOMasterTroubleName: 'Chi phí phát sinh',
      IsHasOrderDocument: ID % 4 === 0,
      IsMobileContAllowMasterFileCompletedTrip: true,
      IsMobileContAllowLocationPODFileCompletedTrip: true,
      // The receipt of what was loaded is read from its photo.
      OCRTrouble_ValidateTypeID: 1,
      OCRTrouble_ListGroupOfTroubleApplyID: [390],
      ...(state !== 'new' && state !== 'free' && state !== 'accepted' && paidOnTheRoad(ID, 39)),
      ListLocation,
      ListContainer,
      ListGroupProduct,
      ...fields,
    },
  }
  // Runs last, on the finished record, so it can reach single stops and containers and has the
  // final word over `fields`.
  adjust?.(trip.record)
  return trip
}

/** The container trips of the site's drivers: each has a day of his own. */
export const {
  ofSite: siteContainerTrips,
  seenBy: containerTripsOf,
  find: findContainerTrip,
  besides: containerTripsBeside,
  drivers: containerDrivers,
  give: giveContainerTrip,
} = byDriver<ContainerTrip>('MobileDriverContainer', (_, driver, place) =>
  driver.isForSamples
    ? []
    : yardDay().map((plan, i) => makeTrip({ ...plan, place }, driver.driverID * 1000 + 100 + i, driver)),
)
