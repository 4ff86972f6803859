import type { Notification } from '../../../src/records/notification.ts'
import { vehicles } from '../../data/company.ts'
import { containerTripsOf } from '../../data/container.ts'
import { tripsOf } from '../../data/distribution.ts'
import type { Operations, Request } from '../../tenant.ts'

type Sample = Omit<Notification, 'ID' | 'CreatedDate' | 'IsRead'>

const about = (MasterID: number) => JSON.stringify({ MasterID })

type Recipient = Pick<Request, 'tenant' | 'account'>

/** A message about the driver's trip in this state, if he has one. */
function aboutTrip(
  trips: typeof tripsOf | typeof containerTripsOf,
  wanted: string,
  text: (code: string) => string,
  MessageTypeID: number,
) {
  const TypeID = trips === tripsOf ? 1 : 2
  return ({ tenant, account }: Recipient): Sample[] =>
    trips(tenant, account)
      .filter(({ state }) => state === wanted)
      .slice(0, 1)
      .map(({ record }) => ({ Message: text(record.Code), MessageTypeID, TypeID }))
}

const aboutTrips = [
  aboutTrip(tripsOf, 'new', code => `Bạn có chuyến mới ${code}, vui lòng nhận lệnh.`, 1),
  aboutTrip(tripsOf, 'accepted', code => `Chuyến ${code} đã được duyệt, có thể bắt đầu chạy.`, 97),
  aboutTrip(tripsOf, 'running', code => `Điều phối vừa thay đổi điểm giao của chuyến ${code} đang chạy.`, 98),
  aboutTrip(tripsOf, 'completed', code => `Chuyến ${code} đã hoàn tất. Cảm ơn bạn!`, 100),
  aboutTrip(containerTripsOf, 'new', code => `Bạn có chuyến container mới ${code}, vui lòng nhận lệnh.`, 1),
  aboutTrip(containerTripsOf, 'accepted', code => `Chuyến ${code} đã được duyệt.`, 110),
  aboutTrip(containerTripsOf, 'running', code => `Cảng trả vỏ của chuyến ${code} đã thay đổi.`, 111),
]

/** What else somebody hears of in some days, by the function that it belongs to. */
const samples: Record<string, Sample[]> = {
  MobileDriverReceiptMaterial: [
    { Message: 'Phiếu đổ dầu 57 đã được duyệt 120 lít.', MessageTypeID: 40, Data: about(57) },
    { Message: `Yêu cầu sửa chữa xe ${vehicles[0].plate} đã được duyệt.`, MessageTypeID: 41, Data: about(12) },
    { Message: `Xe ${vehicles[0].plate} sắp hết hạn đăng kiểm.`, MessageTypeID: 42, Data: about(0) },
    { Message: `Bảo hiểm xe ${vehicles[0].plate} đã được gia hạn.`, MessageTypeID: 43, Data: about(15) },
  ],
  everyone: [
    { Message: 'Hệ thống bảo trì từ 23:00 đến 23:30 tối nay.', MessageTypeID: 0, Data: '' },
    {
      Message:
        '<p>Từ thứ Hai, <b>xe trên 5 tấn</b> không vào Quốc lộ 1 đoạn Bến Lức từ 6 đến 9 giờ.</p><p>Sơ đồ đường tránh ở hình đính kèm.</p>',
      MessageTypeID: 0,
      IsMustRead: true,
      ListFileID: [1, 2],
    },
    {
      Message: 'Anh nhớ mang giấy khám sức khỏe mới đến văn phòng trước ngày 10.',
      MessageTypeID: 0,
      TypeDriverID: 2,
      IsMustRead: true,
    },
    { Message: 'Kho Bình Dương 2 nghỉ Chủ nhật tuần này, hàng sẽ được giao từ Kho Tân Tạo.', MessageTypeID: 0 },
  ],
}

const count = 34
const inboxes = () => new Map<number, Notification[]>()

/** The user's messages, the newest first; a few days old and older. */
function inboxOf({ tenant, account }: Recipient): Notification[] {
  const all = tenant.data(inboxes)
  const isDriver = account.driverID > 0
  const own = [
    ...(isDriver ? aboutTrips.flatMap(ofTrip => ofTrip({ tenant, account })) : []),
    ...account.functions.flatMap(({ Code }) => samples[Code] ?? []),
    ...samples.everyone,
  ]
  const make = (_: unknown, i: number) => ({
    ...own[i % own.length],
    ID: account.userID * 1000 + count - i,
    CreatedDate: new Date(Date.now() - (i * 5 + 1) * 3_700_000).toISOString(),
    IsRead: i > 4 && !(i < own.length && own[i].IsMustRead),
  })
  const inbox = all.get(account.userID) ?? Array.from({ length: count }, make)
  all.set(account.userID, inbox)
  return inbox
}

export const notifications: Operations = {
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
    const message = inboxOf(request).find(({ ID }) => ID === request.body.messageID)
    if (message) message.IsRead = true
  },
}
