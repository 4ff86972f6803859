import { create } from 'qrcode'
import { outside } from '@/app/addresses'

/** Pixels for each module (the squares of a QR code). */
const scale = 8
/** The blank border, in modules. */
const border = 4

/** The source of an image that shows the text as a QR code. If the phone can't draw it, a web service does. */
export function generateQrCode(text: string): string {
  try {
    return draw(text)
  } catch (error) {
    console.error('Error generating QR code: ', error)
    return `${outside.qrImages}/v1/create-qr-code/?size=200x200&data=${encodeURIComponent(text)}`
  }
}

function draw(text: string): string {
  const { modules } = create(text, { errorCorrectionLevel: 'M' })
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = (modules.size + 2 * border) * scale
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('This web view draws no pictures')
  pen.fillStyle = '#FFFFFF'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.fillStyle = '#000000'
  for (let row = 0; row < modules.size; row++) {
    for (let column = 0; column < modules.size; column++) {
      if (modules.get(row, column)) pen.fillRect((column + border) * scale, (row + border) * scale, scale, scale)
    }
  }
  return canvas.toDataURL('image/png')
}
