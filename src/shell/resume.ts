import { onReturn } from '@/device/app-events'
import { isAway } from '@/device/away'
import { apiService } from '@/services/api/api.service'
import { mgr } from '@/services/session/sign-in-client'
import { refreshState } from '@/services/unsent'
import { startConsentGate } from './consent-gates'

export const installResume = () => void onReturn(resume)

/** What may have changed while the user was elsewhere. */
export function resume() {
  // From the camera or another page that the app itself opened: the screen waits for what the user brings.
  if (isAway()) return
  if (!mgr.getUser()) return
  apiService.checkNewNotification()
  startConsentGate()
  if (apiService.isMobileCustomerAction()) void refreshState()
}
