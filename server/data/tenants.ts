import type { SysSetting } from '../../src/records/settings.ts'

/** The sample tenants. Their host names select the settings files in `src/settings`. */
export interface TenantRecord {
  id: string
  /** The name of the site, as the switcher shows it. */
  name: string
  host: string
  /** Signs people in, but its server never answers. */
  silent?: true
  /** What its system settings say beyond the usual. */
  settings?: SysSetting
}

/** All that can be shown of a trip is. */
const allOfATrip: SysSetting = {
  IsMobileTripLoadByCATDriver: true,
  IsMobileShowInfoTimeslotMasterLocation: true,
  IsMobileShowInfoShipmentTypeNameMasterLocation: true,
  IsMobileTruckIsShowDockInfo: true,
  IsMobileTruckShowOrderCodeInTabTripNew: true,
  IsMobileTruckShowOrderCodeInTabTripCompleted: true,
  IsMobileTruckShowLitre: true,
  IsMobileTruckShowProductName: true,
  ListMobileTruckShowProductName: [{ ViewCode: 'NewTrip' }, { ViewCode: 'AcceptedTrip' }],
  IsMobileTruckUseEPOD: true,
  IsMobileAllowDriverRatingTripComplete: true,
  IsMobileTruckAllowEditInfoWhenTripCompleted: true,
  IsMobileTruckShowDataCODWhenTripCompleted: true,
  IsMobileTruckCheckToCompleteTrip: true,
  IsTruckMonitorReasonDelivery: true,
  IsMobileTruckAllowScanBD10: true,
}

export const tenants = [
  { id: 'mekong', name: 'Kho Nam', host: 'mekong.example' },
  { id: 'meridox', name: 'Kho Miền Trung', host: 'meridox.example' },
  { id: 'buuchinh', name: 'Bưu Chính', host: 'buuchinh.example' },
  { id: 'khobac', name: 'Kho Bắc', host: 'khobac.example', silent: true },
  { id: 'taydo', name: 'Kho Tây Đô', host: 'taydo.example', settings: allOfATrip },
] as const satisfies TenantRecord[]

export type TenantID = (typeof tenants)[number]['id']
