import type { SysSetting } from './settings'

/** A function that the user's role opens, with the codes of what may be done there. */
export interface UserFunction {
  Code: string
  ListAction?: string[]
}

/** The answer of `App_GetAuthorization`. */
export interface RightsReply {
  UserID: number | null
  UserName?: string
  Email: string
  FirstName: string
  LastName: string
  Image?: string
  EmployeeID?: number | null
  DriverID?: number
  CUSDriverID?: number
  SYSSetting?: SysSetting
  ListFunction: UserFunction[]
  IsRWQVixta?: boolean
  IsBamquet?: boolean
}
