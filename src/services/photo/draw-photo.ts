import { makeSurface, type Surface } from './surface'
import { drawnSize, targetQuality, type PhotoRule } from './photo-rule'

export interface Drawing extends PhotoRule {
  photo: Blob
  /** The address of the HEIC decoder, for a photo that may need it. */
  heicDecoder?: string
}

/** Answers the photo as JPEG, or undefined if it could be read but not drawn. Rejects if the file holds no picture. */
export async function drawPhoto({
  photo,
  quality,
  whole,
  box,
  limit,
  heicDecoder,
}: Drawing): Promise<Blob | undefined> {
  const picture = await decode(photo, heicDecoder)
  const surface = makeSurface(drawnSize(picture, whole ? 100 : quality, box))
  try {
    paint(picture, surface)
    // Frees the memory, which the encoder needs.
    picture.close()
    const jpeg = await encode(surface, quality)
    const lower = targetQuality(jpeg.size, { quality, limit })
    if (lower === quality) return jpeg
    return await encode(box ? surface : paint(surface, makeSurface(drawnSize(surface, lower))), lower)
  } catch (error) {
    console.error('A photo was not drawn:', error)
    return undefined
  } finally {
    surface.width = surface.height = 0
  }
}

/** Tries the system's decoder first. For HEIC that works on iOS, but not in Android's web view. */
async function decode(photo: Blob, heicDecoder?: string): Promise<ImageBitmap> {
  try {
    return await createImageBitmap(photo)
  } catch (error) {
    if (!heicDecoder) throw error
    return decodeHeic(photo, heicDecoder)
  }
}

async function decodeHeic(photo: Blob, decoder: string): Promise<ImageBitmap> {
  const { default: openDecoder } = (await import(
    /* @vite-ignore */ decoder
  )) as typeof import('libheif-js/libheif-wasm/libheif-bundle.mjs')
  const [picture] = new (openDecoder().HeifDecoder)().decode(await photo.arrayBuffer())
  const pixels = new ImageData(picture.get_width(), picture.get_height())
  await new Promise<void>((resolve, reject) =>
    picture.display(pixels, filled => (filled ? resolve() : reject(new Error('The picture is damaged')))),
  )
  return createImageBitmap(pixels)
}

function paint(picture: CanvasImageSource, surface: Surface): Surface {
  const context = surface.getContext('2d') as OffscreenCanvasRenderingContext2D
  context.imageSmoothingQuality = 'high'
  // White below the picture: transparent parts would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, surface.width, surface.height)
  context.drawImage(picture, 0, 0, surface.width, surface.height)
  return surface
}

/** Encodes at 92 % at the most: higher steps make a photo four times as large and no better. */
function encode(surface: Surface, quality: number): Promise<Blob> {
  const how = { type: 'image/jpeg', quality: Math.min(quality / 100, 0.92) }
  if ('convertToBlob' in surface) return surface.convertToBlob(how)
  return new Promise((resolve, reject) =>
    surface.toBlob(jpeg => (jpeg ? resolve(jpeg) : reject(new Error('No bytes'))), how.type, how.quality),
  )
}
