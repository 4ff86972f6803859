import { log } from '@/app/log'
import { cookiesService } from '../storage/cookies.service'
import { url } from '@/app/endpoints'
import { closeLayers } from '../dialogs/layers'
import { loginService } from './login.service'
import { clearHistory, goState } from '../navigation'
import { parkWork } from '../parked-work'
import { session } from './session'
import { tellSession } from './session-events'
import { mgr } from './sign-in-client'
import { askTenant } from '../api/tenant-request'

interface Road {
  /** The server is asked to detach the phone from the user. */
  detaches?: true
  /** The phone no longer remembers the account. */
  forget?: true
  /** The filters of the list of vehicles at the gate are deleted. */
  unfilter?: true
  /** The user did not choose the moment: what he was working on is kept until he signs in again. */
  keepsWork?: true
  /** The log entries after success and failure. */
  done?: string
  failed: string
}

/** The ways out of a session. */
const roads = {
  menu: { detaches: true, forget: true, unfilter: true, done: 'Đăng xuất thành công!', failed: 'Đăng xuất thất bại!' },
  password: {
    detaches: true,
    keepsWork: true,
    done: 'Thực hiện đăng xuất sau khi đổi mật khẩu thành công',
    failed: 'Thực hiện đăng xuất thất bại',
  },
  consent: { detaches: true, done: 'Đăng xuất thành công!', failed: 'Đăng xuất thất bại!' },
  expired: { keepsWork: true, forget: true, failed: 'Phiên đăng nhập đã hết hạn, không đăng xuất được!' },
  noRights: { keepsWork: true, failed: 'Phiên đăng nhập đã hết hạn, không đăng xuất được!' },
} satisfies Record<string, Road>

export type SessionEnd = keyof typeof roads

let ending: Promise<void> | undefined

/** Ends the user's session and opens the sign-in. A second call while one runs joins it. */
export function endSession(road: SessionEnd): Promise<void> {
  ending ??= end(roads[road]).finally(() => (ending = undefined))
  return ending
}

async function end(road: Road) {
  // The vehicle of a running trip is kept: its driver may sign in again on the way.
  tellSession('ended')
  session.deliveryTripID = undefined
  const auth = mgr.getUser()
  // Not awaited: nobody is left who could react to the answer.
  if (road.detaches && auth) void askTenant(auth, url.DOD.App_ClearAuthorization)
  try {
    await mgr.signoutRedirect()
  } catch {
    log(road.failed)
    return
  }
  if (road.forget) loginService.removeAccount({ Email: session.email })
  if (road.unfilter) {
    for (const filter of ['TypeOfVendor', 'VehicleStatus', 'Stock'])
      cookiesService.remove('dockVehicleManageComponent', `popupdata${filter}`)
  }
  if (road.done) log(road.done)
  if (road.keepsWork) parkWork()
  closeLayers()
  clearHistory()
  goState('login')
}
