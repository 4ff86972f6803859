/*
 * Turns a driver's taps at a stop into photo actions: it checks whether photos are allowed,
 * settles which orders they are for, and then opens either the photo flow or the screen for papers
 * by type. Photographing and picking from the library share one path, `photograph`, and differ in
 * the settings they lay over the stop's papers. The chosen orders are kept in
 * `session.photoOrders`, from which the photo owner later takes the orders that go along with a
 * new photo.
 */
import { chooseRow, chooseRows } from '@/flows/ask'
import { addPhotos } from '@/flows/photos/add-photos'
import PhotoListPopup from '@/flows/photos/photo-list.popup.vue'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { photosOf, showPhotos } from '@/flows/photos/use-photos'
import { stopStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { distinctByField } from '@/services/values'
import { isDelivery, statusOf } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'
import { packed } from '../../../trip/papers/packed'
import { isUnlocked } from '../../../trip/papers/trip-photos'
import { qrPhotos, stopPapers } from './stop-photos'

/** What a driver does with the photos of a delivery stop. */

interface Order {
  OrderID: number
  OrderCode?: string
  /** The order's papers have been photographed. */
  HasUpload: boolean
}

/**
 * Where this is false, as at a pick-up, no order is asked for and new photos go out with an empty
 * order list.
 */
const isByOrder = (session: AtStop) => isDelivery(session) && !!session.trip.IsMobilePODByOrder
/** Whether papers are photographed type by type, on a screen of their own. */
const isByType = (session: AtStop) =>
  isByOrder(session) && !!session.trip.IsMobilePODByOrderWithTypeOfPOD && !!session.stop.HasDeliveryPODConfig

/**
 * Several lines may belong to one order, which gets one row here. A single line with `HasUpload`
 * is enough to mark the whole order.
 */
const ordersAt = ({ lines }: AtStop): Order[] =>
  distinctByField(lines, 'OrderID').map(({ OrderID, OrderCode }) => ({
    OrderID,
    OrderCode,
    HasUpload: lines.some(line => line.OrderID === OrderID && line.HasUpload),
  }))

const openPapersByType = ({ trip, stop }: AtStop, orders: Order[], viewOnly?: true) =>
  goState('pod_image_with_type', {
    masterID: trip.ID,
    currentLocationID: stop.ID,
    viewOnly,
    orders: packed(orders.map(({ OrderID, OrderCode }) => ({ OrderID, OrderCode }))),
  })

/** Photographs a paper. Opened by a guard of the departure, and not `byHand`, it says that a photo is missing. */
export const onNavigateMakeImage = (session: AtStop, byHand = false) =>
  photograph(session, 'chụp', {}, byHand ? undefined : 'Vui lòng chụp hình chứng từ trước khi rời điểm giao.')

/** Adds several photos from the phone's library at once. */
export const onSelectMultiImageClick = (session: AtStop) =>
  photograph(session, 'chọn', {
    mayAdd: undefined,
    cameraOnly: undefined,
    demands: () => session.trip,
    sources: { several: '' },
  })

async function photograph(session: AtStop, verb: 'chụp' | 'chọn', choice: Partial<PhotoOwner>, hint?: string) {
  if (!(await mayPhotograph(session, verb))) return
  const orders = isByOrder(session) ? ordersAt(session) : []
  // A single order is taken as chosen without asking, so a list appears from two orders on.
  const asks = orders.length > 1
  const chosen = asks ? await chooseOrders(orders, hint) : orders
  if (!chosen) return
  // Has to be set before `addPhotos` runs, since `stopPapers` reads it through `takenFor`. A
  // missing answer returned above and leaves the earlier orders in place; an empty choice replaces
  // them with [].
  session.photoOrders = chosen.map(({ OrderID }) => OrderID)
  // Empty counts as a refusal just where a list was shown. Without a list, [] is normal and the
  // photo goes ahead.
  if (asks && !chosen.length) return
  if (isByType(session)) return openPapersByType(session, chosen)
  const papers = stopPapers(session)
  // `choice` is spread after `papers`, so an explicit undefined in it, such as `mayAdd` for the
  // library, replaces the papers' own function. The hint is shown once: as the heading of the
  // order list if there was one, otherwise on this sheet.
  await addPhotos({ ...papers, ...choice, sheet: { ...papers.sheet, hint: asks ? undefined : hint } })
}

/**
 * Runs before any order is asked for, so a refused driver does not choose in vain. The lock
 * applies to pick-ups too, the check for a stop not yet reached to deliveries.
 */
async function mayPhotograph(session: AtStop, verb: string): Promise<boolean> {
  const { trip, profile } = session
  if (!isUnlocked(trip.IsMobileConstraintPODImageLockedMaster)) return false
  if (
    isDelivery(session) &&
    trip.IsMobileTruckNotAllowToUploadPODLocationPlan &&
    statusOf(session) === stopStatus.planned
  ) {
    return dialogService.deny(`Vui lòng thao tác vào điểm trước khi ${verb} ảnh chứng từ.`)
  }
  // Comes last, as it may ask the driver something. A profile without this task, or a task that
  // answers undefined, lets the photo go ahead.
  return (await profile.tasks.addReasonDeliveryLate?.(session)) ?? true
}

/** Asks for the orders that the next photos are for. None: nothing is photographed. */
const chooseOrders = (rows: Order[], heading?: string) =>
  chooseRows({
    title: 'Chọn đơn hàng',
    heading,
    rows,
    key: ({ OrderID }) => OrderID,
    search: rows.length > 12 && 'Nhập mã đơn hàng',
    text: ({ OrderCode, HasUpload }) => (HasUpload ? `${OrderCode}\nĐã upload` : OrderCode),
    swatch: ({ HasUpload }) => (HasUpload ? 'var(--van-danger-color)' : 'transparent'),
    close: 'Hủy bỏ',
    clear: 'Không chọn',
    agree: 'Áp dụng',
    atLeastOne: true,
  })

export async function onNavigateShowImage(session: AtStop) {
  // Unlike `photograph`, looking asks for the order even if there is just one, and leaves
  // `session.photoOrders` untouched.
  if (!isByOrder(session)) return showPhotos(stopPapers(session), { tap: 'view' })
  const order = await chooseRow({
    title: 'Chọn đơn hàng',
    rows: ordersAt(session),
    key: ({ OrderID }) => OrderID,
    lines: ({ OrderCode }) => [OrderCode],
    close: 'Đóng',
  })
  if (!order) return
  if (isByType(session)) return openPapersByType(session, [order], true)
  await showPhotos(stopPapers(session, { OrderID: order.OrderID }), { tap: 'view' })
}

/** Photographs the place where the stop's QR code is. */
export const onNavigateMakeQrCodeImage = (session: AtStop) => addPhotos(qrPhotos(session))

export const onNavigateShowQrCodeImage = (session: AtStop) =>
  showPhotos(qrPhotos(session), { title: 'Danh sách hình ảnh vị trí dán QR code', tap: 'view' })

/** Shows the signatures that the office keeps for the place. */
export async function viewLocationDefaultImage({ stop }: AtStop) {
  const list = photosOf(
    { list: () => ({ url: apiService.url.DOD.Distribution_LocationFileList, data: { locationID: stop.LocationID } }) },
    true,
  )
  // Loaded before the popup opens, so a failed load does not leave an empty popup on the screen.
  if (!(await list.reload())) return
  dialogService.popup({
    title: 'Hình ảnh chữ ký',
    body: PhotoListPopup,
    popupdata: { list, tap: 'view' },
    buttons: [{ text: 'OK', main: true }],
  })
}
