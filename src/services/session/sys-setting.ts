import { computed } from 'vue'
import { log } from '@/app/log'
import type { SysSetting } from '@/records/settings'
import { apiService } from '../api/api.service'
import { unrefused } from '../api/read'
import { session } from './session'
import { mgr } from './sign-in-client'

/**
 * The server's system settings. `value` starts from the last record held, and every screen asks again; a rule
 * that needs them awaits `ready`. A screen that can do with what is held, or with all of them off, awaits `settled`.
 */
export function useSysSetting({ isAccessTemp = false } = {}) {
  const auth = mgr.getUser(true)
  const ready = apiService
    .call<SysSetting | null | undefined>({ url: apiService.url.DOD.App_SYSSettingSystem, isAccessTemp })
    .then(reply => {
      // What the server leaves empty is absent: whoever reads it has a default for that.
      const settings: SysSetting = Object.fromEntries(
        Object.entries(unrefused(reply) ?? {}).filter(([, value]) => value !== null),
      )
      // A late answer to a session that has been left is not kept.
      if (auth === mgr.getUser(true)) session.sysSetting = settings
      return settings
    })
  const settled = ready.then(
    () => {},
    error => log(`The settings did not arrive: ${JSON.stringify(error)}`),
  )
  return { value: computed<SysSetting>(() => session.sysSetting ?? {}), ready, settled }
}
