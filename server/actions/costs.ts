/*
 * Records costs and station fees on a trip, and moves goods from it to another vehicle of a shared
 * load. Adding and editing share one function each, which tells the two apart by whether the
 * posted ID is already on the trip. A hand-over takes two steps: offer answers the goods still on
 * board, then handOver takes the chosen ones, checks the code and removes the matching lines from
 * this trip.
 */
import {
  costStatus,
  type CoLoadLine,
  type CoLoadTarget,
  type StationFee,
  type TroubleItem,
} from '../../src/records/costs.ts'
import type { DITOLocation, DITOMaster } from '../../src/records/distribution.ts'
import { groupBy, sum } from '../../src/services/values.ts'
import { stations } from '../data/listed-rows.ts'
import { costStates } from '../data/trips/costs.ts'
import { lineStatus, refuse, type Asked, type Outcome, type Rule, type Rules } from './rules.ts'

/** A trip of either kind. */
type Costed = Pick<DITOMaster, 'ListTrouble' | 'ListStation' | 'IsTroubleApproved'> & {
  ListLocation: Pick<DITOLocation, 'ID' | 'LocationName'>[]
}
interface Change {
  OPSLocationID?: number
  TroubleItem?: TroubleItem
  StationItem?: StationFee
}

const firstID = 600_000
/**
 * Costs and fees share this counter. After two new entries it stands at 600002, and isRecent holds
 * for 600001 and 600002 but not for 600000.
 */
let lastID = firstID
/** Whether a cost or fee was recorded after the server's start. */
export const isRecent = (id: number) => id > firstID && id <= lastID
const locked = () => refuse('Phí phát sinh đã được duyệt hoặc bị khóa.')

/**
 * A cost without a status counts as waiting, so it can still be changed.
 */
const isDecided = ({ TroubleCostStatusID = costStatus.waiting }: TroubleItem) =>
  TroubleCostStatusID !== costStatus.waiting

interface Paid {
  trip: { record: Costed }
  action: { ActionType: string } & Change
}

function putCost({ trip: { record: trip }, action: { TroubleItem: item, OPSLocationID } }: Paid): Outcome {
  if (trip.IsTroubleApproved) return locked()
  // Written as a negated comparison so that a missing type fails too. A cost of 0 is accepted,
  // because its type is checked and not its value.
  if (!item || !(item.GroupOfTroubleID > 0) || typeof item.Cost !== 'number')
    return refuse('Vui lòng chọn loại phí và nhập phí.')
  const stop = trip.ListLocation.find(({ ID }) => ID === (OPSLocationID ?? item.OPSLocationID))
  const place = { OPSLocationID: stop?.ID, LocationName: stop?.LocationName }
  const { ListFile, ...cost } = item
  const known = trip.ListTrouble?.find(({ ID }) => ID === item.ID)
  if (known && isDecided(known)) return locked()
  // The place is overwritten only if a stop was found, as its fields would otherwise be undefined.
  // ListFile is assigned in any case, so an edit posted without files clears them.
  if (known) return void Object.assign(known, cost, stop && place, { ListFile })
  // A positive ID that is not on the trip means an edit of a cost that is gone. Zero, a negative
  // or a missing ID goes on to be added as new.
  if (item.ID > 0) return refuse('Phí phát sinh không còn tồn tại.')
  // The ID and the waiting state are spread after the posted fields, so the phone cannot choose
  // them.
  trip.ListTrouble = [
    ...(trip.ListTrouble ?? []),
    { ...cost, ...place, ID: ++lastID, ListFile, ...costStates[costStatus.waiting] },
  ]
}

function putFee({ trip: { record: trip }, action: { StationItem: item } }: Paid): Outcome {
  const station = stations.find(({ ID }) => ID === item?.LocationID)
  const known = trip.ListStation?.find(({ ID }) => ID === item?.ID)
  // A fee already on the trip can be edited even if its station is not in the table; a new one
  // needs the station for its name.
  if (!item || (!station && !known)) return refuse('Trạm thu phí không còn tồn tại.')
  if (known) return void Object.assign(known, item, station && { LocationName: station.Name })
  trip.ListStation = [
    ...(trip.ListStation ?? []),
    { ...item, ID: ++lastID, LocationName: station!.Name, LocationAddress: 'Quốc lộ 1A', IsApproved: false },
  ]
}

