/*
 * Serves the office's work on delivery trips: their course from start to end, their vehicle and
 * crew, and the goods at their stops. Handlers find the trip, pick a step by the action's name and
 * change the record in place. A step that returns nothing has succeeded, and the handler turns
 * that into an empty object; anything else is a refusal to be passed on. `deliveryCourse` is
 * exported because `managed-trips.ts` receives some of these actions through another request. What
 * happens to a stop itself is left to `takeAction`.
 */
import { stopStatus, tripStatus } from '../../../src/records/distribution.ts'
import type { ManagerDITOMaster } from '../../../src/records/managed-trips.ts'
import { takeAction } from '../../actions/index.ts'
import { linesAt, refuse, run, type Outcome } from '../../actions/rules.ts'
import { nameOf } from '../../actions/tools.ts'
import { findTrip, giveTrip, siteTrips, tripsBeside, type Trip } from '../../data/distribution.ts'
import { officeTrip, vehicleFields, vendorFields } from '../../data/office-trips.ts'
import { complete } from '../../data/trip-course.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

const gone = refuse('Chuyến không còn tồn tại.')

/** One step back: from the end to the road, from the road to the plan. */
function reopen(tenant: Tenant, trip: Trip): Outcome {
  const { record } = trip
  if (trip.state === 'completed') {
    // Asks the rule before touching the stops or ATA, so a refusal leaves the finished trip as it
    // was.
    const refused = run({ tenant, trip, trips: tripsBeside(tenant, trip) })
    if (refused) return refused
    // Cancelled stops become planned again, so the reopened trip has them ahead of it once more.
    // Stops with any other status keep it.
    for (const stop of record.ListLocation)
      if (stop.DITOLocationStatusID === stopStatus.cancelled) stop.DITOLocationStatusID = stopStatus.planned
    record.ATA = null
  } else if (trip.state === 'running') {
    // The state and the record's status ID go back together, because `isPlanned` reads only the
    // record. Without the second the trip could be neither started again nor cancelled.
    trip.state = 'accepted'
    Object.assign(record, { StatusOfDITOMasterID: tripStatus.planned, ATD: null })
  } else return refuse('Chuyến chưa được bắt đầu.')
}

interface MasterAction {
  ActionType: string
  ListChoose: { DITOMasterID: number | string; ATD?: string; ATA?: string }[]
}

/**
 * Judges by the status on the record, not by `trip.state`, so the steps that go back to the plan
 * must reset that status.
 */
const isPlanned = ({ record }: Trip) => record.StatusOfDITOMasterID === tripStatus.planned

/**
 * The keys are the action names that `Manager_Distribution_MasterAction` receives. The entries
 * share one signature, so those that need no tenant or times ignore them.
 */
const masterActions: Record<string, (tenant: Tenant, trip: Trip, times: { ATD?: string; ATA?: string }) => Outcome> = {
  masterCancel(_, trip) {
    if (!isPlanned(trip)) return refuse('Chuyến đã bắt đầu.')
    // Only a planned trip gets this far; one on the road has to be taken back by
    // `masterUncomplete` first.
    trip.state = 'rejected'
    Object.assign(trip.record, { StatusCanceledID: 1 })
  },
  masterUncomplete: reopen,
  masterStart(tenant, trip, { ATD }) {
    if (!isPlanned(trip)) return refuse('Chuyến đã bắt đầu.')
    const refused = run({ tenant, trip, trips: tripsBeside(tenant, trip) })
    if (refused) return refused
    // Set only once `run` has agreed, so a refused start leaves no departure time.
    trip.record.ATD = ATD
  },
  masterComplete(_, trip, { ATD, ATA }) {
    if (trip.state === 'completed') return refuse('Chuyến đã hoàn thành.')
    complete({ trip })
    // Follows `complete`, so the times that the office entered are the ones that stay on the
    // record.
    Object.assign(trip.record, { ATD, ATA })
  },
}

/**
 * One body for three actions. The trip is named either by `MasterID` or by the ID inside
 * `objInfo`, and the handler takes the latter first.
 */
