import { onScopeDispose, shallowReactive } from 'vue'
import type { DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loginService } from '@/services/session/login.service'
import { getParams, goBack, goState } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { finishTrip, isComplete, loadTrip, takeUpTrip } from '../running-trip'
import { fleetMessageRead, showMustConfirm } from '../trip-notices'
import { askBeside, nothingBeside } from './beside-stop'
import type { StopProfile } from './stop-session'
import { linesAt } from './stop-facts'
import type { AtStop, StopSession, StopVariant } from './stop-session'
import { takeStep } from './take-step'

/** Loads the trip that the screen was opened for, finds the stop in it, and loads both again after each step. */
export function useStopSession(variant: StopVariant, profile: StopProfile) {
  const params = getParams()
  const tripID = Number(params.masterId ?? apiService.getIDDITOMaster())
  const { value: settings, ready } = useSysSetting()
  const tracksPost = !!settingService.data.IsOraxel && !!loginService.userInfo.isMobilePOSTracking
  let loads = 0
  let left = false

  // The trip is there before anything is drawn or done with the session.
  const session = shallowReactive({
    variant, profile, trip: undefined, stop: undefined, lines: [], tenant: settingService.data, tracksPost, leavesByItself: undefined,
    ...nothingBeside(),
    get settings() {
      return settings.value
    },
    reload,
    leave() {
      if (!tracksPost) return goState('distribution_status')
      // Whoever went back while a step was on its way stays there.
      if (!left) goBack()
    },
  }) as unknown as StopSession

  async function reload() {
    if (left) return
    const asked = ++loads
    try {
      // Whatever follows from trip and settings waits for both.
      const [loaded] = await Promise.all([loadTrip(tripID), ready])
      if (asked === loads) await take(loaded)
    } catch (error) {
      if (asked === loads) void dialogService.alertErr(error)
    }
  }
  // Whoever has left the screen hears no more of its trip.
  onScopeDispose(() => {
    left = true
    loads++
  })

  async function take(loaded?: DITOMaster) {
    if (!loaded) return dialogService.tell('Không tìm thấy chuyến!')
    if (!(await fleetMessageRead(loaded))) return
    if (variant !== 'distribution_ran_detail' && isComplete(loaded)) return finishTrip(loaded, session)
    showMustConfirm(loaded)
    // The screen also shows trips that are over, and those that this phone doesn't run.
    if (!isComplete(loaded) && loaded.ID === apiService.getIDDITOMaster()) takeUpTrip(loaded)
    const stop = loaded.ListLocation.find(({ ID }) => ID === Number(params.ID))
    Object.assign(session, { trip: loaded, stop, lines: stop ? linesAt(loaded, stop) : [] })
    if (!stop) return
    askBeside(session as AtStop)
    if (session.leavesByItself === stop.ID) await takeStep(session as AtStop, 'locationleave')
  }

  void reload()
  return session
}
