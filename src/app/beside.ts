import { onSession } from '@/services/session-events'
import { installAnalytics } from './analytics'
import { installPhone } from './phone'
import { installPushMessages } from './push-messages'
import { installResume } from './resume'
import { updateDriverSalaryMenuTitle } from './salary-title'
import { installTracking } from './tracking'

/** Starts what runs beside the screens, once the first one shows. Each hangs itself on the session's events. */
export function installCompanions() {
  installPhone()
  installPushMessages()
  installResume()
  installAnalytics()
  installTracking()
  onSession('started', updateDriverSalaryMenuTitle)
}
