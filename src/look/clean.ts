import DOMPurify, { type Config } from 'dompurify'

/**
 * The elements that a server's markup may have. Not a form, a field, a map or a frame: with these, a stranger's page
 * could pass for a part of the app.
 */
const tags =
  'a abbr address article aside b big blockquote br caption center cite code col colgroup dd del details div dl dt em figcaption figure font footer ' +
  'h1 h2 h3 h4 h5 h6 header hr i img ins kbd li main mark ol p pre q s section small span strike strong sub summary sup table tbody td tfoot th thead tr tt u ul'

/**
 * The attributes that they may have. Not `id`, `name` and `class`: with these, they could pass for parts of the app.
 */
const attributes =
  'align alt bgcolor border cellpadding cellspacing color colspan face height href rowspan size src start style title type valign width'

const rules: Config = {
  ALLOWED_TAGS: tags.split(' '),
  ALLOWED_ATTR: attributes.split(' '),
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
  // These schemes would run a script in the app, or open its stored files. All others are for the system to open.
  ALLOWED_URI_REGEXP: /^(?!(javascript|data|vbscript|file):)/i,
}

/**
 * The styles that they may have: type, colours, borders and distances, but nothing that lays a text over the screen.
 */
const allowedStyles =
  /^(color|background-color|font-(family|size|style|weight)|text-(align|decoration(-\w+)?|transform)|vertical-align|white-space|list-style-type|width|border-(collapse|spacing)|border-\w+-(color|style|width)|(margin|padding)-\w+)$/

DOMPurify.addHook('afterSanitizeAttributes', ({ style }: Element & { style?: CSSStyleDeclaration }) => {
  for (const name of Array.from(style ?? [])) {
    // A negative distance would draw the text over its neighbours.
    if (!allowedStyles.test(name) || /-\s*\.?\d/.test(style!.getPropertyValue(name))) style!.removeProperty(name)
  }
})

/** Takes everything out of a server's markup but texts with their looks, links and pictures. */
export const clean = (html: string) => DOMPurify.sanitize(html, rules)

/** The address of a link. Undefined for "#", which leads nowhere. */
export function addressOf(link: Element): string | undefined {
  const address = link.getAttribute('href')
  return address && address !== '#' ? address : undefined
}

/** The addresses of all links in the markup, in their order. */
export function linksOf(html: string): string[] {
  const page = new DOMParser().parseFromString(clean(html), 'text/html')
  return [...page.querySelectorAll('a')].map(addressOf).filter(address => address !== undefined)
}
