import { reactive } from 'vue'
import { closesOnBack } from '@/services/navigation'

export const menu = reactive({ open: false })

closesOnBack(() => {
  const { open } = menu
  menu.open = false
  return open
})
