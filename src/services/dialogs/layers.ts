import { shallowReactive, watch, type Component, type InjectionKey } from 'vue'
import { closesOnBack, guardFirstScreen, top, type Visit } from '../navigation'

/** Markup that a server supplied. Only the component that cleans it shows it; a plain text is never markup. */
interface Markup {
  markup: string
}
export type Text = string | Markup
export const markup = (html: string): Markup => ({ markup: html })
/** A plain text as a part of some markup. */
export const escaped = (plain: string) => new Option(plain).innerHTML

export interface PopupButton {
  text: string
  /** Stands in the place of the text, which a screen reader still reads. */
  icon?: string
  /** Nothing to do for it now. */
  disabled?: () => boolean
  /** The one that carries the user on. */
  main?: boolean
  /** It refuses, deletes or cancels something: it has a colour of its own. */
  takesAway?: boolean
  /** What the tap answers is the popup's result; false, at once or later, keeps the popup open. */
  onTap?: () => unknown
  /** It asks before it closes the popup, and so does the back key. */
  closes?: boolean
}

export interface LayerOptions {
  title?: Text
  /** A component gets one prop, `popupdata`: a reactive record that the opener may go on changing. */
  body?: Component | Text
  popupdata?: object
  /** The tap's answer is the popup's result; false, at once or later, keeps the popup open. */
  buttons?: PopupButton[]
  /** The close mark, also beside buttons that all lead on. */
  closeMark?: boolean
  cssClass?: string
  /** Told each address that the user opens from the markup of title or body. */
  linkOpened?: (address: string) => void
  /** The user can't close it: no close mark, and the back key leaves it open. A function says whether that still holds. */
  fixed?: boolean | (() => boolean)
  /** Lies at the lower edge, in reach of the thumb; a tap beside it closes it. */
  sheet?: boolean
  /** News from outside, or a question of the session: it came over the user's work, belongs to no screen, and stays when that is left. */
  notice?: boolean
  /** Only informs. It may still be read when its screen has been left; the flow that waits for it ends there all the same. */
  informs?: boolean
  /** The screen that this message reports as not loaded. Further failures of the same screen are not told. */
  failed?: Visit
}

export interface Layer {
  /** Closes this layer, wherever it lies. */
  close(result?: unknown): void
  /**
   * Settles with the button's answer; undefined when it was closed from outside. If the user leaves the screen it never
   * settles: the flow ends there.
   */
  closed: Promise<unknown>
}

type LayerKind = 'popup' | 'alert' | 'overlay'

export interface OpenLayer extends LayerOptions {
  key: number
  kind: LayerKind
  openedAt: number
  /** The screen that it belongs to. */
  visit?: Visit
  /** The button that is working. */
  busy?: PopupButton
  /** The user has closed the popup while its button was working: the server's answer has no effect on him. */
  abandoned?: boolean
  close(result?: unknown): void
}

/** All that lies over the screen, the last opened on top. */
export const layers = shallowReactive<OpenLayer[]>([])
let keys = 0

/** Gives the body of a popup the way to close it with an answer. */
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

/** A button that only closes does so at any time. */
export const mayTap = ({ busy }: OpenLayer, button: PopupButton) => !busy || (busy !== button && !button.onTap)

export async function tapButton(layer: OpenLayer, button: PopupButton) {
  if (!mayTap(layer, button)) return
  if (!button.onTap) return leave(layer)
  layer.busy = button
  try {
    const answer = await button.onTap()
    if (answer !== false) layer.close(answer)
  } finally {
    layer.busy = undefined
  }
}

/** As its close or cancel button, which answers nothing. */
export function leave(layer: OpenLayer) {
  layer.abandoned = !!layer.busy
  layer.close()
}

/**
 * The screen or popup that asks the server: when it got its present content, and whether the user has left it since.
 */
export function asker() {
  const visit = top.value
  const popup = layers.findLast(({ busy }) => busy)
  return {
    openedAt: popup?.openedAt ?? visit?.openedAt ?? 0,
    hasLeft: () => top.value !== visit || !!popup?.abandoned,
  }
}

closesOnBack(() => {
  const layer = layers.findLast(({ kind }) => kind !== 'overlay')
  // A screen that only waits can be left.
  if (!layer) return false
  const isFixed = typeof layer.fixed === 'function' ? layer.fixed() : layer.fixed
  const closing = layer.buttons?.find(({ closes }) => closes)
  if (closing && !layer.busy) void tapButton(layer, closing)
  else if (!isFixed) leave(layer)
  return true
})

/** A session's end leaves nothing open. */
export const closeLayers = () => [...layers].forEach(layer => layer.close())
