/*
 * Gives the kinds and statuses of drivers' requests the names, and for statuses also the colours,
 * that the office sees. Two lists hold them under the IDs of the records, and two small lookups
 * search these lists by ID.
 */
import { requestKind as kind, requestStatus } from '@/records/action-request'

/** The office's names for the kinds of drivers' requests, in the order of the filter. */
export const requestKinds = [
  { ID: kind.cancelDelivery, Name: 'Hủy giao' },
  { ID: kind.partialDelivery, Name: 'Hủy giao một phần' },
  { ID: kind.redeliverOtherDay, Name: 'Hẹn giao trả về kho' },
  { ID: kind.redeliverOtherTrip, Name: 'Hẹn giao sau (khác chuyến)' },
  { ID: kind.redeliverSameTrip, Name: 'Hẹn giao trong ngày (cùng chuyến)' },
  { ID: kind.missingDocuments, Name: 'Thiếu chứng từ' },
  { ID: kind.adjustCOD, Name: 'Điều chỉnh COD thực thu' },
  { ID: kind.partialDeliveryAndCOD, Name: 'Giao 1 phần và điều chỉnh COD' },
  { ID: kind.returnSameOrder, Name: 'Trả về cùng đơn' },
  { ID: kind.returnOtherOrder, Name: 'Thu hồi khác đơn' },
  { ID: kind.editCompletedTrip, Name: 'Chỉnh sửa chuyến vượt số lần cho phép' },
  {
    ID: kind.confirmShortDelivery,
    Name: 'Cho phép xác nhận OTP giao hàng khi sản lượng giao ít hơn sản lượng chở',
  },
]

/**
 * The names here are shown for a status, while the buttons have captions of their own: `Đồng ý`
 * and `Từ chối` occur as both.
 */
export const requestStatuses = [
  { ID: requestStatus.waiting, Name: 'Đang chờ', Color: '#f7b20c' },
  { ID: requestStatus.processing, Name: 'Đang xử lý', Color: '#1cbef8' },
  { ID: requestStatus.approved, Name: 'Đồng ý', Color: '#48ba52' },
  { ID: requestStatus.refused, Name: 'Từ chối', Color: '#ff0000' },
  { ID: requestStatus.withdrawn, Name: 'Tài xế hủy', Color: '#d3d5d6' },
]

/**
 * An unknown kind gets an empty name, so the result can be shown as it is.
 */
export const kindName = (id: number) => requestKinds.find(({ ID }) => ID === id)?.Name ?? ''
/**
 * Unlike `kindName` this answers undefined for an unknown status, which the caller has to handle.
 */
export const statusOf = (id: number) => requestStatuses.find(({ ID }) => ID === id)
