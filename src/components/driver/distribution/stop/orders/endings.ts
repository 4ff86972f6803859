import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { act } from '@/trips/actions'
import type { AtStop } from '../../../trip/stop/stop-session'
import type { Ending, OrderCard } from '../../../trip/orders/order-work'
import { orderStatus, type StopOrder } from '../../../trip/orders/stop-orders'
import { agreed, asksWhereTo } from './later-time'

/** An order that is about to be closed. To deliver it the driver fills in no card. */
export interface Closing {
  session: AtStop
  order: StopOrder
  ending: Ending
  card?: OrderCard
  own?: OwnEnding
}

/** What differs on a screen that closes orders in its own way. */
export interface OwnEnding {
  action: EndingRule['action']
  /** Asked before an order gets its first photo. */
  mayPhotograph(session: AtStop): Promise<boolean>
  papers(session: AtStop, order: StopOrder): PhotoOwner
  /** Asked when the driver has confirmed the end of the order. */
  mayClose(session: AtStop, order: StopOrder): Promise<boolean>
  /** The cash that the driver should have collected. */
  cash(order: StopOrder): number
  /** Runs when the driver has read that the order is closed. */
  goOn(session: AtStop): unknown
}

/** The differences between the ways to close an order. The steps are the same for all: see `close-order.ts`. */
interface EndingRule {
  /** The button below the order's papers, and its question. */
  button: string
  question: string
  action: Parameters<typeof act>[1] | ((closing: Closing) => Parameters<typeof act>[1])
  fields(closing: Closing): object
  /** The new state of its goods lines, until the trip is loaded again. */
  marks: Partial<DITOGroupProduct>
  done(closing: Closing): string
  /** The other orders stay at this stop. Otherwise the server says at which stop they are. */
  stays?: true
  /** With the last order the papers and the money of the stop are settled. */
  settles?: true
  /** Whether the last order ends with the departure. If not, the driver only goes back to the trip. */
  leaves(orders: StopOrder[]): boolean
}

const reason = ({ card }: Closing) => ({ ReasonID: card?.ReasonID, ReasonNote: card?.ReasonNote })
const isAnotherDay = ({ card }: Closing) => card?.later?.way === 'true'
const asksDispatcher = ({ session, order, card }: Closing) => !!card && asksWhereTo(session, order, card)

export const endings: Record<Ending, EndingRule> = {
  deliver: {
    button: 'Hoàn thành giao hàng',
    question: 'Bạn có chắc chắn xác nhận giao hàng không?',
    action: 'confirmCOD7pk',
    fields: () => ({}),
    marks: { DITOGroupProductStatusID: lineStatus.delivered, TypeOfDITOGroupProductReturnID: 0 },
    done: () => 'đã được xác nhận giao hàng thành công.\nVui lòng hoàn thành hết các đơn còn lại (nếu có).',
    stays: true,
    settles: true,
    leaves: () => true,
  },
  putOff: {
    button: 'Xác nhận hẹn hàng',
    question: 'Bạn có chắc chắn xác nhận hẹn hàng không?',
    action: closing => (isAnotherDay(closing) ? 'deliveryAfter_ReturnOrder2' : 'deliveryAfter_Redelivery2'),
    fields(closing) {
      const { from: DateFrom, to: DateTo } = agreed(closing.card!.later!)
      return { ...reason(closing), DateFrom, DateTo, ...(asksDispatcher(closing) && { InputBool: true }) }
    },
    marks: { IsCancelDelivery: true, CancelTypeID: 1 },
    done(closing) {
      if (!isAnotherDay(closing))
        return 'đã được xác nhận hẹn giao lại trong ngày thành công.\nVui lòng giao lại cho KH trong ngày theo thời gian đã hẹn.'
      const next = asksDispatcher(closing)
        ? 'Vui lòng thông báo đến điều phối để phê duyệt trả hàng về kho hay giữ lại xe.'
        : 'Vui lòng trả hàng về kho sau khi hoàn thành hết các đơn còn lại.'
      return `đã được xác nhận hẹn giao thành công.\n${next}`
    },
    settles: true,
    leaves: orders => orders.some(({ status }) => status === orderStatus.delivered),
  },
  cancel: {
    button: 'Xác nhận hủy',
    question: 'Bạn có chắc chắn xác nhận hủy không?',
    action: 'locationCancelDelivery',
    fields: closing => ({ ...reason(closing), StockReturnID: closing.order.LocationFromID ?? -1 }),
    marks: { IsCancelDelivery: true, CancelTypeID: 0 },
    done: () =>
      'đã được xác nhận hủy giao thành công.\nVui lòng trả hàng về kho sau khi hoàn thành hết các đơn còn lại.',
    leaves: () => false,
  },
}
