/** Black or white, whichever reads better on a colour like "#4fd8b0". */
export function inkOn(colour: string): string {
  const [red, green, blue] = (colour.match(/[\da-f]{2}/gi) ?? []).map(part => (parseInt(part, 16) / 255) ** 2.2)
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.179 ? '#000' : '#fff'
}
