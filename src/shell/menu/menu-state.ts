import { reactive, watch } from 'vue'
import { closesOnBack, guardFirstScreen, top } from '@/services/navigation'
import { onSession } from '@/services/session/session-events'

export const menu = reactive({ open: false })
export const loadMenu = () => import('./SideMenu.vue')

onSession('ended', () => (menu.open = false))
// A newly opened screen closes the menu, for example when the user taps a push message. The menu stays open when one
// screen replaces another by itself, as happens after a driver's sign-in: then the position stays the same.
watch(
  () => top.value?.position,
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
