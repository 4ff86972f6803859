import { reactive } from 'vue'
import defaults from '@/settings/default.json'
import { hosts } from '@/settings/hosts'
import { apiService } from '../api/api.service'

type FeatureSwitch =
  | 'IsSwitchAccountEnabled' | 'IsSwitchTenantEnabled' | 'IsPostHogEnabled' | 'IsShowMasterETDMasterETA' | 'IsShowGoogleApp' | 'IsViewTroubleNew'
  | 'IsTruckCustomInput' | 'IsDistributionRunNotShowTab' | 'IsDistributionLocationTempTab' | 'isUppercase' | 'IsShowCATRoutingName'
  | 'IsRequestGoogleGetDistance' | 'IsShowMap' | 'IsShowLocationToWithSortOrder' | 'IsNotUsingConfirmCode' | 'isNotShowLocationStation'
  | 'IsStartEndNow' | 'IsEndNow' | 'IsCheckLastOrderCOD' | 'IsTransferUnderPlan' | 'IsConstrainQuantityTranferPlan'

/** One for each tenant firm with screens, fields or rules of its own. */
type TenantFlag =
  | 'IsQuillbert' | 'IsMeridox' | 'IsCorvanta' | 'IsWembrix' | 'IsTolveg' | 'IsJexlar' | 'IsRWQVixta' | 'Is7pk' | 'IsOraxel' | 'IsNolpa' | 'IsZHQ'
  | 'IsFerunbal' | 'IsKWF' | 'IsBrumo' | 'IsWiraf' | 'IsRWQ' | 'IsGwendora' | 'IsCaldemiroMN' | 'IsIXO' | 'IsBamquet' | 'IsEKT' | 'IsDulvec'
  | 'IsGAK' | 'IsUXE' | 'IsDrimbu' | 'IsYelvo' | 'IsRusko' | 'IsTivernald' | 'IsPransk' | 'IsHBR7' | 'IsBeltrova' | 'IsQIM' | 'IsZanfir' | 'IsMonbri'
  | 'IsYUT' | 'IsLorbacent' | 'IsKalvorin' | 'IsOZU'

type TenantSwitch = FeatureSwitch | TenantFlag

/** What is absent is off. */
export type TenantSettings = Partial<Record<TenantSwitch, boolean>> & {
  AppName?: string
  PostHogApiKey?: string
  PostHogHost?: string
}

const files = import.meta.glob<TenantSettings>('/src/settings/tenants/*.json', { import: 'default' })

export const settingService = {
  /** The settings of the tenant that the user works for; readers may hold on to it. */
  data: reactive<TenantSettings>({}),

  /** Takes up the settings of the session's tenant server. Nothing of another tenant's stays. */
  async init(): Promise<void> {
    const host = apiService.getDomainName()
    let own: TenantSettings = {}
    try {
      if (hosts[host]) own = await files[`/src/settings/tenants/${hosts[host]}.json`]()
    } finally {
      // Also without a file of its own; but not when another tenant's session has begun meanwhile.
      if (host === apiService.getDomainName()) takeUp({ ...defaults, ...own })
    }
  },
}

function takeUp(settings: TenantSettings) {
  const { data } = settingService
  for (const key of Object.keys(data) as (keyof TenantSettings)[]) if (!(key in settings)) delete data[key]
  Object.assign(data, settings)
}
