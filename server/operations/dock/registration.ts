/*
 * Registers vehicles for a turn at a warehouse and answers with a ticket. register finds the trip
 * and its stop, refuses a second registration that is still open, may offer trips to combine, and
 * only then adds turns through addTurn. The offer takes two requests: the first returns ListTrip
 * and stores nothing, the second carries ActionType and is registered. The turns go into
 * tenant.data(turnsOf), the same list that the checks and the tickets read.
 */
import { VEHICLE_STATUS } from '../../../src/records/dock.ts'
import type {
  CombineAnswer,
  CombineTrip,
  DockTicket,
  ItemRegister,
  RegisteredData,
  RegisterReply,
} from '../../../src/records/dock-registration.ts'
import { stopKind, type DITOLocation } from '../../../src/records/distribution.ts'
import { fullName } from '../../data/accounts.ts'
import { carriers } from '../../data/company.ts'
import { siteTrips, tripsBeside, tripsOf, type Trip } from '../../data/distribution.ts'
import { addTurn, ofTrip, turnsOf, type DockTurn } from '../../data/dock-turns.ts'
import { warehouses } from '../../data/places.ts'
import { vendorOf } from '../../data/site-trips.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

const { GATE_OUT, CANCELLED, REGISTRY } = VEHICLE_STATUS
/**
 * A turn that is over no longer blocks a new registration of its stop or plate.
 */
const isOver = ({ status }: DockTurn) => status === GATE_OUT || status === CANCELLED
/**
 * ID 42 becomes RE000042. Longer IDs are not cut, so the codes stay distinct.
 */
const codeOf = ({ ID }: DockTurn) => `RE${String(ID).padStart(6, '0')}`
/**
 * Compares plates and codes as people type them: 51C-123.45 and 51c 12345 both become 51c12345.
 */
const same = (one = '', other = '') => one.replace(/\W/g, '').toLowerCase() === other.replace(/\W/g, '').toLowerCase()

function ticketOf(turn: DockTurn, tenant: Tenant): DockTicket {
  const { filled, at, driver, stock } = turn
  const trip = at?.trip.record
  // The carrier filled in on the form comes first, then the one of the trip, and last the first in
  // the list, so that a ticket has a carrier in each case.
  const carrier = carriers.find(({ id }) => id === filled?.VendorID) ?? (at && vendorOf(at.trip)) ?? carriers[0]
  // The turn latest in the list at this warehouse that has moved on from REGISTRY. Its number goes
  // on the ticket as the one called so far.
  const called = tenant.data(turnsOf).findLast(other => other.stock === stock && other.status !== REGISTRY)
  return {
    StockName: stock.name,
    StockAddress: stock.address,
    DITOMasterID: trip?.ID ?? null,
    OPSLocationID: at?.stop.ID,
    SortCode: String(turn.number),
    PriorityCode: turn.priority,
    RegisterDate: turn.registeredAt,
    DITOMasterCode: trip?.Code,
    DriverName: driver.name,
    DriverCard: filled?.DriverCard || driver.licence,
    RegNo: turn.plate,
    TonTranfer: trip?.TonTotal ?? null,
    ProductTypeName: turn.goods,
    TypeOfProductLoading: 'Hàng pallet',
    VendorCode: carrier.code,
    VendorShortName: filled?.VendorShortName || carrier.name,
    VendorFullName: `Công ty TNHH ${carrier.name}`,
    DockSchedulingFlowName: 'Luồng xe tải',
    ShipmentTypeName: 'Pallet',
    LocationToName: filled?.LocationToName || turn.to.name,
    GroupProductName: turn.goods,
    QuantityString: '320 thùng',
    TypeOfDockName: 'Lấy hàng',
    Note1: filled?.Note1,
    Note2: filled?.Note2,
    IsOthers: filled?.IsOthers,
    TypeOfRegister: turn.isCombined && 'CombineOtherTrip',
    SortCodeGateCalling: String(called?.number ?? ''),
    RegisterCode: codeOf(turn),
    ListProduct: trip && [
      { ProductName: 'Sữa tươi Đồng Xanh 180 ml', UserDefine8: 'SDX180' },
      { ProductName: turn.goods, UserDefine8: '' },
    ],
  }
}

