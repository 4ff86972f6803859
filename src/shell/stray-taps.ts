import { onMounted, onUnmounted } from 'vue'

/**
 * Ignores the second of two quick taps if something else lies under the finger by then: a popup, another screen, or the
 * screen below a closed popup.
 */
export function ignoreStrayTaps() {
  let tapped: Element | null = null

  function stop(event: MouseEvent) {
    const target = (event.target as Element).closest('button, a, label, [role]')
    if (event.detail < 2 || target === tapped) return void (tapped = target)
    event.stopPropagation()
    event.preventDefault()
  }
  onMounted(() => document.addEventListener('click', stop, { capture: true }))
  onUnmounted(() => document.removeEventListener('click', stop, { capture: true }))
}
