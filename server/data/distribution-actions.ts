/*
 * Applies what a driver does to his truck trip, by changing the trip's record in place. The table
 * tripActions maps the name of an action to a rule, which returns a refusal or nothing when it
 * succeeded. Rules about one stop go through atStop, which finds the stop first, and those that
 * move a stop from one status to the next go through step, which also ends the trip after its last
 * stop. Rules check before they write, so that a refused action leaves the trip as it was. A trip
 * has to be started before step lets any of its stops be worked on.
 */
import { lineStatus, stopKind, stopStatus, tripStatus, type DITOLocation } from '../../src/records/distribution.ts'
import type { ServerReply } from '../../src/records/reply.ts'
import { makeYard, type Trip } from './distribution.ts'
import { stands } from './places.ts'

/** The fields of a trip action that the server looks at. */
export interface TripAction {
  ActionType: string
  DITOMasterID: number
  OPSLocationID?: number
  VersionString?: string
  ReasonNote?: string
  /**
   * Read by three actions: the yard to start from, the yard to drive to after leaving a stop, and
   * the yard where goods are dropped.
   */
  StandID?: number
  HubID?: number
  /**
   * Holds the LocationIDs of stops, not their own IDs.
   */
  ListID?: number[]
  HubStatusID?: number
  KMStart?: number
  KMEnd?: number
  KMLeave?: number
  DITOItem?: { Note1?: string; Note5?: string }
  IsAccept?: boolean
  ListLocation?: { ID: number; SortOrder: number }[]
  Lat?: number | null
  Lng?: number | null
}

type Outcome = ServerReply | void
/**
 * `trips` includes the trip itself, so a rule that looks for others has to exclude it.
 */
type TripRule = (trip: Trip, action: TripAction, trips: Trip[]) => Outcome
type StopRule = (stop: DITOLocation, trip: Trip, action: TripAction) => Outcome

const refuse = (Error: string, ErrorCode?: string): ServerReply => ({ Error, ErrorCode })
const now = () => new Date().toISOString()
/**
 * A range over numbers: it needs loading to lie between arrived and loaded, and planned, left and
 * cancelled to lie outside.
 */
const isOpen = ({ DITOLocationStatusID: status }: DITOLocation) => status >= stopStatus.arrived && status <= stopStatus.loaded

const atStop = (rule: StopRule): TripRule => (trip, action) => {
  const stop = trip.record.ListLocation.find(({ ID }) => ID === action.OPSLocationID)
  return stop ? rule(stop, trip, action) : refuse('Điểm không thuộc chuyến này.')
}

/** A step is taken once, from the status before it. */
const step = (from: number[], to: number, date: 'DateCome' | 'LoadingStart' | 'LoadingEnd' | 'DateLeave', also?: StopRule) =>
  atStop((stop, trip, action) => {
    if (trip.state !== 'running') return refuse('Chuyến chưa được bắt đầu.')
    if (!from.includes(stop.DITOLocationStatusID)) return refuse('Điểm đã được thao tác, vui lòng tải lại chuyến.')
    // Runs before the status changes, so a refusal leaves the stop untouched. It also has to come
    // before the test for the last stop, because leave may add a yard, and the trip must not end
    // without it.
    const refused = also?.(stop, trip, action)
    if (refused) return refused
    stop.DITOLocationStatusID = to
    stop[date] = now()
    // 666 is the type that leave gives to the yard chosen at the end. Reaching it is enough to end
    // the trip; no departure follows.
    const isBack = stop.TypeOfTOLocationID === 666
    // Must be set before complete runs, which cancels each stop that is not left.
    if (isBack) stop.DITOLocationStatusID = stopStatus.left
    // The trip ends with its last stop.
    if (isBack || !trip.record.ListLocation.some(other => other.DITOLocationStatusID === stopStatus.planned || isOpen(other))) complete(trip)
  })

/**
 * Only one stop can be open at a time, so the driver has to leave one before he enters the next.
 */
function arrive(stop: DITOLocation, { record }: Trip): Outcome {
  const open = record.ListLocation.find(other => other !== stop && isOpen(other))
  if (open) return refuse(`Vui lòng rời điểm <b>${open.LocationName}</b> trước.`)
  // Numbers the stops in the order they are really visited: the first gets 1, and after 1 and 2
  // comes 3. An undone arrival goes back to 0, so its number is given out again.
  stop.SortOrderReal = 1 + Math.max(0, ...record.ListLocation.map(({ SortOrderReal = 0 }) => SortOrderReal))
}

