import { tripStatus, type DITOMaster, type DITOMasterRow } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { act, hasPosition, heldPosition } from '@/trips/actions'
import { ifOffered } from '@/trips/if-offered'
import { loadTrip } from '@/trips/trip-record'
import { askOdometer } from './odometer'
import { takeUpTrip } from './running-trip'
import { chooseStand } from './stands'

const title = 'Thông báo'

/** What led to a start. It decides which note is posted with the start: see `StartRoad.notes`. */
type Cause = 'unchecked' | 'checked' | 'earlierTrip' | 'shortStock' | 'stand' | 'noStand'

/** How a trip is started from one place in the app, such as its card or its detail. */
interface StartRoad {
  /** Conditions for a start. Each guard tells the driver itself. */
  guards: ((trip: DITOMasterRow) => boolean)[]
  /** Has the server check the trip first. Undefined: the trip is not started. */
  check?: (trip: DITOMasterRow) => Promise<Cause | undefined>
  /** With these causes the driver chooses a yard to start from, if the trip asks for one. */
  asksStand: Cause[]
  notes: Partial<Record<Cause, string>>
  /** Further fields of the start. */
  fields: (trip: DITOMasterRow, cause: Cause) => object
  /** A trip that demands a position also needs one when a yard is chosen, and when the odometer reading is posted. */
  needsPosition: boolean
  standMissing: string
  odometerNoted: string
}

export const hasVehicleCode = ({
  VehicleGPSCodeMobile,
  VehicleCode,
}: Pick<DITOMasterRow, 'VehicleGPSCodeMobile' | 'VehicleCode'>) =>
  !!VehicleGPSCodeMobile || dialogService.deny(`Chưa nhập mã GPS Mobile cho xe ${VehicleCode ?? ''}`)
export const noneRuns = ({ HasRunning }: Pick<DITOMasterRow, 'HasRunning'>) =>
  !HasRunning || dialogService.deny('Đã có chuyến đang chạy')

/** Some drivers first put the stops in order, and start the trip from that screen. */
function isInOrder({ ID, IsMobileTruckAllowDriverSortLocation_StartTrip: sorts }: DITOMasterRow): boolean {
  if (sorts) goState('distribution_reorder_location', { masterID: ID, isFromAcceptView: true })
  return !sorts
}

const startsBeforeEarlier = (earlier: string, end: string) =>
  dialogService.confirm({
    title,
    message: markup(`Có chuyến ${earlier} sớm hơn, bạn vẫn muốn bắt đầu chuyến này${end}`),
  })

async function checkFromDetail(trip: DITOMasterRow): Promise<Cause | undefined> {
  const reply = await act(trip, 'startcheck', {}, { refusal: 'caller', reads: true })
  if (!reply) return
  const { Error: text = '', ErrorCode } = reply
  if (trip.IsMobileWarningStart && text && ErrorCode !== 'KMStart')
    return (await startsBeforeEarlier(text, ' ?')) ? 'earlierTrip' : undefined
  if (ErrorCode === 'LackOfInventory') {
    const starts = await dialogService.confirm({
      title,
      message: markup(text),
      cancelText: 'Quay lại',
      okText: 'Bắt đầu chuyến',
    })
    return starts ? 'shortStock' : undefined
  }
  // For any other fault the start itself will be refused.
  return trip.IsMobileWarningStart ? 'checked' : 'unchecked'
}

async function checkFromList(trip: DITOMasterRow): Promise<Cause | undefined> {
  if (!trip.IsMobileWarningStart) return 'unchecked'
  const reply = await act(trip, 'startcheck', heldPosition(), { refusal: 'caller', reads: true })
  if (!reply?.Error) return reply && 'checked'
  return (await startsBeforeEarlier(reply.Error, '?')) && hasPosition(trip) ? 'earlierTrip' : undefined
}

const driverFields = ({ DriverTel1, DriverName1, IsMobileTruckAutoStartOnAccept }: DITOMasterRow) => ({
  InputString: DriverTel1,
  InputString1: DriverName1,
  IsAccept: IsMobileTruckAutoStartOnAccept,
})

const fromList = {
  needsPosition: true,
  standMissing: 'Vui lòng chọn bãi xe trước.',
  odometerNoted: 'Thao tác thành công !!!',
  notes: {
    unchecked: 'Bắt đầu chuyến nhanh 2',
    checked: 'Bắt đầu chuyến nhanh 1',
    earlierTrip: 'Bắt đầu chuyến nhanh khi có chuyến sớm hơn',
    stand: 'Bắt đầu chuyến chọn bãi xe',
    noStand: 'Bắt đầu chuyến không chọn bãi xe',
  },
}

