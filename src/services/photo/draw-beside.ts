import type { Drawing } from './draw-photo'
import type { Drawn } from './draw-photo.worker'

/** A file that hangs the decoder must not hang the driver. HEIC is decoded by the app itself, which takes its time. */
const patience = { usual: 10_000, heic: 60_000 }

/**
 * Draws a photo beside the screen's own work. Each gets a worker of its own: its end gives back all memory, so that
 * the twentieth photo finds as much as the first.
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
      drawing.heicDecoder ? patience.heic : patience.usual,
    )
    worker.postMessage(drawing)
  })
  clearTimeout(timer!)
  worker.terminate()
  if ('unreadable' in drawn) throw new Error(drawn.unreadable)
  return drawn.jpeg
}
