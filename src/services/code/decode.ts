import { prepareZXingModule, readBarcodes, type ReaderOptions } from 'zxing-wasm/reader'
import binary from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { CodeKind } from '@/device/scanner'
import { makeSurface } from '../photo/surface'
import { cropsOf, type Crop } from './crops'

/** A photo is tried as a whole and in many parts. A frame of the live camera is tried once: the next one follows. */
export type Question = { photo: Blob } | { frame: ImageBitmap; kind?: CodeKind }

/** The text, or the step that failed. */
export type Reading =
  | { text: string }
  | { failed: 'library' }
  | { failed: 'file'; reason: string }
  | { failed: 'picture'; reason: string; bytes: number }
  | {
      failed: 'code'
      size: Size
      attempts: number
      first?: { size: Size; light: string }
      error?: { name: string; message: string }
    }

interface Size {
  w: number
  h: number
}

type Formats = NonNullable<ReaderOptions['formats']>
const lines: Formats = ['UPCA', 'UPCE', 'EAN8', 'EAN13', 'Code39', 'Code93', 'Code128']
const formats: Record<CodeKind | 'all', Formats> = {
  lines,
  square: ['QRCode'],
  all: [...lines, 'QRCode', 'ITF', 'Codabar'],
}

/** Crops are enlarged to this width. */
const closeUp = 2400

/** By default the library would fetch its binary from a public host. */
const library = prepareZXingModule({ overrides: { locateFile: () => binary }, fireImmediately: true })

export async function decode(question: Question): Promise<Reading> {
  try {
    await library
  } catch (error) {
    console.error('The decoder of codes did not load:', error)
    return { failed: 'library' }
  }
  return 'photo' in question ? readPhoto(question.photo) : readFrame(question.frame, question.kind)
}

async function readFrame(frame: ImageBitmap, kind?: CodeKind): Promise<Reading> {
  const failed = { failed: 'code', size: sizeOf(frame), attempts: 1 } as const
  try {
    const text = await read(pixels(frame, whole(frame)), kind)
    return text ? { text } : failed
  } catch (failure) {
    const { name, message } = failure as Error
    return { ...failed, error: { name, message } }
  } finally {
    frame.close()
  }
}

async function readPhoto(photo: Blob): Promise<Reading> {
  let file: ArrayBuffer
  let picture: ImageBitmap
  try {
    file = await photo.arrayBuffer()
  } catch (error) {
    return { failed: 'file', reason: String(error) }
  }
  try {
    picture = await createImageBitmap(new Blob([file]), { colorSpaceConversion: 'none' })
  } catch (error) {
    return { failed: 'picture', reason: (error as Error).message, bytes: file.byteLength }
  }

  const views = [undefined, ...cropsOf(picture.width, picture.height)]
  let first: { size: Size; light: string } | undefined
  let error: { name: string; message: string } | undefined
  for (const crop of views) {
    try {
      const view = crop ? pixels(picture, crop, closeUp / crop.width) : pixels(picture, whole(picture))
      const text = await read(view)
      if (text) return { text }
      first ??= { size: sizeOf(view), light: lightOf(view) }
    } catch (failure) {
      // A view may be too large for a phone's memory; the next one is smaller.
      const { name, message } = failure as Error
      error = { name, message }
    }
  }
  return { failed: 'code', size: sizeOf(picture), attempts: views.length, first, error }
}

async function read(image: ImageData, kind: CodeKind | 'all' = 'all'): Promise<string | undefined> {
  const codes = await readBarcodes(image, { formats: formats[kind], maxNumberOfSymbols: 1, textMode: 'Plain' })
  return codes[0]?.text
}

const sizeOf = ({ width: w, height: h }: ImageBitmap | ImageData): Size => ({ w, h })
const whole = ({ width, height }: ImageBitmap): Crop => ({ x: 0, y: 0, width, height })

/** The pixels of a part of the picture. It is enlarged smoothly: square blocks would give the bars false edges. */
function pixels(picture: ImageBitmap, { x, y, width, height }: Crop, scale = 1): ImageData {
  const [wide, high] = [Math.round(width * scale), Math.round(height * scale)]
  const context = makeSurface({ width: wide, height: high }).getContext('2d', {
    willReadFrequently: true,
  }) as OffscreenCanvasRenderingContext2D
  // White below the picture: transparent parts would turn as black as the code.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, wide, high)
  context.drawImage(picture, x, y, width, height, 0, 0, wide, high)
  return context.getImageData(0, 0, wide, high)
}

/**
 * The brightness at five points across the middle, and its range: it shows whether a photo was too dark or too pale.
 */
function lightOf({ data, width, height }: ImageData): string {
  const light = (pixel: number) =>
    Math.round(0.299 * data[4 * pixel] + 0.587 * data[4 * pixel + 1] + 0.114 * data[4 * pixel + 2])
  const middle = [0, 1, 2, 3, 4].map(k => light(Math.floor(height / 2) * width + Math.floor(((width - 1) * k) / 4)))
  let [min, max, sum] = [255, 0, 0]
  for (let pixel = 0; pixel < width * height; pixel++) {
    const value = light(pixel)
    if (value < min) min = value
    if (value > max) max = value
    sum += value
  }
  return `mid=${middle.join(',')} min=${min} max=${max} avg=${Math.round(sum / (width * height))}`
}
