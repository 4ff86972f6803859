import { openLayer, layers, type Layer } from './layers'

let started: Layer | undefined
let working = 0
let worked: Layer | undefined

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

/** Keeps the overlay until the work has ended, however it ends, also beside other work. */
export async function underOverlay<Result>(work: Promise<Result>): Promise<Result> {
  if (working++ === 0) worked = openLayer('overlay', {})
  try {
    return await work
  } finally {
    if (--working === 0) worked?.close()
  }
}
