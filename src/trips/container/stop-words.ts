import { stopKind, stopStatus, stopType, type COTOLocation, type COTOMaster } from '@/records/container'
import { dates, type DateValue } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import { when } from '@/services/values'
import { shownTime, stopSteps } from '../cards/times'
import type { CardLine } from '../cards/trip-card'

/** Icons for what is done at a stop, in lists and on boards. */
const icons: Record<number, string> = {
  [stopKind.pickUp]: 'shop-o',
  [stopKind.delivery]: 'location-o',
  [stopKind.trailer]: 'logistics',
  [stopKind.stand]: 'flag-o',
  [stopKind.takeEmpty]: 'upgrade',
  [stopKind.returnEmpty]: 'revoke',
  [stopKind.other]: 'point-gift-o',
}
export const stopIcon = ({ isCheck, IsInspectionStand }: COTOLocation): string =>
  IsInspectionStand ? 'certificate' : (icons[isCheck] ?? 'circle')

/**
 * The time that shows for a stop of a running trip: that of the last step that was taken there, else the planned one.
 */
export const stopDate = (stop: COTOLocation, trip: COTOMaster, { IsWembrix }: TenantSettings) =>
  shownTime([stop, ...when(IsWembrix, 'DateReturnEmpty' as const), ...stopSteps, 'DateComeEstimate'], [trip, 'ETD'])
    .date

/** One tenant does not plan when an empty container is returned. */
export const hidesDate = ({ isCheck }: COTOLocation, { IsWembrix }: TenantSettings) =>
  !!IsWembrix && isCheck === stopKind.returnEmpty

const deadline = (caption: string, date: DateValue, { WarningLevel: level = 0 }: COTOLocation): CardLine[] =>
  when(date, { text: `${caption}: ${dates.toDMYAtHM(date)}`, level })

export const takeBy = (stop: COTOLocation) => deadline('Hạn lấy container', stop.DateDelivery, stop)
export const returnBy = (stop: COTOLocation, date: DateValue) => deadline('Hạn trả rỗng', date, stop)
export const cutOff = (stop: COTOLocation) => deadline('Giờ Cut-off', stop.CutOffTime, stop)

export const isEmptyReturn = ({ TypeOfTOLocationID }: COTOLocation) => TypeOfTOLocationID === stopType.returnEmpty

/** The vehicle has arrived at the stop, and not left it yet. */
export const isOpen = ({ COTOLocationStatusID: status }: COTOLocation) =>
  status > stopStatus.planned && status < stopStatus.left
export const isLeft = ({ COTOLocationStatusID: status }: COTOLocation) => status >= stopStatus.left
