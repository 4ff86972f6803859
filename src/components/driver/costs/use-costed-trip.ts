import { shallowReactive } from 'vue'
import { Failure } from '@/services/api/failure'
import { dialogService } from '@/services/dialogs/dialog.service'
import { getParams } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import type { CostedKind, CostedTrip } from './costed-trips'

/**
 * The trip whose costs a screen shows: the one in its parameters, else the running one. `needed` is a further load
 * without which the screen can't be used.
 */
export function useCostedTrip(kind: CostedKind, needed?: Promise<unknown>) {
  const system = useSysSetting()
  const load = useRenewal(async () => {
    const [trip] = await Promise.all([loadTrip(), system.ready, needed])
    if (!trip) throw new Failure()
    costed.trip = trip
  })
  const costed = shallowReactive({
    ID: Number(getParams().ID) || 0,
    trip: undefined as CostedTrip | undefined,
    load,
    /** The costs as they are now. */
    costsNow: () => load().then(() => costed.trip!.ListTrouble ?? []),
    /** Loads the trip again, after a change. */
    reload: () => load().catch(error => void dialogService.alertErr(error)),
    get settings() {
      return system.value.value
    },
  })

  async function loadTrip() {
    costed.ID ||= (await kind.find()) ?? 0
    return costed.ID > 0 ? kind.load(costed.ID) : undefined
  }

  void costed.reload()
  return costed
}
