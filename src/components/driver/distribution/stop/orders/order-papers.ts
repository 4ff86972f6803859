import { photosOf } from '@/flows/photos/use-photos'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import type { StoredPhoto } from '@/records/files'
import { dialogService } from '@/services/dialogs/dialog.service'
import { stopPapers } from '../papers/stop-photos'
import type { AtStop } from '../../../trip/stop/stop-session'
import { ordersAt, type Ending } from '../../../trip/orders/order-work'
import { isWaiting, type StopOrder } from '../../../trip/orders/stop-orders'
import { endings } from './endings'
import OrderPapersPopup from './order-papers.popup.vue'
import PapersFirst from './papers-first.popup.vue'

export interface OrderPapers {
  /** The order and place of the papers. */
  facts: [caption: string, name: string][]
  /** Without `view` a tapped photo is enlarged in its place. */
  list: { photos: StoredPhoto[]; view?(photo: StoredPhoto): void; remove(photo: StoredPhoto): unknown }
  add: () => unknown
  isFixed: boolean
}

interface CloseWithPapers {
  ending: Ending
  /** Posts the end of the order. The papers stay open until this answers true. */
  close: () => Promise<boolean>
  /** The owner of the photos, where they are stored in another way. The driver can then go back without a question. */
  papers?: PhotoOwner
}

/** The parameters that ask for the photos of the order itself, from any stop. */
export const ofOrder = ({ OrderID }: StopOrder) => ({ OrderID, ViewType: 'MasterOrder' })

/** The photos of an order's papers. With `how` they lead on to its end. */
export async function listPOD7pk(session: AtStop, order: StopOrder, how?: CloseWithPapers) {
  const { stop, trip } = session
  // New photos are for this order.
  session.photoOrders = [order.OrderID]
  const isFixed = !isWaiting(order) || !!stop.IsLocationDCReturn || !!stop.IsLocationStockReturn
  const isFirst = !order.HasUpload && !isFixed
  const { owner, isDeclined } = watchingDecline({
    ...(how?.papers ?? stopPapers(session, ofOrder(order))),
    ...(isFixed && { remove: undefined }),
  })
  const list = photosOf(owner, true)
  if (!isFirst && !(await list.reload())) return
  // Photos from an earlier stop are not listed here.
  const hasOthers = !!order.HasUpload && !list.photos.length

  async function add() {
    await list.add()
    // If the driver has come for the first photo and takes none, he gets back to the order.
    if (isFirst && isDeclined()) dialogService.closeAllPopup()
  }
  async function close() {
    if (hasOthers || list.photos.length) {
      return (
        (await dialogService.confirm({ title: 'Xác nhận', message: endings[how!.ending].question })) && how!.close()
      )
    }
    if (await wantsPhoto()) await add()
    return false
  }
  const popupdata: OrderPapers = {
    facts: [
      ['Mã chuyến', trip.Code],
      ['Mã đơn', order.OrderCode ?? ''],
    ],
    list: how?.papers ? inPlace(list) : list,
    add,
    isFixed,
  }
  const buttons = [
    { text: 'Quay lại', onTap: () => !how || how.papers || mayGoBack(session, order) },
    ...(how ? [{ text: endings[how.ending].button, main: true, onTap: close }] : []),
  ]
  dialogService.popup({ title: 'Chứng từ', body: OrderPapersPopup, popupdata, buttons, cssClass: 'full-screen' })
  if (isFirst) await add()
}

/** The same photos without `view`: a tapped one is enlarged in its place. */
export const inPlace = (list: OrderPapers['list']): OrderPapers['list'] => ({
  get photos() {
    return list.photos
  },
  remove: list.remove,
})

/** Notices if the driver is asked for a source of photos and chooses none. */
function watchingDecline(papers: PhotoOwner) {
  let declined = false
  const owner: PhotoOwner = {
    ...papers,
    cameraOnly(demands) {
      const only = !!papers.cameraOnly?.(demands)
      declined = !only
      return only
    },
    asks: async () => !(declined = false),
    texts: { ...papers.texts, added: 'Upload chứng từ thành công, đang reload hình..' },
  }
  return { owner, isDeclined: () => declined }
}

const wantsPhoto = () =>
  dialogService.popup({
    body: PapersFirst,
    buttons: [
      { text: 'Quay lại', onTap: dialogService.closeAllPopup },
      { text: 'Chụp chứng từ', main: true, onTap: () => true },
    ],
  }).closed

/** While the order is not closed, the driver confirms that he wants to leave its papers. */
async function mayGoBack(session: AtStop, { OrderID, OrderCode }: StopOrder): Promise<boolean> {
  // The order may have been closed although the answer was lost.
  const isOpen = ordersAt(session).some(order => order.OrderID === OrderID && isWaiting(order))
  if (!isOpen || session.variant !== 'distribution_running_detail') return true
  const body = `Bạn chưa hoàn thành xác nhận giao hàng/hủy giao/hẹn giao đơn hàng ${OrderCode}\nBạn có chắc chắn muốn thoát, quay lại trang trước?`
  return !!(await dialogService.popup({
    body,
    buttons: [
      { text: 'Thoát', onTap: () => true },
      { text: 'Ở lại', main: true },
    ],
  }).closed)
}
