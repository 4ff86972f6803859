import { inject, ref } from 'vue'
import { layerKey, tapButton } from './layers'

/**
 * For buttons in the body of a popup. While one of them works the popup's own buttons wait, and whoever closes the popup
 * ends the flow; `busy` tells which one it is.
 */
export function usePopupWork() {
  const layer = inject(layerKey)!
  const busy = ref<string>()
  async function work(name: string, run: () => unknown) {
    if (layer.busy) return
    busy.value = name
    await tapButton(layer, { text: name, onTap: async () => (await run(), false) }).finally(
      () => (busy.value = undefined),
    )
  }
  return { busy, work }
}
