/** Takes case and accents away. "đ" stays: it is a letter of its own. */
const plain = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')

/** Takes case and accents away, and turns "đ" into "d", as people type it in a hurry. */
export const fold = (text: string) => plain(text).replace(/đ/g, 'd')

/** Whether a name contains the typed text. Case is ignored, and accents too if `folded`. */
export function matches(name: string | null | undefined, text: string, folded = true): boolean {
  const written = folded ? plain : (value: string) => value.toLowerCase()
  return written(name ?? '').includes(written(text))
}
