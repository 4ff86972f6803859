import { IMG_RESIZE_HEIGHT, IMG_RESIZE_WIDTH } from '@/app/build'

/** What a tenant asks of a photo before it is uploaded. */
export interface PhotoRule {
  /** 5 to 100. Below 100 the photo also loses pixels, unless it is `whole`. */
  quality: number
  whole?: boolean
  /** Fits the photo into the fixed size. */
  box?: boolean
  /** Megabytes. A larger photo loses quality in proportion. */
  limit?: number
}

/** The fields of the system settings, or of a trip, from which the rule is made. */
export interface PhotoSettings {
  QualityImage?: number
  MaxImageSize?: number
}

/** `usual` is the quality if the settings name none. A `QualityImage` of 1 asks for the fixed size. */
export const photoRule = ({ QualityImage = 0, MaxImageSize = 0 }: PhotoSettings, usual = 100): PhotoRule => ({
  quality: QualityImage >= 5 && QualityImage <= 100 ? QualityImage : usual,
  box: QualityImage === 1,
  limit: MaxImageSize > 0 ? MaxImageSize : undefined,
})

export const megabyte = 1024 * 1024

export const isOver = (size: number, { limit }: PhotoRule) => !!limit && size > limit * megabyte

/** Estimates the quality that brings a file of this size down to about the limit, to spare trials. */
export function targetQuality(size: number, rule: PhotoRule): number {
  if (!isOver(size, rule)) return rule.quality
  const ratio = (rule.limit! * megabyte) / size
  return Math.max(5, Math.min(rule.quality, Math.floor(rule.quality * Math.sqrt(ratio) * 0.9)))
}

/** iOS can't draw a larger picture, and a cheap phone hardly one of this size. */
const mostPixels = 4096 * 4096

interface Size {
  width: number
  height: number
}

/** The size at which a picture is drawn: never larger than it is, never stretched. */
export function drawnSize({ width, height }: Size, quality: number, box = false): Size {
  const [wide, high] = width >= height ? [IMG_RESIZE_WIDTH, IMG_RESIZE_HEIGHT] : [IMG_RESIZE_HEIGHT, IMG_RESIZE_WIDTH]
  const scale = Math.min(
    box ? Math.min(1, wide / width, high / height) : Math.sqrt(quality / 100),
    Math.sqrt(mostPixels / (width * height)),
  )
  return { width: Math.max(1, Math.floor(width * scale)), height: Math.max(1, Math.floor(height * scale)) }
}
