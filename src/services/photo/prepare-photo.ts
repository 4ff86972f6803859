import heicDecoder from 'libheif-js/libheif-wasm/libheif-bundle.mjs?url'
import { platform } from '@/device/platform'
import { Failure } from '../api/failure'
import { loading } from '../dialogs/toast'
import { drawBeside } from './draw-beside'
import { isOver, megabyte, targetQuality, type PhotoRule } from './photo-rule'

export { photoRule, type PhotoRule, type PhotoSettings } from './photo-rule'

/** The brands that mark a "ftyp" file as HEIC. Files with other brands are films or AVIF. */
const heicBrands = ['heic', 'heix', 'mif1', 'msf1', 'heis', 'hevc', 'hevx']

export async function isHeic(photo: Blob): Promise<boolean> {
  const start = await photo.slice(4, 12).text()
  return start.startsWith('ftyp') && heicBrands.includes(start.slice(4))
}

async function isJpeg(photo: Blob): Promise<boolean> {
  const [first, second] = new Uint8Array(await photo.slice(0, 2).arrayBuffer())
  return first === 0xff && second === 0xd8
}

/** The last photo in the queue. They are prepared one by one: 12 megapixels take 100 MB while they are drawn. */
let last: Promise<unknown> = Promise.resolve()

/**
 * Makes a photo ready for the upload: a JPEG that every program shows upright, within the tenant's rule. `place` is the
 * photo's number among several. Rejects with a `Failure` if the file holds no picture that can be read.
 */
export function preparePhoto(photo: Blob, rule: PhotoRule, place?: number): Promise<Blob> {
  const prepared = last.then(() => prepare(photo, rule, place))
  last = prepared.catch(() => {})
  return prepared
}

async function prepare(photo: Blob, rule: PhotoRule, place?: number): Promise<Blob> {
  const [heic, jpeg] = await Promise.all([isHeic(photo), isJpeg(photo)]).catch(() => [false, false])
  // The file's size can be held against the limit only if it is a JPEG and need not fit the fixed size.
  const isComparable = jpeg && !rule.box
  const quality = isComparable ? targetQuality(photo.size, rule) : rule.quality
  // Photos from iOS are upright. Others may be turned by a mark in the file, which some programs ignore.
  if (isComparable && quality === 100 && platform.name() === 'ios') return photo

  if (heic) loading.show({ template: 'Đang chuyển đổi ảnh HEIC sang JPEG...', timehide: 2000 })
  else if (isComparable && isOver(photo.size, rule))
    loading.show({ template: shrinking(photo.size, rule.limit!, quality, place), timehide: 2000 })

  const drawn = await drawBeside({
    photo,
    quality,
    whole: rule.whole,
    box: rule.box,
    limit: isComparable ? undefined : rule.limit,
    heicDecoder: heic ? new URL(heicDecoder, location.href).href : undefined,
  }).catch((error: unknown) => {
    console.log('A photo was not read:', error)
    throw unreadable(heic)
  })
  if (drawn) return drawn
  // The phone could not draw it, but others can read the JPEG: better a large photo than none.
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
