import { codStatus, packageStatus } from '@/records/cod'
import { settingService } from '@/services/session/setting.service'

/** The driver's names for the statuses of an order's cash. */

const { notAdvanced, declared, advanced, notCollected, collected, handedOver, cancelled, sent, completed } = codStatus

export const orderStatuses: Record<number, string | undefined> = {
  [notAdvanced]: 'Chưa ứng',
  [declared]: 'Tài xế đã ứng',
  [advanced]: 'Đã ứng',
  [notCollected]: 'Chưa thu khách hàng',
  [collected]: 'Đã thu khách hàng',
  [handedOver]: 'Đã bàn giao',
  [cancelled]: 'Huỷ ứng',
  [sent]: 'Đã gửi kế toán',
  [completed]: 'Hoàn tất',
}
/** The statuses that a driver can set, or filter by. */
export const ownStatuses = [notCollected, collected, completed].map(ID => ({ ID, Name: orderStatuses[ID]! }))

export const packageStatuses: Record<number, string | undefined> = {
  [packageStatus.created]: 'Mới tạo',
  [packageStatus.sent]: 'Đã gửi kế toán',
  [packageStatus.completed]: 'Đã hoàn tất',
}

/** The dates of an order by which the period can filter. */
export const dateTypes = [
  { ID: 1, Name: 'ETD' },
  { ID: 2, Name: 'ETA' },
  { ID: 3, Name: 'ATD' },
  { ID: 4, Name: 'ATA', isCheck: true },
]

/** One tenant calls its sales orders by the number of their invoice. */
const salesOrder = () => (settingService.data.IsGwendora ? 'hóa đơn' : 'SO')
export const salesOrderNumber = () => `Số ${salesOrder()}`

export const searchKinds = () => [
  { ID: 1, Name: 'Mã đơn hàng', placeholder: 'Nhập mã đơn hàng' },
  { ID: 2, Name: salesOrderNumber(), placeholder: `Nhập số ${salesOrder()}` },
  { ID: 3, Name: 'Tên điểm giao', placeholder: 'Nhập tên điểm giao' },
]
