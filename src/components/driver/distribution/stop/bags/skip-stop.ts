import { stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { settingService } from '@/services/session/setting.service'
import { act } from '@/trips/actions'

const title = 'Thông báo'

interface SkipRules {
  /** A question of the screen's own, after the bags have been checked. */
  mayGo?: () => Promise<boolean>
  /** Leaves the stop out even if some of its bags have not been scanned. */
  ignoresBags?: boolean
}

/**
 * Leaves out a stop at which nothing has been done. Posting it twice changes nothing. True: the server has accepted.
 */
export async function cancelLocation(
  trip: DITOMaster,
  stop: DITOLocation,
  { mayGo, ignoresBags }: SkipRules = {},
): Promise<boolean> {
  if (!ignoresBags && !(await bagsScanned(trip, stop))) return false
  if (mayGo && !(await mayGo())) return false
  if (!(await dialogService.confirm({ title, message: 'Xác nhận BỎ QUA điểm này?', takesAway: true }))) return false
  return !!(await act(trip, 'cancelLocation', { ActionNote: 'Bỏ qua điểm (không thao tác)' }, { stop }))
}

/** Takes up a stop again that was left out. Posting it twice changes nothing. True: the server has accepted. */
export const undoCancelLocation = async (
  trip: DITOMaster,
  stop: DITOLocation,
  { message, ActionNote }: { message: string; ActionNote: string },
) =>
  (await dialogService.confirm({ title, message })) &&
  !!(await act(trip, 'undoCancelLocation', { ActionNote }, { stop }))

/** A postal stop is left out only when the server misses none of its bags. */
async function bagsScanned(trip: DITOMaster, stop: DITOLocation): Promise<boolean> {
  const isAsked = stop.LocationType === stopKind.pickUp || trip.IsMobileWarningScanMissingBD10LeaveLocationDelivery
  if (!settingService.data.IsOraxel || !isAsked) return true
  const reply = await act(trip, 'checkScanBD10', {}, { stop })
  return !!reply && (!reply.OutputString1 || dialogService.deny(markup(reply.OutputString1)))
}
