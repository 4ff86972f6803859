/*
 * Serves the shifts of rented trucks to two sides, drivers and sales staff. Both get the same
 * three requests from one factory, which is given the shifts a side may see and the steps it may
 * take. Steps change the shared record in place, so one side sees at once what the other did. A
 * shift is begun by the driver, completed after its end was recorded, and then approved by the
 * sales staff; starting actions bypass the steps because no shift exists yet.
 */
import { shiftStatus, type ItemDinner, type ItemRental } from '../../../src/records/rental.ts'
import {
  beginShift,
  odometerRules,
  shiftsOf,
  statusFields,
  userOfTruck,
  type RentalShift,
} from '../../data/rental-shifts.ts'
import type { Answer, Operations, Request } from '../../tenant.ts'
import { isWithin } from '../fleet/fleet-requests.ts'

interface Change {
  ActionType: string
  Item: ItemRental
  /** An arrival at a point of the timeline. */
  LocationID?: number
  KM?: number
  Note?: string
}
/** A step answers the reason if it refuses. */
type Step = (shift: ItemRental, item: ItemRental, change: Change) => string | void
type Asked = Pick<Request, 'tenant' | 'account'>

const now = () => new Date().toISOString()
const isRunning = ({ record }: RentalShift) => record.StatusID === shiftStatus.running

/** A moment is recorded once. */
const record =
  (field: 'ETDRequest' | 'ETARequest' | 'ETA'): Step =>
  shift =>
    shift[field] ? 'Thời gian này đã được ghi nhận.' : void (shift[field] = now())

/** The driver and the sales staff each send the whole record, but only their own fields of it count. */
const ofDriver: Record<string, Step> = {
  // `void` matters in these short steps: whatever a step returns is sent as the error, so the
  // value of the assignment must not get out.
  edit: (shift, { CUSDriverID, DOStart }) => void Object.assign(shift, userOfTruck(CUSDriverID), { DOStart }),
  editNote5: (shift, { Note5 }) => void (shift.Note5 = Note5),
  editETDRequest: record('ETDRequest'),
  editETARequest: record('ETARequest'),
  editETA: record('ETA'),
  // The end of work has to be recorded by editETA first; completing only adds the remaining
  // figures and the new status.
  complete(shift, { DOEnd, ExIsOverNight, KMEnd }) {
    if (!shift.ETA) return 'Chưa ghi nhận giờ kết thúc làm việc.'
    Object.assign(shift, statusFields(shiftStatus.completed), { DOEnd, ExIsOverNight, KMEnd })
  },
}

const ofSale: Record<string, Step> = {
  // ApprovedDate doubles as the mark that the start was confirmed, so a second confirmation is
  // refused and keeps the first note.
  approvedStart(shift, { Note3 }) {
    if (shift.ApprovedDate) return 'Giờ bắt đầu đã được xác nhận.'
    Object.assign(shift, { Note3, ApprovedDate: now(), PHTGroupOfLocationID: 1 })
  },
  confirmLate: (shift, { IsLate }) => void (shift.IsLate = IsLate),
  // Only a completed shift can be approved. The status moves on with it, so approving twice is
  // refused by the same test.
  approved(shift, { Note4 }) {
    if (shift.StatusID !== shiftStatus.completed) return 'Tài xế chưa kết thúc chuyến.'
    Object.assign(shift, statusFields(shiftStatus.approved), { Note4 })
  },
  // The sales staff can correct these two values until the shift is approved, even while it still
  // runs.
  editDO(shift, { DOStart, DOEnd }) {
    if (shift.StatusID === shiftStatus.approved) return 'Chuyến đã được xác nhận, không thể thay đổi.'
    Object.assign(shift, { DOStart, DOEnd })
  },
  // The point's figures come from the change itself, not from the record sent along in Item. The
  // time is the server's.
  come(shift, _, { LocationID, KM, Note }) {
    const point = shift.ListLocation?.find(({ ID }) => ID === LocationID)
    if (!point) return 'Điểm không thuộc chuyến này.'
    Object.assign(point, { KM, Note, DateCome: now() })
  },
}

const ofSite = ({ tenant }: Asked) => tenant.data(shiftsOf)
const ownShifts = ({ tenant, account }: Asked) =>
  tenant.data(shiftsOf).filter(({ driver }) => driver === account.userName)

