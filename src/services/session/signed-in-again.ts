import { isSessionOver } from '../api/reply-from'
import { top } from '../navigation'
import { keepScreen } from '../unsent'
import { onSession } from './session-events'

const waiting: (() => void)[] = []
onSession('started', () => waiting.splice(0).forEach(goOn => goOn()))

/**
 * For a flow under which the session has ended: it waits behind the sign-in with the screen in sight. True: its user is
 * back there. False: somebody else has come, or the session is still the same.
 */
export async function signedInAgain(): Promise<boolean> {
  if (!isSessionOver()) return false
  const visit = top.value
  const letGo = keepScreen()
  await new Promise<void>(goOn => waiting.push(goOn))
  letGo()
  return top.value === visit
}
