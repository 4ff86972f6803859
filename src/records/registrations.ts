import type { ServerDate } from './reply'

/** A vehicle or a driver that a carrier has registered, and that may work once it is approved. */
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
  /** Until when the vehicle's inspection and its insurance are valid. */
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

/** What can be done with a registration, and the status to which each action leads. */
export const registrationActions = {
  approveTemp: registrationStatus.provisional,
  approve: registrationStatus.approved,
  unApprove: registrationStatus.waiting,
} as const
export type RegistrationAction = keyof typeof registrationActions