/** The three requests of a side, over the shifts that it sees. */
function side(seen: (asked: Asked) => RentalShift[], steps: Record<string, Step>): Record<string, Answer> {
  // Item takes the last match in the list. If there is none, it answers ID 0 together with the
  // odometer rules, which is what a driver needs before beginning a shift.
  return {
    /** Without an id the shift that runs. */
    Item: ({ body, ...asked }: Request<{ ID: number | null }>) =>
      seen(asked).findLast(shift => (body.ID ? shift.record.ID === body.ID : isRunning(shift)))?.record ?? {
        ID: 0,
        ...asked.tenant.data(odometerRules),
      },
    // The list is turned round after filtering, on a new array, so the tenant's own order stays as
    // it is. Other code relies on that order when it looks for the last shift.
    List: ({ body, ...asked }: Request<{ filter: { DateFrom: string; DateTo: string } }>) =>
      seen(asked)
        .map(shift => shift.record)
        .filter(({ ETD }) => isWithin(ETD, body.filter))
        .reverse(),
    Action({ body: { action }, ...asked }: Request<{ action: Change }>) {
      // Searched among the shifts this side sees, so a driver who names another driver's shift is
      // told that it does not exist.
      const shift = seen(asked).find(({ record }) => record.ID === action.Item.ID)
      const step = steps[action.ActionType]
      if (!step) return { Error: `Không có thao tác ${action.ActionType}.` }
      if (!shift) return { Error: 'Chuyến không còn tồn tại.' }
      // Error is undefined when the step went through.
      return { ID: shift.record.ID, Error: step(shift.record, action.Item, action) }
    },
  }
}

const driver = side(ownShifts, ofDriver)
const sale = side(ofSite, ofSale)

/** Before there is a shift: whether one can begin, and its beginning. */
function begin({ body: { action }, tenant, account }: Request<{ action: Change }>) {
  const { VehicleID, CustomerID, KMStart, CUSDriverID, DOStart } = action.Item
  const shifts = tenant.data(shiftsOf)
  // Looks at the shifts of all drivers, because a truck can run only one at a time. The driver's
  // own running shift is tested separately below.
  const busy = shifts.find(shift => isRunning(shift) && shift.record.VehicleID === VehicleID)
  if (busy) return { Error: `Xe <b>${busy.record.VehicleCode}</b> đang chạy chuyến ${busy.record.Code}.` }
  if (ownShifts({ tenant, account }).some(isRunning)) return { Error: 'Bạn đang có chuyến chưa kết thúc.' }
  // The reading at which the truck's last shift ended, or 30,000 if it has had no shift or the
  // last one has no final reading.
  const last = shifts.findLast(({ record }) => record.VehicleID === VehicleID)?.record.KMEnd ?? 30_000
  // A check passes the same tests as a real start but stops here with the reading; any other
  // starting action goes on to create the shift.
  if (action.ActionType === 'startCheck') return { DataNumber: last }
  const fields = { VehicleID, CustomerID, KMStart, DOStart, ...userOfTruck(CUSDriverID) }
  return { ID: beginShift(tenant, account, fields).record.ID }
}

const shiftOf = (asked: Asked, id?: number) => ownShifts(asked).find(({ record }) => record.ID === id)?.record

/** The dinner break after the end of work is kept with its shift. */
const dinner: Operations = {
  Mobile_Driver_PlanDinner_Item({ body, ...asked }: Request<{ ID: number }>): ItemDinner {
    const { ID = 0, DateStart = null, DateEnd = null } = shiftOf(asked, body.ID) ?? {}
    // ID stays 0 until the start of dinner is recorded, while DITOMasterID already names the
    // shift. Shift 12 without a start answers 0 and 12; an unknown shift answers 0 for both.
    return { ID: DateStart ? ID : 0, DITOMasterID: ID, DateStart, DateEnd }
  },
  Mobile_Driver_PlanDinner_Action({ body, ...asked }: Request<{ action: { ActionType: string; Item: ItemDinner } }>) {
    const { ActionType, Item } = body.action
    const shift = shiftOf(asked, Item.DITOMasterID)
    // Every action other than saveStartDinner records the end. Each of the two moments can be set
    // once.
    const field = ActionType === 'saveStartDinner' ? 'DateStart' : 'DateEnd'
    if (!shift) return { Error: 'Chuyến không còn tồn tại.' }
    if (shift[field]) return { Error: 'Thời gian này đã được ghi nhận.' }
    shift[field] = now()
    return { ID: shift.ID }
  },
}

/** Shifts of rented trucks, as their drivers and the sales staff see and change them. */
export const shifts: Operations = {
  Mobile_Driver_VehicleRental_Item: driver.Item,
  Mobile_Driver_VehicleRental_List: driver.List,
  // Action names that begin with "start" go to begin; the others need an existing shift and go to
  // the driver's steps.
  Mobile_Driver_VehicleRental_Action: request =>
    (/^start/.test(request.body.action.ActionType) ? begin : driver.Action)(request),
  Mobile_Sale_VehicleRental_Item: sale.Item,
  Mobile_Sale_VehicleRental_List: sale.List,
  Mobile_Sale_VehicleRental_Action: sale.Action,
  ...dinner,
}
