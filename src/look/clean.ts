import DOMPurify from 'dompurify'

/** What may be shown of a server's markup: no scripts, and no links that would run one. */
export const clean = (html: string) => DOMPurify.sanitize(html)

/** Where a link leads; nothing for a stand-in. */
export function addressOf(link: Element): string | undefined {
  const address = link.getAttribute('href')
  return address && address !== '#' ? address : undefined
}

/** The addresses that a reader can open from the markup, in its order. */
export function linksOf(html: string): string[] {
  const page = new DOMParser().parseFromString(clean(html), 'text/html')
  return [...page.querySelectorAll('a')].map(addressOf).filter(address => address !== undefined)
}
