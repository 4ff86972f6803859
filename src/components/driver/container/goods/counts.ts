/*
 * Lets the driver enter the quantities of goods at a container stop, either received or delivered.
 * Both click handlers run the same `enter`, and the `sides` table supplies what differs: title,
 * server action, the location field that picks the lines, and the invoice column. A successful
 * save ends in a reload of the session.
 */
import type { COTOGroupProduct } from '@/records/container'
import { grouped } from '@/services/numbers'
import { when } from '@/services/values'
import { enterQuantities, type QuantityColumn, type QuantityView } from '@/flows/quantities/enter-quantities'
import { searchOfLong } from '../../trip/goods/columns'
import { textOf } from '../../trip/goods/fields'
import { stopNow } from '../../trip/stop/stop-now'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'

type Line = COTOGroupProduct
type Column = QuantityColumn<Line>

/**
 * A column without `edit`, which only shows its field.
 */
const reads = (caption: string, field: keyof Line): Column => ({ caption, text: textOf(field) })

/** The quantities that are received at a stop, and those that are delivered there. */
const sides = {
  received: {
    title: 'Nhập sản lượng nhận',
    action: 'editgroupproducttransfer',
    place: 'LocationFromID',
    invoice: { caption: 'Số chứng từ nhận hàng', edit: 'ReceivedInvoiceNumber', as: 'text' },
    asksInvoice: 'IsShowReceivedInvoiceNumber',
  },
  delivered: {
    title: 'Nhập sản lượng giao',
    action: 'editgroupproduct',
    place: 'LocationToID',
    invoice: { caption: 'Số chứng từ giao hàng', edit: 'DeliveredInvoiceNumber', as: 'text' },
    asksInvoice: 'IsShowDeliveredInvoiceNumber',
  },
} as const

/**
 * `QuantityTranfer` is entered on receipt and only shown on delivery, where `QuantityBBGN` is
 * entered against it.
 */
function quantities({ trip, tenant }: AtContainerStop, side: keyof typeof sides): Column[] {
  if (side === 'received') return [{ caption: 'Sản lượng nhận', edit: 'QuantityTranfer' }]
  const difference: Column = {
    caption: 'Chênh lệch',
    // Delivered minus received, with a missing quantity as 0: 8 delivered of 10 received gives -2,
    // and nothing entered yet gives -10.
    text: ({ QuantityBBGN, QuantityTranfer }) => grouped((QuantityBBGN ?? 0) - (QuantityTranfer ?? 0)),
    shown: line => line.IsOverTransfer,
  }
  return [
    reads('Sản lượng nhận', 'QuantityTranfer'),
    { caption: 'Sản lượng giao', edit: 'QuantityBBGN' },
    ...when(tenant.IsTruckCustomInput && !trip.IsMobileOwner, difference),
  ]
}

/**
 * The invoice column comes last, and only if the trip's own flag for this side asks for it.
 */
function viewOf(session: AtContainerStop, side: keyof typeof sides, lines: Line[]): QuantityView<Line> {
  const { trip, tenant } = session
  const { invoice, asksInvoice } = sides[side]
  return {
    search: searchOfLong(lines),
    columns: [
      ...when(
        tenant.IsWembrix,
        reads('Số bill', 'Bill'),
        reads('Tên tàu', 'VesselMasterName'),
        reads('Tên điểm giao', 'LocationToName'),
      ),
      reads('Nhóm hàng', 'GroupProductCode'),
      reads('Hàng hóa', 'ProductCode'),
      reads('Đơn vị', 'Unit'),
      reads('Sản lượng kế hoạch', 'QuantityPlan'),
      ...quantities(session, side),
      ...when(trip[asksInvoice], invoice),
    ],
  }
}

async function enter(session: AtContainerStop, side: keyof typeof sides) {
  const { trip, stop, reload } = session
  const { title, action, place } = sides[side]
  // Takes the trip from its argument but the stop from the session that opened the form. `stopNow`
  // gets the same function, so both pick lines by one rule.
  const linesOf = ({ trip }: AtContainerStop) => trip.ListGroupProduct.filter(line => line[place] === stop.LocationID)
  const lines = linesOf(session)
  const saved = await enterQuantities(lines, {
    title,
    close: 'Đóng',
    view: viewOf(session, side, lines),
    now: stopNow(session, linesOf),
    // Sets the counted quantities: a second try does no harm.
    save: ListGroupProduct => actOnContainer(trip, action, { ListGroupProduct }, { done: 'Thao tác thành công !!!' }),
  })
  // Without a save, the session stays as it is and nothing is loaded again.
  if (saved) await reload()
}

export const onInputGroupProductLoad_Click = (session: AtContainerStop) => enter(session, 'received')
export const onInputGroupProductUnLoad_Click = (session: AtContainerStop) => enter(session, 'delivered')
