/*
 * Makes up an inbox for each user on first request and then serves it in pages. Builders such as
 * `aboutTrip` and `aboutRequest` turn the driver's trips and approved requests into samples, to
 * which `inboxOf` gives dates, order, IDs and read marks. The finished inbox is stored with the
 * tenant, so paging and `App_ReadNotify` work on the same message objects.
 */
import type { Notification } from '../../../src/records/notification.ts'
import { isDriver } from '../../data/by-driver.ts'
import { containerTripsOf } from '../../data/container.ts'
import { tripsOf } from '../../data/distribution.ts'
import { approvedRequest, receiptKinds, type ReceiptKind } from '../../data/receipts.ts'
import type { Operations, Request, Session } from '../../tenant.ts'

/** Without a date of its own it came today. */
type Sample = Omit<Notification, 'ID' | 'CreatedDate' | 'IsRead'> & { CreatedDate?: string }

/**
 * The part of a request that the builders need, so a whole request can be passed as well.
 */
type Recipient = Pick<Session, 'tenant' | 'account'>

/** Nobody has more messages. */
const count = 34

/** A message about the driver's next trip in this state, or about each one that he has completed. */
function aboutTrip(
  trips: typeof tripsOf | typeof containerTripsOf,
  wanted: string,
  text: (code: string) => string,
  MessageTypeID: number,
) {
  // Tells the two sources apart by the function itself. A wrapper around `tripsOf` would count as
  // the container source and give 2.
  const TypeID = trips === tripsOf ? 1 : 2
  return ({ tenant, account }: Recipient): Sample[] =>
    trips(tenant, account)
      .filter(({ state }) => state === wanted)
      .slice(0, wanted === 'completed' ? count : 1)
      .map(({ record }) => ({
        Message: text(record.Code),
        MessageTypeID,
        TypeID,
        CreatedDate: (wanted === 'completed' && record.ListLocation.at(-1)?.DateLeave?.toString()) || undefined,
      }))
}

/** A message about the driver's approved request of this kind, if he has one. */
const aboutRequest =
  (kind: ReceiptKind, MessageTypeID: number) =>
  (driver: Recipient): Sample[] => {
    // Without an approved request both fields are undefined. The text is still put together below,
    // but the check of `MasterID` then discards it and the answer is an empty list.
    const { ID: MasterID, ReceiptCode } = approvedRequest(driver, kind) ?? {}
    const Message = `${receiptKinds[kind].name} ${ReceiptCode} đã được duyệt.`
    return MasterID ? [{ Message, MessageTypeID, Data: JSON.stringify({ MasterID }) }] : []
  }

/** What everybody hears of. */
const ofAll: Sample[] = [
  { Message: 'Hệ thống bảo trì từ 23:00 đến 23:30 tối nay.', MessageTypeID: 0, Data: '' },
  {
    Message:
      '<p>Từ thứ Hai, <b>xe trên 5 tấn</b> không vào Quốc lộ 1 đoạn Bến Lức từ 6 đến 9 giờ.</p><p>Sơ đồ đường tránh ở hình đính kèm.</p>',
    MessageTypeID: 0,
    IsMustRead: true,
    ListFileID: [1, 2],
  },
  { Message: 'Kho Bình Dương 2 nghỉ Chủ nhật tuần này, hàng sẽ được giao từ Kho Tân Tạo.', MessageTypeID: 0 },
]

