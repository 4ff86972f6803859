/*
 * Words the totals shown for a customer's trip, as lines of names with their values. `quantities`
 * gives one line for each entry in the tenant's setting, in the order of `STT`, whereas
 * `tripTotals` and `containerTotals` put fixed fields into a single line. Settings and tenant
 * flags choose between litres and cubic metres, and between boxes and pieces.
 */
import { text } from '@/app/texts'
import type { CustomerCOTOMaster, CustomerDITOMaster } from '@/records/customer-trips'
import { grouped } from '@/services/numbers'
import type { TripView } from './trip-kinds'

/** One line of totals, as names with their values. */
export type TotalsLine = [name: string, value: string][]

/** The fields with the ordered, the carried and the received quantities, by the code in the setting. */
const sets = {
  Order: { name: 'Kế hoạch', fields: ['TonTotal', 'CBMTotal', 'QuantityTotal'] },
  Transfer: { name: 'Thực chở', fields: ['TonTransferTotal', 'CBMTransferTotal', 'QuantityTransferTotal'] },
  received: { name: 'Thực nhận', fields: ['TonBBGNTotal', 'CBMBBGNTotal', 'QuantityBBGNTotal'] },
} as const

/**
 * Any other code, such as 'BBGN', means the received quantities.
 */
const setOf = (code: string) => (code === 'Order' || code === 'Transfer' ? sets[code] : sets.received)
/**
 * Sorts a copy, because `sort` would otherwise reorder the settings' own array. A null `STT`
 * counts as 0 and so stands before 1; anything but an array gives an empty list.
 */
export const byPlace = <Entry extends { STT?: number | null }>(entries?: Entry[] | null): Entry[] =>
  Array.isArray(entries) ? [...entries].sort((one, other) => Number(one.STT) - Number(other.STT)) : []

/** The totals that the tenant has chosen in the settings. */
export const quantities = ({ trip, settings, tenant }: TripView<CustomerDITOMaster>): TotalsLine[] =>
  byPlace(settings.TripQuantitySetting).map(({ Code }) => {
    const { name, fields } = setOf(Code)
    // A quantity missing from the trip is shown as 0.
    const [ton, volume, quantity] = fields.map(field => grouped(trip[field] ?? 0))
    const count = tenant.IsCorvanta ? `${grouped(trip.TotalBox ?? 0)} (Số thùng)` : `${quantity} (Số lượng)`
    return [[name, `${ton} (Tấn) - ${volume} (${settings.IsMobileTruckShowLitre ? 'Lít' : 'Khối'}) - ${count}`]]
  })

/**
 * Leaves the number ungrouped, so 1234.5 stays '1234.5'. A missing value becomes an empty text,
 * but 0 is kept as '0'.
 */
const asReceived = (value?: number | string | null) => String(value ?? '')

export const tripTotals = ({ trip, settings, tenant }: TripView<CustomerDITOMaster>): TotalsLine[] => [
  [
    [text('DetailMasterTotalTon'), asReceived(trip.TonTotal)],
    [settings.IsMobileTruckShowLitre ? 'Tổng lít' : 'Tổng khối', asReceived(trip.CBMTotal)],
    tenant.IsCorvanta
      ? [text('DetailMasterTotalBox'), asReceived(trip.TotalBox)]
      : [text('DetailMasterTotalQuantity'), asReceived(trip.QuantityTotal)],
  ],
]

/**
 * An empty container number also becomes 'None', because `||` is used rather than `??`.
 */
export const containerTotals = ({ trip }: TripView<CustomerCOTOMaster>): TotalsLine[] => [
  [
    [text('DetailMasterContainerNo'), trip.ContainerNo || 'None'],
    [text('DetailMasterTypeContainer'), trip.PackingName ?? ''],
  ],
]
