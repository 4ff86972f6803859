/** A row of the notification list. */
export interface Notification {
  ID: number
  Message: string
  CreatedDate: string
  IsRead?: boolean
  /** 1 about a delivery trip, 2 about a container trip. */
  TypeID?: number
  MessageTypeID: number
  /** JSON text; its `MasterID` is the request that the message is about. */
  Data?: string
}
