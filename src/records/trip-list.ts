import type { ServerDate } from './reply'

/** Delivery trips as the lists of managers and customers have them, and the filters of these lists. */

export interface TripListRow {
  ID: number
  Code: string
  /** How far the trip is, see `deliveryStatuses`. */
  TypeID?: number
  ETD?: ServerDate
  ETA?: ServerDate
  ATA?: ServerDate
  VehicleRegNo?: string | null
  DriverName1?: string | null
  CustomerShortName?: string | null
  Note?: string | null
  /** See `deliveryCostStatuses`. */
  TroubleStatusID?: number
  ListLocation?: TripListStop[] | null
  /** 0 for a trip that nobody has rated. */
  NumStar?: number | null
  RateNote?: string | null
}

export interface TripListStop {
  ID?: number
  LocationName: string
  TypeOfLocationID: number
}

/** Kind of a stop in a list, `TypeOfLocationID`. */
export const listStopKind = { pickUp: 1, delivery: 2 } as const

/** A status by which a list is filtered, as the user reads it. */
export interface ListStatus {
  ID: number
  Name: string
  Color: string
}

/** Status of a delivery trip. */
export const deliveryStatuses: ListStatus[] = [
  { ID: 1, Name: 'Chờ vận chuyển', Color: '#f6af08' },
  { ID: 2, Name: 'Đi lấy hàng', Color: '#4fd8b0' },
  { ID: 3, Name: 'Đã đến kho', Color: '#844e0e' },
  { ID: 4, Name: 'Đi giao hàng', Color: '#48ba52' },
  { ID: 5, Name: 'Đã tới điểm giao', Color: '#f7fb09' },
  { ID: 6, Name: 'Đã hoàn tất', Color: '#678bfb' },
  { ID: 8, Name: 'Đã bị khóa một phần', Color: '#c39797' },
  { ID: 7, Name: 'Đã bị khóa toàn bộ', Color: '#ff0a00' },
]

/** What the office has said of a delivery trip's extra costs. */
export const deliveryCostStatuses: ListStatus[] = [
  { ID: 1, Name: 'Không có', Color: '#D1D1D1' },
  { ID: 2, Name: 'Chưa duyệt', Color: '#FFA742' },
  { ID: 3, Name: 'Đã duyệt', Color: '#1F9949' },
  { ID: 4, Name: 'Từ chối', Color: '#0C6F96' },
  { ID: 5, Name: 'Đóng', Color: '#FF0000' },
]

/** Which date of a trip the period of a list is about. */
export const dateTypes = [
  { ID: 3, Name: 'Ngày gửi yêu cầu đơn hàng' },
  { ID: 1, Name: 'ETD-Ngày dự kiến bắt đầu vận chuyển', isCheck: true },
  { ID: 2, Name: 'ETA-Ngày dự kiến giao hàng' },
  { ID: 4, Name: 'ATD-Ngày thực tế bắt đầu vận chuyển' },
  { ID: 5, Name: 'ATA-Ngày thực tế giao hàng' },
]

export const goodsTypes = [
  { ID: 1, Name: 'Thành phẩm' },
  { ID: 2, Name: 'Bao bì' },
]

/** What a trip can be searched by, under the server's number. */
export const searchKinds = {
  trip: { ID: 0, Name: 'Mã chuyến', placeholder: 'Nhập mã chuyến' },
  order: { ID: 1, Name: 'Mã đơn hàng', placeholder: 'Nhập mã đơn hàng' },
  vehicle: { ID: 2, Name: 'Số xe', placeholder: 'Nhập số xe' },
  bill: { ID: 3, Name: 'Số bill', placeholder: 'Nhập số bill' },
} as const
