import { log } from '@/app/log'
import { positionStore, type QueuedPosition, type VehiclePosition } from '@/device/position-store'
import { mayPassLater, savePositions } from './gps-service'
import { succeeded } from '../api/request'

/** How many positions the GPS service takes at once. */
const batch = 500
let flushing: Promise<void> | undefined
/** Whether positions wait that the service has not refused. */
let isWaiting = false
/** After an error of the service, the queue is sent at most once a minute. */
const pause = 60_000
let pausedUntil = 0

/** Keeps a position that could not be sent: it goes out with the next batch. */
export async function keepPosition(position: VehiclePosition) {
  isWaiting = true
  try {
    await (await positionStore()).add(position)
  } catch (error) {
    log(`[ERROR] The position is lost: ${(error as Error).message}`)
  }
}

/**
 * Call it when the service has taken a position: those that wait are sent now, unless there was an error just before.
 */
export const sendWaiting = () =>
  isWaiting && performance.now() >= pausedUntil ? flushBackgroundPositions() : undefined

/**
 * Sends the positions that wait in the phone. A second call during the first joins it: otherwise both would send the
 * same positions.
 */
export function flushBackgroundPositions(): Promise<void> {
  flushing ??= flush()
    .catch(error => console.error('The queued positions were not sent:', error))
    .finally(() => (flushing = undefined))
  return flushing
}

async function flush() {
  isWaiting = false
  pausedUntil = 0
  const store = await positionStore()
  const rows = await store.all()
  const batches = Array.from({ length: Math.ceil(rows.length / batch) }, (_, i) =>
    rows.slice(i * batch, (i + 1) * batch),
  )
  await Promise.all(batches.map(send))

  /** Sends one batch, and deletes it from the phone once the service has accepted it. */
  async function send(positions: QueuedPosition[]) {
    const answer = await savePositions(positions)
    if (succeeded(answer)) return store.remove(positions[0].id, positions.at(-1)!.id)
    isWaiting ||= mayPassLater(answer)
    if (answer.status >= 500) pausedUntil = performance.now() + pause
    log('gpsDate send error')
  }
}
