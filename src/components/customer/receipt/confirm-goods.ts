/*
 * Lets a customer confirm the quantities of goods at one stop. `confirmGoods` loads the stop's
 * lines, hands them to `confirmQuantities` either all at once or order by order through
 * `chooseOrder`, and reloads the page after a confirmation. `columnsOf` decides from the settings,
 * the tenant and the kind of trip which figures are shown and which can be edited. The columns
 * write the entered figures into the loaded line objects themselves, so display, limits and the
 * derived return share one state. The page's `view` must be loaded before any of this runs.
 */
import { chooseRow } from '@/flows/ask'
import type { QuantityColumn } from '@/flows/quantities/enter-quantities'
import { requestKind } from '@/records/action-request'
import type { CustomerDITOLocation, CustomerDITOMaster } from '@/records/customer-trips'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { exact, groupBy, when } from '@/services/values'
import {
  confirmQuantities,
  leaveConfirmed,
  markShort,
  receiptTitle,
  type ConfirmedLine,
} from '@/trips/goods/confirm-quantities'
import type { CustomerTripPage } from '../trips/use-customer-trip'
import type { StopConfirmation } from './stop-confirmations'

/** A goods line that the customer confirms. */
interface Line extends ConfirmedLine {
  OrderID?: number
  /** The number of the lot. */
  OpsGroupNote1?: string
  ContainerNo?: string
  /**
   * Set anew whenever the confirmed quantity is edited on the page of a whole trip; `limit` keeps
   * an entered value between 0 and that result.
   */
  VolumeReturn?: number | null
  /** The quantities of "giao thẳng" (delivered directly) and "sang mạn" (moved from ship to ship). */
  VolumeGT?: number | null
  VolumeSM?: number | null
  /** More may be delivered than was carried. */
  IsOverTransfer?: boolean
  /** There is an order of its own for the returned part of the line. */
  IsCreateOrderReturn?: boolean
  /** Set once the order has been confirmed. */
  QuantityConfirmStatusID?: number | null
  /**
   * If one line has an open request to return goods within the same order, `chooseOrder` leaves
   * out the whole order.
   */
  TypeOfActionRequestID?: number | null
}

/** Confirms the goods received or handed over at a stop. Once all goods are confirmed, the truck leaves the stop. */
export async function confirmGoods(page: CustomerTripPage, stop: CustomerDITOLocation, own: StopConfirmation) {
  // The ID for which the page was opened, used for both loading and leaving. The ID of the loaded
  // trip can differ from it when the page shows the part of one order.
  const { masterID, view } = page
  const { trip, settings } = view!
  const { ID: opsLocationID, LocationID: locationID } = stop
  // The edited field tells the direction: `VolumeBBGN` is what was received; otherwise goods are
  // handed over.
  const isReceipt = own.field === 'VolumeBBGN'
  // This list wants the stop's own ID beside that of its place; the others are asked by place
  // alone.
  const isByStop = own.lines === 'Customer_Distribution_DeliveryProductList'
  // Kept together because `now` below repeats exactly this request to compare the lines.
  const asked = {
    url: apiService.url.DOD[own.lines],
    data: { masterID, locationID, ...(isByStop && { opsLocationID }) },
  }
  const lines = await read<Line[]>(asked.url, asked.data)
  // `undefined` ends quietly, while `null` or an empty list is an answer without goods and is told
  // to the user.
  if (lines === undefined) return
  if (!lines?.length) return dialogService.tell('Không có hàng hóa nào cần xác nhận.')

  const about = { opsLocationID, IsConfirmStockProductRequired: own.isRequired }
  // Loads the trip again, since other orders or customers at the stop may still have to confirm. A
  // stop that is no longer found counts as not confirmed.
  async function isAllConfirmed() {
    const now = (await page.find())?.ListLocation.find(({ ID }) => ID === stop.ID)
    return now && page.kind.confirmation(now)?.isDone
  }
  // The page of a single order has nothing to choose from, so the setting matters for whole trips
  // alone.
  const isByOrder = !page.orderID && settings.IsMobileTruckConfirmStockProductByOrder
  // Here `lines` are those of one order or of the whole stop, and must not be empty. For a
  // container no `leave` is passed, so it stays at the stop.
  const confirm = (lines: Line[]) =>
    confirmQuantities(lines, {
      title: isReceipt ? receiptTitle() : 'Xác nhận sản lượng bàn giao',
      columns: columnsOf(page, own),
      field: own.field,
      needsReason: settings.IsMobileTruckConfirmStockProductRequireReasonDelivery,
      async now() {
        const now = unrefused(await apiService.call<Line[] | undefined>(asked))
        // When confirming by order, the other orders' lines are dropped, so that the fresh lines
        // cover the same goods as those being confirmed.
        return now?.filter(line => !isByOrder || line.OrderCode === lines[0]?.OrderCode)
      },
      url: apiService.url.DOD[own.update],
      about,
      order: isByOrder ? lines[0].OrderCode : undefined,
      done: `${own.done}${stop.LocationName}`,
      leave: page.kind.isContainer
        ? undefined
        : () =>
            leaveConfirmed(
              trip as CustomerDITOMaster,
              stop,
              { DITOMasterID: masterID, IsConfirmStockProductRequired: own.isRequired },
              page.find as () => Promise<CustomerDITOMaster | undefined>,
            ),
      isAllConfirmed,
    })
  const isConfirmed = isByOrder ? await chooseOrder(lines, confirm) : await confirm(lines)
  // Giving up leaves the page as it is; a confirmation changes the stop, so the trip is loaded
  // again.
  if (isConfirmed) await page.reload()
}

