import { away } from './away'
import { platform } from './platform'

const sizes = { 'A6 landscape': '148mm 105mm', 'A5 portrait': '148mm 210mm' }
export type Paper = keyof typeof sizes

/**
 * Prints only this part of the page, with the dialog of the phone or the browser. Settles when the dialog has closed.
 */
export async function printPage(content: HTMLElement, paper?: Paper) {
  const page = document.createElement('div')
  const style = document.createElement('style')
  style.textContent = `@media screen { .printed { display: none } }
    @media print {
      ${paper ? `@page { size: ${sizes[paper]}; margin: 0 }` : ''}
      html, body { height: auto !important; overflow: visible !important; background: none !important }
      body > :not(.printed) { display: none !important }
    }`
  page.className = 'printed'
  page.append(style, content)
  await Promise.all([...page.querySelectorAll('img')].map(picture => picture.decode()))
  document.body.append(page)
  try {
    await (platform.native() ? printOnPhone() : printInDialog())
  } finally {
    page.remove()
  }
}

async function printOnPhone() {
  const { Printer } = await import('@capgo/capacitor-printer')
  await away(() => Printer.printWebView({ name: document.title }))
}

/** Waits for the dialog to close: on a phone, `print()` returns before the dialog has drawn the page. */
function printInDialog() {
  const closed = new Promise(resolve => addEventListener('afterprint', resolve, { once: true }))
  print()
  return closed
}
