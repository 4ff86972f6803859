/** What label printers understand: pictures of black dots, sent row by row. */

export type Alignment = 0 | 1 | 2

const start = [0x1b, 0x40]
const align = (where: Alignment) => [0x1b, 0x61, where]
/** The paper comes out as far as its edge. */
const feed = [0x1b, 0x64, 4]

/** Rows that go out with one command. Small printers hold no more. */
const BAND = 128

/** `where`: at the left edge of the paper, in its middle or at the right. */
export function inPrinterLanguage(
  { width, height, data }: Pick<ImageData, 'width' | 'height' | 'data'>,
  where: Alignment,
): Uint8Array<ArrayBuffer> {
  const bytesInRow = Math.ceil(width / 8)
  const isBlack = (dot: number) =>
    data[dot * 4 + 3] > 127 && data[dot * 4] + data[dot * 4 + 1] + data[dot * 4 + 2] < 3 * 150
  const bytes = [...start, ...align(where)]
  for (let top = 0; top < height; top += BAND) {
    const rows = Math.min(BAND, height - top)
    bytes.push(0x1d, 0x76, 0x30, 0, bytesInRow & 255, bytesInRow >> 8, rows, 0)
    for (let y = top; y < top + rows; y++) {
      for (let x = 0; x < bytesInRow * 8; x += 8) {
        let byte = 0
        for (let bit = 0; bit < 8; bit++) if (x + bit < width && isBlack(y * width + x + bit)) byte |= 128 >> bit
        bytes.push(byte)
      }
    }
  }
  return new Uint8Array([...bytes, ...feed])
}
