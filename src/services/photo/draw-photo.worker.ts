/*
 * Draws one photo per message and always posts a reply, turning a rejection into text.
 */
import { drawPhoto, type Drawing } from './draw-photo'

export type Drawn = { jpeg: Blob | undefined } | { unreadable: string }

self.onmessage = async ({ data }: MessageEvent<Drawing>) => {
  const drawn: Drawn = await drawPhoto(data).then(
    jpeg => ({ jpeg }),
    (error: unknown) => ({ unreadable: String(error) }),
  )
  self.postMessage(drawn)
}
