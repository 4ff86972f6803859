/*
 * Turns a stop's status into a word and a colour for display. Cancelled stops are settled first,
 * with fixed words in red; for the others the trip's configured name goes before the usual one.
 */
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { TenantSettings } from '@/services/setting.service'
import { getMobileLocationStatusName } from './rules'
import { isCancelledDelivery, isRedelivery } from './stop-goods'

export interface StopWord {
  text: string
  colour: string
}

const red = '#c8321f'
const colours: Record<number, string> = {
  [stopStatus.planned]: '#1d8a4b',
  [stopStatus.arrived]: '#b35900',
  [stopStatus.loading]: '#b35900',
  [stopStatus.loaded]: '#b35900',
  [stopStatus.left]: '#3b5fd9',
}

/** How a stop stands, in the trip's own words where it has some. `left` is said of a stop that is behind the driver. */
export function stopWord(stop: DITOLocation, trip: DITOMaster, { IsOraxel, IsQuillbert }: TenantSettings, left = leftWord(stop, trip)): StopWord {
  const status = stop.DITOLocationStatusID
  if (status === stopStatus.cancelled) {
    // IsOraxel is looked at first, so RedeliveryStatusID -4 changes the word only for a tenant
    // with IsQuillbert alone.
    const redelivered = IsOraxel ? 'Hủy giao hàng' : IsQuillbert && stop.RedeliveryStatusID === -4 ? 'Giao hàng không thành công' : 'Đã hẹn giao'
    const text = stop.LocationType === stopKind.pickUp ? 'Hủy nhận hàng' : isCancelledDelivery(stop) ? 'Hủy giao hàng' : isRedelivery(stop) ? redelivered : ''
    return { text, colour: red }
  }
  const usual: Record<number, string> = {
    [stopStatus.planned]: 'Chưa đến điểm',
    [stopStatus.arrived]: 'Đã đến điểm',
    [stopStatus.loading]: 'Đã vào điểm',
    [stopStatus.loaded]: 'Đã rời điểm',
    [stopStatus.left]: left,
  }
  // A status that neither the trip nor the table names gives an empty text, and one without a
  // colour gives red.
  return { text: getMobileLocationStatusName(trip.ListMobileLocationActionConfig, status, usual[status] ?? ''), colour: colours[status] ?? red }
}

/**
 * IsMobileLoadingTime outweighs the kind of stop: with it even a delivery reads 'Đi khỏi điểm'.
 */
const leftWord = (stop: DITOLocation, trip: DITOMaster) =>
  trip.IsMobileLoadingTime ? 'Đi khỏi điểm' : stop.LocationType === stopKind.delivery ? 'Đã giao' : 'Đã rời điểm'
