/** The words of a server's markup as a plain text, to show until the component for markup has been loaded. */
export function wordsOf(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  body.querySelectorAll('script, style, template').forEach(element => element.remove())
  body.querySelectorAll('br, p, div, li, tr, h1, h2, h3, h4').forEach(element => element.after('\n'))
  return (body.textContent ?? '').replace(/\s*\n\s*/g, '\n').trim()
}
