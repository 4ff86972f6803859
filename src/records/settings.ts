/** The server's system settings, the answer of `App_SYSSettingSystem`. Each screen adds what it reads. */
export interface SysSetting {
  IsMobileShowUserGuide?: boolean
  UserGuideFile?: string
  UserGuideCustomerFile?: string
  IsMobileShowPolicyRegulation?: boolean
  PolicyRegulationFile?: string
  IsBindingUserAcceptTermAndCondition?: boolean
  IsConstraintAccecptUseDriverInfo?: boolean
  IsAllowViewContactInformation?: boolean
  MobileConstraintKM_ListObjectApplyID?: number[]
}