/**
 * Without placeID this is the first pick-up of the trip; with it, the pick-up has to be at that
 * place.
 */
const pickUpOf = ({ record }: Trip, placeID?: number) =>
  record.ListLocation.find(
    ({ LocationType, LocationID }) => LocationType === stopKind.pickUp && (!placeID || LocationID === placeID),
  )
const isOpen = ({ state }: Trip) => state === 'running' || state === 'accepted'

/** For which trip the vehicle comes, if it is one of this site's. */
function placeFor({ MasterCode, RegNo, OPSLocationID }: ItemRegister, trips: Trip[]): DockTurn['at'] {
  // A trip code, when given, decides alone; the plate is compared only without one. Trips that are
  // neither running nor accepted are passed over.
  const trip = trips.find(
    trip => isOpen(trip) && (MasterCode ? same(trip.record.Code, MasterCode) : same(trip.record.VehicleRegNo, RegNo)),
  )
  // A missing OPSLocationID becomes NaN, which equals no ID, so the search falls back to the
  // trip's first pick-up.
  const stop = trip && (trip.record.ListLocation.find(({ ID }) => ID === Number(OPSLocationID)) ?? pickUpOf(trip))
  return stop && { trip, stop }
}

const refuse = (Error: string): RegisterReply => ({ Error })

/** What its driver could load at the same warehouse on the way. */
function combinable(at: DockTurn['at'], tenant: Tenant): CombineTrip[] {
  if (!at) return []
  // Stops already taken by an open turn must not be offered again; those of finished or cancelled
  // turns may be.
  const registered = tenant.data(turnsOf).filter(turn => !isOver(turn))
  return tripsBeside(tenant, at.trip)
    .filter(trip => trip !== at.trip && trip.state === 'accepted')
    .flatMap(trip => {
      const stop = pickUpOf(trip, at.stop.LocationID)
      // Stops are compared as objects, not by ID, so both sides have to come from the same trip
      // records.
      return stop && !registered.some(turn => turn.at?.stop === stop) ? { trip, stop } : []
    })
    .slice(0, 3)
    .map(({ trip: { record }, stop }) => ({
      MasterID: record.ID,
      MasterCode: record.Code,
      OPSLocationID: stop.ID,
      ETD: record.ETD as string,
      ListLocationFrom: [{ LocationName: stop.LocationName }],
      ListLocationTo: record.ListLocation.filter(({ LocationType }) => LocationType === stopKind.delivery),
      ListGroupProduct: [{ GroupProductCode: 'SUA' }, { GroupProductCode: 'GAO' }],
      ProductTypeName: 'Sữa',
      TimeSlotCode: '08:00 - 10:00',
    }))
}

/**
 * The first turn becomes the ticket itself and the others its children, so the order of the array
 * matters and the main turn has to lead it.
 */
const reply = (turns: DockTurn[], tenant: Tenant): RegisterReply => {
  const [ticket, ...ListDockRegisterChild] = turns.map(turn => ticketOf(turn, tenant))
  return { ...ticket, Error: '', ListDockRegisterChild }
}