/** What was loaded or delivered at the stop counts as done with the departure. A chosen yard comes last. */
function leave(stop: DITOLocation, { record }: Trip, { StandID }: TripAction): Outcome {
  const yard = stands.find(({ id }) => id === StandID)
  const places = record.ListLocation
  // The new ID is one above the highest, so after 501 to 503 comes 504. It replaces whatever ID
  // makeYard has set.
  if (yard) places.push({ ...makeYard(yard, 666), ID: Math.max(...places.map(({ ID }) => ID)) + 1, SortOrder: places.length + 1 })
  for (const line of record.ListGroupProduct) {
    if (stop.LocationType === stopKind.pickUp && line.CATLocationFromID === stop.LocationID) {
      line.DITOGroupProductStatusID = lineStatus.picked
      // Keeps a quantity that was entered before and fills in the plan only where there is none or
      // zero. With 400 planned and 380 entered, 380 stays, and the next line takes it over as the
      // quantity to be delivered.
      line.QuantityTranfer ||= line.QuantityPlan
      line.QuantityBBGN ||= line.QuantityTranfer
    }
    // Goods whose delivery was cancelled keep their status and quantities.
    if (stop.LocationType === stopKind.delivery && line.CATLocationToID === stop.LocationID && !line.IsCancelDelivery) {
      line.DITOGroupProductStatusID = lineStatus.delivered
      line.QuantityBBGN ||= line.QuantityTranfer
    }
  }
}

/**
 * All refusals come before the first change. The number of kilometres must have been entered
 * through inputkmstart by then, where the trip demands it.
 */
function start(trip: Trip, action: TripAction, trips: Trip[]): Outcome {
  const running = trips.find(other => other !== trip && other.state === 'running')
  if (running) return refuse(`Chuyến <b>${running.record.Code}</b> đang chạy.`)
  if (trip.lacks === 'stand' && !action.StandID && !trip.standID) return refuse('Vui lòng chọn bãi xe bắt đầu.', 'ConstraintStationStart')
  if (trip.record.IsMobileConstraintKM && !trip.record.KMStart) return refuse('Vui lòng nhập số KM bắt đầu.', 'KMStart')
  trip.standID = action.StandID || trip.standID
  // The driver may have put the stops into another order. IDs that are not in the trip are
  // skipped, and stops he does not mention keep their place number for the sort below.
  for (const { ID, SortOrder } of action.ListLocation ?? []) {
    const stop = trip.record.ListLocation.find(stop => stop.ID === ID)
    if (stop) stop.SortOrder = SortOrder
  }
  trip.record.ListLocation.sort((a, b) => a.SortOrder - b.SortOrder)
  trip.state = 'running'
  trip.record.StatusOfDITOMasterID = tripStatus.running
  trip.record.ATD = now()
}

/** Looks for what speaks against a start without refusing it yet. */
const checkStart: TripRule = ({ record, lacks }, _, trips) => {
  // The refusal consists of nothing but the code of an accepted trip that should leave earlier.
  // The start action does not repeat this check or the one for stock.
  const earlier = trips.find(other => other.state === 'accepted' && other.record.ETD! < record.ETD!)
  if (record.IsMobileWarningStart && earlier) return refuse(earlier.record.Code)
  if (lacks === 'stock') return refuse(`<b>${record.ListLocation[0].LocationName}</b> không đủ tồn cho chuyến này.`, 'LackOfInventory')
}

function complete(trip: Trip): Outcome {
  // Covers open stops as well as planned ones; checkCompleteTrip is the action that reports open
  // ones beforehand.
  for (const stop of trip.record.ListLocation) if (stop.DITOLocationStatusID !== stopStatus.left) stop.DITOLocationStatusID = stopStatus.cancelled
  trip.state = 'completed'
  trip.record.StatusOfDITOMasterID = tripStatus.completed
  trip.record.ATA = now()
}

/**
 * `place` is an index in the list, and `more` overrides the default fields. The refusal comes
 * before the list is touched, on which dropHub relies.
 */
function addYard({ ListLocation: stops }: Trip['record'], place: number, id?: number, more?: Partial<DITOLocation>): Outcome {
  const yard = stands.find(stand => stand.id === id)
  if (!yard) return refuse('Bãi xe không tồn tại.')
  stops.splice(place, 0, {
    ID: Math.max(...stops.map(({ ID }) => ID)) + 1, LocationID: yard.id, LocationName: yard.name, LocationAddress: yard.address, LocationType: stopKind.hub,
    SortOrder: 0, DITOLocationStatusID: stopStatus.planned, Lat: yard.lat, Lng: yard.lng, ...more,
  })
  // Renumbers all stops from 1, so the 0 given above never remains: a yard put at index 2 among
  // four stops gets 3, and the last two become 4 and 5.
  stops.forEach((stop, i) => (stop.SortOrder = i + 1))
}

const resume: TripRule = (trip, _, trips) => {
  // Counts the trip itself too, so one that is already running is refused as well.
  if (trips.some(other => other.state === 'running')) return refuse('Có chuyến đang chạy, vui lòng hoàn thành hoặc tạm dừng chuyến đó trước.')
  trip.state = 'running'
}

