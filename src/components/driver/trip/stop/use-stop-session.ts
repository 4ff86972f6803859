import { computed, shallowReactive, shallowRef } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { whileLoading } from '@/services/api/read'
import { canGoBack, getParams, goBack, replaceParams, top, useVisit } from '@/services/navigation'
import { session as phone } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { heldTrip, useTripReading } from '../use-trip-reading'
import type { AtStop, StopKind, StopProfile, StopSession } from './stop-session'
import { takeStep } from './take-step'

/**
 * Loads the trip and finds the stop in it, again after each step. There is no session before the trip is there; from the
 * board the driver brings it along. A load in the background only changes the shown records.
 */
export function useStopSession<Kind extends StopKind>(variant: Kind['variant'], profile: StopProfile<Kind>) {
  const { [profile.address.trip]: tripID, [profile.address.stop]: stopID } = getParams()
  const visit = useVisit()
  const { value: settings, answered, present } = useSysSetting()
  const session = shallowRef<StopSession<Kind>>()

  const isInSight = () => top.value === visit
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
    reload: () => reload(),
  }

  const open = (found: object) =>
    shallowReactive({
      variant,
      profile,
      tenant: settingService.data,
      leavesByItself: undefined,
      ...actions,
      ...profile.unknown(),
      ...found,
      get settings() {
        return settings.value
      },
    }) as StopSession<Kind>
  const find = (trip: Kind['trip']) => ({ trip, stop: undefined, ...profile.at(trip, Number(stopID)) })

  const held = tripID ? undefined : heldTrip<Kind['trip']>(profile.board)
  const known = held && find(held)
  if (known?.stop) session.value = open(known)
  const isBehind = (stop?: Kind['stop']) => !!stop && !!profile.isBehind?.(stop)
  /** The stop was already over when the driver opened it. The server decides: what he brings along may be old. */
  let looksBack = true
  /** The trip that he brings along, until the first answer. If he has written since, he has left an open stop himself. */
  let brought = known?.stop && !isBehind(known.stop) ? held : undefined

  const reload = useTripReading({
    isShown: !!session.value,
    async read(how) {
      // The page needs both the trip and the settings. The last known ones will do.
      const settingsLoaded = phone.sysSetting ?? (how.quiet ? answered : whileLoading(answered))
      const trip = await profile.load(tripID ? Number(tripID) : undefined, how)
      await settingsLoaded
      // Without any settings the driver is offered the wrong steps: each load asks for them again.
      if (!phone.sysSetting) void present().catch(() => {})
      return trip
    },
    async take(trip, { tells, message, leadOn, hold }) {
      if (!trip) {
        if (!session.value) return void dialogService.tell('Không tìm thấy chuyến!')
        return leadOn(leaveGone('Không tìm thấy chuyến!'))
      }
      let way = message ?? profile.takeUp(trip, { variant, settings: settings.value, ...actions })
      const found = find(trip)
      const isOver = isBehind(found.stop)
      looksBack &&= isOver && (!brought || brought === heldTrip(profile.board))
      brought = undefined
      if (isOver && !looksBack) way ??= actions.leave
      const isGone = session.value?.stop && !found.stop
      if (isGone) way ??= leaveGone('Điểm không còn trong chuyến!')
      if (leadOn(way)) return
      if (!tripID) hold(profile.board, trip)
      // While a popup is open, a stop that is gone still shows below it.
      if (session.value) Object.assign(session.value, isGone ? { trip } : found)
      else session.value = open(found)
      const at = session.value as AtStop<Kind>
      if (tells) profile.announce?.(trip)
      if (!found.stop) return
      profile.beside?.(at)
      if (tells && at.leavesByItself === at.stop.ID) await takeStep(at, profile.leaving)
    },
  })
  /** The session, once it has a stop. */
  const at = computed(() => (session.value?.stop ? (session.value as AtStop<Kind>) : undefined))
  return { session, at }
}
