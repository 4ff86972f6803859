import { session } from '@/services/session/session'
import { onSession } from '@/services/session/session-events'
import { installAnalytics } from './analytics'
import { installPhone } from './phone'
import { installPushMessages } from './messages/push-messages'
import { installResume } from './resume'
import { screensOf } from './roles'
import { loadAhead } from './screens'
import { updateDriverSalaryMenuTitle } from './menu/salary-title'
import { installTracking } from '@/services/position/tracking'
import { installWaitingPhotos } from '@/services/photo/waiting-photos'

/** Starts what runs beside the screens, once the first one shows. Each hangs itself on the session's events. */
export function installCompanions() {
  installPhone()
  installPushMessages()
  installResume()
  installAnalytics()
  installTracking()
  installWaitingPhotos()
  onSession('started', updateDriverSalaryMenuTitle)
  // The first list comes first.
  onSession('started', () => setTimeout(() => void loadAhead(screensOf(session.userInfo.ListFunction)), 2000))
}
