import { computed, shallowReactive, shallowRef } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { layers } from '@/services/dialogs/layers'
import { whileLoading } from '@/services/api/read'
import { getParams, replaceParams, top, useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import { fleetMessageRead } from '../trip-notices'
import type { AtStop, StopKind, StopProfile, StopSession } from './stop-session'
import { takeStep } from './take-step'

/**
 * Loads the trip and finds the stop in it, again after each step. There is no session before the trip is there. A load
 * in the background only changes the shown records.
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
  const ways = {
    isInSight,
    moveTo: (ID: number) => isInSight() && replaceParams({ [profile.address.stop]: ID }),
    leave: () => isInSight() && profile.leave(),
    reload() {
      isExpected = true
      return load().catch(error => void dialogService.alertErr(error))
    },
  }

  async function load() {
    const asked = ++loads
    // The page needs both the trip and the settings.
    const [trip] = await Promise.all([
      profile.load(tripID ? Number(tripID) : undefined, { quiet: !isExpected }),
      whileLoading(answered),
    ])
    if (asked !== loads || !isInSight()) return
    if (!trip) return void dialogService.tell('Không tìm thấy chuyến!')
    if (isExpected && !(await fleetMessageRead(trip))) return
    if (!profile.takeUp(trip, { variant, settings: settings.value, ...ways })) return
    const found = { trip, stop: undefined, ...profile.at(trip, Number(stopID)) }
    const before = session.value?.stop
    const isOver = before && found.stop && !profile.isBehind?.(before) && profile.isBehind?.(found.stop)
    // What he types into a popup stays.
    if (isOver && !layers.some(({ kind }) => kind === 'popup')) return ways.leave()
    if (session.value) Object.assign(session.value, found)
    else session.value = open({ ...profile.unknown(), ...found })
    const at = session.value as AtStop<Kind>
    const isAwaited = isExpected
    isExpected = false
    if (isAwaited) profile.announce?.(trip)
    if (!found.stop) return
    profile.beside?.(at)
    if (isAwaited && at.leavesByItself === at.stop.ID) await takeStep(at, profile.leaving)
  }

  const open = (found: object) =>
    shallowReactive({
      variant,
      profile,
      tenant: settingService.data,
      leavesByItself: undefined,
      ...ways,
      ...found,
      get settings() {
        return settings.value
      },
    }) as StopSession<Kind>

  useRenewal(load)
  void ways.reload()
  /** Once the stop is there, too. */
  const at = computed(() => (session.value?.stop ? (session.value as AtStop<Kind>) : undefined))
  return { session, at }
}
