import { watch } from 'vue'
import { openLayer, layers, type Layer } from './layers'
import { top } from '../navigation'

let started: Layer | undefined
/** The requests for which the visible screen waits. */
let waiting = { works: 0, overlay: undefined as Layer | undefined }

/** The overlay that blocks the screen while it waits for the tenant server. Starts are not counted. */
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

/** A screen that waits can be left, and does not hold up the next one. */
watch(
  top,
  () => {
    waiting.overlay?.close()
    waiting = { works: 0, overlay: undefined }
  },
  { flush: 'sync' },
)

let isUnseen = false
/** Starts work in the background: whatever it waits for at its start goes without the overlay. */
export function unseen<Result>(start: () => Result): Result {
  isUnseen = true
  try {
    return start()
  } finally {
    isUnseen = false
  }
}

/** Keeps the overlay until the work has ended, however it ends, also beside other work. A popup that has its button turn needs none, and can be closed. */
export async function underOverlay<Result>(work: Promise<Result>): Promise<Result> {
  if (isUnseen || layers.some(({ busy }) => busy)) return work
  const here = waiting
  if (here.works++ === 0) here.overlay = openLayer('overlay', {})
  try {
    return await work
  } finally {
    if (--here.works === 0) here.overlay?.close()
  }
}
