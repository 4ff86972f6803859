/*
 * Holds the Vietnamese names for the statuses of a trip's cash and for the ways of advancing it,
 * and finds a name by its ID.
 */
import { codStatus } from '@/records/cod'

/** The office's names for the statuses of a trip's cash, in the order of the filter. */
export const codStatuses = [
  { ID: codStatus.notAdvanced, Name: 'Chưa ứng' },
  { ID: codStatus.declared, Name: 'Tài xế đã ứng' },
  { ID: codStatus.advanced, Name: 'Đã ứng' },
  { ID: codStatus.collected, Name: 'Đã thu khách hàng' },
  { ID: codStatus.handedOver, Name: 'Đã bàn giao' },
  { ID: codStatus.cancelled, Name: 'Hủy ứng' },
  { ID: codStatus.sent, Name: 'Đã gửi kế toán' },
  { ID: codStatus.completed, Name: 'Đã hoàn tất' },
]

const advanceTypes = [
  { ID: 0, Name: 'Chưa chọn' },
  { ID: 11, Name: 'Tiền mặt' },
  { ID: 22, Name: 'Zalo' },
  { ID: 33, Name: 'Momo' },
]

/**
 * A missing or unknown ID gives an empty string: advanceTypeName(11) is 'Tiền mặt',
 * advanceTypeName(12) is ''.
 */
const nameIn = (rows: { ID: number; Name: string }[]) => (id?: number) => rows.find(({ ID }) => ID === id)?.Name ?? ''
export const statusName = nameIn(codStatuses)
export const advanceTypeName = nameIn(advanceTypes)
