/** Without case and accents; "đ" is a letter of its own. */
const plain = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')

/** As one types in a hurry: "đ" as "d" too. */
export const fold = (text: string) => plain(text).replace(/đ/g, 'd')

/** Whether a name contains the typed text, with or without accents; without folding only the case is ignored. */
export function matches(name: string | null | undefined, text: string, folded = true): boolean {
  const written = folded ? plain : (value: string) => value.toLowerCase()
  return written(name ?? '').includes(written(text))
}
