import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { generateQrCode } from './qr-image'

/** A canvas whose pen fills squares of one grey in a picture that can be read back. */
function paper() {
  let width = 0
  let grey = 0
  let pixels = new Uint8ClampedArray()
  const canvas = {
    set width(value: number) {
      // Four bytes for each pixel of a square. The height is not consulted, as the drawing code
      // sets both sides alike.
      width = value
      pixels = new Uint8ClampedArray(value * value * 4)
    },
    get width() {
      return width
    },
    height: 0,
    getContext: () => ({
      set fillStyle(colour: string) {
        // The red part is enough for a grey: '#FFFFFF' gives 255, '#000000' gives 0.
        grey = parseInt(colour.slice(1, 3), 16)
      },
      fillRect(left: number, top: number, wide: number, high: number) {
        for (let y = top; y < top + high; y++) pixels.fill(grey, (y * width + left) * 4, (y * width + left + wide) * 4)
      },
    }),
    toDataURL: () => 'data:image/png;base64,',
  }
  vi.spyOn(document, 'createElement').mockReturnValue(canvas as unknown as HTMLElement)
  return () => ({ width, height: width, data: pixels, colorSpace: 'srgb' }) as ImageData
}

test('the drawn image reads back as the text', async () => {
  prepareZXingModule({
    overrides: {
      wasmBinary: new Uint8Array(readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')).buffer,
    },
  })
  const picture = paper()
  const text = 'Chuyến DI2612-001 & trạm #2'
  expect(generateQrCode(text)).toMatch(/^data:image\/png/)
  expect(await readBarcodes(picture(), { formats: ['QRCode'] })).toMatchObject([{ text }])
})

test('what cannot be drawn is fetched, with the whole text', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // 5000 letters are more than a QR code holds, so `create` throws before a canvas is needed.
  // Unescaped, the "&" would end `data` early and the "#2" would become the fragment.
  const text = `${'x'.repeat(5000)}&size=1#2`
  const address = new URL(generateQrCode(text))
  expect([
    address.pathname.endsWith('/v1/create-qr-code/'),
    address.searchParams.get('size'),
    address.searchParams.get('data'),
  ]).toEqual([true, '200x200', text])
})