const mark = (value: unknown) => (value ? '✓' : '✗')

/** Confirms order by order. An order with an open request to return goods can't be confirmed yet. */
async function chooseOrder(lines: Line[], confirm: (lines: Line[]) => Promise<unknown>): Promise<unknown> {
  // With two lines of SO-1 and one of SO-2 that has an open request, only the group of SO-1 is
  // left.
  const orders = groupBy(lines, ({ OrderCode }) => OrderCode).filter(
    order => !order.some(line => line.TypeOfActionRequestID === requestKind.returnSameOrder),
  )
  // The caller passes at least one line, so no orders here means that all of them are waiting.
  if (!orders.length) return dialogService.deny('Các đơn hàng tại điểm này đang chờ duyệt yêu cầu trả hàng cùng đơn.')
  if (orders.length < 2) return confirm(orders[0])
  return chooseRow({
    title: 'Chọn đơn hàng',
    heading: 'Mã đơn hàng',
    rows: orders,
    key: ([{ OrderCode }]) => OrderCode,
    // The first line stands for the order's confirmation, while a return order on any line marks
    // the whole order.
    lines: order => [
      order[0].OrderCode,
      `Xác nhận ${mark(order[0].QuantityConfirmStatusID)} · Có đơn trả về ${mark(order.some(line => line.IsCreateOrderReturn))}`,
    ],
    close: 'Đóng',
    // The choice stays open below the order's quantities, and closes once they are confirmed: its figures are then old.
    save: async order => !!(await confirm(order)),
  })
}

function columnsOf({ kind, orderID, view }: CustomerTripPage, { field, isFixed }: StopConfirmation) {
  const { settings, tenant } = view!
  const isReceipt = field === 'VolumeBBGN'
  const isWholeTrip = !orderID
  // The returned quantity then belongs to that separate order, so it can't be edited here, nor can
  // the confirmed quantity on a whole trip.
  const hasOwnReturn = (line: Line) =>
    settings.IsMobileTruckConfirmStockProductCustomerCreateOrderReturn && line.IsCreateOrderReturn
  const word = (
    caption: string,
    name: 'OrderCode' | 'ContainerNo' | 'GroupOfProductCode' | 'ProductCode' | 'OpsGroupNote1' | 'UOM',
  ) => ({
    caption,
    text: (line: Line) => line[name],
  })
  // An editable quantity that changes nothing else: it neither marks a shortfall nor touches the
  // return.
  const figure = (caption: string, name: 'VolumeGT' | 'VolumeSM'): QuantityColumn<Line> => ({
    caption,
    text: line => grouped(line[name]),
    edit: name,
    locked: () => settings[isFixed],
  })
  /** The returned quantity: what was handed over but not received. */
  const returned = ({ VolumeTranfer, VolumeBBGN }: Line) => Math.max(exact((VolumeTranfer ?? 0) - (VolumeBBGN ?? 0)), 0)

  // `when` gives its columns or none, so the order here is the order on the screen.
  const columns: QuantityColumn<Line>[] = [
    word('Đơn hàng', 'OrderCode'),
    ...when(kind.isContainer, word('Container', 'ContainerNo')),
    word('Nhóm hàng', 'GroupOfProductCode'),
    word('Hàng hóa', 'ProductCode'),
    ...when(isWholeTrip && isReceipt && tenant.IsFerunbal, word('Số lô', 'OpsGroupNote1')),
    word('Đơn vị bán', 'UOM'),
    { caption: 'Sản lượng kế hoạch', text: line => grouped(line.Volume), shown: line => line.IsOverTransfer },
    {
      caption: tenant.IsJexlar ? 'Sản lượng nhập kho' : isReceipt ? 'Sản lượng thực nhận' : 'Sản lượng bàn giao',
      text: line => grouped(line[field]),
      edit: field,
      locked: line => settings[isFixed] || (isWholeTrip && hasOwnReturn(line)),
      // Each edit replaces a return entered before. With 10 carried, receiving 9 gives a return of
      // 1, and receiving 12 gives 0 instead of -2.
      edited(line, loaded) {
        markShort(field)(line, loaded)
        if (isWholeTrip) line.VolumeReturn = returned(line)
      },
    },
    ...when<QuantityColumn<Line>>(
      isWholeTrip && settings.IsMobileTruckConfirmStockProductCustomerUpdateQuantityReturn,
      {
        caption: 'Sản lượng trả về',
        text: line => grouped(line.VolumeReturn),
        edit: 'VolumeReturn',
        locked: hasOwnReturn,
        // The value is corrected before the message is returned, so saving again passes. With 95
        // handed over and 90 received, an entered 6 becomes 5 and the limit is told; -1 becomes 0.
        // An empty field counts as 0.
        limit(line) {
          const entered = line.VolumeReturn ?? 0
          const most = returned(line)
          line.VolumeReturn = Math.min(Math.max(entered, 0), most)
          if (entered < 0) return 'Sản lượng trả về không được bé hơn 0'
          return entered > most ? `Sản lượng trả về không được lớn hơn ${most}` : undefined
        },
      },
    ),
    ...when(tenant.IsJexlar, figure('Sản lượng giao thẳng', 'VolumeGT'), figure('Sản lượng sang mạn', 'VolumeSM')),
  ]
  return columns
}
