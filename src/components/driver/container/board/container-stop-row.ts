import { stopStatus, type COTOLocation, type COTOMaster } from '@/records/container'
import { dates } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import { when } from '@/services/values'
import type { StopRow } from '@/trips/cards/stop-row'
import {
  cutOff,
  hidesDate,
  isEmptyReturn,
  isLeft,
  isOpen,
  returnBy,
  stopDate,
  stopIcon,
  takeBy,
} from '@/trips/container/stop-words'
import { stopColours, type StopWord } from '@/trips/stop/stop-status'

/** A stop in the form in which the board of the running trip shows it. */
export function containerStopRow(stop: COTOLocation, trip: COTOMaster, tenant: TenantSettings): StopRow {
  const date = stopDate(stop, trip, tenant)
  return {
    mark: isLeft(stop) ? 'left' : isOpen(stop) ? 'open' : 'planned',
    icon: stopIcon(stop),
    name: stop.LocationName,
    address: { text: stop.LocationAddress ?? '' },
    status: statusOf(stop, trip),
    lines: [
      ...when(stop.TypeOfTOLocationName, { text: stop.TypeOfTOLocationName! }),
      ...when(date && !hidesDate(stop, tenant), { text: dates.toDMYAtHM(date), isTime: true as const }),
      ...takeBy(stop),
      ...(isEmptyReturn(stop) ? returnBy(stop, stop.CutOffTime) : cutOff(stop)),
    ],
  }
}

function statusOf(stop: COTOLocation, { IsMobileLoadingTime }: COTOMaster): StopWord {
  const words: Record<number, StopWord> = {
    [stopStatus.planned]: { text: 'Đang kế hoạch', colour: stopColours.planned },
    [stopStatus.arrived]: { text: 'Đến điểm', colour: stopColours.open },
    [stopStatus.loading]: { text: 'Vào điểm', colour: stopColours.open },
    [stopStatus.loaded]: { text: 'Ra điểm', colour: stopColours.open },
    [stopStatus.left]: { text: IsMobileLoadingTime ? 'Đi khỏi điểm' : 'Rời điểm', colour: stopColours.left },
  }
  return words[stop.COTOLocationStatusID] ?? { text: '', colour: stopColours.planned }
}

/**
 * Whether the trailer or the containers can be put down at a stop: only on the way, once the truck has left a stop, and
 * while more than one is still to be left.
 */
export function mayPutDown(stop: COTOLocation, { ListLocation: stops }: COTOMaster): boolean {
  const leftCount = stops.filter(isLeft).length
  return isOpen(stop) && leftCount > 0 && leftCount !== stops.length - 1
}
