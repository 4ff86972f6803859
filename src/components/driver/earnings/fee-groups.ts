/*
 * Turns the driver's fee record into titled groups of figures, each with the button that leads to
 * its list. A row first gives its approved amount, then smaller part figures for what was refused
 * or is still open. Trip rows are all used, while repairs and fuel take just the first row of
 * their list. A group is dropped only when it has no rows, because a row yields at least one
 * figure.
 */
import type { DriverFee, FeeRow, ReceiptFeeRow } from '@/records/earnings'
import { grouped } from '@/services/numbers'
import { when } from '@/services/values'
import type { Figure } from './Figures.vue'

export interface FeeGroup {
  title: string
  figures: Figure[]
  /** The button for the list of trips or receipts behind the figures. */
  list: { caption: string; kind: 'trips' | 'repairs' | 'fuel' }
}

const above0 = (amount?: number | null) => (amount ?? 0) > 0

/**
 * The approved amount is kept even at zero; the refused part needs an amount above zero.
 */
const decided = ({ FeeName, ApprovedFee, UnapprovedFee }: FeeRow): Figure[] => [
  { caption: FeeName, value: grouped(ApprovedFee, 0) },
  ...when(above0(UnapprovedFee), { caption: 'Không được duyệt:', value: grouped(UnapprovedFee, 0), isPart: true }),
]

const ofTrips = (row: FeeRow): Figure[] => [
  ...decided(row),
  ...when(above0(row.PendingFee), {
    caption: 'Chưa xử lý:',
    value: grouped(row.PendingFee, 0),
    isPart: true,
    warning: true,
  }),
]

/**
 * The number of receipts decides here, not their amount: two open receipts with a PendingFee of 0
 * still give a warning line.
 */
const ofReceipts = (row: ReceiptFeeRow): Figure[] => [
  ...decided(row),
  ...when(above0(row.TotalPendingReceipt), {
    caption: `Có ${row.TotalPendingReceipt} phiếu chưa xử lý`,
    value: grouped(row.PendingFee, 0),
    isPart: true,
    warning: true,
  }),
]

/** The parts of the salary. Parts without figures are left out. */
export const feeGroups = ({ FeeByTrips, FeeByReceiptRepairs, FeeByReceiptMaterials }: DriverFee): FeeGroup[] =>
  [
    {
      title: 'Chi phí theo chuyến:',
      figures: (FeeByTrips ?? []).flatMap(ofTrips),
      list: { caption: 'Xem chuyến đã chạy', kind: 'trips' as const },
    },
    {
      title: 'Chi phí sửa chữa:',
      figures: (FeeByReceiptRepairs ?? []).slice(0, 1).flatMap(ofReceipts),
      list: { caption: 'Xem phiếu sửa chữa', kind: 'repairs' as const },
    },
    {
      title: 'Chi phí nhiên liệu:',
      figures: (FeeByReceiptMaterials ?? []).slice(0, 1).flatMap(ofReceipts),
      list: { caption: 'Xem phiếu nhiên liệu', kind: 'fuel' as const },
    },
  ].filter(({ figures }) => figures.length)
