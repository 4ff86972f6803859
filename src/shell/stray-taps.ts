import { onMounted, onUnmounted } from 'vue'
import { loadingService } from '@/services/dialogs/loading.service'

/**
 * Ignores the second of two quick taps if something else lies under the finger by then: a popup, another screen, or the
 * screen below a closed popup. No tap reaches a screen under the overlay, but a key would press the button that was
 * tapped last, so that is ignored, too. Only a search may begin anew.
 */
export function ignoreStrayTaps() {
  let tapped: Element | null = null

  function stop(event: MouseEvent) {
    const place = event.target as Element
    const target = place.closest('button, a, label, [role]')
    const isByKey = event.detail === 0
    const isHeld = isByKey && loadingService.isLoading() && place.closest('main') && !place.closest('[role=search]')
    if (!isHeld && (event.detail < 2 || target === tapped)) return void (tapped = target)
    event.stopPropagation()
    event.preventDefault()
  }
  onMounted(() => document.addEventListener('click', stop, { capture: true }))
  onUnmounted(() => document.removeEventListener('click', stop, { capture: true }))
}
