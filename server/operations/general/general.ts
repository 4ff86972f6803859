/*
 * Answers sign-in, sign-out, settings and notification checks from three layers of settings and
 * from state on the account and the tenant. `settingsFor` merges the layers for both operations
 * that give out settings, and `App_GetAuthorization` adds the guides. The push token lives on the
 * account: connecting sets it and signing out clears it.
 */
import type { Account } from '../../data/accounts.ts'
import { fuelFields } from '../../data/fuel.ts'
import type { Operations, Tenant } from '../../tenant.ts'

/** Sign-in and sign-out, settings, notifications: what every screen stands on. */
export const general: Operations = {
  // In `SYSSetting` the later spread wins. The guides replace the file names from `settingsFor`,
  // and the account's settings come once more so that they also win over the guides.
  App_GetAuthorization: ({ account, tenant, origin }) => ({
    UserID: account.userID,
    UserName: account.userName,
    Email: account.email,
    FirstName: account.firstName,
    LastName: account.lastName,
    Image: account.image ?? '',
    EmployeeID: account.userID,
    DriverID: account.driverID,
    CUSDriverID: 0,
    SYSSetting: { ...settingsFor(tenant, account), ...guides(origin), ...account.settings },
    ListFunction: account.functions,
  }),
  // The account itself stays; only its token is dropped.
  App_ClearAuthorization: ({ account }) => void (account.pushToken = undefined),
  App_SaveLoginHistory: () => undefined,
  // The same merge as at sign-in, but without the guides, which need the request's `origin`.
  App_SYSSettingSystem: ({ tenant, account }) => settingsFor(tenant, account),
  App_GetCurrentTime: () => new Date().toISOString(),
  // A later call replaces the token, so an account has one at most.
  App_ConnectFCM: ({ account, body }) => void (account.pushToken = body.fcm),
  Mobile_Driver_NotiCheck: ({ tenant }) => tenant.data(marks).unread,
  Mobile_Driver_Read: ({ tenant }) => void (tenant.data(marks).unread = false),
}

export const settings = () => ({
  QualityImage: 80,
  QualityImageTrip: 80,
  MaxImageSize: 2,
  MaximumImagesCount: 20,
  IsMobileConstraintKM_AllowOCRToGetValueKm: true,
  IsMobileInputFuelAllowOCRToGetLitOfOil: true,
  IsMobileShowUserGuide: true,
  UserGuideFile: '',
  UserGuideCustomerFile: '',
  IsMobileShowPolicyRegulation: true,
  PolicyRegulationFile: '',
  IsBindingUserAcceptTermAndCondition: false,
  IsConstraintAccecptUseDriverInfo: false,
  IsAllowViewContactInformation: true,
  IsPasswordRequireDigit: true,
  IsPasswordRequireLowercase: true,
  IsPasswordRequireUppercase: true,
  IsPasswordRequireNonAlphanumeric: true,
  PasswordRequiredLength: 8,
  IsMobileTruckShowListOrder: true,
  IsMobileContAllowDriverCreateTrip: true,
  IsMobileBreakRomoocIsNormalTrip: true,
  IsMobileShowDrivingDirections: true,
  IsMobileContAllowKwfDriverAddHubToTripDelivery: true,
  IsMobileAllowUploadContNumberOrSeal: true,
  ListAllowDriverChangeDepotID: [1, 2],
  ...fuelFields,
  IsMobileShowVehicleOfficeInvoice_Repair: true,
  IsMobileShowVehicleOfficeInvoice_Insurance: true,
  IsMobileManagerRate: true,
  IsORDGetFileExternal: true,
  ListMobileCustomerConfigOrderStatusFilterID: [1, 2, 3, 4],
})

/**
 * From general to particular: if the default `MaxImageSize` is 2, the tenant's 5 and the account
 * has none, the result is 5. The merge is shallow, so a list such as
 * `ListAllowDriverChangeDepotID` is replaced whole. The stored defaults stay unchanged.
 */
const settingsFor = (tenant: Tenant, account: Account) => ({
  ...tenant.data(settings),
  ...tenant.settings,
  ...account.settings,
})

/**
 * The names hold spaces, accented letters and "&", so they must be encoded to form one path
 * segment.
 */
const guides = (origin: string) => ({
  UserGuideFile: `${origin}/dev/files/sample/${encodeURIComponent('Hướng dẫn giao hàng')}`,
  UserGuideCustomerFile: `${origin}/dev/files/sample/${encodeURIComponent('Hướng dẫn theo dõi đơn hàng')}`,
  PolicyRegulationFile: `${origin}/dev/files/sample/${encodeURIComponent('Quy định & chính sách.pdf')}`,
})

const marks = () => ({ unread: true })
