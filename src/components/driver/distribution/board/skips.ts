/*
 * Offers the board's buttons for skipping a pick-up or delivery and for taking up a skipped one
 * again. `skipTools` picks the button by the stop's status, and the tap runs `skipStop` or
 * `resumeStop`. Both respect a pending transfer and reload the board only after the change went
 * through.
 */
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { when } from '@/services/values'
import type { StopTool } from '@/trips/cards/stop-row'
import { waitsForTransfer } from '@/trips/trip-completion'
import { cancelLocation, undoCancelLocation } from '../stop/bags/skip-stop'

interface Board {
  trip: DITOMaster
  settings: SysSetting
  reload: () => Promise<void>
  /** Stops can be skipped even if bags are still open there. */
  ignoresBags?: boolean
}

/** The buttons on the board that skip a stop, or take up a skipped one again. */
export function skipTools(stop: DITOLocation, board: Board): StopTool[] {
  const { DITOLocationStatusID: status, LocationType: kind } = stop
  if (!board.settings.IsMobileTruckAllowScanBD10 || (kind !== stopKind.pickUp && kind !== stopKind.delivery)) return []
  // A planned or arrived stop can be skipped and a cancelled one resumed. In another status, such
  // as loading, the list is empty.
  return [
    ...when(status === stopStatus.planned || status === stopStatus.arrived, {
      text: 'Bỏ qua',
      icon: 'share-o',
      run: () => skipStop(stop, board),
    }),
    ...when(status === stopStatus.cancelled, {
      text: 'Thao tác lại',
      icon: 'replay',
      run: () => resumeStop(stop, board),
    }),
  ]
}

async function skipStop(stop: DITOLocation, { trip, reload, ignoresBags }: Board) {
  // The transfer check is handed over as a function, so it runs when `cancelLocation` asks for it
  // and not at the tap.
  if (await cancelLocation(trip, stop, { mayGo: async () => !(await waitsForTransfer(trip)), ignoresBags }))
    await reload()
}

async function resumeStop(stop: DITOLocation, { trip, reload }: Board) {
  // Here the check comes before the question, so a driver with a pending transfer isn't asked to
  // confirm in vain.
  if (await waitsForTransfer(trip)) return
  const words = { message: 'Xác nhận thao tác lại điểm này?', ActionNote: 'Thao tác lại điểm đã bỏ qua' }
  if (await undoCancelLocation(trip, stop, words)) await reload()
}
