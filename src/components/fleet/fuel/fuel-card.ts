/*
 * Turns a fuel row into the labelled facts of a receipt card. `openFacts` serves receipts still to
 * be filled and `pastFacts` those that are over; both take the status line and the full-tank line
 * from the same small helpers. Lines that depend on an option or on the row go through `when` and
 * are spread into the list, so a condition adds or drops whole lines and leaves the order of the
 * others alone.
 */
import { fuelStatus, type FuelRow } from '@/records/fuel'
import { grouped } from '@/services/numbers'
import { when } from '@/services/values'
import type { ReceiptFact, ReceiptStatus } from '../receipt-card'

/**
 * `new` is a reserved word and can't name a constant, hence `asked`.
 */
const { new: asked, requestApproved, cancelled, toCorrect, corrected, approved, filled } = fuelStatus

const red = 'var(--van-danger-color)'

export const fuelStatuses: Record<number, ReceiptStatus> = {
  [asked]: { colour: 'var(--van-primary-color)' },
  [requestApproved]: { colour: 'var(--van-success-color)' },
  [cancelled]: { colour: red },
  [toCorrect]: { colour: 'var(--van-warning-color)' },
  [corrected]: { colour: '#4a5bc0' },
  [approved]: { colour: 'var(--van-success-color)' },
  [filled]: { colour: '#4a5bc0' },
}

/**
 * The `!` only quiets the compiler: a row without a status, or with one that has no colour above,
 * finds nothing and falls back to `inherit`.
 */
const status = ({ StatusID, StatusName }: FuelRow): ReceiptFact => [
  'Trạng thái',
  { text: StatusName, colour: fuelStatuses[StatusID!]?.colour ?? 'inherit' },
]
const fullTank = ({ IsFullFuel }: FuelRow): ReceiptFact => ['Đổ đầy bình', { holds: !!IsFullFuel }]

/** Facts of a receipt whose fuel is not filled yet. `hasDay`: the tenant plans the day on which it is to be filled. */
export const openFacts = (row: FuelRow, { hasDay, hasFull }: { hasDay: boolean; hasFull: boolean }): ReceiptFact[] => [
  ['Ngày lập phiếu', { day: row.DateReceipt }],
  ...when<ReceiptFact>(hasDay, ['Ngày đổ dầu', { day: row.DateMaterial }]),
  ['Cây xăng', row.SupplierName],
  ...when<ReceiptFact>(row.SupplierLocationName, ['Địa điểm', row.SupplierLocationName]),
  ['Nhiên liệu', row.MaterialName],
  ['Số xe', row.VehicleCode],
  ...when(hasFull, fullTank(row)),
  status(row),
]

/** Facts of a past receipt. `ofSalary`: with the requested and the approved amount, which the driver can compare. */
export function pastFacts(row: FuelRow, { ofSalary, hasFull }: { ofSalary: boolean; hasFull: boolean }): ReceiptFact[] {
  // The requested amount turns red unless the receipt is approved for at least that much. 500
  // requested and 300 approved is red, 500 and 500 is not; a null amount counts as 0.
  const isShort = row.StatusID !== approved || (row.AmountRequested ?? 0) > (row.AmountVAT ?? 0)
  return [
    ['Ngày lập phiếu', { day: row.DateReceipt }],
    ['Cây xăng', row.SupplierName],
    ['Nhiên liệu', row.MaterialName],
    ['Số xe', row.VehicleCode],
    status(row),
    ...when<ReceiptFact>(
      row.StatusID === cancelled,
      ['Lý do hủy duyệt yêu cầu', row.RejectReasonName1],
      ['Ghi chú hủy duyệt yêu cầu', row.RejectReasonNote1],
    ),
    ['Ngày đổ', { day: row.DateMaterial }],
    ['Số lượng yêu cầu', row.QuantityRequest],
    ...when<ReceiptFact>(ofSalary, [
      'Số tiền yêu cầu',
      isShort ? { text: grouped(row.AmountRequested), colour: red } : row.AmountRequested,
    ]),
    ['Số lượng thực tế', row.Quantity],
    ...when<ReceiptFact>(ofSalary, ['Số tiền đã duyệt', row.AmountVAT]),
    ['Số hóa đơn', row.InvoiceNo],
    ['Ghi chú của tài xế', row.DriverNote],
    ...when(hasFull, fullTank(row)),
  ]
}
