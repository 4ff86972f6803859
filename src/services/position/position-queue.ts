import { log } from '@/app/log'
import { positionStore, type QueuedPosition, type VehiclePosition } from '@/device/position-store'
import { mayPassLater, savePositions } from './gps-service'
import { succeeded } from '../api/request'

/** How many positions the GPS service takes at once. */
const batch = 500
let flushing: Promise<void> | undefined
/** Something waits that the service has not refused. */
let waiting = false
/** A service in trouble gets the queue once a minute, not with every position that it takes. */
const pause = 60_000
let pausedUntil = 0

/** One that could not be sent goes out with the next batch. */
export async function keepPosition(position: VehiclePosition) {
  waiting = true
  try {
    await (await positionStore()).add(position)
  } catch (error) {
    log(`[ERROR] The position is lost: ${(error as Error).message}`)
  }
}

/** The service answers again. */
export const sendWaiting = () => (waiting && performance.now() >= pausedUntil ? flushBackgroundPositions() : undefined)

/**
 * Sends the positions that wait in the phone. A second call while one runs joins it: side by side, both would send
 * the same.
 */
export function flushBackgroundPositions(): Promise<void> {
  flushing ??= flush()
    .catch(error => console.error('The queued positions were not sent:', error))
    .finally(() => (flushing = undefined))
  return flushing
}

async function flush() {
  waiting = false
  pausedUntil = 0
  const store = await positionStore()
  const rows = await store.all()
  const batches = Array.from({ length: Math.ceil(rows.length / batch) }, (_, i) =>
    rows.slice(i * batch, (i + 1) * batch),
  )
  await Promise.all(batches.map(send))

  /** Accepted positions are deleted from the phone at once. The others wait, and do not stop the next batches. */
  async function send(positions: QueuedPosition[]) {
    const answer = await savePositions(positions)
    if (succeeded(answer)) return store.remove(positions[0].id, positions.at(-1)!.id)
    waiting ||= mayPassLater(answer)
    if (answer.status >= 500) pausedUntil = performance.now() + pause
    log('gpsDate send error')
  }
}
