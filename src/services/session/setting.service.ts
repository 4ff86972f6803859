import { reactive } from 'vue'
import defaults from '@/settings/default.json'
import { hosts } from '@/settings/hosts'
import { apiService } from '../api/api.service'

const featureSwitches = [
  'IsSwitchAccountEnabled',
  'IsSwitchTenantEnabled',
  'IsPostHogEnabled',
  'IsShowMasterETDMasterETA',
  'IsShowGoogleApp',
  'IsViewTroubleNew',
  'IsTruckCustomInput',
  'IsDistributionRunNotShowTab',
  'IsDistributionLocationTempTab',
  'isUppercase',
  'IsShowCATRoutingName',
  'IsRequestGoogleGetDistance',
  'IsShowMap',
  'IsShowLocationToWithSortOrder',
  'IsNotUsingConfirmCode',
  'isNotShowLocationStation',
  'IsStartEndNow',
  'IsEndNow',
  'IsCheckLastOrderCOD',
  'IsTransferUnderPlan',
  'IsConstrainQuantityTranferPlan',
] as const

/** Flags of tenants that have screens, fields or rules of their own. */
const tenantFlags = [
  'IsQuillbert',
  'IsMeridox',
  'IsCorvanta',
  'IsWembrix',
  'IsTolveg',
  'IsJexlar',
  'IsRWQVixta',
  'Is7pk',
  'IsOraxel',
  'IsNolpa',
  'IsZHQ',
  'IsFerunbal',
  'IsKWF',
  'IsBrumo',
  'IsWiraf',
  'IsRWQ',
  'IsGwendora',
  'IsCaldemiroMN',
  'IsIXO',
  'IsBamquet',
  'IsEKT',
  'IsDulvec',
  'IsGAK',
  'IsUXE',
  'IsDrimbu',
  'IsYelvo',
  'IsRusko',
  'IsTivernald',
  'IsPransk',
  'IsHBR7',
  'IsBeltrova',
  'IsQIM',
  'IsZanfir',
  'IsMonbri',
  'IsYUT',
  'IsLorbacent',
  'IsKalvorin',
  'IsOZU',
] as const

export const switches = [...featureSwitches, ...tenantFlags] as const
type TenantSwitch = (typeof switches)[number]

/** A switch that is absent is off. */
export type TenantSettings = Partial<Record<TenantSwitch, boolean>> & {
  AppName?: string
  PostHogApiKey?: string
  PostHogHost?: string
}

const files = import.meta.glob<TenantSettings>('/src/settings/tenants/*.json', { import: 'default' })

export const settingService = {
  /** The settings of the user's tenant. The record is never replaced, so other modules may keep a reference to it. */
  data: reactive<TenantSettings>({}),

  /** The settings of the tenant whose server has this host name. */
  async ofHost(host: string): Promise<TenantSettings> {
    const file = files[`/src/settings/tenants/${hosts[host]}.json`]
    const ofTenant = await file?.().catch(error => console.error('The tenant settings did not load:', error))
    return { ...defaults, ...ofTenant }
  },

  /** Puts these settings in force, in place of all former ones. */
  takeUp(settings: TenantSettings) {
    const { data } = settingService
    for (const key of Object.keys(data) as (keyof TenantSettings)[]) if (!(key in settings)) delete data[key]
    Object.assign(data, settings)
  },

  /** Loads the settings of the session's tenant, and puts them in force. */
  async init(): Promise<void> {
    const host = apiService.getDomainName()
    const settings = await settingService.ofHost(host)
    // Another tenant's session may have begun meanwhile.
    if (host === apiService.getDomainName()) settingService.takeUp(settings)
  },
}
