import { deepColours, vehicleColours } from '@/app/colours'
import { VEHICLE_STATUS, type Dock, type ScheduledTurn } from '@/records/dock'
import { dates } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { CardRow } from '../card-rows'

const { REGISTRY, WAITING_WEIGHT, OPEN, WAITING, GATE_IN, LOADING, LOADING_COMPLETE } = VEHICLE_STATUS

/** The statuses of vehicles that wait to be called in. */
export const waitingStatuses = [
  { ID: REGISTRY, Name: 'Chờ vào cổng', Color: vehicleColours.GpsOff },
  { ID: WAITING_WEIGHT, Name: 'Chờ vào cân', Color: vehicleColours.Tendered },
  { ID: OPEN, Name: 'Chờ vào Dock', Color: vehicleColours.GpsOn },
]
/** The statuses of vehicles that have been called to a dock. */
const dockStatuses = [
  { ID: WAITING, Name: 'Đang gọi', Color: deepColours.grey },
  { ID: GATE_IN, Name: 'Đang vào dock', Color: deepColours.orange },
  { ID: LOADING, Name: 'Đã vào dock', Color: deepColours.red },
  { ID: LOADING_COMPLETE, Name: 'Đã ra dock', Color: deepColours.blue },
]
const statuses = [...waitingStatuses, ...dockStatuses]

/** The text and the colour of the band above a turn. */
export function bandOf({ DockRegisterStatusID }: ScheduledTurn) {
  const { Name = '', Color } = statuses.find(({ ID }) => ID === DockRegisterStatusID) ?? {}
  return { status: Name, colour: Color }
}

/** A weight to show. The server may have a typed text in place of a number, which stays as it is. */
const weight = (value: ScheduledTurn['RegWeight']) => (value && !isNaN(Number(value)) ? grouped(Number(value)) : value)

const plate: CardRow<ScheduledTurn> = { label: 'Số xe', value: turn => turn.RegNo }
const registered: CardRow<ScheduledTurn> = { label: 'Giờ đăng tài', value: turn => dates.toDMYHM(turn.RegisterDate) }
const vehicle: CardRow<ScheduledTurn>[] = [
  plate,
  registered,
  { label: 'STT', value: turn => turn.SortCode },
  { label: 'Loại Dock', value: turn => turn.TypeOfDockName },
  { label: 'Trọng tải xe nhà', value: turn => weight(turn.RegWeight) },
  { label: 'Trọng tải xe ngoài', value: turn => weight(turn.Note1) },
]
const goal: CardRow<ScheduledTurn> = { label: 'NPP/Kho', value: turn => turn.LocationToName }

export const turnRows = {
  /** In the list of all waiting vehicles. */
  waiting: [
    ...vehicle,
    { label: 'Trọng tải chuyến', value: turn => weight(turn.RegWeightKgTrip) },
    { label: 'Điểm giao', value: turn => turn.LocationToProvince },
    goal,
  ],
  /** In the popup that chooses a vehicle for a dock. */
  choice: [...vehicle, { label: 'Trọng tải xe chuyến', value: turn => weight(turn.RegWeightKgTrip) }, goal],
  /** In the list of a dock. */
  dock: [plate, registered],
} satisfies Record<string, CardRow<ScheduledTurn>[]>

/** A single plate as it is, or the number of several. */
function plates(list?: string) {
  const count = list ? list.split(',').length : 0
  return count > 1 ? String(count) : list
}

export const dockRows: CardRow<Dock>[] = [
  { label: 'Loại dock', value: dock => dock.TypeOfDockName },
  { label: 'Xe đang gọi', value: dock => plates(dock.RegNoWaiting), shown: (_, { tenant }) => !tenant.IsIXO },
  { label: 'Xe đang vào dock', value: dock => plates(dock.RegNoGateIn) },
  { label: 'Xe vào dock', value: dock => plates(dock.RegNoLoading) },
  { label: 'Xe ra dock', value: dock => plates(dock.RegNoLoadingComplete) },
]
