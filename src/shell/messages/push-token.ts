import { log } from '@/app/log'
import { apiService } from '@/services/api/api.service'
import { alreadyTold } from '@/services/dialogs/dialog.service'
import { session } from '@/services/session/session'
import { onSession } from '@/services/session/session-events'
import { mgr } from '@/services/session/sign-in-client'

/**
 * The address under which push messages reach this phone; empty until the phone tells it. It outlasts every session.
 */
export let noti_token = ''

export function keepToken(token: string) {
  // A phone tells its token twice: when asked, and by itself.
  if (token === noti_token) return
  noti_token = token
  log(token)
  if (session.userInfo.Email) intervalSendFCM.startSendFCMToken()
}

/** The token plus the session's key with which this phone is registered, or is being registered. */
let registered = ''
let runs = 0

/** Tells the tenant server to send the signed-in user's messages to this phone. */
async function register(run: number) {
  for (let tries = 0; tries < 10; tries++) {
    const user = mgr.getUser()
    if (!noti_token || !user || run !== runs) return
    registered = noti_token + user.HeaderKey
    try {
      await apiService.call({ url: apiService.url.DOD.App_ConnectFCM, data: { fcm: noti_token } })
      return
    } catch (error) {
      // Somebody else's registration may be under way by now.
      if (run === runs) registered = ''
      if (error === alreadyTold) return
      console.error('The push token was not registered:', error)
    }
    await new Promise(resolve => setTimeout(resolve, 1000))
  }
}

export const intervalSendFCM = {
  /** Called after a sign-in, a change of account and the arrival of a token. It ends a registration under way. */
  startSendFCMToken: () => void register(++runs),
  stopSendFCMToken: () => void runs++,
}

// Each return to the home screen tells 'started' again: one registration is enough.
onSession('started', () => {
  if (registered !== noti_token + mgr.getUser()?.HeaderKey) intervalSendFCM.startSendFCMToken()
})
onSession('ended', () => {
  registered = ''
  intervalSendFCM.stopSendFCMToken()
})
