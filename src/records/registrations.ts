import type { ServerDate } from './reply'

/** What a carrier has registered, so that it may work here. */
export interface Registration {
  ID: number
  StatusID: number
  VendorName?: string
  Note?: string
}

export const registrationStatus = { waiting: 0, provisional: 1, approved: 2 } as const

export interface VehicleRegistration extends Registration {
  VehicleRegNo: string
  TypeOfVehicleName?: string
  MaxWeight?: number
  MaxCapacity?: number
  /** Until when its inspection and its insurance hold. */
  DateRegister?: ServerDate
  DateInsurance?: ServerDate
  GPSCode?: string
}

export interface DriverRegistration extends Registration {
  DriverName: string
  /** The number of the identity card. */
  DriverCard?: string
  DriverTel?: string
  TypeOfLicenseName?: string
  LicenseExpireDate?: ServerDate
}

/** How each becomes another: the action, and where it leads. */
export const registrationActions = {
  approveTemp: registrationStatus.provisional,
  approve: registrationStatus.approved,
  unApprove: registrationStatus.waiting,
} as const
export type RegistrationAction = keyof typeof registrationActions
