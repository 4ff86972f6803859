/** The data of a push message: what it is about. */
export interface PushMessage {
  MessageTypeID: number
  /** Of a message about a trip: 1 delivery, 2 container, 3 a temporary stop of the running delivery trip. */
  TypeID?: number
  /** The trip, or the fuel request. */
  MasterID?: number
  /** The order, or what the dock is looked up by. */
  DataID?: number
  /** The server's id of the message itself. */
  MessageID?: number
  /** The stop of the running trip. */
  ID?: number
  /** Markup. */
  Content?: string
  IsMustRead?: boolean
  IsRead?: boolean
  /** Cash on delivery, in dong. */
  DataNumber?: number
}

/** How an order of the running trip is paid, the answer of `Distribution_GetOrderInfoByTrip`. */
export interface OrderPayment {
  OrderCode?: string
  /** What the driver has to collect. */
  RoutePrice?: number
  IsPOD?: boolean
  TypeOfPaymentID?: number
  TypeOfPaymentName?: string
  TypeOfPaymentNote?: string
  IsNotAllowChangePaymentMethod?: boolean
  ListProduct?: { ProductName?: string; QuantityBBGN?: number; Unit?: string; QuantityReturn?: number }[]
}

/** The answer of `Distribution_GetDockInfo`. */
export interface DockTime {
  DockName?: string
  ETD?: string
  ETA?: string
}
