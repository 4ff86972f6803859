import { inject, ref } from 'vue'
import { layerKey, tapButton } from './layers'

/**
 * For buttons in the body of a popup. While one works the popup's own buttons wait, and closing the popup ends the
 * flow; `busy` names it. After `work` the popup stays open; the result of `answer` closes it, as with its own buttons.
 */
export function usePopupWork() {
  const layer = inject(layerKey)!
  const busy = ref<string>()
  async function answer(name: string, onTap: () => unknown) {
    if (layer.busy) return
    busy.value = name
    await tapButton(layer, { text: name, onTap }).finally(() => (busy.value = undefined))
  }
  const work = (name: string, run: () => unknown) => answer(name, async () => (await run(), false))
  return { busy, work, answer }
}
