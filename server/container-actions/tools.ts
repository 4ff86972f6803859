import type { COTOLocation } from '../../src/records/container.ts'
import { makeContainerStop, visitsFor, type Visit } from '../data/container.ts'
import { stands } from '../data/places.ts'
import {
  atStop,
  complete,
  isOpen,
  refuse,
  stopStatus,
  tripStatus,
  type Asked,
  type AtStop,
  type Outcome,
  type Rules,
} from './rules.ts'
import { changeTrailer } from './start.ts'

/** The yards that can stand between two stops. */
export const listHubs = (used: number[]) =>
  stands
    .filter(({ id }) => !used.includes(id))
    .map(({ id, name, address }) => ({ LocationID: id, LocationName: name, LocationAddress: address, StandTypeID: 1 }))

/** New stops at one yard, behind the one that the action names. */
function addAfter(
  { stop, trip: { record } }: AtStop,
  yardID: number | undefined,
  visits: Visit[0][],
  fields: Partial<COTOLocation>,
): Outcome {
  const yard = stands.find(({ id }) => id === yardID)
  if (!yard) return refuse('Bãi không còn hoạt động.')
  const stops = record.ListLocation
  const last = Math.max(...stops.map(({ ID }) => ID))
  stops.splice(
    stops.indexOf(stop) + 1,
    0,
    ...visits.map((visit, i) => ({ ...makeContainerStop(visit, yard, last + 1 + i), ...fields })),
  )
}

const remove = atStop(({ stop, trip: { record } }) => {
  if (stop.COTOLocationStatusID !== stopStatus.planned || !(stop.AllowRemoveHub || stop.AllowRemoveStand))
    return refuse('Không thể xóa điểm này.')
  record.ListLocation = record.ListLocation.filter(other => other !== stop)
})

type PutDown = Asked<{ ReasonID?: number; OpsContBreakIds?: number[] }>

/** All containers, or those that are named, stay where the driver is. */
function putDown({ trip: { record }, action: { ReasonID, OpsContBreakIds } }: PutDown): Outcome {
  if (!ReasonID) return refuse('Chưa có lý do.')
  if (!record.ListLocation.some(isOpen)) return refuse('Xe chưa đến điểm nào.')
  for (const container of record.ListContainer)
    container.IsBreakMoocOrHewDown ||= OpsContBreakIds?.includes(container.ID) ?? true
}

const changeRunningTrailer = (asked: Asked<{ ID?: number }>): Outcome =>
  changeTrailer(asked) ?? { Success: `Đã đổi sang romooc <b>${asked.trip.record.RomoocRegNo}</b>.` }

/** Changes that the driver makes to the running trip from its board. */
export const tools: Rules = {
  addStand: atStop((asked: AtStop<{ StandID?: number; TypeOfStandID?: number }>) =>
    addAfter(asked, asked.action.StandID, visitsFor[asked.action.TypeOfStandID ?? 0] ?? [], { AllowRemoveStand: true }),
  ),
  removeStand: remove,
  addHub: atStop((asked: AtStop<{ CATLocationID?: number }>) =>
    addAfter(asked, asked.action.CATLocationID, ['hub'], { AllowRemoveHub: true }),
  ),
  removeHub: remove,

  hewdowncontainer: putDown,
  breakmoocnext: putDown,
  /** The driver's part ends here: the dispatcher sees to the rest of the way. */
  breakmoocops: asked => putDown(asked) ?? complete(asked),

  changeMoocBusy: changeRunningTrailer,
  changeMooc2: changeRunningTrailer,
  /** Takes a running trip back: it can start again like any accepted one. */
  allowtostop({ trip }) {
    if (trip.state !== 'running') return refuse('Chuyến không còn chạy.')
    trip.state = 'accepted'
    trip.record.StatusOfCOTOMasterID = tripStatus.planned
    return { IsMobileBackgroundGPS: trip.record.IsMobileBackgroundGPS }
  },
  notedriver: ({ trip: { record }, action: { COTOItem } }: Asked<{ COTOItem?: { Note1?: string } }>) =>
    void (record.Note1 = COTOItem?.Note1),
}
