import { inject, ref } from 'vue'
import { layerKey, tapButton, type PopupButton } from './layers'

/**
 * For buttons in the body of a popup. While one is busy, and named in `busy`, the popup's own buttons and its fields
 * wait, and closing the popup ends the flow. `work` leaves the popup open; `answer` closes it with its result, as the
 * popup's own buttons do.
 */
export function usePopupWork() {
  const layer = inject(layerKey)!
  const busy = ref<string>()
  async function answer(name: string, onTap: () => unknown, how?: Pick<PopupButton, 'typesOn'>) {
    if (layer.busy) return
    busy.value = name
    await tapButton(layer, { text: name, onTap, ...how }).finally(() => (busy.value = undefined))
  }
  const work = (name: string, run: () => unknown, how?: Pick<PopupButton, 'typesOn'>) =>
    answer(
      name,
      async () => {
        await run()
        return false
      },
      how,
    )
  return { busy, work, answer }
}
