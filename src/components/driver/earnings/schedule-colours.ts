/** The colours for the codes of a month, in the order in which the codes appear. */
const ListColor = [
  '#0C6F96',
  '#FF6347',
  '#6A5ACD',
  '#228B22',
  '#4B0082',
  '#F08080',
  '#90EE90',
  '#999966',
  '#7FFF00',
  '#B34D4D',
  '#80B300',
  '#809900',
  '#E6B3B3',
  '#6680B3',
  '#66991A',
  '#FF99E6',
  '#CCFF1A',
  '#FF1A66',
  '#E6331A',
  '#33FFCC',
  '#66994D',
  '#B366CC',
  '#4D8000',
  '#B33300',
  '#CC80CC',
  '#66664D',
  '#991AFF',
  '#E666FF',
  '#4DB3FF',
  '#1AB399',
  '#E666B3',
  '#33991A',
  '#CC9999',
  '#B3B31A',
  '#00E680',
  '#4D8066',
  '#809980',
  '#E6FF80',
  '#1AFF33',
  '#999933',
  '#FF3380',
  '#CCCC00',
  '#66E64D',
  '#4D80CC',
  '#9900B3',
  '#E64D66',
  '#4DB380',
  '#FF4D4D',
  '#99E6E6',
  '#6666FF',
]

type Colour = Record<'background' | 'color', string>

/** The colours of the codes. Codes beyond the last colour are all grey. */
export function coloursOf(codes: string[]): Map<string, Colour> {
  return new Map([...new Set(codes)].map((code, i) => [code, withText(ListColor[i] ?? '#52636F')]))
}

/** Adds black or white as the colour of the text, whichever has more contrast. */
function withText(background: string): Colour {
  const [red, green, blue] = [1, 3, 5].map(place => {
    const part = parseInt(background.slice(place, place + 2), 16) / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  const light = 0.2126 * red + 0.7152 * green + 0.0722 * blue
  return { background, color: (light + 0.05) ** 2 > 1.05 * 0.05 ? '#000' : '#fff' }
}
