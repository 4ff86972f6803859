import { onMounted, onUnmounted } from 'vue'
import { layers } from '@/services/dialogs/layers'

/**
 * A tap on a button leaves the field in hand first: its limit runs, and its value is taken over, before the button takes
 * the entries. Not every phone does so by itself. Enter, by which a browser taps the form's submit button, leaves the
 * user in his field: he may type the next message. If he is asked or told something about his entry, the tap is over.
 * A button that only closes a popup gives the entry up.
 */
export function leaveFieldByButtons() {
  function leave(event: MouseEvent) {
    const field = document.activeElement
    const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
    if (!isField || !(event.target as Element).closest('button:not([type=submit], [data-closes])')) return
    const { length } = layers
    field.blur()
    if (layers.length > length) event.stopPropagation()
  }
  onMounted(() => document.addEventListener('click', leave, { capture: true }))
  onUnmounted(() => document.removeEventListener('click', leave, { capture: true }))
}
