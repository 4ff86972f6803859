import type { Notification } from '../../../src/records/notification.ts'
import type { Operations, Request } from '../../tenant.ts'

type Sample = Pick<Notification, 'Message' | 'MessageTypeID' | 'TypeID' | 'Data'>

const about = (MasterID: number) => JSON.stringify({ MasterID })

/** What a driver hears of in some days, by the function that it belongs to. */
const samples: Record<string, Sample[]> = {
  MobileDriverTruck: [
    { Message: 'Bạn có chuyến mới DI2612-014, vui lòng nhận lệnh.', MessageTypeID: 1, TypeID: 1 },
    { Message: 'Chuyến DI2612-011 đã được duyệt, có thể bắt đầu chạy.', MessageTypeID: 97, TypeID: 1 },
    { Message: 'Điều phối vừa thay đổi điểm giao của chuyến DI2612-009 đang chạy.', MessageTypeID: 98, TypeID: 1 },
    { Message: 'Chuyến DI2612-006 đã hoàn tất. Cảm ơn bạn!', MessageTypeID: 100, TypeID: 1 },
  ],
  MobileDriverContainer: [
    { Message: 'Bạn có chuyến container mới CO2612-005, vui lòng nhận lệnh.', MessageTypeID: 1, TypeID: 2 },
    { Message: 'Chuyến CO2612-004 đã được duyệt.', MessageTypeID: 110, TypeID: 2 },
    { Message: 'Cảng trả vỏ của chuyến CO2612-003 đã thay đổi.', MessageTypeID: 111, TypeID: 2 },
  ],
  MobileDriverReceiptMaterial: [
    { Message: 'Phiếu đổ dầu 57 đã được duyệt 120 lít.', MessageTypeID: 40, Data: about(57) },
    { Message: 'Yêu cầu sửa chữa xe 51C-678.91 đã được duyệt.', MessageTypeID: 41, Data: about(12) },
    { Message: 'Xe 51C-678.91 sắp hết hạn đăng kiểm.', MessageTypeID: 42, Data: about(0) },
    { Message: 'Bảo hiểm xe 51C-678.91 đã được gia hạn.', MessageTypeID: 43, Data: about(15) },
  ],
  everyone: [
    { Message: 'Hệ thống bảo trì từ 23:00 đến 23:30 tối nay.', MessageTypeID: 0, Data: '' },
    { Message: 'Kho Bình Dương 2 nghỉ Chủ nhật tuần này, hàng sẽ được giao từ Kho Tân Tạo.', MessageTypeID: 0 },
  ],
}

const count = 34
const inboxes = () => new Map<number, Notification[]>()

/** The user's messages, the newest first; a few days old and older. */
function inboxOf({ tenant, account }: Pick<Request, 'tenant' | 'account'>): Notification[] {
  const all = tenant.data(inboxes)
  const own = account.functions.flatMap(({ Code }) => samples[Code] ?? []).concat(samples.everyone)
  const make = (_: unknown, i: number) => ({
    ...own[i % own.length],
    ID: account.userID * 1000 + count - i,
    CreatedDate: new Date(Date.now() - (i * 5 + 1) * 3_700_000).toISOString(),
    IsRead: i > 4,
  })
  const inbox = all.get(account.userID) ?? Array.from({ length: count }, make)
  all.set(account.userID, inbox)
  return inbox
}

export const notifications: Operations = {
  Mobile_Message_Driver: (request: Request<{ pageIndex: number; pageSize: number }>) => {
    const { pageIndex, pageSize } = request.body
    return inboxOf(request).slice((pageIndex - 1) * pageSize, pageIndex * pageSize)
  },
  /** Also asked for push messages, which are not in the list. */
  App_ReadNotify: request => {
    const message = inboxOf(request).find(({ ID }) => ID === request.body.messageID)
    if (message) message.IsRead = true
  },
}
