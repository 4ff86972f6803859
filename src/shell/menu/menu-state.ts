import { reactive, watch } from 'vue'
import { closesOnBack, top } from '@/services/navigation'
import { onSession } from '@/services/session/session-events'

export const menu = reactive({ open: false })

onSession('ended', () => (menu.open = false))
// A message that is followed leads to a screen, not behind the menu.
watch(
  () => top.value?.state,
  () => (menu.open = false),
)

closesOnBack(() => {
  const { open } = menu
  menu.open = false
  return open
})
