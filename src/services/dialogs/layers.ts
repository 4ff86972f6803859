import { shallowReactive, watch, type Component, type InjectionKey } from 'vue'
import { closesOnBack, guardFirstScreen, top, type Visit } from '../navigation'

/** Markup that a server supplied. Only the component that cleans it shows it; a plain text is never markup. */
interface Markup {
  markup: string
}
export type Text = string | Markup
export const markup = (html: string): Markup => ({ markup: html })
/** Escapes a plain text, to put it into markup. */
export const escaped = (plain: string) => new Option(plain).innerHTML

export interface PopupButton {
  text: string
  /** Shows in place of the text, which a screen reader still reads. */
  icon?: string
  /** Whether the button can't be used at the moment. */
  disabled?: () => boolean
  /** The button that leads on: it stands out. */
  main?: boolean
  /** The button refuses, deletes or cancels something: it is red. */
  takesAway?: boolean
  /** Called on a tap. The answer is the popup's result, but false, at once or as a promise, keeps the popup open. */
  onTap?: () => unknown
  /** The back key taps this button, because it asks before it closes the popup. */
  closes?: boolean
  /** The user may go on typing while the button is busy. Otherwise the popup's fields wait with it. */
  typesOn?: boolean
}

export interface LayerOptions {
  title?: Text
  /** A component gets one prop, `popupdata`: a reactive record that the opener may go on changing. */
  body?: Component | Text
  popupdata?: object
  buttons?: PopupButton[]
  /** Shows the close mark although the popup has buttons. */
  closeMark?: boolean
  cssClass?: string
  /** Called with each address that the user opens from the markup of title or body. */
  linkOpened?: (address: string) => void
  /** No close mark, and the back key does not close the popup. A function is asked each time. */
  fixed?: boolean | (() => boolean)
  /** What is asked here completes the entries of the popup below, if that has opened it. */
  completes?: boolean
  /** The popup lies at the lower edge, in reach of the thumb. A tap beside it closes it. */
  sheet?: boolean
  /** A push message, or a question about the session. It belongs to no screen, so it stays when the user leaves one. */
  notice?: boolean
  /** A message to read. It stays when the user leaves its screen, but the flow that waits for it does not go on. */
  informs?: boolean
  /** The screen that this message reports as not loaded. Further failures of the same screen are not told. */
  failed?: Visit
}

export interface Layer {
  /** Closes this layer, wherever it lies. */
  close(result?: unknown): void
  /**
   * Resolves with the button's answer, or undefined if the layer was closed in another way. If the user leaves the
   * screen it never settles: the flow ends there.
   */
  closed: Promise<unknown>
}

type LayerKind = 'popup' | 'alert' | 'overlay'

export interface OpenLayer extends LayerOptions {
  key: number
  kind: LayerKind
  openedAt: number
  /** The screen that opened the layer, and with which it closes. */
  visit?: Visit
  /** The button whose `onTap` is still running. */
  busy?: PopupButton
  /** The user has closed the popup while a button was busy: the server's answer must not lead him anywhere. */
  abandoned?: boolean
  /** Not so for a popup that waits until its user has signed in again. */
  isClosed?: boolean
  close(result?: unknown): void
}

/** All that lies over the screen, the last opened on top. */
export const layers = shallowReactive<OpenLayer[]>([])
let keys = 0

/** Gives the body of a popup its layer, for instance to close it with an answer. */
export const layerKey: InjectionKey<OpenLayer> = Symbol('layer')

export function openLayer(kind: LayerKind, options: LayerOptions): Layer {
  let answer: (result: unknown) => void
  const closed = new Promise<unknown>(resolve => (answer = resolve))
  const layer: OpenLayer = shallowReactive({
    ...options,
    key: ++keys,
    kind,
    openedAt: Date.now(),
    visit: options.notice ? undefined : top.value,
    close(result?: unknown) {
      layer.isClosed = true
      const place = layers.indexOf(layer)
      if (place >= 0) layers.splice(place, 1)
      if (!layer.visit || layer.visit === top.value) answer(result)
    },
  })
  layers.push(layer)
  if (kind !== 'overlay') guardFirstScreen()
  return { close: layer.close, closed }
}

/** Closes popups together with the screen that opened them. */
watch(
  top,
  visit =>
    layers.filter(layer => layer.visit && layer.visit !== visit && !layer.informs).forEach(layer => layer.close()),
  { flush: 'sync' },
)

/** While a button is busy, only those that just close the popup can be tapped. */
export const mayTap = ({ busy }: OpenLayer, button: PopupButton) => !busy || (busy !== button && !button.onTap)

/** Popups that the user has closed while a button was busy, and when the last of them had its answer. */
export const unawaited = { popups: new Set<OpenLayer>(), answeredAt: 0 }

export async function tapButton(layer: OpenLayer, button: PopupButton) {
  if (!mayTap(layer, button)) return
  if (!button.onTap) return leave(layer)
  layer.busy = button
  try {
    const answer = await button.onTap()
    if (answer !== false) layer.close(answer)
  } finally {
    layer.busy = undefined
    if (unawaited.popups.delete(layer)) unawaited.answeredAt = Date.now()
  }
}

/** Closes a layer without an answer, as its close mark does. */
export function leave(layer: OpenLayer) {
  layer.abandoned = !!layer.busy
  if (layer.busy) unawaited.popups.add(layer)
  layer.close()
}

/** The screen that asks the server, the popup whose button does so, and whether the user has left them since. */
export function asker() {
  const visit = top.value
  const popup = layers.findLast(({ busy }) => busy)
  return { visit, popup, hasLeft: () => top.value !== visit || !!popup?.abandoned }
}

closesOnBack(() => {
  const layer = layers.findLast(({ kind }) => kind !== 'overlay')
  // Only the overlay: "back" may leave a screen that waits.
  if (!layer) return false
  const isFixed = typeof layer.fixed === 'function' ? layer.fixed() : layer.fixed
  const closing = layer.buttons?.find(({ closes }) => closes)
  if (closing && !layer.busy) void tapButton(layer, closing)
  else if (!isFixed) leave(layer)
  return true
})

/** Closes everything over the screen, when the session ends. */
export const closeLayers = () => [...layers].forEach(layer => layer.close())
