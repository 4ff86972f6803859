/** A message to the user, as his notifications and the fleet's messages list it. */
export interface Notification {
  ID: number
  Message?: string | null
  CreatedDate: string
  IsRead?: boolean
  /** 1: about a delivery trip; 2: about a container trip. */
  TypeID?: number
  MessageTypeID: number
  /** JSON text; its `MasterID` is the request that the message is about. */
  Data?: string
  /** 2: the message is for this driver alone. */
  TypeDriverID?: number
  /** The fleet wants to know that it has been read. */
  IsMustRead?: boolean
  /** The pictures that came with the message. The value is sent back as it is to ask for them. */
  ListFileID?: unknown
}
