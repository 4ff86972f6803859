import { onMounted, onUnmounted } from 'vue'

/**
 * The second of two quick taps was meant for the same place as the first. So it does nothing if something else lies
 * there by then: a popup, another screen, or the screen below a closed popup.
 */
export function ignoreStrayTaps() {
  let hit: Element | null = null

  function stop(event: MouseEvent) {
    const target = (event.target as Element).closest('button, a, label, [role]')
    if (event.detail < 2 || target === hit) return void (hit = target)
    event.stopPropagation()
    event.preventDefault()
  }
  onMounted(() => document.addEventListener('click', stop, { capture: true }))
  onUnmounted(() => document.removeEventListener('click', stop, { capture: true }))
}
