/** The words of a server's markup, as a text: what is read while the component that shows it is still on its way. */
export function wordsOf(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  body.querySelectorAll('script, style, template').forEach(element => element.remove())
  body.querySelectorAll('br, p, div, li, tr, h1, h2, h3, h4').forEach(element => element.after('\n'))
  return (body.textContent ?? '').replace(/\s*\n\s*/g, '\n').trim()
}
