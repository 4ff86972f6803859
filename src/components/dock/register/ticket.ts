import type { DockTicket, RegisterReply } from '@/records/dock-registration'
import { generateQrCode } from '@/services/code/qr-image'
import { dates } from '@/services/dates'
import { grouped } from '@/services/numbers'
import type { TenantSettings } from '@/services/session/setting.service'
import type { CardRow, Host } from '../card-rows'

/** A ticket of the server's, with the texts that are derived from it. */
export interface Ticket extends DockTicket {
  /** The number of tickets from the same registration. */
  count: number
  products: string
  /** The registration code as a picture. */
  qrCode?: string
  /** The vehicle was registered in the form for drivers from outside. */
  isVendor: boolean
}

/** The products of a ticket, each one once, with its code. */
function productsOf({ ListProduct }: DockTicket): string {
  const texts = (ListProduct ?? []).map(({ ProductName, UserDefine8 }) =>
    [ProductName, UserDefine8].filter(Boolean).join(' - '),
  )
  return [...new Set(texts)].filter(Boolean).join(', ')
}

/** The weight with two decimals. The added epsilon makes halves round up that are stored as slightly less. */
const tons = ({ TonTranfer }: DockTicket) =>
  TonTranfer && TonTranfer > 0 ? Math.round((TonTranfer + Number.EPSILON) * 100) / 100 : TonTranfer

/** The tickets of a registration: one for each vehicle or trip that was registered together. */
export function ticketsOf(reply: RegisterReply, { IsKWF }: TenantSettings, isVendor: boolean): Ticket[] {
  const entries: DockTicket[] = [reply, ...(reply.ListDockRegisterChild ?? [])]
  return entries.map(entry => ({
    ...entry,
    count: entries.length,
    products: productsOf(entry),
    TonTranfer: tons(entry),
    isVendor,
    qrCode: IsKWF && entry.RegisterCode ? generateQrCode(entry.RegisterCode) : undefined,
  }))
}

export const isForTrip = ({ DITOMasterID }: DockTicket) => (DITOMasterID ?? 0) > 0
export const isCombined = ({ TypeOfRegister }: DockTicket) =>
  TypeOfRegister === 'CombineSameTrip' || TypeOfRegister === 'CombineOtherTrip'

type Condition = (ticket: Ticket, host: Host) => unknown
const registersOnly: Condition = (_, { settings }) =>
  settings.IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister
const isJexlar: Condition = (_, { tenant }) => tenant.IsJexlar
/** Drivers do all their work with the app, not only receive trips and register. */
const usesWholeApp: Condition = (ticket, host) => !registersOnly(ticket, host)

/** The rows of a ticket on the screen. */
// prettier-ignore
export const ticketRows: CardRow<Ticket>[] = [
  { label: 'NGÀY', value: t => dates.toDMY(t.RegisterDate) },
  { label: 'MÃ CHUYẾN', value: t => t.DITOMasterCode || t.MasterCode, shown: (t, host) => isForTrip(t) && (!registersOnly(t, host) || t.count > 1) },
  { label: 'TÀI XẾ', value: t => t.DriverName },
  { label: 'SỐ XE', value: t => t.RegNo },
  { label: 'TẢI TRỌNG HÀNG HÓA', value: t => `${grouped(t.TonTranfer)} TẤN`, shown: (t, host) => t.TonTranfer && !isJexlar(t, host) },
  { label: 'LOẠI HÀNG', value: t => t.ProductTypeName, shown: (t, host) => isForTrip(t) && !isJexlar(t, host) && registersOnly(t, host) },
  { label: 'LOẠI LOADING', value: t => t.TypeOfProductLoading, shown: (t, host) => isForTrip(t) && !isJexlar(t, host) && usesWholeApp(t, host) },
  { label: 'KHO', value: t => t.StockName, shown: t => t.StockName },
  { label: 'NHÀ VẬN TẢI', value: t => t.VendorShortName, shown: registersOnly },
  { label: 'LUỒNG TÀI', value: t => t.DockSchedulingFlowName, shown: registersOnly },
  { label: 'LOẠI HÌNH', value: t => t.ShipmentTypeName, shown: (t, host) => registersOnly(t, host) && host.settings.IsMobileShowInfoShipmentTypeNameMasterLocation },
  { label: 'NHÀ PHÂN PHỐI', value: t => t.LocationToName, shown: (t, host) => usesWholeApp(t, host) && !host.tenant.IsTolveg && !isJexlar(t, host) },
  { label: 'PHỤ LÁI XE', value: t => t.DriverAssistantName, shown: (t, host) => isJexlar(t, host) && usesWholeApp(t, host) },
  { label: 'SỐ TẤN LẤY', value: t => `${t.TonTranfer ?? ''} TẤN`, shown: (t, host) => isJexlar(t, host) && usesWholeApp(t, host) },
  { label: 'GIỜ ĐĂNG TÀI', value: t => dates.toHM(t.RegisterDate), shown: (t, host) => host.tenant.IsFerunbal && usesWholeApp(t, host) },
]

/** The numbers that the driver waits for, in large type. */
// prettier-ignore
export const ticketNumbers: CardRow<Ticket>[] = [
  { label: 'STT', value: t => t.SortCode },
  { label: 'STT ƯU TIÊN', value: t => t.PriorityCode, shown: (t, host) => registersOnly(t, host) && t.PriorityCode },
]

/** The number of the vehicle that was last called to the gate. Vehicles with priority have a queue of their own. */
// prettier-ignore
export const calledRows: CardRow<Ticket>[] = [
  { label: 'STT', value: t => t.SortCodeGateCalling, shown: (t, host) => registersOnly(t, host) && !t.PriorityCode },
  { label: 'STT ƯU TIÊN', value: t => t.PriorityCodeGateCalling, shown: (t, host) => registersOnly(t, host) && t.PriorityCode && t.PriorityCodeGateCalling },
]
