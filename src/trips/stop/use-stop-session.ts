import { computed, shallowReactive, shallowRef } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { whileLoading } from '@/services/api/read'
import { getParams, replaceParams, top, useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import { fleetMessageRead } from '../trip-notices'
import type { AtStop, StopKind, StopProfile, StopSession } from './stop-session'
import { takeStep } from './take-step'

/**
 * Loads the trip that the screen was opened for, finds the stop in it, and loads both again after each step. There is no
 * session before the trip is there. Read again in the background, they only change what the screen shows.
 */
export function useStopSession<Kind extends StopKind>(variant: Kind['variant'], profile: StopProfile<Kind>) {
  const { [profile.address.trip]: tripID, [profile.address.stop]: stopID } = getParams()
  const visit = useVisit()
  const { value: settings, settled } = useSysSetting()
  const session = shallowRef<StopSession<Kind>>()
  let loads = 0
  /** The driver has opened the screen or taken a step, and no load has told him since what he should know. */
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
    // Whatever follows from trip and settings waits for both.
    const [trip] = await Promise.all([
      profile.load(tripID ? Number(tripID) : undefined, { quiet: !isExpected }),
      whileLoading(settled),
    ])
    if (asked !== loads || !isInSight()) return
    if (!trip) return void dialogService.tell('Không tìm thấy chuyến!')
    if (isExpected && !(await fleetMessageRead(trip))) return
    if (!profile.takeUp(trip, { variant, settings: settings.value, ...ways })) return
    const found = { trip, stop: undefined, ...profile.at(trip, Number(stopID)) }
    const before = session.value?.stop
    if (before && found.stop && !profile.isBehind?.(before) && profile.isBehind?.(found.stop)) return ways.leave()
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