function register({ body: { filter }, tenant, account }: Request<{ filter: ItemRegister | CombineAnswer }>) {
  const turns = tenant.data(turnsOf)
  // Only an explicit false asks for a lookup by QR code; when the field is missing, the request
  // goes on to register.
  if (filter.AllowUpdateDockRegister === false) return lookUp(filter.QRCodeDockRegister, turns)

  const at = filter.IsOthers ? undefined : placeFor(filter, tripsOf(tenant, account))
  if (!filter.IsOthers && !at) return refuse(`Không tìm thấy chuyến của <b>${filter.MasterCode || filter.RegNo}</b>.`)
  // The plate of the trip wins over the one typed in. The register code serves only when there is
  // neither.
  const plate = at?.trip.record.VehicleRegNo ?? (filter.RegNo || filter.RegisterCode!)
  // With a trip, the stop decides, so the same vehicle can still register for another stop.
  // Without one, the plate is all there is to compare.
  const earlier = turns.filter(turn => !isOver(turn) && (at ? turn.at?.stop === at.stop : same(turn.plate, plate)))
  if (earlier.length)
    return {
      ...reply(earlier, tenant),
      Error: `Xe <b>${plate}</b> đã đăng tài, số ${earlier[0].number}.`,
      ErrorCode: 'Registered',
    }

  // Only the answer to an offer has ActionType, which tells it from a first request.
  const answer = 'ActionType' in filter ? filter : undefined
  const ListTrip = combinable(at, tenant)
  // The trip is certain to be there in this branch, since combinable returns an empty list without
  // one.
  if (!answer && ListTrip.length)
    return {
      Error: '',
      ListTrip,
      StockName: at!.stop.LocationName,
      DITOMasterID: at!.trip.record.ID,
      OPSLocationID: at!.stop.ID,
    }

  const isCombined = answer?.ActionType === 'combine' || undefined
  // For a trip, plate and driver are left to addTurn; for other vehicles they come from the form,
  // then from the account. The parameter hides the outer variable, so that the function serves the
  // main and the combined stop alike.
  const add = (at?: { trip: Trip; stop: DITOLocation }) =>
    addTurn(turns, {
      filled: filter,
      at,
      isCombined,
      ...(!at && {
        plate,
        driver: {
          name: filter.DriverName || fullName(account),
          phone: filter.DriverTel || account.phone,
          licence: filter.Note2 || '790001046220',
        },
      }),
      stock: warehouses.find(({ id }) => id === (at?.stop.LocationID ?? filter.CUSLocationID)) ?? warehouses[0],
    })
  // Searches all trips of the site, not just the driver's own. Unless the answer was to combine,
  // no stop is looked up and the list stays empty.
  const other = siteTrips(tenant).flatMap(trip => {
    const stop = isCombined && trip.record.ListLocation.find(({ ID }) => ID === answer!.CombineOPSLocationID)
    return stop ? { trip, stop } : []
  })
  // The driver's own stop is added first and so becomes the main ticket. The index that map also
  // passes is ignored, as add takes one argument.
  return reply([add(at), ...other.map(add)], tenant)
}

function lookUp(code: string | undefined, turns: DockTurn[]): RegisteredData {
  // Finished and cancelled turns are found as well, and the code has to match exactly, without the
  // leniency of same.
  const turn = turns.find(turn => codeOf(turn) === code)
  if (!turn) return { Error: `Không tìm thấy mã đăng tài <b>${code}</b>.` }
  return { Error: '', ...dataOf(turn) }
}

/**
 * Asks for three fields only, so that both a stored turn and the result of ofTrip fit.
 */
const dataOf = ({ plate, driver, to }: Pick<DockTurn, 'plate' | 'driver' | 'to'>): RegisteredData => ({
  TypeOfDockID: 1,
  CategoryBusinessID: 3,
  VendorID: carriers[1].id,
  RegNo: plate,
  DriverName: driver.name,
  DriverTel: driver.phone,
  LocationToName: to.name,
  Note1: '5',
  Note2: driver.licence,
})

/** Vehicles that register for a turn. */
export const registration: Operations = {
  DockScheduling_Register: register,
  // Fills in the form from a trip code and registers nothing. It looks through all trips of the
  // site, whatever their state.
  DockScheduling_GetTripInfo({ body: { filter }, tenant }: Request<{ filter: { MasterCode: string } }>) {
    const trip = siteTrips(tenant).find(({ record }) => same(record.Code, filter.MasterCode))
    if (!trip) return { Error: `Không tìm thấy chuyến <b>${filter.MasterCode}</b>.` }
    return { ...dataOf(ofTrip(trip)), ContainerNo: 'TCLU4821003' }
  },
  DockVehicleManage_WareHouseInfo: () => {
    const [{ code, name, lat, lng }] = warehouses
    return { LocationCode: code, LocationName: name, LocationLat: lat, LocationLng: lng }
  },
}