interface InfoAction {
  ActionType: 'changeVehicle' | 'changeDriver' | 'updateMasterTime'
  MasterID?: number
  VehicleID?: number
  DriverID?: number
  TypeOfDriverChange?: 'main' | 'ex' | 'load'
  objInfo?: Pick<ManagerDITOMaster, 'ID' | 'ETD' | 'ETA' | 'ATD' | 'ATA'>
}

/** Whoever drives the trip finds it in his own lists; the others of the crew are only named. */
function changeCrew(tenant: Tenant, trip: Trip, role: InfoAction['TypeOfDriverChange'], id?: number): Outcome {
  // Giving the trip to a main driver can fail, and `giveTrip` then returns the reason as text,
  // which becomes the refusal.
  if (role === 'main') {
    const fault = giveTrip(tenant, trip, id)
    return fault ? refuse(fault) : undefined
  }
  // The name is looked up before anything is written, so an ID without a name leaves the crew
  // unchanged.
  const name = nameOf(tenant, id)
  if (!name) return refuse('Tài xế không còn làm việc.')
  // The `load` role fills the third driver ID and the second helper's name. Any other role, a
  // missing one included, sets the second driver, whose ID is kept in two fields that must agree.
  Object.assign(
    trip.record,
    role === 'load'
      ? { CATDriverID3: id, SubDriverName2: name }
      : { CATDriverID2: id, DriverID2: id, DriverName2: name },
  )
}

/** The fields that the office sends to change a trip's stops, vehicle or crew. */
export interface SentCourse extends Partial<Pick<ManagerDITOMaster, 'VendorID' | 'VehicleID' | 'CATDriverID'>> {
  ListLocation?: { ID?: number }[] | null
}

/** What `Manager_Distribution_Action` does to the course of a trip. */
export const deliveryCourse: Record<string, (request: Request, trip: Trip, sent: SentCourse) => Outcome> = {
  // The same function as `masterUncomplete`, so a trip is reopened by the same rules whichever
  // request asks for it.
  uncompleteMaster: ({ tenant }, trip) => reopen(tenant, trip),
  // Cancels the first of the stops sent, by way of `takeAction`, so the rules for stops are not
  // repeated here.
  cancelLocation: (request, { record }, { ListLocation }) =>
    takeAction(request, {
      ActionType: 'cancelLocation',
      DITOMasterID: record.ID,
      OPSLocationID: ListLocation?.[0].ID,
    }),
  changeVendor({ tenant }, trip, { VendorID, VehicleID, CATDriverID }) {
    // The vehicle is looked up first but written last. An unknown vehicle or a refused driver thus
    // ends the step while vehicle and vendor are still the old ones.
    const vehicle = vehicleFields(VehicleID)
    if (!vehicle) return refuse('Xe không còn tồn tại.')
    // A missing, zero or negative driver ID makes this false, and the change goes on with the
    // driver as he is.
    const refused = CATDriverID! > 0 && changeCrew(tenant, trip, 'main', CATDriverID!)
    if (refused) return refused
    Object.assign(trip.record, vehicle, vendorFields(VendorID!))
  },
}

interface PickUpLine {
  ID: number
  VolumeBBGN: number
  ReasonDeliveryID?: number
  ReasonDeliveryNote?: string
}

/** What is loaded at a stop. */
function loadedAt(tenant: Tenant, stopID: number) {
  // The request names only a stop, so its trip is found first, by the same test that then picks
  // the stop. This relies on stop IDs being unique among the site's trips. An unknown stop yields
  // an empty list.
  const isThere = ({ ID }: { ID: number }) => ID === stopID
  const trip = siteTrips(tenant).find(({ record }) => record.ListLocation.some(isThere))
  return trip ? linesAt(trip, trip.record.ListLocation.find(isThere)!) : []
}

