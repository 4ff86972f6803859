/** What the server says of the tenant's terms, the answer of `SYSTermCondition_User_CheckAccept`. */
export interface TermConditionCheckReply {
  /** The tenant binds its users to accept. */
  IsBindingUserAcceptTermAndCondition?: boolean
  IsAccepted?: boolean
  /** True: the terms are the text below; else they are a file. */
  IsNotUseFileTermAndCondition?: boolean
  FileName?: string
  FilePath?: string
  /** Title and text may hold markup. */
  TermAndConditionPopupTitleMobile?: string
  TermAndConditionPopupContentMobile?: string
}

/** The answer of `Mobile_TermCondition_CheckAcceptUseDriverInfo`. */
export interface DriverInfoConsentReply {
  IsAcceptedUseDriverInfo?: boolean
  ConstraintAccecptUseDriverInfo_TitleMobile?: string
  ConstraintAccecptUseDriverInfo_ContentMobile?: string
}

/** What the tenant publishes for its users. */
export interface ContactContent {
  IsAllowViewContactInformation?: boolean
  IsAllowReviewTermsAndConditions?: boolean
  /** Plain text. */
  ContactContent?: string
  FileName?: string
  FilePath?: string
}
