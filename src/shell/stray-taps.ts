import { onMounted, onUnmounted } from 'vue'

/**
 * The second of two quick taps was meant for what the first one hit. It answers nothing that has come to lie there since:
 * a popup, another screen, or what a popup had covered.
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
