import type { TenantSettings } from '@/services/session/setting.service'

/** The tenant's names for the form for its own drivers and the form for drivers from outside. */
export function formNames({ IsFerunbal, IsRWQVixta, IsQuillbert, IsTolveg }: TenantSettings): [string, string] {
  if (IsFerunbal) return ['TÀI XẾ CỐ ĐỊNH', 'TÀI XẾ VÃNG LAI']
  if (IsRWQVixta) return ['TẢI/CONT', 'TÀI XẾ NGOÀI']
  if (IsQuillbert) return ['XE CÓ CHUYẾN DOD', 'XE KHÔNG CÓ CHUYẾN DOD']
  return IsTolveg ? ['DOD', 'NGOÀI'] : ['TÀI XẾ NHÀ', 'TÀI XẾ NGOÀI']
}
