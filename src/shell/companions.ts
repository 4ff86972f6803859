import { screensOf } from '@/services/session/roles'
import { session } from '@/services/session/session'
import { onSession } from '@/services/session/session-events'
import { loadMarkup } from '@/look/TextView.vue'
import { installAnalytics } from './analytics'
import { installPhone } from './phone'
import { installPushMessages } from './messages/push-messages'
import { installResume } from './resume'
import { loadMenu } from './menu/menu-state'
import { loadAhead, screenLoads } from './screens'
import { updateDriverSalaryMenuTitle } from './menu/salary-title'
import { installTracking } from '@/services/position/tracking'
import { installWaitingPhotos } from '@/services/photo/waiting-photos'

/**
 * Starts everything that runs beside the screens, once the first one shows. Each part listens to the session's events.
 */
export function installCompanions() {
  installPhone()
  installPushMessages()
  installResume()
  installAnalytics()
  installTracking()
  installWaitingPhotos()
  onSession('started', updateDriverSalaryMenuTitle)
  // Later than the first list, so as not to delay it. Once loaded, menu and alerts also open without a connection.
  onSession('started', () =>
    setTimeout(
      () => void loadAhead([loadMenu, loadMarkup, ...screenLoads(screensOf(session.userInfo.ListFunction))]),
      2000,
    ),
  )
}
