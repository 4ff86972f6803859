/** Hands an address to the system: its browser, its phone, its store. */
export function openExternalUrl(address: string) {
  window.open(address, '_blank', 'noopener')
}
