import type { Drawing } from './draw-photo'
import type { Drawn } from './draw-photo.worker'

/**
 * After so many milliseconds a photo counts as unreadable, since a damaged file can hang the decoder. HEIC takes
 * longer: the app itself decodes it.
 */
const timeLimit = { usual: 10_000, heic: 60_000 }

/**
 * Draws a photo in a worker, so that the screen stays quick. Each photo gets a new worker: its end frees all memory, so
 * that the twentieth photo finds as much as the first.
 */
export async function drawBeside(drawing: Drawing): Promise<Blob | undefined> {
  if (typeof OffscreenCanvas !== 'function') return (await import('./draw-photo')).drawPhoto(drawing)
  const worker = new Worker(new URL('./draw-photo.worker.ts', import.meta.url), { type: 'module' })
  let timer: ReturnType<typeof setTimeout>
  const drawn = await new Promise<Drawn>(resolve => {
    worker.onmessage = ({ data }: MessageEvent<Drawn>) => resolve(data)
    worker.onerror = ({ message }) => resolve({ unreadable: message })
    timer = setTimeout(
      () => resolve({ unreadable: 'The decoder hangs' }),
      drawing.heicDecoder ? timeLimit.heic : timeLimit.usual,
    )
    worker.postMessage(drawing)
  })
  clearTimeout(timer!)
  worker.terminate()
  if ('unreadable' in drawn) throw new Error(drawn.unreadable)
  return drawn.jpeg
}
