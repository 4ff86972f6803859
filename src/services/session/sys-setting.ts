import { computed } from 'vue'
import type { SysSetting } from '@/records/settings'
import { apiService } from '../api/api.service'
import { session } from './session'

/**
 * The server's system settings. `value` starts from the last record held, and every screen asks again; a rule
 * that needs them awaits `ready`.
 */
export function useSysSetting({ isAccessTemp = false } = {}) {
  const { tenant } = session
  const ready = apiService.call<SysSetting | null | undefined>({ url: apiService.url.DOD.App_SYSSettingSystem, isAccessTemp }).then(reply => {
    const settings = reply ?? {}
    // A late answer of the tenant that has been left is not kept.
    if (session.tenant === tenant) session.sysSetting = settings
    return settings
  })
  return { value: computed<SysSetting>(() => session.sysSetting ?? {}), ready }
}
