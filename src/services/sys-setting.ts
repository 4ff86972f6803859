import { computed } from 'vue'
import type { SysSetting } from '@/records/settings'
import { apiService } from './api.service'
import { session } from './session'

/**
 * The server's system settings. `value` starts from the last record held, and every screen asks again; a rule
 * that needs them awaits `ready`.
 */
export function useSysSetting({ isAccessTemp = false } = {}) {
  const ready = apiService.call<SysSetting>({ url: apiService.url.DOD.App_SYSSettingSystem, isAccessTemp }).then(settings => (session.sysSetting = settings ?? {}))
  return { value: computed<SysSetting>(() => session.sysSetting ?? {}), ready }
}
