import { computed, type ComputedRef } from 'vue'
import { log } from '@/app/log'
import type { SysSetting } from '@/records/settings'
import { apiService } from '../api/api.service'
import { unrefused } from '../api/read'
import { session } from './session'

interface SysSettings {
  value: ComputedRef<SysSetting>
  ready: Promise<SysSetting>
  answered: Promise<void>
  present: () => Promise<SysSetting>
}

/**
 * The server's system settings. `value` holds the last known ones, until the answer to this request replaces them.
 * Await `ready` for a rule that needs the present settings: it rejects after a failure. `present()` then asks once more.
 * Await `answered` if the last known ones, or none, will do.
 */
export function useSysSetting({ isAccessTemp = false } = {}): SysSettings {
  const ready = apiService
    .call<SysSetting | null | undefined>({ url: apiService.url.DOD.App_SYSSettingSystem, isAccessTemp })
    .then(reply => {
      // Empty settings count as absent, so that defaults apply.
      const settings: SysSetting = Object.fromEntries(
        Object.entries(unrefused(reply) ?? {}).filter(([, value]) => value !== null),
      )
      session.sysSetting = settings
      return settings
    })
  const answered = ready.then(
    () => {},
    error => log(`The settings did not arrive: ${JSON.stringify(error)}`),
  )
  const present = () => ready.catch(() => useSysSetting({ isAccessTemp }).ready)
  return { value: computed<SysSetting>(() => session.sysSetting ?? {}), ready, answered, present }
}
