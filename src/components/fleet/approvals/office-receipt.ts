/*
 * Maps a manager's receipt onto what the approval screens show: the name and colours of its
 * status, the screen that opens it, and the labelled facts for its card. The code is plain lookup
 * and holds no state; the wording of a decision in decisions.ts takes its status names from the
 * same table.
 */
import type { StateName } from '@/app/states'
import { RECEIPT_STATUS, receiptType, type ManagerReceipt } from '@/records/receipts'
import type { ReceiptFact, ReceiptStatus } from '../receipt-card'

const dark = 'var(--van-text-color)'
const red = 'var(--van-danger-color)'

/**
 * The type promises an entry for any number, but a status outside these six gives undefined at run
 * time, so decisions.ts reads the name with an optional chain.
 */
export const officeStatuses: Record<number, ReceiptStatus> = {
  [RECEIPT_STATUS.NEW]: { name: 'Mới tạo', colour: '#0b6bb5' },
  [RECEIPT_STATUS.APPROVED_REQUEST]: { name: 'Đã duyệt yêu cầu', colour: '#f7b20c', ink: dark },
  [RECEIPT_STATUS.APPROVED]: { name: 'Đã duyệt', colour: '#48ba52', ink: dark },
  [RECEIPT_STATUS.UNAPPROVED_REQUEST]: { name: 'Hủy duyệt yêu cầu', colour: red },
  [RECEIPT_STATUS.RETURN]: { name: 'Yêu cầu sửa', colour: red },
  [RECEIPT_STATUS.COMPLETE]: { name: 'Đã thực hiện', colour: '#8a3fb0' },
}

/** The screen that shows a receipt to a manager. Receipts for fuel have none: he decides on their card. */
export function screenOf({ ReceiptTypeID, IsRepairCustom }: ManagerReceipt): StateName | undefined {
  switch (ReceiptTypeID) {
    case receiptType.repair:
    case receiptType.repairCustom:
    case receiptType.returnable:
      // The IsRepairCustom flag picks the screen here, not the type: all three types share both
      // screens.
      return IsRepairCustom ? 'driverFleetRequestRepairIncurred' : 'driverFleetRequestRepair'
    case receiptType.registry:
      return 'driverFleetRequestRegistry'
    case receiptType.insurance:
      return 'driverFleetRequestInsurance'
  }
}

export const factsOf = (receipt: ManagerReceipt): ReceiptFact[] => [
  ['Loại phiếu', receipt.TypeOfReceiptName],
  ['Ngày lập phiếu', { day: receipt.DateReceipt }],
  ['Số xe', receipt.VehicleNo],
  ['Tài xế', receipt.DriverName],
  ['Số tiền', receipt.Amount],
  ['Nội dung', receipt.Note],
]
