/** A number made from a name alone: other records never change it. */
export function numberOf(name: string, from: number, count: number): number {
  let hash = 0x811c9dc5
  for (const letter of name) hash = Math.imul(hash ^ letter.codePointAt(0)!, 0x01000193) >>> 0
  return from + (hash % count)
}

/** The second letter of a trip's code: it tells the trips of different drivers apart. */
export const letterOf = (driverID: number, first: 'I' | 'O') =>
  String.fromCharCode(65 + ((driverID + { I: 11, O: 5 }[first]) % 26))
