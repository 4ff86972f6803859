/*
 * Builds sample push messages for one user, chosen by what the account may do. Fixed texts are
 * constants made once when the module loads, while messages that name a driver's request or a
 * running trip come from functions called for each user. sampleMessages joins the groups, from the
 * general ones to those for special roles.
 */
import type { PushMessage } from '../../src/records/push-message.ts'
import type { Session } from '../tenant.ts'
import { isDriver, may } from './by-driver.ts'
import { vehicles } from './company.ts'
import { tripsOf, type Trip } from './distribution.ts'
import { approvedRequest } from './receipts.ts'

interface SampleMessage {
  title: string
  /** May hold markup. */
  body: string
  /**
   * The payload that goes with the notification. Its Content, where there is one, is separate from
   * the body and often says more.
   */
  data: PushMessage
}

/**
 * Spread into messages that start unread and need not be read; the warehouse rules in toAll set
 * their own flags because they must be.
 */
const read = { IsMustRead: false, IsRead: false }

const toAll: SampleMessage[] = [
  {
    title: 'Thông báo chung',
    body: 'Kho Bình Dương 2 nghỉ <b>Chủ nhật</b> tuần này.',
    data: { MessageTypeID: 0, ...read, MessageID: 501 },
  },
  {
    title: 'Nội quy kho mới',
    body: 'Từ 01/02, tài xế vào kho phải mang giày bảo hộ.',
    data: { MessageTypeID: 2, TypeID: 0, IsMustRead: true, IsRead: false, MessageID: 504 },
  },
]
const toContainerDrivers: SampleMessage[] = [
  {
    title: 'Lệnh container mới',
    body: 'Bạn có chuyến container mới, vui lòng nhận lệnh.',
    data: { MessageTypeID: 1, TypeID: 2, ...read, MessageID: 503 },
  },
]
/**
 * The plate is read once, at load time, so the list of vehicles must have at least one entry by
 * then.
 */
const toWarehouse: SampleMessage[] = [
  { title: 'Danh sách kiểm tra', body: 'Danh sách kiểm tra hàng đã thay đổi.', data: { MessageTypeID: 9 } },
  {
    title: 'Kiểm tra hàng',
    body: 'Có chuyến chờ kiểm tra.',
    data: { MessageTypeID: 10, Content: `Xe <b>${vehicles[0].plate}</b> chờ kiểm tra hàng.` },
  },
]
const toForwarders: SampleMessage[] = [
  {
    title: 'Dịch vụ mới',
    body: 'Bạn có chứng từ dịch vụ cần làm.',
    data: { MessageTypeID: 11, ...read, MessageID: 507 },
  },
]
/**
 * A function, since the fuel receipt message points to this driver's own approved request. Without
 * one, MasterID stays undefined and the message is still included.
 */
const toDrivers = (driver: Session): SampleMessage[] => [
  {
    title: 'Yêu cầu đổ dầu',
    body: 'Yêu cầu đổ dầu đã được duyệt.',
    data: { MessageTypeID: 4, ...read, MessageID: 505 },
  },
  {
    title: 'Phiếu đổ dầu',
    body: 'Phiếu đổ dầu của bạn đã được duyệt.',
    data: { MessageTypeID: 40, MasterID: approvedRequest(driver, 'fuel')?.ID, ...read, MessageID: 506 },
  },
]
/**
 * The trip and data numbers here are fixed and not looked up, so these messages are the same for
 * each driver whatever trips he has.
 */
const toDeliveryDrivers: SampleMessage[] = [
  {
    title: 'Lệnh giao hàng mới',
    body: 'Bạn có chuyến mới, vui lòng nhận lệnh.',
    data: { MessageTypeID: 1, TypeID: 1, ...read, MessageID: 502 },
  },
  {
    title: 'Thay đổi chuyến đang chạy',
    body: 'Chuyến đang chạy có điểm giao mới.',
    data: { MessageTypeID: 3, TypeID: 1, Content: 'Điều phối đã thêm điểm giao <b>Siêu thị Bình An</b> vào chuyến.' },
  },
  {
    title: 'Điểm dừng tạm',
    body: 'Chuyến đang chạy có điểm dừng tạm.',
    data: { MessageTypeID: 3, TypeID: 3, Content: 'Bạn được phép dừng tạm ở <b>Bãi Sóng Thần</b>.' },
  },
  {
    title: 'Đổi hình thức thanh toán',
    body: 'Đơn hàng đổi hình thức thanh toán.',
    data: { MessageTypeID: 5, MasterID: 1, DataID: 11 },
  },
  {
    title: 'Đã thanh toán trực tuyến',
    body: 'Khách hàng đã thanh toán.',
    data: { MessageTypeID: 6, MasterID: 1, DataID: 12 },
  },
  {
    title: 'Lưu ý giao hàng',
    body: 'Khách hẹn lại giờ nhận.',
    data: { MessageTypeID: 7, Content: 'Đại lý Minh Phát hẹn nhận hàng <b>sau 14:00</b>.' },
  },
  { title: 'Giờ vào dock', body: 'Giờ vào dock đã thay đổi.', data: { MessageTypeID: 8, DataID: 21 } },
  { title: 'Tổng tiền COD', body: 'Chuyến hàng đã hoàn tất.', data: { MessageTypeID: 16, DataNumber: 12_450_000 } },
  {
    title: 'Kết quả đề nghị',
    body: 'Đề nghị của bạn đã được duyệt.',
    data: { MessageTypeID: 111, Content: 'Đề nghị giao thiếu hàng đã được <b>duyệt</b>.' },
  },
]
/** About the trip that somebody is driving. */
const toWhoeverDelivers = ({ record }: Trip): SampleMessage[] => [
  {
    title: 'Gọi vào dock',
    body: 'Xe của bạn được gọi vào dock.',
    data: {
      MessageTypeID: 61,
      MessageID: 508,
      Content: `Mời xe <b>${record.VehicleRegNo}</b> vào <b>dock 4</b> ngay bây giờ.`,
    },
  },
  {
    title: 'Điểm giao thay đổi',
    body: 'Điểm giao đang chạy có thay đổi.',
    data: { MessageTypeID: 112, ID: record.ListLocation.at(-1)!.ID, Content: 'Đơn hàng ở điểm giao này vừa thay đổi.' },
  },
]

/** One of each kind that the user can get, to be sent by hand. */
export function sampleMessages(user: Session): SampleMessage[] {
  const { tenant, account } = user
  // Kept in a variable because it decides both on the delivery messages and on whether to look for
  // a running trip at all.
  const delivers = may(account, 'MobileDriverTruck')
  // False without the delivery right, undefined when no trip is running; both leave out the
  // messages of toWhoeverDelivers. A trip found here needs at least one stop, as the last one's ID
  // goes into a message.
  const running = delivers && tripsOf(tenant, account).find(({ state }) => state === 'running')
  // The rights are tested one by one, so an account with several gets several groups. The array is
  // new at each call, but the constant messages in it are shared between users and must not be
  // changed by a caller.
  return [
    ...toAll,
    ...(isDriver(account) ? toDrivers(user) : []),
    ...(delivers ? toDeliveryDrivers : []),
    ...(running ? toWhoeverDelivers(running) : []),
    ...(may(account, 'MobileDriverContainer') ? toContainerDrivers : []),
    ...(may(account, 'MobileCheckTrip') ? toWarehouse : []),
    ...(may(account, 'MobileOPSForwarder') ? toForwarders : []),
  ]
}
