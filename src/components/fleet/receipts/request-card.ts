/*
 * Turns one row of the fleet request list into the label and value pairs of its card. The status
 * picks an entry of `requestStatuses`, whose colour marks the status text and whose `reason`, if
 * it has one, brings in two rows about the office's decision. Other rows depend on the type of
 * receipt, on `ofSalary` or on a date being there.
 */
import { fleetStatus, type FleetRequestRow } from '@/records/receipts'
import { grouped } from '@/services/numbers'
import { when } from '@/services/values'
import type { ReceiptFact, ReceiptStatus } from '../receipt-card'

const { requestApproved, requestCancelled, approved, toCorrect, corrected } = fleetStatus

const red = 'var(--van-danger-color)'

/** The colour of a request in the list. `reason` names the office's decision in the caption of its reason. */
export const requestStatuses: Record<number, ReceiptStatus & { reason?: string }> = {
  [fleetStatus.new]: { colour: 'var(--van-primary-color)' },
  [requestApproved]: { colour: 'var(--van-success-color)', reason: 'duyệt' },
  [requestCancelled]: { colour: red, reason: 'hủy duyệt' },
  [approved]: { colour: 'var(--van-success-color)', reason: 'duyệt' },
  [toCorrect]: { colour: 'var(--van-warning-color)', reason: 'yêu cầu chỉnh sửa' },
  [corrected]: { colour: '#4a5bc0' },
}

/** Facts of a driver's request. `ofSalary`: the requested amount is red if less was approved. */
export function factsOf(row: FleetRequestRow, ofSalary: boolean): ReceiptFact[] {
  // A status outside the table gives neither colour nor reason, so the two rows about a decision
  // stay out.
  const { colour, reason } = requestStatuses[row.StatusID] ?? {}
  const requested = row.AmountRequested
  // At any status but `requestApproved` this is true whatever the amounts. At that one, 500
  // requested and 300 approved is short, 500 and 500 is not; a missing amount counts as 0.
  const isShort = row.StatusID !== requestApproved || (requested ?? 0) > (row.Amount ?? 0)
  return [
    ['Loại phiếu', row.TypeOfReceiptName],
    ['Ngày lập phiếu', { day: row.DateReceipt }],
    ['Số xe/romooc', row.AssetCode],
    ...when<ReceiptFact>(!ofSalary, ['Ngày yêu cầu', { day: row.RequestDate }]),
    ...when<ReceiptFact>(row.ActualDate, ['Ngày sửa chữa thực tế', { day: row.ActualDate }]),
    ...when<ReceiptFact>(row.TypeOfReceiptCode === 'TypeOfReceiptRepairSmall_Custom', [
      'Lý do sửa chữa',
      row.ReasonName,
    ]),
    ...when<ReceiptFact>(row.TypeOfReceiptCode === 'TypeOfReceiptRepairSmall', ['Nội dung sửa chữa', row.Note1]),
    ['Trạng thái', { text: row.StatusName, colour }],
    ...when<ReceiptFact>(reason, [`Lý do ${reason}`, row.ActionReason]),
    ...when<ReceiptFact>(reason, [`Ghi chú ${reason}`, row.ActionReasonNote]),
    ['Số tiền yêu cầu', ofSalary && isShort ? { text: grouped(requested), colour: red } : requested],
    ['Số tiền đã duyệt', row.Amount],
  ]
}
