import type { DITOLocation, DITOMaster } from '@/records/distribution'
import { cancelLocation, undoCancelLocation } from '@/trips/postal/skip-stop'
import { waitsForTransfer } from './trip-completion'

/** A stop is left out, or taken up again, from the board. */
export async function skipStop(trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>) {
  if (await cancelLocation(trip, stop, () => !waitsForTransfer(trip))) await reload()
}

export async function resumeStop(trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>) {
  if (waitsForTransfer(trip)) return
  const words = { message: 'Xác nhận thao tác lại điểm này?', ActionNote: 'Thao tác lại điểm đã bỏ qua' }
  if (await undoCancelLocation(trip, stop, words)) await reload()
}
