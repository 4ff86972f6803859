import { redelivery, stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { TenantSettings } from '@/services/session/setting.service'
import { getMobileLocationStatusName } from '../rules'

/** The vehicle has arrived at the stop, and not left it yet. */
export const isOpen = ({ DITOLocationStatusID: status }: DITOLocation) =>
  status >= stopStatus.arrived && status <= stopStatus.loaded
export const isFinished = ({ DITOLocationStatusID: status }: DITOLocation) =>
  status === stopStatus.left || status === stopStatus.cancelled

/** A delivery that was not made has been either cancelled or put off. */
export const isCancelledDelivery = (stop: DITOLocation) => isUndelivered(stop) && !stop.IsReturn
export const isRedelivery = (stop: DITOLocation) => isUndelivered(stop) && !!stop.IsReturn

const isUndelivered = ({ LocationType, DITOLocationStatusID }: DITOLocation) =>
  LocationType === stopKind.delivery && DITOLocationStatusID === stopStatus.cancelled

export interface StopWord {
  text: string
  colour: string
}

const red = '#c8321f'
/** Colours for how far a stop is, on trips of any kind. */
export const stopColours = { planned: '#187a42', open: '#b35900', left: '#3b5fd9' }
const colours: Record<number, string> = {
  [stopStatus.planned]: stopColours.planned,
  [stopStatus.arrived]: stopColours.open,
  [stopStatus.loading]: stopColours.open,
  [stopStatus.loaded]: stopColours.open,
  [stopStatus.left]: stopColours.left,
}

/**
 * The status of a stop, in the trip's own words where it has some. `left` is the usual word for a stop that has been
 * left.
 */
export function stopWord(
  stop: DITOLocation,
  trip: DITOMaster,
  tenant: TenantSettings,
  left = leftWord(stop, trip),
): StopWord {
  const status = stop.DITOLocationStatusID
  if (status === stopStatus.cancelled) return { text: cancelledWord(stop, tenant), colour: red }
  const usual: Record<number, string> = {
    [stopStatus.planned]: 'Chưa đến điểm',
    [stopStatus.arrived]: 'Đã đến điểm',
    [stopStatus.loading]: 'Đã vào điểm',
    [stopStatus.loaded]: 'Đã rời điểm',
    [stopStatus.left]: left,
  }
  return {
    text: getMobileLocationStatusName(trip.ListMobileLocationActionConfig, status, usual[status] ?? ''),
    colour: colours[status] ?? red,
  }
}

function cancelledWord(stop: DITOLocation, { IsOraxel, IsQuillbert }: TenantSettings): string {
  if (stop.LocationType === stopKind.pickUp) return 'Hủy nhận hàng'
  if (stop.LocationType !== stopKind.delivery) return ''
  if (isCancelledDelivery(stop) || IsOraxel) return 'Hủy giao hàng'
  return IsQuillbert && stop.RedeliveryStatusID === redelivery.failed ? 'Giao hàng không thành công' : 'Đã hẹn giao'
}

const leftWord = (stop: DITOLocation, trip: DITOMaster) =>
  trip.IsMobileLoadingTime ? 'Đi khỏi điểm' : stop.LocationType === stopKind.delivery ? 'Đã giao' : 'Đã rời điểm'
