import type { LocationActionConfig } from '@/records/location-action'
import type { DITOMaster, ScannedFields } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { session } from '@/services/session/session'

/**
 * Whether a trip demands odometer readings from this user: the settings may narrow it to own (1) or customers' (2)
 * drivers.
 */
export function checkIsMobileConstraintKM(trip?: { IsMobileConstraintKM?: boolean }, settings?: SysSetting): boolean {
  const user = session.userInfo
  if (!trip || !settings || !user.Email || !trip.IsMobileConstraintKM) return false
  const drivers = settings.MobileConstraintKM_ListObjectApplyID
  if (!drivers?.length) return true
  return (drivers.includes(1) && (user.DriverID ?? 0) > 0) || (drivers.includes(2) && (user.CUSDriverID ?? 0) > 0)
}

/** With this tenant drivers only receive trips and register at docks: they are shown no quantities and no hours. */
export const registersOnly = ({ settings }: { settings: SysSetting }) =>
  !!settings.IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister

/** The last status of a vehicle's time sheet with which it can drive. The higher ones say that it is in repair. */
const lastInService = 195
export const isInRepair = ({ StatusOfAssetTimeSheetID }: { StatusOfAssetTimeSheetID?: number | null }) =>
  (StatusOfAssetTimeSheetID ?? 0) > lastInService

/** Whether a code may be scanned into a field of the trip; the setting comes as a record or as its text. */
export function scansInto(
  {
    IsMobileTruckAllowScanBarcodeToFillInfo: allowed,
    MobileTruckAllowScanBarcodeToFillInfo_FieldApply: fields,
  }: DITOMaster,
  field: keyof ScannedFields,
): boolean {
  if (!allowed || !fields) return false
  try {
    return !!(typeof fields === 'string' ? (JSON.parse(fields) as ScannedFields) : fields)[field]
  } catch {
    return false
  }
}

export const isMobileLocationTypeAllowUpdate = (allowList: number[] | undefined, typeID: number | undefined) =>
  !allowList?.length || allowList.includes(typeID as number)

export const getMobileLocationButtonName = (
  configList: LocationActionConfig[] | undefined,
  actionType: string,
  defaultText: string,
) => configList?.find(row => row.ActionType === actionType)?.ButtonName || defaultText

export const getMobileLocationStatusName = (
  configList: LocationActionConfig[] | undefined,
  statusID: number | undefined,
  defaultText: string,
) =>
  (statusID && configList?.find(row => Math.abs(row.DITOLocationStatusID ?? 0) === Math.abs(statusID))?.StatusName) ||
  defaultText
