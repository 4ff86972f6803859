/*
 * Serves the office's work on single container trips: reading one, changing its vehicle, crew,
 * vendor or times, and starting, finishing or reopening it. The handlers that change a trip look
 * it up first and answer with a refusal when it is missing. They then write into the trip's own
 * record with `Object.assign`. `run` and `complete` come from the container rules, and the
 * handlers add the times that the office sent once these have been called. A refusal is returned
 * as the answer, while success is an empty object.
 */
import { tripStatus } from '../../../src/records/container.ts'
import type { ManagerCOTOMaster } from '../../../src/records/managed-trips.ts'
import { refuse } from '../../actions/rules.ts'
import { nameOf } from '../../actions/tools.ts'
import { complete, run, type Outcome } from '../../container-actions/rules.ts'
import { containerTripsBeside, findContainerTrip, giveContainerTrip, type ContainerTrip } from '../../data/container.ts'
import { officeContainerTrip, trailerFields, vehicleFields, vendorFields } from '../../data/office-trips.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

const gone = refuse('Chuyến không còn tồn tại.')

/** One step back: from the end to the road, from the road to the plan. */
function reopen(tenant: Tenant, trip: ContainerTrip): Outcome {
  if (trip.state === 'completed') {
    // This rule can refuse, so it comes before any field is changed: a refused trip keeps its ATA
    // and its status name.
    const refused = run({ tenant, trip, trips: containerTripsBeside(tenant, trip) })
    if (refused) return refused
    // Only the arrival is cleared. ATD stays, because a trip that is back on the road has still
    // departed.
    Object.assign(trip.record, { ATA: null, StatusOfCOTOMasterName: 'Đang vận chuyển' })
  } else if (trip.state === 'running') {
    // The state and the record's status ID must go back together. `Manager_Container_StartTrip`
    // tests the status ID, so with the state alone reset the trip could not be started again.
    trip.state = 'accepted'
    Object.assign(trip.record, { StatusOfCOTOMasterID: tripStatus.planned, ATD: null })
  } else return refuse('Chuyến chưa được bắt đầu.')
}

/**
 * One body serves all the action types, so everything but the trip and the action is optional, and
 * each entry of `updates` picks the fields that it needs.
 */
interface Update extends Partial<Pick<ManagerCOTOMaster, 'ETD' | 'ETA' | 'ATD' | 'ATA'>> {
  COTOMasterID: string
  ActionType: 'tractor' | 'romooc' | 'drivermain' | 'driverex' | 'ATD' | 'vendorNew'
  VehicleID?: number
  RomoocID?: number
  VendorID?: number
  DriverID1?: number
  DriverID2?: number
}

/**
 * Each entry returns the fields to be merged into the trip's record. An entry may return
 * undefined, which `Object.assign` skips without changing anything.
 */
const updates: Record<Update['ActionType'], (update: Update, tenant: Tenant) => object | undefined> = {
  tractor: ({ VehicleID }) => vehicleFields(VehicleID),
  romooc: ({ RomoocID }) => trailerFields(RomoocID),
  // Nothing is left to merge here: the handler has already passed `DriverID1` to
  // `giveContainerTrip` before it consults this table.
  drivermain: () => undefined,
  driverex: ({ DriverID2 }, tenant) => ({ DriverID2, DriverName2: nameOf(tenant, DriverID2) }),
  ATD: ({ ETD, ETA, ATD, ATA }) => ({ ETD, ETA, ATD, ATA }),
  vendorNew: update => ({
    ...vendorFields(update.VendorID!),
    ...vehicleFields(update.VehicleID),
    ...trailerFields(update.RomoocID),
  }),
}

/** The office steers container trips: who drives them with what, and when they begin and end. */
export const containerControl: Operations = {
  Manager_Item_Cont(request: Request<{ id: string }>) {
    const trip = findContainerTrip(request, request.body.id)
    return trip && officeContainerTrip(trip)
  },
  Manager_Container_MasterUpdateInfo_Action({ body, ...request }: Request<Update>) {
    const trip = findContainerTrip(request, body.COTOMasterID)
    if (!trip) return gone
    // A missing or zero `DriverID1` skips the assignment. Otherwise it happens for whatever action
    // was sent, and a returned fault ends the request before the record is merged.
    const fault = body.DriverID1 && giveContainerTrip(request.tenant, trip, body.DriverID1)
    if (fault) return refuse(fault)
    Object.assign(trip.record, updates[body.ActionType](body, request.tenant))
    return {}
  },

  Manager_Container_StartTripCheck({ body, ...request }: Request<{ MasterID: string }>) {
    const trip = findContainerTrip(request, body.MasterID)
    const running =
      trip && containerTripsBeside(request.tenant, trip).find(other => other !== trip && other.state === 'running')
    // The trip itself is left out of the search, so only another running trip is reported. An
    // empty list means that nothing stands in the way, which is also the answer for an unknown
    // trip.
    return running ? [{ IsError: true, Error: `Chuyến ${running.record.Code} đang chạy.` }] : []
  },
  Manager_Container_StartTrip({ body, ...request }: Request<{ MasterID: string; ATD: string }>) {
    const trip = findContainerTrip(request, body.MasterID)
    if (!trip) return gone
    if (trip.record.StatusOfCOTOMasterID !== tripStatus.planned) return refuse('Chuyến đã bắt đầu.')
    const refused = run({ ...request, trip, trips: containerTripsBeside(request.tenant, trip) })
    // ATD is written only after `run` has let the trip start, so a refused start leaves no
    // departure time behind.
    if (!refused) Object.assign(trip.record, { ATD: body.ATD })
    return refused ?? {}
  },
  Manager_Container_Master_Action({
    body: { COTOMasterID, ActionType, ATD, ATA },
    ...request
  }: Request<{ COTOMasterID: string; ActionType: 'complete' | 'uncomplete'; ATD?: string; ATA?: string }>) {
    const trip = findContainerTrip(request, COTOMasterID)
    if (!trip) return gone
    if (ActionType === 'uncomplete') return reopen(request.tenant, trip) ?? {}
    if (trip.state === 'completed') return refuse('Chuyến đã hoàn thành.')
    complete({ trip })
    // The times are written after `complete`, so those sent by the office are the ones that remain
    // on the record.
    Object.assign(trip.record, { ATD, ATA })
    return {}
  },
}
