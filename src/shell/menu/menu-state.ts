import { reactive, watch } from 'vue'
import { closesOnBack, guardFirstScreen, top } from '@/services/navigation'
import { onSession } from '@/services/session/session-events'

export const menu = reactive({ open: false })
export const loadMenu = () => import('./SideMenu.vue')

onSession('ended', () => (menu.open = false))
// A message that is followed leads to a screen, not behind the menu.
watch(
  () => top.value?.state,
  () => (menu.open = false),
)

watch(
  () => menu.open,
  open => open && guardFirstScreen(),
)
closesOnBack(() => {
  const { open } = menu
  menu.open = false
  return open
})
