import { defineAsyncComponent, type Component } from 'vue'
import ComingScreen from './ComingScreen.vue'

/** Every screen registers itself by its file; it is loaded when it is first opened. */
const files = import.meta.glob<Component>('../components/**/*.component.vue', { import: 'default' })
const byTag = new Map(Object.entries(files).map(([path, load]) => [path.replace(/^.*\/(.+)\.component\.vue$/, '$1'), load]))
const screens = new Map<string, Component>()

/** The screen with this element tag: "distribution-list-data-component" stands in `distribution-list-data.component.vue`. */
export function screenOf(tag: string): Component {
  // A tag parts the letters of an abbreviation, a file's name keeps them together.
  const load = byTag.get(tag.replace(/-component$/, '').replace('c-c-d-c', 'ccdc'))
  if (!load) return ComingScreen
  const screen = screens.get(tag) ?? defineAsyncComponent(load)
  screens.set(tag, screen)
  return screen
}

/** The name under which a screen logs itself and keeps its values: `distributionListDataComponent`. */
export const registeredName = (tag: string) => tag.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())
