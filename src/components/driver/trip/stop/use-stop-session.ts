import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { whileLoading } from '@/services/api/read'
import { canGoBack, getParams, goBack, replaceParams, top, useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { isCovered, useRenewal } from '@/services/unsent'
import { useLeadOn } from '../lead-on'
import { fleetMessageRead } from '../trip-notices'
import { asLoaded, keeper } from '../use-running-trip'
import type { AtStop, StopKind, StopProfile, StopSession } from './stop-session'
import { takeStep } from './take-step'

/**
 * Loads the trip and finds the stop in it, again after each step. There is no session before the trip is there; from the
 * board the driver brings it along. A load in the background only changes the shown records.
 */
export function useStopSession<Kind extends StopKind>(variant: Kind['variant'], profile: StopProfile<Kind>) {
  const { [profile.address.trip]: tripID, [profile.address.stop]: stopID } = getParams()
  const visit = useVisit()
  const { value: settings, answered } = useSysSetting()
  const session = shallowRef<StopSession<Kind>>()
  let loads = 0
  /** The driver has opened the screen or taken a step: the next load tells him the office's news. */
  let isExpected = true

  const isInSight = () => top.value === visit
  /** The stop was already over when the driver opened it. */
  let looksBack = false
  const leadOn = useLeadOn()
  /** Leaves a trip or a stop that the office has taken away, and says so. */
  const leaveGone = (template: string) => () => {
    if (canGoBack()) goBack()
    else profile.leave()
    loading.show({ template })
  }
  const actions = {
    isInSight,
    moveTo: (ID: number) => isInSight() && replaceParams({ [profile.address.stop]: ID }),
    leave: () => isInSight() && profile.leave(),
    reload() {
      isExpected = true
      return load().catch(error => void dialogService.alertErr(error))
    },
  }

  const load = useRenewal(async () => {
    const asked = ++loads
    const keep = keeper(profile.board)
    const quiet = !isExpected || (asked === 1 && !!session.value)
    // The page needs both the trip and the settings.
    const [trip] = await Promise.all([
      profile.load(tripID ? Number(tripID) : undefined, { quiet }),
      quiet ? answered : whileLoading(answered),
    ])
    if (asked !== loads || !isInSight()) return
    if (!trip) {
      if (!session.value) return void dialogService.tell('Không tìm thấy chuyến!')
      return void leadOn(leaveGone('Không tìm thấy chuyến!'))
    }
    if (isExpected && !(await fleetMessageRead(trip))) return
    let way = profile.takeUp(trip, { variant, settings: settings.value, ...actions })
    const found = { trip, stop: undefined, ...profile.at(trip, Number(stopID)) }
    const isOver = !!found.stop && !!profile.isBehind?.(found.stop)
    if (!session.value || !isOver) looksBack = isOver
    if (isOver && !looksBack) way ??= actions.leave
    const isGone = session.value?.stop && !found.stop
    if (isGone) way ??= leaveGone('Điểm không còn trong chuyến!')
    if (leadOn(way)) return
    if (!tripID) keep(trip)
    // While a popup is open, a stop that is gone still shows below it.
    if (session.value) Object.assign(session.value, isGone ? { trip } : found)
    else session.value = open({ ...profile.unknown(), ...found })
    const at = session.value as AtStop<Kind>
    const isAwaited = isExpected
    isExpected = false
    if (isAwaited) profile.announce?.(trip)
    if (!found.stop) return
    profile.beside?.(at)
    if (isAwaited && at.leavesByItself === at.stop.ID) await takeStep(at, profile.leaving)
  })

  const open = (found: object) =>
    shallowReactive({
      variant,
      profile,
      tenant: settingService.data,
      leavesByItself: undefined,
      ...actions,
      ...found,
      get settings() {
        return settings.value
      },
    }) as StopSession<Kind>

  const held = tripID ? undefined : asLoaded<Kind['trip']>(profile.board)
  const shown = held && { trip: held, ...profile.at(held, Number(stopID)) }
  if (shown?.stop) {
    looksBack = !!profile.isBehind?.(shown.stop)
    session.value = open({ ...profile.unknown(), ...shown })
  }
  void actions.reload()
  /** The session, once it has a stop. */
  const at = computed(() => (session.value?.stop ? (session.value as AtStop<Kind>) : undefined))
  function keepShown(covers: boolean) {
    const now = at.value
    if (now && covers) now.shown ??= { ...now, shown: undefined }
    // What follows at once on the answer to a question still goes by what he saw then.
    else if (now) setTimeout(() => isCovered() || (now.shown = undefined))
  }
  watch(isCovered, keepShown, { flush: 'sync' })
  return { session, at }
}
