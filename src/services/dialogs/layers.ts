import { shallowReactive, type Component, type InjectionKey } from 'vue'
import { closesOnBack } from '../navigation'

/** Markup that a server supplied. Only the component that cleans it shows it; a plain text is never markup. */
export interface Markup {
  markup: string
}
export type Text = string | Markup
export const markup = (html: string): Markup => ({ markup: html })

export interface PopupButton {
  text: string
  /** Stands in the place of the text, which a screen reader still reads. */
  icon?: string
  /** Nothing to do for it now. */
  disabled?: () => boolean
  /** The one that carries the user on. */
  main?: boolean
  /** What the tap answers is the popup's result; false, at once or later, keeps the popup open. */
  onTap?: () => unknown
}

export interface LayerOptions {
  title?: Text
  /** A component gets one prop, `popupdata`: a reactive record that the opener may go on changing. */
  body?: Component | Text
  popupdata?: object
  /** Without any, the popup gets a close mark. */
  buttons?: PopupButton[]
  /** The close mark, also beside buttons that all lead on. */
  closeMark?: boolean
  cssClass?: string
  /** Told each address that the user opens from the markup of title or body. */
  linkOpened?: (address: string) => void
  /** The user can't close it: no close mark, and the back key leaves it open. */
  fixed?: boolean
  /** Lies at the lower edge, in reach of the thumb; a tap beside it closes it. */
  sheet?: boolean
  /** News from outside that came over the user's work, and is no part of it. */
  notice?: boolean
}

export interface Layer {
  /** Closes this layer, wherever it lies. */
  close(result?: unknown): void
  /** Settles with what a button answered; undefined when it was closed from outside. */
  closed: Promise<unknown>
}

type LayerKind = 'popup' | 'alert' | 'overlay'

export interface OpenLayer extends LayerOptions {
  key: number
  kind: LayerKind
  /** The button whose work is under way. */
  busy?: PopupButton
  close(result?: unknown): void
}

/** All that lies over the screen, the last opened on top. */
export const layers = shallowReactive<OpenLayer[]>([])
let keys = 0

/** Gives the body of a popup the way to close it with an answer. */
export const layerKey: InjectionKey<OpenLayer> = Symbol('layer')

export function openLayer(kind: LayerKind, options: LayerOptions): Layer {
  let settle: (result: unknown) => void
  const closed = new Promise<unknown>(resolve => (settle = resolve))
  const layer: OpenLayer = shallowReactive({
    ...options,
    key: ++keys,
    kind,
    close(result?: unknown) {
      const place = layers.indexOf(layer)
      if (place >= 0) layers.splice(place, 1)
      settle(result)
    },
  })
  layers.push(layer)
  return { close: layer.close, closed }
}

export async function tapButton(layer: OpenLayer, button: PopupButton) {
  if (layer.busy) return
  layer.busy = button
  try {
    const answer = await button.onTap?.()
    if (answer !== false) layer.close(answer)
  } finally {
    layer.busy = undefined
  }
}

closesOnBack(() => {
  const layer = layers.findLast(({ kind }) => kind !== 'overlay')
  // A screen that only waits can be left.
  if (!layer) return false
  // As its close or cancel button, which answers nothing.
  if (!layer.fixed && !layer.busy && layer === layers.at(-1)) layer.close()
  return true
})

/** A session's end leaves nothing open. */
export const closeLayers = () => [...layers].forEach(layer => layer.close())
