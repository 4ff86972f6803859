import { isSessionOver } from '../api/reply-from'
import type { Answer } from '../api/request'
import { alreadyTold } from '../dialogs/dialog.service'
import { top } from '../navigation'
import { keepScreen } from '../unsent'
import { onSession } from './session-events'
import { mgr, type AuthData } from './sign-in-client'

const waiting: (() => void)[] = []
onSession('started', () => waiting.splice(0).forEach(goOn => goOn()))
const nextSignIn = () => new Promise<void>(goOn => waiting.push(goOn))
export const forgetWaiting = () => void waiting.splice(0)

/** Whether the user of a session is signed in, with this session or a later one. */
function isIn(auth: AuthData) {
  const now = mgr.getUser(true)
  return now === auth || (!!now?.Email && now.Email === auth.Email && now.Domain === auth.Domain)
}

/**
 * An answer is for the user who has asked. If he has signed out meanwhile, nobody hears of it; with `waits` he does
 * himself, once he has signed in again.
 */
export async function forUser<Got extends Answer>(auth: AuthData, asked: Promise<Got>, waits = false): Promise<Got> {
  const answer = await asked
  while (!isIn(auth)) {
    // With a 401 nothing has been done, and there is nothing to tell. Whoever has no address isn't known again.
    if (!waits || answer.status === 401 || !auth.Email) throw alreadyTold
    await nextSignIn()
  }
  return answer
}

/**
 * For a flow during which the session may have ended: it waits, and its screen is kept, until somebody signs in. True:
 * the same user is back on that screen. False: somebody else has signed in, or the session has not ended at all.
 */
export async function signedInAgain(): Promise<boolean> {
  if (!isSessionOver()) return false
  const visit = top.value
  const letGo = keepScreen()
  await nextSignIn()
  letGo()
  return top.value === visit
}
