import { defineAsyncComponent, type Component } from 'vue'
import { ahead } from '@/app/ahead'

/** All screens, by the names of their files. A screen is loaded when it is first opened, or ahead of that. */
const files = import.meta.glob<Component>('../components/**/*.component.vue', { import: 'default' })
const loaders = new Map(
  Object.entries(files).map(([path, load]) => [path.replace(/^.*\/(.+)\.component\.vue$/, '$1'), load]),
)
const loaded = new Map<string, Component>()
/** Stand in for screens that are not loaded yet. */
const standIns = new Map<string, Component>()

/** A tag writes the abbreviation CCDC with hyphens between its letters, a file's name without. */
const nameOf = (tag: string) => tag.replace(/-component$/, '').replace('c-c-d-c', 'ccdc')

async function load(name: string): Promise<Component> {
  const screen = await loaders.get(name)!()
  loaded.set(name, screen)
  return screen
}

/**
 * The screen with this element tag: "distribution-list-data-component" stands in
 * `distribution-list-data.component.vue`.
 */
export function screenOf(tag: string): Component {
  const name = nameOf(tag)
  if (!loaders.has(name)) throw new Error(`No ${name}.component.vue stands in components/`)
  const screen = loaded.get(name) ?? standIns.get(name) ?? defineAsyncComponent(() => load(name))
  standIns.set(name, screen)
  return screen
}

type Load = () => Promise<unknown>

/** The loads of these screens, without those that are loaded already. */
export const screenLoads = (tags: string[]): Load[] =>
  [...new Set(tags.map(nameOf))].filter(name => loaders.has(name) && !loaded.has(name)).map(name => () => load(name))

/** Loads code before it is needed, one file after the other while the phone has nothing else to do. */
export async function loadAhead(loads: Load[]) {
  for (const load of loads) {
    await new Promise<void>(idle =>
      'requestIdleCallback' in window ? requestIdleCallback(() => idle()) : setTimeout(idle, 200),
    )
    await ahead(load()).catch(() => {})
  }
}

/** The name under which a screen logs itself and keeps its values: `distributionListDataComponent`. */
export const registeredName = (tag: string) => tag.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())
