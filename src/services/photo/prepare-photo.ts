import heicDecoder from 'libheif-js/libheif-wasm/libheif-bundle.mjs?url'
import { platform } from '@/device/platform'
import { Failure } from '../api/failure'
import { loading } from '../dialogs/toast'
import { drawBeside } from './draw-beside'
import { isOver, megabyte, targetQuality, type PhotoRule } from './photo-rule'

export { photoRule, type PhotoRule, type PhotoSettings } from './photo-rule'

/** The brands among the files of this make that are HEIC; others are films or AVIF. */
const heicBrands = ['heic', 'heix', 'mif1', 'msf1', 'heis', 'hevc', 'hevx']

export async function isHeic(photo: Blob): Promise<boolean> {
  const start = await photo.slice(4, 12).text()
  return start.startsWith('ftyp') && heicBrands.includes(start.slice(4))
}

async function isJpeg(photo: Blob): Promise<boolean> {
  const [first, second] = new Uint8Array(await photo.slice(0, 2).arrayBuffer())
  return first === 0xff && second === 0xd8
}

/** One at a time: a photo of 12 megapixels takes 100 MB while it is drawn. */
let last: Promise<unknown> = Promise.resolve()

/**
 * The photo as it is uploaded: a JPEG that stands upright for every reader, within the tenant's rule. `place` is its
 * number among several. Rejects with a `Failure` when the file holds no picture that can be read.
 */
export function preparePhoto(photo: Blob, rule: PhotoRule, place?: number): Promise<Blob> {
  const prepared = last.then(() => prepare(photo, rule, place))
  last = prepared.catch(() => {})
  return prepared
}

async function prepare(photo: Blob, rule: PhotoRule, place?: number): Promise<Blob> {
  const [heic, jpeg] = await Promise.all([isHeic(photo), isJpeg(photo)]).catch(() => [false, false])
  // The size of another kind of file says nothing of the JPEG that it becomes, nor does that of a photo to be fitted.
  const measured = jpeg && !rule.box
  const quality = measured ? targetQuality(photo.size, rule) : rule.quality
  // iOS hands over upright photos; elsewhere some readers miss the mark that turns them.
  if (measured && quality === 100 && platform.name() === 'ios') return photo

  if (heic) loading.show({ template: 'Đang chuyển đổi ảnh HEIC sang JPEG...', timehide: 2000 })
  else if (measured && isOver(photo.size, rule))
    loading.show({ template: shrinking(photo.size, rule.limit!, quality, place), timehide: 2000 })

  const drawn = await drawBeside({
    photo,
    quality,
    box: rule.box,
    limit: measured ? undefined : rule.limit,
    heicDecoder: heic ? new URL(heicDecoder, location.href).href : undefined,
  }).catch((error: unknown) => {
    console.log('A photo was not read:', error)
    throw unreadable(heic)
  })
  if (drawn) return drawn
  // A JPEG that can't be reduced here is still readable: better a large photo than none.
  if (jpeg) return photo
  throw unreadable(heic)
}

function shrinking(size: number, limit: number, quality: number, place?: number) {
  const sizes = `${(size / megabyte).toFixed(2)}MB > ${limit.toFixed(2)}MB`
  return place
    ? `Đang nén ảnh ${place} (${sizes}, quality: ${quality})...`
    : `Ảnh lớn (${sizes}), đang nén (quality: ${quality})...`
}

const unreadable = (heic: boolean) =>
  new Failure({
    ErrorMessage: `Không thể chuyển đổi ảnh${heic ? ' HEIC' : ''} sang JPEG. Vui lòng chọn ảnh khác hoặc chụp ảnh mới.`,
  })
