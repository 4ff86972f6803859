/*
 * Answers each operation by name from the signed-in account, from the tenant's stored state or
 * with nothing. State is reached through `tenant.data` with a factory, `settings` or `marks`; what
 * one call changes there shows in the next only because the same object comes back.
 */
import type { Operations } from '../tenant.ts'

/** Sign-in and sign-out, settings, notifications: what every screen stands on. */
export const general: Operations = {
  App_GetAuthorization: ({ account, tenant }) => ({
    UserID: account.userID,
    UserName: account.userName,
    Email: account.email,
    FirstName: account.firstName,
    LastName: account.lastName,
    Image: account.image ?? '',
    EmployeeID: account.userID,
    DriverID: account.driverID,
    CUSDriverID: 0,
    SYSSetting: tenant.data(settings),
    ListFunction: account.functions,
  }),
  App_ClearAuthorization: () => undefined,
  App_SaveLoginHistory: () => undefined,
  App_SYSSettingSystem: ({ tenant }) => tenant.data(settings),
  App_GetCurrentTime: () => new Date().toISOString(),
  App_ConnectFCM: () => undefined,
  Mobile_Driver_NotiCheck: ({ tenant }) => tenant.data(marks).unread,
  // `void` drops the value of the assignment, so the caller gets undefined.
  Mobile_Driver_Read: ({ tenant }) => void (tenant.data(marks).unread = false),
}

/**
 * A function, so that each call builds an object of its own.
 */
export const settings = () => ({
  QualityImage: 80,
  QualityImageTrip: 80,
  MaxImageSize: 2,
  MaximumImagesCount: 20,
  IsMobileShowUserGuide: true,
  UserGuideFile: '',
  UserGuideCustomerFile: '',
  IsMobileShowPolicyRegulation: true,
  PolicyRegulationFile: '',
  IsBindingUserAcceptTermAndCondition: false,
  IsConstraintAccecptUseDriverInfo: false,
  IsAllowViewContactInformation: true,
})

const marks = () => ({ unread: true })
