import { isSessionOver } from '../api/reply-from'
import { top } from '../navigation'
import { keepScreen } from '../unsent'
import { onSession } from './session-events'

const waiting: (() => void)[] = []
onSession('started', () => waiting.splice(0).forEach(goOn => goOn()))

/**
 * For a flow during which the session may have ended: it waits, and its screen is kept, until somebody signs in. True:
 * the same user is back on that screen. False: somebody else has signed in, or the session has not ended at all.
 */
export async function signedInAgain(): Promise<boolean> {
  if (!isSessionOver()) return false
  const visit = top.value
  const letGo = keepScreen()
  await new Promise<void>(goOn => waiting.push(goOn))
  letGo()
  return top.value === visit
}
