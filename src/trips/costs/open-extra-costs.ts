import { goState } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'

/** The extra costs of a trip, on the screen that the tenant has chosen; opened from a stop, they are that stop's. */
export function openExtraCosts(kind: 'DI' | 'CO', ID: number, opsLocationID?: number) {
  const state = kind === 'DI' ? 'distribution_trouble' : 'container_trouble'
  goState(settingService.data.IsViewTroubleNew ? state : `${state}_old`, { ID, opsLocationID })
}
