import { requestKind, requestStatus } from '@/records/action-request'
import type { ReasonList } from '@/trips/reasons'

/** The rules of one kind of request. */
export interface RequestRule {
  /** The titles of a new request, and of one that waits for the decision. */
  asks?: string
  waits?: string
  hint?: string
  /** The fields above the note, in their order. `stock` is the stock to which goods are returned. */
  fields: ('reason' | 'stock')[]
  reason?: { label: string; list: ReasonList }
  /** The request needs a stock for each order, although none is shown. */
  namesStock?: boolean
  /** The driver ticks orders, and his answers apply to all of them. */
  isTicked?: boolean
  /** The request has a new time for the delivery. */
  isTimed?: boolean
}

const rules: Record<number, RequestRule | undefined> = {
  [requestKind.cancelDelivery]: {
    asks: 'Đề nghị huỷ giao',
    waits: 'Chờ duyệt huỷ giao',
    fields: ['reason', 'stock'],
    reason: { label: 'Lý do hủy', list: 'App_GroupDeliveryReason_List' },
    isTicked: true,
  },
  [requestKind.partialDelivery]: {
    asks: 'Đề nghị giao 1 phần',
    waits: 'Chờ duyệt giao 1 phần',
    fields: ['reason', 'stock'],
    reason: { label: 'Lý do huỷ một phần', list: 'App_GroupDeliveryReason_List' },
  },
  [requestKind.adjustCOD]: {
    asks: 'Đề nghị chênh lệch COD',
    waits: 'Chờ duyệt chênh lệch COD',
    fields: ['reason'],
    reason: { label: 'Lý do chênh lệch COD', list: 'App_ReasonCODEdited_List' },
  },
  [requestKind.partialDeliveryAndCOD]: {
    asks: 'Đề nghị giao 1 phần\nvà chênh lệch COD',
    waits: 'Chờ duyệt giao 1 phần\nvà chênh lệch COD',
    fields: ['stock', 'reason'],
    reason: { label: 'Lý do giao 1 phần và chênh lệch COD', list: 'App_ReasonCODEdited_List' },
  },
  [requestKind.returnDifference]: {
    asks: 'Trả về chênh lệch',
    waits: 'Chờ duyệt trả về chênh lệch',
    fields: ['reason'],
    reason: { label: 'Lý do trả về chênh lệch', list: 'App_GroupReturnDifference_List' },
    namesStock: true,
  },
  [requestKind.redeliverSameDay]: {
    asks: 'Hẹn Giao Lại Sau',
    waits: 'Hẹn Giao Lại Sau',
    hint: 'Sau khi thực hiện Hẹn giao lại sau, Tài xế sẽ giữ hàng trên xe và phải giao lại hàng cho khách theo đúng giờ đã hẹn.',
    fields: ['reason'],
    reason: { label: 'Lý do hẹn giao lại sau trong ngày', list: 'App_GroupReDeliveryReason_List' },
    isTimed: true,
  },
  [requestKind.redeliverOtherDay]: { fields: ['stock'], isTimed: true },
}

/** The rules of a kind of request. Kinds that can't be sent from here can still be read. */
export const ruleOf = (kind: number): RequestRule => rules[kind] ?? { fields: ['stock'] }

export const stockLabel = 'Chọn Kho trả về'
export const noteLabel = 'Tài xế mô tả thêm'

/** This tenant's names for the statuses of a request. */
export const statusWords: Record<number, { name: string; colour: string } | undefined> = {
  [requestStatus.waiting]: { name: 'Chờ duyệt', colour: 'var(--van-text-color-2)' },
  [requestStatus.processing]: { name: 'Đang xử lý', colour: 'var(--van-success-color)' },
  [requestStatus.approved]: { name: 'Đã được duyệt', colour: '#6c0ba9' },
  [requestStatus.refused]: { name: 'Không được duyệt', colour: 'var(--van-danger-color)' },
  [requestStatus.withdrawn]: { name: 'Tài xế hủy', colour: 'var(--van-danger-color)' },
}
