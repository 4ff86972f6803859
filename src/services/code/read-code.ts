import type { CodeKind } from '@/device/scanner'
import type { Question, Reading } from './decode'

/**
 * Reads codes in a worker, so that the screen stays quick. Close it after use: a large photo makes it hold much memory.
 */
export function openCodeReader() {
  // Older iPhones can't draw in a worker: they read the code on the page itself.
  const worker =
    typeof OffscreenCanvas === 'function'
      ? new Worker(new URL('./decode.worker.ts', import.meta.url), { type: 'module' })
      : undefined
  async function ask(question: Question, handedOver: Transferable[] = []): Promise<Reading> {
    if (!worker) return (await import('./decode')).decode(question)
    return new Promise(resolve => {
      worker.onmessage = ({ data }: MessageEvent<Reading>) => resolve(data)
      worker.onerror = () => resolve({ failed: 'library' })
      worker.postMessage(question, handedOver)
    })
  }
  return {
    photo: (photo: Blob) => ask({ photo }),
    frame: (frame: ImageBitmap, kind?: CodeKind) => ask({ frame, kind }, [frame]),
    close: () => worker?.terminate(),
  }
}

/** The alert for a photo whose code could not be read. */
export interface UnreadPhoto {
  title: string
  message: string
}

/** The code on a still photo, read on the phone itself. Rejects with an `UnreadPhoto`. */
export async function readCode(photo: Blob): Promise<string> {
  const reader = openCodeReader()
  const reading = await reader.photo(photo)
  reader.close()
  if ('text' in reading) return reading.text
  throw Object.assign(new Error(), explain(reading, photo))
}

type Failure = Exclude<Reading, { text: string }>

function explain(reading: Failure, photo: Blob): UnreadPhoto {
  const notice = (message: string) => ({ title: 'Thông báo', message })
  if (reading.failed === 'library') return notice('Thư viện ZXing chưa tải.')
  const name = photo instanceof File ? photo.name.slice(0, 60) : 'not string'
  if (reading.failed === 'file') return notice(`Cannot read file. src=${name}\nerr=${reading.reason}`)
  if (reading.failed === 'picture') return notice(`JPEG decode failed: ${reading.reason}\nbytes=${reading.bytes}`)
  const { size, attempts, first, error } = reading
  const facts = [
    'ZXing=true jpegLib=true',
    `ImgDim=${JSON.stringify(size)}`,
    `Attempts=${attempts}`,
    `1st buf=${JSON.stringify(first?.size ?? null)}`,
    `Lum=${first?.light ?? null}`,
    `Err=${error?.name ?? null}`,
    `Msg=${error?.message ?? null}`,
  ]
  return { title: 'Debug — decode failed', message: facts.join('\n') }
}
