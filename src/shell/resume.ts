import { onReturn } from '@/device/app-events'
import { isAway } from '@/device/away'
import { apiService } from '@/services/api/api.service'
import { mgr } from '@/services/session/sign-in-client'
import { refreshState } from '@/services/unsent'
import { startConsentGate } from './consent-gates'

export const installResume = () => void onReturn(resume)

/** Checks for changes after the user has come back to the app. */
export function resume() {
  // The user comes back from the camera or from a page that the app itself opened: the screen waits for his result.
  if (isAway()) return
  if (!mgr.getUser()) return
  apiService.checkNewNotification()
  startConsentGate()
  if (apiService.isMobileCustomerAction()) void refreshState()
}
