import { stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { settingService } from '@/services/session/setting.service'
import { act } from '../actions'

const title = 'Thông báo'

interface SkipRules {
  /** Asked once no bag is missing. */
  mayGo?: () => boolean
  /** Also if bags of this stop are still open. */
  ignoresBags?: boolean
}

/** Leaves a stop out that nobody has worked at. Once more changes nothing. Answers whether the server has. */
export async function cancelLocation(
  trip: DITOMaster,
  stop: DITOLocation,
  { mayGo = () => true, ignoresBags }: SkipRules = {},
): Promise<boolean> {
  if (!(ignoresBags || (await bagsScanned(trip, stop))) || !mayGo()) return false
  if (!(await dialogService.confirm({ title, message: 'Xác nhận BỎ QUA điểm này?', takesAway: true }))) return false
  return !!(await act(trip, 'cancelLocation', { ActionNote: 'Bỏ qua điểm (không thao tác)' }, { stop }))
}

/** Takes a stop up again that was left out. Once more changes nothing. Answers whether the server has. */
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
