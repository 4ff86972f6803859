import type { ItemDinner, ItemRental } from '@/records/rental'
import { dates } from '@/services/dates'
import { when } from '@/services/values'

/** Who looks at a shift: the truck's driver, or the sales staff who have rented it out. */
export type Side = 'Driver' | 'Sale'

type Fact = [label: string, value: string | number, tool?: Tool]
interface Tool {
  text: string
  run(): unknown
}
/** Buttons beside the facts, by the caption of the fact. */
export type Tools = Partial<Record<string, Tool>>

export const noNote = 'Không có ghi chú'
export const statusLabel = 'Trạng thái chuyến'

const minutes = (overtime?: number | null) => `${overtime ?? 0} phút`

/** The facts of a shift, in the order of the day. */
export function factsOf(shift: ItemRental, side: Side, { isPast = false, tools = {} as Tools } = {}): Fact[] {
  const isSale = side === 'Sale'
  // Only the running shift says that a note is missing.
  const note = (text?: string | null) => text || (isPast ? '' : noNote)
  const facts: Fact[] = [
    ['Khách hàng', shift.CustomerName ?? ''],
    ['Số xe', shift.VehicleCode ?? ''],
    isSale ? ['Tài xế', shift.DriverName ?? ''] : ['Người sử dụng xe', shift.CUSDriverName ?? ''],
    ...when<Fact>(isPast, ['Lộ trình', shift.Note ?? '']),
    ['Giờ đến công ty', dates.toDMYHM(shift.ETD)],
    ['KM bắt đầu', shift.KMStart ?? ''],
    ['N/g đầu ngày', minutes(shift.DOStart)],
    ...when<Fact>(isSale && (isPast || shift.PHTGroupOfLocationID === 1), ['Ghi chú xác nhận 1', note(shift.Note3)]),
    ['Giờ bắt đầu làm việc', dates.toDMYHM(shift.ApprovedDate)],
    ['Giờ xuất phát', dates.toDMYHM(shift.ETDRequest)],
    ['Giờ về kho', dates.toDMYHM(shift.ETARequest)],
    ['Giờ kết thúc làm việc', dates.toDMYHM(shift.ETA)],
    ...when<Fact>(isPast, ['KM kết thúc', shift.KMEnd ?? '']),
    ['Ghi chú', note(shift.Note5)],
    ...when<Fact>(
      isSale || isPast,
      ['Bắt đầu ăn tối', dates.toDMYHM(shift.DateStart)],
      ['Kết thúc ăn tối', dates.toDMYHM(shift.DateEnd)],
    ),
    ...when<Fact>(isPast, ['N/g cuối ngày', minutes(shift.DOEnd)]),
    ...when<Fact>(isPast && isSale, ['Ghi chú xác nhận 2', shift.Note4 ?? '']),
    ...when<Fact>(isPast, [statusLabel, shift.StatusName ?? '']),
  ]
  return facts.map(([label, value]) => [label, value, tools[label]])
}

/** The times of a record as texts, which the server expects beside the dates themselves. */
export const dinnerTexts = ({ DateStart, DateEnd }: Pick<ItemDinner, 'DateStart' | 'DateEnd'>) => ({
  DateStartDate: dates.toDMY(DateStart),
  DateStartHour: dates.toHM(DateStart),
  DateEndDate: dates.toDMY(DateEnd),
  DateEndHour: dates.toHM(DateEnd),
})
export const shiftTexts = (shift: ItemRental) => ({
  DateETD: dates.toDMY(shift.ETD),
  HourETD: dates.toHM(shift.ETD),
  DateETA: dates.toDMY(shift.ETA),
  HourETA: dates.toHM(shift.ETA),
  DateETDRequest: dates.toDMY(shift.ETDRequest),
  HourETDRequest: dates.toHM(shift.ETDRequest),
  DateETARequest: dates.toDMY(shift.ETARequest),
  HourETARequest: dates.toHM(shift.ETARequest),
  strApprovedDate: dates.toDMYHM(shift.ApprovedDate),
  ...dinnerTexts(shift),
})