/** The office steers delivery trips: who drives them with what, when they begin and end, and what happens at their stops. */
export const deliveryControl: Operations = {
  Manager_Item_Distribution(request: Request<{ id: string }>) {
    const trip = findTrip(request, request.body.id)
    return trip && officeTrip(trip)
  },
  Manager_Distribution_MasterAction({ body: { data }, ...request }: Request<{ data: MasterAction }>) {
    // Only the first trip of the list is acted on.
    const [chosen] = data.ListChoose
    const trip = findTrip(request, chosen.DITOMasterID)
    return trip ? (masterActions[data.ActionType](request.tenant, trip, chosen) ?? {}) : gone
  },
  Manager_Distribution_InfoAction({ body: { data }, ...request }: Request<{ data: InfoAction }>) {
    const { ActionType, MasterID, VehicleID, DriverID, TypeOfDriverChange, objInfo } = data
    const trip = findTrip(request, objInfo?.ID ?? MasterID)
    if (!trip) return gone
    // A change of crew can be refused and therefore returns its own answer. The other two actions
    // only merge fields into the record.
    if (ActionType === 'changeDriver') return changeCrew(request.tenant, trip, TypeOfDriverChange, DriverID) ?? {}
    Object.assign(trip.record, ActionType === 'changeVehicle' ? vehicleFields(VehicleID) : objInfo)
    return {}
  },
  Manager_Distribution_LocationAction({
    body: { data },
    ...request
  }: Request<{ data: { ActionType: string; MasterID: string; ListID: number[] } }>) {
    // The action's name is put in lower case and the trip's ID turned into a number before
    // `takeAction` gets them.
    return takeAction(request, {
      ActionType: data.ActionType.toLowerCase(),
      DITOMasterID: Number(data.MasterID),
      OPSLocationID: data.ListID[0],
    })
  },

  Manager_Distribution_FTLGroupOfVehicle_Check: ({ body }: Request<{ masterId: string; vehicleId: number }>) => [
    { ...body, IsError: false, NoteConfirm: 'Đơn hàng đang yêu cầu xe <b>5 tấn</b>. Cập nhật theo xe mới?' },
  ],
  Manager_Distribution_FTLGroupOfVehicle_Update({
    body: { data },
    ...request
  }: Request<{ data: { masterId: string }[] }>) {
    // Without a trip the loop has nothing to do, and the answer is the same empty object.
    for (const line of findTrip(request, data[0].masterId)?.record.ListGroupProduct ?? [])
      line.ORDGroupOfVehicleName = '8 tấn'
    return {}
  },

  // Until a received quantity other than 0 is stored, the planned one is offered: with 10 planned
  // and nothing received, `VolumeBBGN` is 10.
  Manager_Distribution_DeliveryProductList: ({ body, tenant }: Request<{ opsLocationID: number }>) =>
    loadedAt(tenant, body.opsLocationID).map(line => ({
      ID: line.ID,
      OrderCode: line.OrderCode,
      GroupOfProductCode: line.GroupOfProductCode,
      ProductCode: line.ProductCode,
      UOM: line.Unit,
      Volume: line.QuantityPlan,
      VolumeBBGN: line.QuantityTranfer || line.QuantityPlan,
    })),
  /** Once all is there, or somebody has said why it is not, nothing more is to be done at the stop. */
  Manager_Distribution_DeliveryProduct_Update({
    body,
    tenant,
  }: Request<{ opsLocationID: number; products: PickUpLine[] }>) {
    const lines = loadedAt(tenant, body.opsLocationID)
    for (const line of lines) {
      // The body must hold a product for each line at the stop, because the match is used without
      // a fallback.
      const { VolumeBBGN, ReasonDeliveryID, ReasonDeliveryNote } = body.products.find(({ ID }) => ID === line.ID)!
      // The figure entered is stored in two fields, and the test below reads the first of them.
      const received = { QuantityTranfer: VolumeBBGN, QuantityBBGN: VolumeBBGN }
      Object.assign(line, received, { ReasonDeliveryID, ReasonDeliveryNote })
    }
    // Runs after the loop because it judges the new figures. With 10 planned and 8 received a line
    // counts as settled only if it has a reason; with 10 received it needs none. A stop without
    // lines counts as confirmed.
    return {
      IsAllConfirmed: lines.every(line => line.QuantityTranfer! >= line.QuantityPlan! || line.ReasonDeliveryID),
    }
  },
}
