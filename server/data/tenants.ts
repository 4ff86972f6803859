/**
 * The sample tenants. Every file of `sites/` exports one or a list of them, under its own name. `tolveg.ts`:
 *
 *     export const tolveg: TenantRecord = { id: 'tolveg', name: 'Kho Tolveg', host: 'tolveg.example', settings: { IsMobileTruckUseEPOD: true } }
 *
 * Sign in as `tolveg`, a delivery driver with the usual day. The tenant's flags stand in `src/settings/tenants/tolveg.json`,
 * which `src/settings/hosts.ts` finds by the host.
 */
import type { SysSetting } from '../../src/records/settings.ts'
import { namedExports } from '../gather.ts'
import type { Role } from './accounts.ts'

export interface TenantRecord {
  id: string
  /** The name of the site, as the switcher shows it. */
  name: string
  host: string
  /** People can sign in, but the tenant's server never answers. */
  silent?: true
  /** What its system settings say beyond the usual. */
  settings?: SysSetting
  /** Accounts of its own and their roles; a driver under the tenant's id when left out. */
  accounts?: Record<string, Role>
}

/** Every setting that shows more of a trip. */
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
  IsMobileShowTrackingFuelByOwnerMaterialAudit: true,
  IsMobileNewReceiptRegistryAllowInputCost: true,
  IsMobileReceiptRegistryAllowInputCost: true,
  IsMobileShowVehicleOfficeInvoice_Registry: true,
}

/** Drivers from outside may register at the docks on their own phones. */
const ownPhones: SysSetting = {
  AllowScanQrCodeForExternalRegistrationPublicLink: true,
  ScanQrCodeForExternalRegistrationPublicLink: 'https://dang-ky.mekong.example/',
  ScanQrCodeForExternalRegistrationSecretKey: 'khoa-dang-tai-mau',
}

const usual: TenantRecord[] = [
  { id: 'mekong', name: 'Kho Nam', host: 'mekong.example', settings: ownPhones },
  { id: 'meridox', name: 'Kho Miền Trung', host: 'meridox.example' },
  { id: 'buuchinh', name: 'Bưu Chính', host: 'buuchinh.example' },
  { id: 'khobac', name: 'Kho Bắc', host: 'khobac.example', silent: true },
  { id: 'taydo', name: 'Kho Tây Đô', host: 'taydo.example', settings: allOfATrip },
]

/** The tenants of `sites/`. Each has accounts of its own. */
export const sites = namedExports<TenantRecord | TenantRecord[]>(
  import.meta.glob('./sites/*.ts', { eager: true }),
).flatMap(([, own]) => own)
export const tenants = [...usual, ...sites]