const roads = {
  /** The button of the trip's detail. */
  detail: {
    guards: [hasPosition, hasVehicleCode, noneRuns, isInOrder],
    check: checkFromDetail,
    asksStand: ['checked', 'unchecked'],
    fields: (_, cause) => (cause === 'checked' ? { TypeOfStandID: 1 } : {}),
    needsPosition: false,
    standMissing: 'Vui lòng chọn bãi xe trước',
    odometerNoted: 'Đã ghi nhận số KM bắt đầu.',
    notes: {
      unchecked: 'Bắt đầu chuyến 2(view chi tiết)',
      checked: 'Bắt đầu chuyến 1(view chi tiết)',
      earlierTrip: 'Bắt đầu chuyến khi có chuyến sớm hơn (view chi tiết)',
      shortStock: 'Bắt đầu chuyến khi kho thiếu tồn hoặc không có tồn (view chi tiết)',
      stand: 'Bắt đầu chuyến chọn bãi xe (view chi tiết)',
      noStand: 'Bắt đầu chuyến không chọn bãi xe (view chi tiết)',
    },
  },
  /** A new trip that starts with its acceptance, for which the driver has just been asked. */
  accept: {
    ...fromList,
    guards: [hasVehicleCode],
    check: checkFromList,
    asksStand: ['checked', 'unchecked', 'earlierTrip'],
    fields: driverFields,
  },
  /** An accepted trip, from its card: nothing is asked unless the server does. */
  fast: {
    ...fromList,
    guards: [hasPosition, hasVehicleCode],
    asksStand: [],
    fields: (trip, cause) => (cause === 'unchecked' ? {} : driverFields(trip)),
    notes: { ...fromList.notes, unchecked: 'Bắt đầu chuyến nhanh 3' },
  },
} satisfies Record<string, StartRoad>

/** One start under way. */
interface Start {
  trip: DITOMasterRow
  road: StartRoad
  opens: () => void
}

/** Starts an accepted trip and opens it: on the board, unless the caller goes elsewhere. */
export async function startTrip(
  trip: DITOMasterRow,
  name: keyof typeof roads,
  opens = () => goState('distribution_status'),
) {
  const road: StartRoad = roads[name]
  const start = { trip, road, opens }
  if (!road.guards.every(guard => guard(trip))) return
  // The start is posted with the position at which the driver tapped, however long the questions take.
  const here = heldPosition()
  const cause = road.check ? await road.check(trip) : 'unchecked'
  if (!cause) return
  if (trip.IsMobileTruckLocationStart && road.asksStand.includes(cause)) await startFromStand(start)
  else await post(start, actionOf(start, cause, here))
}

const actionOf = ({ trip, road }: Start, cause: Cause, position: object) => ({
  ActionNote: road.notes[cause],
  ...position,
  ...road.fields(trip, cause),
})

async function startFromStand(start: Start) {
  const { trip, road } = start
  if (road.needsPosition && !hasPosition(trip)) return
  const here = heldPosition()
  const none = { text: road.standMissing, closes: true }
  const stand = await chooseStand(trip.VehicleID, { preselect: true, skip: 'Không chọn', agree: 'Chọn bãi', none })
  if (stand === 'skip') await post(start, actionOf(start, 'noStand', here))
  else if (stand) await post(start, { ...actionOf(start, 'stand', here), StandID: stand.LocationID, TypeOfStandID: 1 })
}

/** Asks for the odometer reading, then posts the same start again, with the yard that was chosen before. */
async function startWithOdometer(start: Start, action: object) {
  const { trip, road } = start
  const noted = await askOdometer({
    title: 'Nhập số KM bắt đầu',
    photo: { kind: 'kmStart', TripTypeID: 1, MasterID: trip.ID },
    allowed: () => !road.needsPosition || hasPosition(trip),
    // Posting the same reading twice changes nothing.
    save: KMStart =>
      act(trip, 'inputkmstart', { KMStart, ...(road.needsPosition && heldPosition()) }, { done: road.odometerNoted }),
  })
  if (noted) await post(start, action)
}

/** What the driver is asked for after a refused start, by the refusal's code. */
const remedies: Record<string, (start: Start, action: object) => Promise<void>> = {
  ConstraintStationStart: startFromStand,
  KMStart: startWithOdometer,
}

async function post(start: Start, action: object) {
  const started = await postStart(start.trip, () => action, { remedy: code => remedies[code](start, action) })
  if (started) start.opens()
}

interface StartPost {
  /** Asks the driver for the missing entry, by the refusal's code. */
  remedy: (code: string) => Promise<unknown>
  /** Runs once the server has accepted, even if the driver has opened another screen. */
  accepted?: () => void
}

/**
 * Posts a start. Once it is accepted, the phone runs the trip. True: the caller may open the trip. `actionFor` makes the
 * action from the newest record, or answers false if the driver has to look at that first.
 */
export async function postStart(
  trip: DITOMasterRow,
  actionFor: (now?: DITOMaster) => object | false,
  { remedy, accepted }: StartPost,
): Promise<boolean> {
  const fields = ifOffered(async () => {
    const now = await loadTrip(trip.ID)
    const isOver = now && (now.StatusOfDITOMasterID >= tripStatus.running || now.StatusCanceledID === 1)
    return !isOver && actionFor(now)
  })
  const reply = await act(trip, 'start', fields, {
    once: {},
    codes: Object.keys(remedies),
    refusal: 'question',
    accepted() {
      takeUpTrip(trip)
      accepted?.()
    },
  })
  const code = reply?.ErrorCode ?? ''
  if (!(code in remedies)) return !!reply
  if (!reply!.Error || (await dialogService.confirm({ title, message: markup(reply!.Error) }))) await remedy(code)
  return false
}