/** What drivers hear of. */
const ofDrivers = [
  aboutTrip(tripsOf, 'new', code => `Bạn có chuyến mới ${code}, vui lòng nhận lệnh.`, 1),
  aboutTrip(tripsOf, 'accepted', code => `Chuyến ${code} đã được duyệt, có thể bắt đầu chạy.`, 97),
  aboutTrip(tripsOf, 'running', code => `Điều phối vừa thay đổi điểm giao của chuyến ${code} đang chạy.`, 98),
  aboutTrip(containerTripsOf, 'new', code => `Bạn có chuyến container mới ${code}, vui lòng nhận lệnh.`, 1),
  aboutTrip(containerTripsOf, 'accepted', code => `Chuyến ${code} đã được duyệt.`, 110),
  aboutTrip(containerTripsOf, 'running', code => `Cảng trả vỏ của chuyến ${code} đã thay đổi.`, 111),
  aboutRequest('fuel', 40),
  aboutRequest('TypeOfReceiptRepairSmall', 41),
  aboutRequest('TypeOfReceiptRegistry', 42),
  aboutRequest('TypeOfReceiptInsurance', 43),
  (): Sample[] => [
    {
      Message: 'Anh nhớ mang giấy khám sức khỏe mới đến văn phòng trước ngày 10.',
      MessageTypeID: 0,
      TypeDriverID: 2,
      IsMustRead: true,
    },
  ],
  () => ofAll,
  aboutTrip(tripsOf, 'completed', code => `Chuyến ${code} đã hoàn tất. Cảm ơn bạn!`, 100),
  aboutTrip(containerTripsOf, 'completed', code => `Chuyến container ${code} đã hoàn tất. Cảm ơn bạn!`, 100),
]

/**
 * Keyed by `userID`.
 */
const inboxes = () => new Map<number, Notification[]>()

/** The user's messages, the newest first. */
function inboxOf({ tenant, account }: Recipient): Notification[] {
  // Built once per user: trips that change state later add no messages, and read marks survive
  // from one request to the next.
  const all = tenant.data(inboxes)
  if (!all.has(account.userID)) {
    // The drivers' builders include one for `ofAll`, so drivers get the general messages too.
    const own = isDriver(account) ? ofDrivers.flatMap(about => about({ tenant, account })) : ofAll
    // Steps of 20 minutes into the past: index 0 is 20 minutes ago, index 2 an hour ago.
    const today = (i: number) => new Date(Date.now() - (i + 1) * 1_200_000).toISOString()
    // Sorting comes before cutting, so the oldest are dropped. Dates are compared as text, which
    // needs them all in the same ISO form. IDs are given last and fall with age: user 7 gets 7034
    // for the newest, then 7033. As `count` is below 1000, users' ranges do not meet. The newest
    // five start unread, as do older ones that must be read.
    const inbox = own
      .map((message, i) => ({ ...message, CreatedDate: message.CreatedDate ?? today(i) }))
      .sort((one, other) => other.CreatedDate.localeCompare(one.CreatedDate))
      .slice(0, count)
      .map((message, i) => ({
        ...message,
        ID: account.userID * 1000 + count - i,
        IsRead: i > 4 && !message.IsMustRead,
      }))
    all.set(account.userID, inbox)
  }
  // Certain to exist, as the block above has just stored it if it was missing.
  return all.get(account.userID)!
}

export const notifications: Operations = {
  // Type 1 lets everything through, type 2 only messages with `TypeDriverID` 2. Filtering comes
  // before cutting, so pages are filled with matching messages. Pages count from 1: page 2 of size
  // 10 takes indexes 10 to 19, and a page past the end is empty.
  Mobile_Message_Driver: (request: Request<{ pageIndex: number; pageSize: number; TypeFilter: 1 | 2 }>) => {
    const { pageIndex, pageSize, TypeFilter } = request.body
    return inboxOf(request)
      .filter(({ TypeDriverID }) => TypeFilter === 1 || TypeDriverID === 2)
      .slice((pageIndex - 1) * pageSize, pageIndex * pageSize)
  },
  Mobile_Message_Driver_File: ({ origin, body }: Request<{ ListFileID: number[] }>) =>
    body.ListFileID.map(id => ({ File: `${origin}/dev/files/sample/so-do-${id}.jpg` })),
  /** Also asked for push messages, which are not in the list. */
  App_ReadNotify: request => {
    // The stored object itself, so the mark set on it shows in later pages. An unknown ID changes
    // nothing.
    const message = inboxOf(request).find(({ ID }) => ID === request.body.messageID)
    if (message) message.IsRead = true
  },
}
