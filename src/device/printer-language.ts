/** The commands of label printers. They print pictures made of black dots, sent row by row. */

/** At the left edge of the paper, in its middle, or at the right edge. */
export type Alignment = 0 | 1 | 2

const start = [0x1b, 0x40]
const align = (alignment: Alignment) => [0x1b, 0x61, alignment]
/** Moves the paper on, until the label can be torn off. */
const feed = [0x1b, 0x64, 4]

/** How many rows are sent with one command. Small printers can't hold more. */
const BAND = 128

/** The commands that print a picture. */
export function inPrinterLanguage(
  { width, height, data }: Pick<ImageData, 'width' | 'height' | 'data'>,
  alignment: Alignment,
): Uint8Array<ArrayBuffer> {
  const bytesInRow = Math.ceil(width / 8)
  const isBlack = (dot: number) =>
    data[dot * 4 + 3] > 127 && data[dot * 4] + data[dot * 4 + 1] + data[dot * 4 + 2] < 3 * 150
  const bytes = [...start, ...align(alignment)]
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
