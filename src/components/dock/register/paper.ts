import type { Paper } from '@/device/paper'
import { dates } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import { isForTrip, type Ticket } from './ticket'

/** A ticket to be printed, with the time at which it was opened. */
export interface PaperTicket extends Ticket {
  openedAt: Date
}
type Value = (ticket: PaperTicket) => string | null | undefined

interface Piece {
  label?: string
  value?: Value
  /** The font size, if it differs from the other text. */
  size?: string
  shown?: (ticket: PaperTicket) => unknown
}

interface PaperLine {
  /** The parts of the line, side by side. */
  pieces: Piece[]
  look?: 'title' | 'bold' | 'item' | 'wide'
  /** `isPrinted` is true on paper, and false on the screen. */
  shown?: (ticket: PaperTicket, isPrinted: boolean) => unknown
}

export interface Layout {
  paper: Paper
  lines: PaperLine[]
  /** Who signs, from left to right, and the names below the room for the signature. */
  signatures: { who: string; below?: Value[] }[]
  /** Where the partners' logos are shown, if the tenant has partners. */
  logos?: 'always' | 'onScreen'
  /** Vehicles without a trip get a code for the guard's scanner. */
  code?: true
  copies?: (ticket: PaperTicket) => number
}

const line = (label: string, value?: Value, options: Omit<PaperLine, 'pieces'> = {}): PaperLine => ({
  pieces: [{ label, value }],
  ...options,
})
const title = 'PHIẾU ĐĂNG TÀI'
const date: Value = t => dates.toDMY(t.RegisterDate)
const hour: Piece = { label: 'Giờ: ', value: t => dates.toHM(t.RegisterDate) }
const carrier: Piece = { label: 'Đơn vị vận tải: ', value: t => t.VendorCode, shown: isForTrip }
const hasNoTrip = ({ DITOMasterID }: PaperTicket) => DITOMasterID === undefined || DITOMasterID === null

/** A small ticket for the windscreen. `withHour`: with the time of the registration. */
const small = (withHour: boolean): Layout => ({
  paper: 'A6 landscape',
  logos: 'always',
  lines: [
    line(title, undefined, { look: 'title' }),
    line('Site: ', t => t.StockAddress),
    {
      pieces: [
        { label: 'Ngày: ', value: date },
        { label: 'Số tài: ', value: t => t.SortCode, size: '24px' },
      ],
    },
    { pieces: withHour ? [hour, carrier] : [carrier] },
    line('Biển số xe: ', t => t.RegNo),
    line('Trọng tải: ', t => t.Note1, { shown: (t, isPrinted) => (isPrinted ? !isForTrip(t) : hasNoTrip(t)) }),
    line('Số bằng lái: ', t => t.Note2, { shown: (t, isPrinted) => !isPrinted && hasNoTrip(t) }),
    line('Loại dock: ', t => [t.TypeOfDockName, isForTrip(t) && t.TypeOfProductLoading].filter(Boolean).join(' - ')),
  ],
  signatures: [{ who: 'Nhân viên điều phối' }, { who: 'Nhân viên bảo vệ' }],
})

const tolveg: Layout = {
  paper: 'A5 portrait',
  lines: [
    { pieces: [{ label: title, size: '23pt' }], look: 'title' },
    { pieces: [{ value: t => t.StockName, size: '14pt' }], look: 'title' },
    { pieces: [{ value: t => t.SortCode, size: '30pt' }], look: 'title' },
    {
      pieces: [
        { label: 'Ngày in: ', value: t => dates.toDMY(t.openedAt) },
        { label: 'Giờ in: ', value: t => dates.toHM(t.openedAt) },
      ],
    },
    { pieces: [carrier] },
    line('Tên tài xế: ', t => t.DriverName),
    line('Số CMND: ', t => t.DriverCard),
    line('Thông tin lấy hàng:', undefined, { look: 'bold' }),
    line('DOCK: ', undefined, { look: 'item' }),
    line('Số xe: ', t => t.RegNo, { look: 'item' }),
    line('Tên hàng: ', t => t.GroupProductName, { look: 'item' }),
    line('Số lượng: ', t => t.QuantityString, { look: 'item', shown: t => !t.isVendor }),
    line('Hình thức vận chuyển: ', t => t.TypeOfProductLoading, { look: 'item' }),
    line('Vị trí lấy hàng: ', undefined, { look: 'item' }),
  ],
  signatures: [{ who: 'Tài xế' }, { who: 'NVGN' }, { who: 'Bảo vệ' }],
  copies: ({ TypeOfDockCustomID }) => (TypeOfDockCustomID === 2 ? 1 : 2),
}

/** A large ticket, with the products and their weight. */
const large = (head: Piece): Layout => ({
  paper: 'A5 portrait',
  lines: [
    { pieces: [head], look: 'bold' },
    line('', t => t.StockAddress),
    line(title, undefined, { look: 'title' }),
    { pieces: [{ label: 'Số tài: ', value: t => t.SortCode, size: '24px' }] },
    line('Ngày: ', date),
    {
      pieces: [
        { label: 'Biển số xe: ', value: t => t.RegNo?.toUpperCase(), size: '22px' },
        { label: 'Mã chuyến: ', value: t => t.DITOMasterCode, size: '22px' },
      ],
    },
    line('Đơn vị vận tải: ', t => t.VendorFullName, { shown: isForTrip }),
    line('Tên sản phẩm: ', t => t.products),
    {
      pieces: [{ label: 'Số tấn lấy:' }, { value: t => `${t.TonTranfer} Tấn` }],
      look: 'wide',
      shown: t => (t.TonTranfer ?? 0) > 0,
    },
  ],
  signatures: [{ who: 'Tài xế', below: [t => t.DriverName, t => t.DriverAssistantName] }, { who: 'Nhân viên bảo vệ' }],
})

const kwf = large({ value: t => t.StockName })
kwf.lines.push(line('Mã đăng tài: ', t => t.RegisterCode, { shown: t => t.IsOthers }))

export const layouts = {
  general: small(false),
  tolveg,
  jexlar: { ...large({ label: 'NHÀ MÁY JEXLAR' }), logos: 'onScreen' },
  kwf: { ...kwf, code: true },
  ferunbal: small(true),
} satisfies Record<string, Layout>

/** The layout of a tenant. If several flags are set, the order below decides. */
export function layoutFor({ IsTolveg, IsJexlar, IsKWF, IsFerunbal }: TenantSettings): Layout {
  if (IsFerunbal) return layouts.ferunbal
  if (IsKWF) return layouts.kwf
  if (IsJexlar) return layouts.jexlar
  return IsTolveg ? layouts.tolveg : layouts.general
}

/** The lines of the ticket, on paper or on the screen. */
export const linesOf = ({ lines }: Layout, ticket: PaperTicket, isPrinted: boolean) =>
  lines
    .filter(({ shown }) => !shown || shown(ticket, isPrinted))
    .map(({ look, pieces }) => ({ look, pieces: pieces.filter(({ shown }) => !shown || shown(ticket)) }))
    .filter(({ pieces }) => pieces.length)
