import { goState } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'

/** Opens the extra costs of a trip, or those of one stop, on the screen that the tenant has chosen. */
export function openExtraCosts(kind: 'DI' | 'CO', ID: number, opsLocationID?: number) {
  const state = kind === 'DI' ? 'distribution_trouble' : 'container_trouble'
  goState(settingService.data.IsViewTroubleNew ? state : `${state}_old`, { ID, opsLocationID })
}
