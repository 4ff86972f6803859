/** As one types in a hurry: without case and accents, "đ" as "d". */
export const fold = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]+/g, '')
    .replace(/đ/g, 'd')

/** Whether a name contains what was typed; without folding only the case is ignored. */
export function matches(name: string | null | undefined, text: string, folded = true): boolean {
  const plain = folded ? fold : (value: string) => value.toLowerCase()
  return plain(name ?? '').includes(plain(text))
}