/** What each action of a driver does to a trip. A refusal changes nothing. */
export const tripActions: Record<string, TripRule> = {
  accept: trip => {
    if (trip.state !== 'new') return refuse('Lệnh không còn hiệu lực.')
    trip.state = 'accepted'
  },
  // `void` drops the value of the assignment, which would otherwise be returned as the outcome.
  reject: trip => void (trip.state = 'rejected'),
  unPauseTrip: resume,
  pauseTrip: trip => void (trip.state = 'paused'),

  startcheck: checkStart,
  start,
  inputkmstart: (trip, { KMStart }) => {
    if (!KMStart) return refuse('Số KM không hợp lệ.')
    trip.record.KMStart = KMStart
  },
  inputkmend: (trip, { KMEnd }) => {
    // A missing start counts as 0. After a start at 1200, an end of 1200 is refused and 1201 is
    // taken.
    if (!KMEnd || KMEnd <= (trip.record.KMStart ?? 0)) return refuse('Số KM kết thúc phải lớn hơn số KM bắt đầu.')
    trip.record.KMEnd = KMEnd
  },
  inputkmleave: atStop((stop, _, { KMLeave }) => void (stop.KMLeave = KMLeave)),

  locationcome: step([stopStatus.planned], stopStatus.arrived, 'DateCome', arrive),
  locationComeUndo: atStop(stop => {
    if (stop.DITOLocationStatusID !== stopStatus.arrived) return refuse('Chỉ hoàn tác được khi vừa vào điểm.')
    // The order number goes back to 0 together with the status, so that the next arrival counts as
    // if this one had not happened.
    Object.assign(stop, { DITOLocationStatusID: stopStatus.planned, DateCome: null, SortOrderReal: 0 })
  }),
  locationloadingstart: step([stopStatus.arrived], stopStatus.loading, 'LoadingStart'),
  locationloadingend: step([stopStatus.loading], stopStatus.loaded, 'LoadingEnd'),
  locationleave: step([stopStatus.arrived, stopStatus.loading, stopStatus.loaded], stopStatus.left, 'DateLeave', leave),
  cancelLocation: atStop(stop => void (stop.DITOLocationStatusID = stopStatus.cancelled)),
  undoCancelLocation: atStop(stop => void (stop.DITOLocationStatusID = stopStatus.planned)),
  checkScanBD10: atStop((stop, { record }) => {
    const missing = record.ListBD10?.filter(bag => bag.LocationToCode === stop.LocationCode && bag.StatusID === 1)
    // The answer is a text to show, not an error. Without a list of bags, or with none missing,
    // nothing is returned.
    if (missing?.length) return { OutputString1: `Còn <b>${missing.map(({ Code }) => Code).join(', ')}</b> chưa được quét.` }
  }),
  updateInspection: atStop((stop, _, { HubStatusID }) => void (stop.HubStatusID = HubStatusID)),

  checkCompleteTrip: ({ record }) => {
    if (record.ListLocation.some(isOpen)) return refuse('Còn điểm chưa rời, chuyến chưa thể hoàn thành.', 'OpenLocation')
  },
  completeTrip: complete,
  completemaster: complete,

  opsNoteRead: ({ record }) => void (record.IsOpsNoteRead = true),
  notedriver: ({ record }, { DITOItem }) => void (record.Note1 = DITOItem?.Note1),
  notesubdriver: ({ record }, { DITOItem }) => void (record.Note5 = DITOItem?.Note5),

  callCus: () => undefined,
  callSalesman: () => undefined,
  addstation: () => undefined,
  dropHub: ({ record }, { StandID, ListID = [] }) => {
    // Only stops that are still planned can be dropped; others in the list are passed over without
    // a word.
    const dropped = record.ListLocation.filter(stop => stop.DITOLocationStatusID === stopStatus.planned && ListID.includes(stop.LocationID))
    if (!dropped.length) return refuse('Các điểm giao đã được thao tác.')
    // The yard takes the place of the first dropped stop. It is added before the stops are
    // removed, because the index refers to the full list and an unknown yard must leave them in
    // place.
    const refused = addYard(record, record.ListLocation.indexOf(dropped[0]), StandID)
    if (refused) return refused
    // Another vehicle takes the goods on from there.
    record.ListLocation = record.ListLocation.filter(stop => !dropped.includes(stop))
  },
  addHub: atStop((stop, { record }, { HubID }) =>
    addYard(record, record.ListLocation.indexOf(stop) + 1, HubID, { CreatedFrom: 3, DateComeEstimate: stop.DateLeaveEstimate })),
  removeHub: atStop((stop, { record }) => {
    // 3 is the mark that addHub sets. The yard from dropHub does not get it and so cannot be
    // removed this way.
    if (stop.CreatedFrom !== 3) return refuse('Chỉ xóa được bãi đã thêm.')
    record.ListLocation.splice(record.ListLocation.indexOf(stop), 1)
  }),
}
