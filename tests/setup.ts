import { Blob, File } from 'node:buffer'
import { configure } from '@testing-library/dom'
import { afterAll, afterEach, beforeEach, vi } from 'vitest'
import { cheapStyles } from './cheap-styles'
import { pickPhotos, takePhoto } from './camera'
import { closeApp } from './open-app'
import { waiting } from './photo-store'

// Long limits, for a busy machine. They cost nothing, since a wait ends as soon as its condition holds.
const elementLimit = 15_000
const { waitFor, waitUntil } = vi
vi.waitFor = (work, limit = elementLimit) => waitFor(work, limit)
vi.waitUntil = (work, limit = elementLimit) => waitUntil(work, limit)

// A missing text is reported with the texts that are there, not with the whole page.
configure({
  asyncUtilTimeout: elementLimit,
  getElementError(message) {
    const shown = document.body.textContent?.replace(/\s+/g, ' ').slice(0, 1500)
    return Object.assign(new Error(`${message?.split('\n')[0]}\nOn the page: ${shown}`), { name: 'NotOnThePage' })
  },
})

cheapStyles()

// What the widgets need and jsdom lacks.
window.scrollTo = () => {}
Element.prototype.scrollTo = () => {}
Element.prototype.scrollIntoView = () => {}
globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
}
// Without a layout every element counts as visible.
globalThis.IntersectionObserver ??= class {
  constructor(private readonly report: IntersectionObserverCallback) {}
  observe(target: Element) {
    const seen = { target, isIntersecting: true } as unknown as IntersectionObserverEntry
    queueMicrotask(() => this.report([seen], this as unknown as IntersectionObserver))
  }
  unobserve() {}
  disconnect() {}
} as unknown as typeof IntersectionObserver

// A canvas that takes every stroke and shows none: the map draws its lines there, and charts measure their letters.
HTMLCanvasElement.prototype.getContext = () => new Proxy({}, { get: () => () => ({ width: 0 }) }) as never

// jsdom's own files can be neither read nor sent.
const form = await new Response('', { headers: { 'Content-Type': 'application/x-www-form-urlencoded' } }).formData()
Object.assign(globalThis, { Blob, File, FormData: form.constructor })

// No pictures are drawn here: a photo goes up as it was taken, and HEIC is refused.
vi.mock('@/services/photo/draw-beside', () => ({
  async drawBeside({ photo, heicDecoder }: { photo: Blob; heicDecoder?: string }) {
    if (heicDecoder) throw new Error('No decoder')
    return photo
  },
}))

vi.mock('@/device/camera', () => import('./camera'))
vi.mock('@/device/photo-store', () => import('./photo-store'))
beforeEach(() => {
  for (const camera of [takePhoto, pickPhotos]) camera.mockReset()
  waiting.splice(0)
})

// The app's log would fill the output of the tests.
beforeEach(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))
afterEach(closeApp)
// Widgets measure their height a moment after they are gone. That has to happen before the page is gone too.
afterAll(async () => {
  await new Promise(done => setTimeout(done, 310))
  await vi.dynamicImportSettled()
})
