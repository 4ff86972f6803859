import { log } from '@/app/log'
import { positionStore } from '@/device/position-store'
import { savePositions } from './gps-service'
import { succeeded } from '../api/request'

/** How many positions the GPS service takes at once. */
const batch = 500
let flushing: Promise<void> | undefined

/**
 * Sends the positions that were noted in the background. They leave the phone when all have been accepted. A second
 * call while one runs joins it: side by side, both would send the same.
 */
export function flushBackgroundPositions(): Promise<void> {
  flushing ??= flush()
    .catch(error => console.error('The queued positions were not sent:', error))
    .finally(() => (flushing = undefined))
  return flushing
}

async function flush() {
  const store = await positionStore()
  const rows = await store.all()
  if (!rows.length) return
  const batches = Array.from({ length: Math.ceil(rows.length / batch) }, (_, i) => rows.slice(i * batch, (i + 1) * batch))
  const answers = await Promise.all(batches.map(positions => savePositions(positions)))
  if (answers.every(succeeded)) await store.remove(rows.at(-1)!.id)
  else log('gpsDate send error')
}
