import { searchKind, type ItemRegister, type SearchKind } from '@/records/dock-registration'
import type { TenantSettings } from '@/services/session/setting.service'
import { distinct } from '@/services/values'
import type { ListName } from './lists'

/** Everything that decides which rows the form has: the tenant's flags, and the state of the form. */
export interface Situation extends TenantSettings {
  /** The form is for drivers from outside, not for the firm's own. */
  isVendor: boolean
  kind: SearchKind
  /** There is more than one kind of dock to choose from. */
  severalDocks: boolean
  /** Drivers use the app only to receive trips and to register. */
  registersOnly: boolean
  /** The carrier's vehicles are listed, so the driver chooses one in place of typing its plate. */
  picksVehicle: boolean
}
type Condition = (at: Situation) => unknown

/** Buttons beside a field: "scan" fills it from a code, "search" looks up the vehicle or trip that it names. */
type Tool = 'scan' | 'search'

export interface TextRow {
  text: keyof ItemRegister
  hint?: string
  tools?: Tool[]
  keyboard?: 'tel' | 'numeric'
  /** The keyboard starts with capitals, for plates and codes. */
  capitals?: true
}

export type FormRow = {
  label: string | ((at: Situation) => string)
  shown: Condition
  /** The field has to be filled in, and shows a star. */
  marked?: Condition
} & (
  | TextRow
  /** The main field: the driver first chooses what kind of text he types there, such as a plate or a trip's code. */
  | { kinds: SearchKind[]; scans: Condition; hint?: (at: Situation) => string }
  | { list: ListName }
)

export const kindNames: Record<SearchKind, string> = {
  [searchKind.plate]: 'SỐ XE',
  [searchKind.trip]: 'MÃ CHUYẾN',
  [searchKind.registration]: 'MÃ ĐĂNG TÀI',
}

const { plate, trip, registration } = searchKind
const plateHint = 'VD: 86D-12345'

/** The rows of every form, from top to bottom. */
// prettier-ignore
const head: FormRow[] = [
  { label: 'LOẠI DOCK', list: 'dock', shown: t => t.severalDocks || !(t.IsFerunbal || t.IsRWQVixta || t.registersOnly), marked: t => t.isVendor && t.IsQuillbert },
  { label: 'TÌM THEO', kinds: [plate, trip], scans: t => t.kind === trip && !t.registersOnly, shown: t => !t.isVendor },
  { label: 'MÃ CHUYẾN', text: 'MasterCodeInput', capitals: true, hint: 'VD: CO0021263', tools: ['scan', 'search'], shown: t => t.isVendor && t.IsRWQVixta },
  { label: 'NHÀ VẬN TẢI', list: 'carrier', shown: t => t.isVendor && t.IsFerunbal && !t.IsQuillbert },
  { label: 'SỐ XE', text: 'RegNoInput', capitals: true, hint: plateHint, shown: t => t.isVendor && !t.IsQuillbert && !t.picksVehicle, marked: t => t.IsRWQVixta || t.IsFerunbal },
  { label: 'SỐ XE', list: 'vehicle', shown: t => t.isVendor && !t.IsQuillbert && t.picksVehicle, marked: t => t.IsRWQVixta || t.IsFerunbal },
  { label: 'SỐ CONTAINER', text: 'ContainerNo', capitals: true, hint: 'VD: TCLU4821003', shown: t => t.isVendor && t.IsRWQVixta },
  { label: 'KHO ĐĂNG TÀI', list: 'stock', shown: t => t.IsHBR7 },
  { label: 'CỔNG', list: 'gate', shown: t => t.IsHBR7 },
  { label: 'MÔ TẢ DOCK', list: 'business', shown: t => t.isVendor && t.IsQuillbert && !t.IsIXO, marked: () => true },
  { label: 'TÌM THEO', kinds: [plate, registration], scans: t => t.kind === registration, hint: t => (t.kind === plate ? plateHint : 'VD: RE000001'), shown: t => t.isVendor && t.IsQuillbert, marked: () => true },
]

/** Further rows for drivers from outside. */
// prettier-ignore
const details: FormRow[] = [
  { label: 'SỐ XE/CONTAINER', text: 'RegNo', capitals: true, hint: plateHint, shown: t => t.kind === registration, marked: t => t.IsQuillbert },
  { label: 'NHÀ VẬN TẢI', list: 'carrier', shown: t => t.IsQuillbert, marked: () => true },
  { label: 'HỌ TÊN TÀI XẾ', text: 'DriverName', hint: 'VD: Nguyễn Văn An', shown: () => true, marked: t => t.IsRWQVixta },
  { label: 'SỐ ĐIỆN THOẠI', text: 'DriverTel', hint: 'VD: 0900000000', keyboard: 'tel', shown: () => true, marked: t => t.IsRWQVixta },
  { label: 'SỐ CONTAINER', text: 'Note4', capitals: true, hint: 'VD: BCDE1234567', shown: t => t.IsIXO },
  { label: t => (t.IsQuillbert ? 'ĐẠI LÝ/KHO GIAO' : 'NPP/KHO'), text: 'LocationToName', hint: 'VD: Đại lý Minh Phát - Quận 7', shown: t => !t.IsKWF && !t.IsFerunbal },
  { label: 'SỐ CCCD', text: 'DriverCard', hint: 'VD: 079000000000', keyboard: 'numeric', shown: t => t.IsFerunbal || t.IsKWF || t.IsHBR7 },
  { label: 'KHÁCH HÀNG', list: 'customer', shown: t => t.IsKWF || t.IsFerunbal },
  { label: 'NHÀ CUNG CẤP', list: 'supplier', shown: t => t.IsKWF || t.IsFerunbal },
  { label: 'TRỌNG TẢI', text: 'Note1', hint: 'VD: 2.5T', shown: t => !t.IsIXO && !t.IsKWF && !t.IsFerunbal, marked: t => t.IsQuillbert || t.IsRWQVixta },
  { label: 'SỐ BẰNG LÁI', text: 'Note2', hint: 'VD: 790000000000', shown: t => !t.IsQuillbert && !t.IsKWF && !t.IsHBR7 },
  { label: 'NHÀ VẬN TẢI', text: 'VendorShortName', hint: 'VD: Vận tải Hoàng Long', shown: t => t.IsIXO || t.IsHBR7 },
  { label: 'LOẠI HÀNG', list: 'goods', shown: t => t.IsRWQVixta || t.IsIXO, marked: t => t.IsRWQVixta },
  { label: 'NHÓM HÀNG', list: 'productGroups', shown: t => t.IsIXO },
  { label: 'LOẠI XE', list: 'vehicleType', shown: t => t.IsKWF || t.IsFerunbal },
  { label: 'NGHIỆP VỤ KHO', list: 'business', shown: t => !t.IsIXO && !t.IsQuillbert, marked: t => t.IsRWQVixta },
  { label: 'NHÀ VẬN TẢI', list: 'carrier', shown: t => t.IsRWQVixta && !t.IsQuillbert, marked: () => true },
]

/** The rows that the form shows now. */
export const rowsAt = (at: Situation): FormRow[] =>
  [...head, ...(at.isVendor && !at.IsTolveg ? details : [])].filter(({ shown }) => shown(at))

/**
 * The lists that the form uses now: it loads them, and sends what is chosen there. Of the docks' kinds one may be decided
 * even where nobody is asked.
 */
export const listsAt = (at: Situation): ListName[] =>
  distinct(['dock', ...rowsAt(at).flatMap(row => ('list' in row ? row.list : []))])

export const labelOf = ({ label }: FormRow, at: Situation) => (typeof label === 'function' ? label(at) : label)
