import DOMPurify, { type Config } from 'dompurify'

/**
 * Elements that a text may have. A form, a field, a map or a frame could show a stranger's page in place of the app.
 */
const tags =
  'a abbr address article aside b big blockquote br caption center cite code col colgroup dd del details div dl dt em figcaption figure font footer ' +
  'h1 h2 h3 h4 h5 h6 header hr i img ins kbd li main mark ol p pre q s section small span strike strong sub summary sup table tbody td tfoot th thead tr tt u ul'

/** Neither a name nor a class: it would borrow the place and the looks of the app's own parts. */
const attributes =
  'align alt bgcolor border cellpadding cellspacing color colspan face height href rowspan size src start style title type valign width'

const rules: Config = {
  ALLOWED_TAGS: tags.split(' '),
  ALLOWED_ATTR: attributes.split(' '),
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
  // Other schemes are left to the system, which knows their apps. These would run inside this one, or open its stored
  // files.
  ALLOWED_URI_REGEXP: /^(?!(javascript|data|vbscript|file):)/i,
}

/** Letters, colours, edges and distances; nothing that lays a text over the screen. */
const looks =
  /^(color|background-color|font-(family|size|style|weight)|text-(align|decoration(-\w+)?|transform)|vertical-align|white-space|list-style-type|width|border-(collapse|spacing)|border-\w+-(color|style|width)|(margin|padding)-\w+)$/

DOMPurify.addHook('afterSanitizeAttributes', ({ style }: Element & { style?: CSSStyleDeclaration }) => {
  for (const name of Array.from(style ?? [])) {
    // A negative distance would draw the text over its neighbours.
    if (!looks.test(name) || /-\s*\.?\d/.test(style!.getPropertyValue(name))) style!.removeProperty(name)
  }
})

/** What may be shown of a server's markup: a text, with its looks, links and pictures. */
export const clean = (html: string) => DOMPurify.sanitize(html, rules)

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
