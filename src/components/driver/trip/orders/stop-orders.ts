import { requestKind } from '@/records/action-request'
import { keptOnBoard, lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { TenantSettings } from '@/services/session/setting.service'
import { exact, groupBy, sum } from '@/services/values'
import type { StopWord } from '@/trips/stop/stop-status'

/** How an order stands at a stop. */
export const orderStatus = { waiting: 1, backToStock: 2, delivered: 3, cancelled: 4, putOff: 5 } as const

/** An order at a stop: the fields of its first goods line, and what follows from all of its lines. */
export interface StopOrder extends Omit<DITOGroupProduct, 'ID'> {
  lines: DITOGroupProduct[]
  status: number
  /** The line that decides over the status, where one of them does. */
  decidedBy?: DITOGroupProduct
  /** The driver has typed delivered quantities that are not saved yet. The cash is worked out from them. */
  isCounted?: boolean
  /** The planned cash, and the amount that the screen has asked for. */
  RoutePrice: number
  amount: number
  /** 0 where none is agreed. */
  TypeOfPaymentID: number
}

/** Works out the cash of one order from its lines. */
type Amount = (lines: DITOGroupProduct[]) => number

/** Multiplies by whole percents: 1.15 times 70 comes out a little below 80.5. */
const exactPriceOf = ({ CODUnitPrice, Tax }: DITOGroupProduct, quantity: number) =>
  ((CODUnitPrice ?? 0) * quantity * (100 + (Tax ?? 0))) / 100
/** The price of a quantity, tax included. */
export const priceOf = (line: DITOGroupProduct, quantity: number) => Math.round(exactPriceOf(line, quantity))

const planned: Amount = ([{ RoutePrice }]) => RoutePrice ?? 0

/** The quantity from which each amount is worked out. */
const followed = { CODTransfer: 'QuantityTranfer', CODBBGN: 'QuantityBBGN' } as const

/**
 * The cash of an order by the loaded or the delivered quantities: the server's own figure, the planned one where
 * nothing can be changed any more, or one worked out from unsaved quantities.
 */
export function cashBy(amount: keyof typeof followed, lines: DITOGroupProduct[], isCounted = false): number {
  const [{ IsDisabledEdit, StatusActionID }] = lines
  if (isCounted) return exact(lines.reduce((total, line) => total + exactPriceOf(line, line[followed[amount]] ?? 0), 0))
  if (!IsDisabledEdit) return sum(lines, amount)
  return StatusActionID === requestKind.cancelDelivery ? 0 : planned(lines)
}

/** The cash for the delivered goods, unless the driver has collected another amount, or somebody has corrected it. */
export const deliveredAmount = (lines: DITOGroupProduct[], isCounted = false, collected?: number) =>
  lines[0].IsCODEdited ? (lines[0].CODEdited ?? 0) : (collected ?? cashBy('CODBBGN', lines, isCounted))

/** The orders of a stop, in the order in which its goods lines name them. */
export const ordersOf = (lines: DITOGroupProduct[], amount = planned): StopOrder[] =>
  groupBy(lines, ({ OrderID }) => OrderID).map(own => ({
    ...own[0],
    ...statusOf(own),
    lines: own.map(withEmpties),
    HasUpload: own.some(({ HasUpload }) => HasUpload),
    LocationFromIsHub: own.some(({ LocationFromIsHub }) => LocationFromIsHub),
    RoutePrice: planned(own),
    amount: amount(own),
    TypeOfPaymentID: own[0].TypeOfPaymentID ?? 0,
  }))

/** What the driver has typed or chosen about an order at its delivery, until the server has it. */
export interface OrderEdit {
  /** The delivered quantities, by goods line. */
  lines: Record<number, number>
  /** The typed quantities have been sent. If the server shows them they are saved, even if its answer was lost. */
  isSent?: boolean
  /** The cash that was collected. */
  cod?: number
  /** The stock that goods go back to. */
  warehouse?: number
}

export function withEdit(order: StopOrder, { lines: typed, isSent, cod }: OrderEdit): StopOrder {
  const isSaved = ({ ID, QuantityBBGN }: DITOGroupProduct) => !(ID in typed) || typed[ID] === QuantityBBGN
  const lines = order.lines.map(line => withEmpties({ ...line, QuantityBBGN: typed[line.ID] ?? line.QuantityBBGN }))
  const isCounted = Object.keys(typed).length > 0 && !(isSent && order.lines.every(isSaved))
  return { ...order, lines, isCounted, amount: deliveredAmount(lines, isCounted, cod) }
}

/** As many empties come back as were handed over. */
const withEmpties = (line: DITOGroupProduct) =>
  line.IsPackageReturn ? { ...line, QuantityReturn: line.QuantityBBGN } : line

function statusOf(lines: DITOGroupProduct[]): Pick<StopOrder, 'status' | 'decidedBy'> {
  const cancelled = lines.filter(({ IsCancelDelivery }) => IsCancelDelivery)
  const forGood = cancelled.find(({ CancelTypeID }) => CancelTypeID !== 1)
  const back = lines.find(({ TypeOfDITOGroupProductReturnID }) => (TypeOfDITOGroupProductReturnID ?? 0) > 0)
  if (forGood) return { status: orderStatus.cancelled, decidedBy: forGood }
  if (cancelled.length) return { status: orderStatus.putOff, decidedBy: cancelled[0] }
  if (back) return { status: orderStatus.backToStock, decidedBy: back }
  return { status: isDelivered(lines) ? orderStatus.delivered : orderStatus.waiting }
}

/** The order still has to be dealt with at this stop. */
export const isWaiting = ({ status }: StopOrder) => status <= orderStatus.backToStock

export const hasRequest = ({ StatusActionRequestID }: Pick<DITOGroupProduct, 'StatusActionRequestID'>) =>
  (StatusActionRequestID ?? 0) > 0
/** The dispatcher has decided about the order. */
export const hasOutcome = ({ StatusActionID }: Pick<DITOGroupProduct, 'StatusActionID'>) => (StatusActionID ?? 0) > 0

/** An order is closed only once at a stop, in one way or another: the names of its posts for `once`. */
export const endsAt = ({ ID }: { ID: number }, orders: number[]) => orders.map(order => `end of ${order} at ${ID}`)
export const isDelivered = (lines: DITOGroupProduct[]) =>
  lines.length > 0 && lines.every(({ DITOGroupProductStatusID }) => DITOGroupProductStatusID === lineStatus.delivered)

const red = '#c8321f'
const green = '#187a42'
const orange = '#b35900'
const teal = '#00736a'

/** How a request for the dispatcher has ended, in the words of one tenant. */
export const ended: Record<number, StopWord | undefined> = {
  [requestKind.cancelDelivery]: { text: 'Huỷ giao', colour: red },
  [requestKind.partialDelivery]: { text: 'Giao 1 phần', colour: orange },
  [requestKind.redeliverOtherDay]: { text: 'Hẹn giao trả về kho', colour: orange },
  [requestKind.adjustCOD]: { text: 'Chênh lệch COD', colour: orange },
  [requestKind.partialDeliveryAndCOD]: { text: 'Giao 1 phần và chênh lệch COD', colour: orange },
}

/** How an order stands, in the words of the tenant. */
export function orderWord(order: StopOrder, { Is7pk, IsMeridox }: TenantSettings): StopWord {
  const action = order.StatusActionID ?? 0
  if (Is7pk && action === requestKind.cancelDelivery) return { text: 'Huỷ giao', colour: teal }
  if (Is7pk && hasRequest(order)) return { text: 'Đang chờ duyệt', colour: teal }
  return (IsMeridox && ended[action]) || usualWord(order, !!IsMeridox)
}

function usualWord({ status, decidedBy }: StopOrder, isMeridox: boolean): StopWord {
  const kept = decidedBy?.StatusKeepInVehicleConfirmID
  const asked = 'Chờ phê duyệt trả kho'
  const words: Record<number, StopWord> = {
    [orderStatus.waiting]: { text: 'Đợi giao', colour: red },
    [orderStatus.backToStock]: { text: kept === keptOnBoard.asked ? asked : 'Đợi giao về kho', colour: red },
    [orderStatus.delivered]: { text: 'Đã giao', colour: isMeridox ? '#0e6f96' : green },
    [orderStatus.cancelled]: { text: 'Đã hủy', colour: '#52636f' },
    [orderStatus.putOff]: {
      text:
        kept === keptOnBoard.asked
          ? asked
          : kept === keptOnBoard.agreed
            ? 'Đã hẹn giao, giữ lại xe'
            : 'Đã hẹn giao, trả về kho',
      colour: '#3b5fd9',
    },
  }
  return words[status]
}
