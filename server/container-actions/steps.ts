import { stopType, type COTOLocation } from '../../src/records/container.ts'
import { makeContainerStop, visitsFor, type ContainerTrip } from '../data/container.ts'
import { placeFields, stands } from '../data/places.ts'
import {
  atStop,
  complete,
  isOpen,
  now,
  refuse,
  stopStatus,
  type Asked,
  type AtStop,
  type Outcome,
  type Rules,
} from './rules.ts'

type Step = AtStop<{
  StandID?: number
  TypeOfStandID?: number
  IsHewDown?: boolean
  IsBreakRomooc?: boolean
  OpsContBreakIds?: number[]
}>

const isTractorStand = ({ TypeOfTOLocationID: type }: COTOLocation) =>
  type === stopType.tractorStand || type === stopType.otherTractorStand

/** A trip ends with its last stop. */
function endAfterLast({ trip }: Pick<Asked, 'trip'>) {
  if (trip.record.ListLocation.every(({ COTOLocationStatusID }) => COTOLocationStatusID === stopStatus.left))
    complete({ trip })
}

/** A step leads a stop from one of the statuses `from` to the status `to`, once, and notes its time in the field `date`. */
const step = (
  from: number[],
  to: number,
  date: 'DateCome' | 'GateIn' | 'LoadingStart' | 'LoadingEnd' | 'DateLeave',
  effect?: (asked: Step) => Outcome,
) =>
  atStop((asked: Step) => {
    const { stop, trip } = asked
    if (trip.state !== 'running') return refuse('Chuyến chưa được bắt đầu.')
    if (!from.includes(stop.COTOLocationStatusID)) return refuse('Điểm đã được thao tác, vui lòng tải lại chuyến.')
    const refused = effect?.(asked)
    if (refused) return refused
    stop[date] = now()
    // The tractor stays in its yard: the arrival there is the last step.
    stop.COTOLocationStatusID = isTractorStand(stop) ? stopStatus.left : to
    endAfterLast(asked)
  })

function arrive({ stop, trip: { record }, action }: Step): Outcome {
  const open = record.ListLocation.find(other => other !== stop && isOpen(other))
  if (open) return refuse(`Vui lòng rời điểm <b>${open.LocationName}</b> trước.`)
  const staysHere = ({ ID }: { ID: number }) =>
    action.IsBreakRomooc || (action.IsHewDown && (action.OpsContBreakIds?.includes(ID) ?? true))
  for (const container of record.ListContainer) container.IsBreakMoocOrHewDown ||= !!staysHere(container)
}

/** A yard that the driver has chosen becomes the last stop. */
function driveToYard({ record }: ContainerTrip, StandID?: number, kind?: number) {
  const yard = stands.find(({ id }) => id === StandID)
  for (const visit of yard ? (visitsFor[kind ?? 0] ?? ['end']) : []) {
    record.ListLocation.push(makeContainerStop(visit, yard!, Math.max(...record.ListLocation.map(({ ID }) => ID)) + 1))
  }
}

/** From the arrival at a container stop to the departure, and the yards where a trip ends. */
export const steps: Rules = {
  locationcome: step([stopStatus.planned], stopStatus.arrived, 'DateCome', arrive),
  locationgatein: step([stopStatus.arrived], stopStatus.arrived, 'GateIn'),
  locationloadingstart: step([stopStatus.arrived], stopStatus.loading, 'LoadingStart'),
  locationloadingend: step([stopStatus.loading], stopStatus.loaded, 'LoadingEnd'),
  locationleave: step(
    [stopStatus.arrived, stopStatus.loading, stopStatus.loaded],
    stopStatus.left,
    'DateLeave',
    ({ trip, action }) => driveToYard(trip, action.StandID, action.TypeOfStandID),
  ),

  checkQRCodeLocation: atStop(({ stop, action }: AtStop<{ InputString?: string }>) =>
    action.InputString === stop.LocationCode ? undefined : refuse('Mã QR không đúng với điểm này.'),
  ),
  locationupdate: atStop(({ stop, action: { Lat, Lng } }: AtStop<{ Lat?: number; Lng?: number }>) => {
    if (!Lat || !Lng) return refuse('Không có tọa độ.')
    Object.assign(stop, { Lat, Lng })
  }),
  changeStand: atStop(({ stop, action }: AtStop<{ StandID?: number }>) => {
    const yard = stands.find(({ id }) => id === action.StandID)
    if (!yard) return refuse('Bãi không còn hoạt động.')
    Object.assign(stop, placeFields(yard))
  }),
  /** Takes a yard off the trip. `StandID` is the number of its stop here, not of the yard. */
  cancelstand: ({ trip, action }: Asked<{ StandID?: number }>) => {
    const { record } = trip
    const stop = record.ListLocation.find(({ ID }) => ID === action.StandID)
    if (!stop || stop.COTOLocationStatusID !== stopStatus.planned) return refuse('Không thể hủy về bãi khi đã vào bãi.')
    record.ListLocation = record.ListLocation.filter(other => other !== stop)
    endAfterLast({ trip })
  },
}
