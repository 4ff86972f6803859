/*
 * Draws a goods line as an SVG label and turns the finished picture into pixels. drawLabel works
 * from the top of the paper down: `foot` holds how far the label reaches so far, and the texts,
 * the barcode and the rule push it down, so the order of the calls is the order on the paper. The
 * total height is known last and is then set on both the SVG and its white ground. dotsOf needs
 * nothing but the `src` of such a label.
 */
import { outside } from '@/app/addresses'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { money } from '@/services/numbers'

/** A parcel's label. Each pixel of its picture is one dot of the printer. */
export interface Label {
  ID: number
  /** The picture, as a data address. */
  src: string
  /** The texts on the label. */
  text: string
}

/** The dots of the printer's paper, from edge to edge. */
const WIDTH = 365
const MARGIN = 8
const receipt = 'Tôi xác nhận đã nhận kiện hàng nguyên đai nguyên kiện, không rách vỡ'

const linesOf = (line: DITOGroupProduct) => [
  `Tên: ${line.UserDefine4 ?? ''}`,
  `Giá: ${money((line.Price ?? 0) * (line.Ton ?? 0), 'VNĐ')}`,
  `Tên: ${line.UserDefine33 ?? ''}`,
  `SĐT: ${line.UserDefine2 ?? ''}`,
  `ĐC: ${line.ORDLocationToAddress ?? ''}`,
]

/**
 * The SVG namespace makes these elements shapes when the serialized text is loaded as a picture.
 * The text goes in as textContent, so a name with `<b>` in it is escaped and can't become markup.
 */
const element = (name: string, attributes: object, text = '') => {
  const made = document.createElementNS('http://www.w3.org/2000/svg', name)
  for (const [key, value] of Object.entries(attributes)) made.setAttribute(key, String(value))
  made.textContent = text
  return made
}

const fontOf = (size: number) => `${size}px sans-serif`
const ruler = document.createElement('canvas')

/** Breaks a text where the paper ends, between words where it can. */
function broken(text: string, size: number): string[] {
  const context = ruler.getContext('2d')!
  context.font = fontOf(size)
  const isTooLong = (part: string) => context.measureText(part)?.width > WIDTH - 2 * MARGIN
  const lines: string[] = []
  for (let rest = text.trim(); rest;) {
    let end = rest.length
    // At least one character stays, even if it is too wide, so that the outer loop moves on and
    // ends.
    while (end > 1 && isTooLong(rest.slice(0, end))) end--
    // The search includes the character at `end` itself: a word that just fits before a blank
    // stays whole. Without a blank the word is cut at `end`.
    const blank = end < rest.length ? rest.lastIndexOf(' ', end) : -1
    if (blank > 0) end = blank
    lines.push(rest.slice(0, end))
    rest = rest.slice(end).trim()
  }
  return lines
}

/** The barcode with bars as broad as the paper allows. Undefined: there is no code, or one that bars can't show. */
async function barcode(code = ''): Promise<SVGElement | undefined> {
  const { default: draw } = await import('jsbarcode')
  const bars = element('svg', {})
  let isDrawable = true
  for (const width of [3, 2, 1]) {
    draw(bars, code, { width, height: 50, valid: isValid => (isDrawable = isValid) })
    if (!isDrawable || !code) return undefined
    if (parseFloat(bars.getAttribute('width')!) <= WIDTH) break
  }
  return bars as SVGElement
}

export async function drawLabel(line: DITOGroupProduct): Promise<Label> {
  const label = element('svg', { width: WIDTH })
  let foot = 0
  function write(text: string, size: number, attributes: object = { x: MARGIN }) {
    for (const part of broken(text, size)) {
      // `y` is the baseline of a text, so `foot` moves before the text is placed: a first line of
      // size 18 stands at 23.4.
      foot += size * 1.3
      label.append(element('text', { y: foot, 'font-size': size, 'font-family': 'sans-serif', ...attributes }, part))
    }
  }
  const paper = element('rect', { width: WIDTH, fill: '#fff' })
  label.append(paper)
  write(outside.carrier, 18, { x: WIDTH / 2, 'text-anchor': 'middle', 'font-weight': 'bold' })

  const bars = await barcode(line.DNCode)
  if (bars) {
    const [width, height] = ['width', 'height'].map(side => parseFloat(bars.getAttribute(side)!))
    bars.setAttribute('x', String(Math.round((WIDTH - width) / 2)))
    bars.setAttribute('y', String(Math.round(foot + 4)))
    label.append(bars)
    foot += height + 4
  }
  const head = foot
  const facts = linesOf(line)
  for (const fact of facts) write(fact, 20)
  // Five facts of one line take 5 × 26 = 130 dots and are filled up to 180. From seven lines on
  // (182) the rule moves down with them.
  foot = Math.max(foot, head + 180)
  label.append(element('line', { x2: WIDTH, y1: foot, y2: foot, stroke: '#000', 'stroke-width': 2 }))
  write(receipt, 12)

  const height = Math.ceil(foot + MARGIN)
  label.setAttribute('height', String(height))
  paper.setAttribute('height', String(height))
  // The encoding is needed: a bare `#`, as in `#fff`, would end the data address there.
  const src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(label))}`
  return { ID: line.ID, src, text: [outside.carrier, line.DNCode, ...facts, receipt].join('\n') }
}

/** The label's pixels, for the printer. */
export async function dotsOf({ src }: Label): Promise<ImageData> {
  const picture = Object.assign(new Image(), { src })
  await picture.decode()
  const paper = Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
  const context = paper.getContext('2d')!
  context.drawImage(picture, 0, 0)
  return context.getImageData(0, 0, paper.width, paper.height)
}
