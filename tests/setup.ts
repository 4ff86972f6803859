import { configure } from '@testing-library/dom'
import { afterEach, beforeEach, vi } from 'vitest'
import { closeApp } from './open-app'

// A missing text is reported with the texts that are there, not with the whole page.
configure({
  getElementError: message => Object.assign(new Error(`${message?.split('\n')[0]}\nOn the page: ${document.body.textContent?.replace(/\s+/g, ' ').slice(0, 1500)}`), { name: 'NotOnThePage' }),
})

// What jsdom lacks and the widgets ask for.
window.scrollTo = () => {}
Element.prototype.scrollTo = () => {}
Element.prototype.scrollIntoView = () => {}
globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// The app's log goes to the console, a test's output needs none of it.
beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))
afterEach(closeApp)
