import { watch } from 'vue'
import { openLayer, layers, type Layer } from './layers'
import { top } from '../navigation'

let started: Layer | undefined
/** How many pieces of work the visible screen waits for, and their common overlay. */
let waiting = { works: 0, overlay: undefined as Layer | undefined }

/** The overlay that blocks the screen while it waits for the server. One `stop` ends any number of starts. */
export const loadingService = {
  start() {
    started ??= openLayer('overlay', {})
  },
  stop() {
    started?.close()
    started = undefined
  },
  isLoading: () => layers.some(layer => layer.kind === 'overlay'),
}

// The user may leave a screen that waits: its overlay must not block the next one.
watch(
  top,
  () => {
    waiting.overlay?.close()
    waiting = { works: 0, overlay: undefined }
  },
  { flush: 'sync' },
)

let isUnseen = false
/** Starts work in the background: requests that `start` makes before its first `await` show no overlay. */
export function unseen<Result>(start: () => Result): Result {
  isUnseen = true
  try {
    return start()
  } finally {
    isUnseen = false
  }
}

/**
 * Shows the overlay until the work has ended, well or badly. Works at the same time share one. While a popup's button
 * is busy there is no overlay: the button itself shows that it works, and the popup can be closed.
 */
export async function underOverlay<Result>(work: Promise<Result>): Promise<Result> {
  if (isUnseen || layers.some(({ busy }) => busy)) return work
  const ofScreen = waiting
  if (ofScreen.works++ === 0) ofScreen.overlay = openLayer('overlay', {})
  try {
    return await work
  } finally {
    if (--ofScreen.works === 0) ofScreen.overlay?.close()
  }
}
