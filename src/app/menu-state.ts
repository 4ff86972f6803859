/*
 * Keeps whether the side menu is open in one reactive object that is shared by every importer, and
 * closes it when the session ends or the user goes back.
 */
import { reactive } from 'vue'
import { closesOnBack } from '@/services/navigation'
import { onSession } from '@/services/session-events'

export const menu = reactive({ open: false })

// The flag lives as long as the module, not as long as a session, so without this an open menu
// could carry over to the next user.
onSession('ended', () => (menu.open = false))

// The handler returns whether there was a menu to close. The flag is read into `open` before it is
// cleared, because reading it afterwards would give false every time.
closesOnBack(() => {
  const { open } = menu
  menu.open = false
  return open
})