/** Costs on the road, on trips of all kinds. */
export const onTheRoad = {
  addtrouble: putCost,
  edittrouble: putCost,
  deletetrouble({ trip: { record: trip }, action: { TroubleItem } }: Paid): Outcome {
    if (trip.IsTroubleApproved || trip.ListTrouble?.some(cost => cost.ID === TroubleItem?.ID && isDecided(cost)))
      return locked()
    trip.ListTrouble = trip.ListTrouble?.filter(({ ID }) => ID !== TroubleItem?.ID)
  },
  addstationmanual: putFee,
  editstationmanual: putFee,
  deletestationmanual: ({ trip: { record: trip }, action: { StationItem } }: Paid) =>
    void (trip.ListStation = trip.ListStation?.filter(({ ID }) => ID !== StationItem?.ID)),
}

type HandOver = Asked<{
  VehicleReferID?: number
  ListGroupCoLoad?: (CoLoadLine & { ID: number })[]
  MasterReferCode?: string
  ConfirmCode?: string
}>

const targetOf = ({ trip, action }: HandOver) =>
  trip.record.ListMasterRefer?.find(({ VehicleID }) => VehicleID === action.VehicleReferID)

/** Answers the goods that are still on the vehicle: line by line, or added up for each place of delivery. */
const offer =
  (byDelivery: boolean): Rule =>
  (asked: HandOver) => {
    if (!targetOf(asked)) return refuse('Xe nhận hàng không còn trong chuyến ghép.')
    const lines = asked.trip.record.ListGroupProduct.filter(
      line => line.DITOGroupProductStatusID !== lineStatus.delivered,
    )
    if (!byDelivery) return { ListNew: lines.map(line => ({ ...line, IsChoose: true })) }
    // One row stands for each place: lines of 3 and 5 become one row of 8 with the first line's
    // ID. handOver relies on that ID to find the place again.
    return {
      ListNew: groupBy(lines, line => line.CATLocationToID).map(group => ({
        ...group[0],
        Quantity: sum(group, 'Quantity'),
        IsChoose: false,
      })),
    }
  }

const handOver =
  (byDelivery: boolean, accepts: (action: HandOver['action'], target: CoLoadTarget) => boolean): Rule =>
  (asked: HandOver) => {
    const {
      trip: { record },
      action,
    } = asked
    const target = targetOf(asked)
    if (!target || !accepts(action, target)) return refuse('Mã nhận hàng không đúng.')
    // By delivery, a chosen row is traced through its ID to a place, and all lines for that place
    // are taken. Otherwise the IDs have to match one to one.
    const chosen = record.ListGroupProduct.filter(line =>
      action.ListGroupCoLoad?.some(
        other =>
          other.IsChoose &&
          (byDelivery
            ? record.ListGroupProduct.find(({ ID }) => ID === other.ID)?.CATLocationToID === line.CATLocationToID
            : other.ID === line.ID),
      ),
    )
    if (!chosen.length) return refuse('Vui lòng chọn hàng cần chuyển.')
    record.ListGroupProduct = record.ListGroupProduct.filter(line => !chosen.includes(line))
  }

const knowsTrip = ({ MasterReferCode }: HandOver['action']) => !!MasterReferCode?.trim()
/**
 * A target without a code of its own accepts any input.
 */
const knowsDriver = ({ ConfirmCode }: HandOver['action'], target: CoLoadTarget) =>
  !target.ConfirmCode || target.ConfirmCode === ConfirmCode

/**
 * The variants with "mul" check the receiving driver's code, the others ask for a trip code that
 * is not blank.
 */
export const costs: Rules = {
  ...onTheRoad,

  comfirmcoload: offer(false),
  comfirmcoloadmul: offer(false),
  comfirmcoloadbydelivery: offer(true),
  comfirmcoloadbydeliverymul: offer(true),
  sendgroupcoload: handOver(false, knowsTrip),
  sendgroupcoloadmul: handOver(false, knowsDriver),
  sendgroupcoloadbydelivery: handOver(true, knowsTrip),
  sendgroupcoloadbydeliverymul: handOver(true, knowsDriver),
}
