import type { COTOGroupProduct } from '@/records/container'
import { unless } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'
import { unscannedGoods, type Unscanned } from '../stop/facts'
import { isStock as takesOn } from '../stop/stop-kinds'

/** Opens the screen that confirms the goods of the stop line by line. */
export const scanBarcode = ({ trip, stop }: AtContainerStop, isStock = takesOn(stop)) =>
  goState('distribution_barcode', {
    ID: stop.ID,
    opsLocationID: stop.ID,
    masterID: trip.ID,
    isContainer: true,
    comType: 'containerBarcode',
    CATLocationID: stop.LocationID,
    isStock,
  })

const sides = {
  stock: {
    missing: 'Còn hàng hóa chưa được nhận, vui lòng kiểm tra lại.',
    quick: 'Nhận nhanh',
    codeLength: 'ValidationBarcodeContLength',
    state: 'ConstraintBarCodeStatusID',
  },
  delivery: {
    missing: 'Còn hàng hóa chưa được giao, vui lòng kiểm tra lại.',
    quick: 'Giao nhanh',
    codeLength: 'ValidationBarcodeContToDeliveryLength',
    state: 'ConstraintBarCodeDeliveryStatusID',
  },
} as const

/**
 * Tells the driver that goods are not scanned yet. He can confirm all of them at once, or has to open the scanner where
 * the settings say how long a code is.
 */
export async function showBarcodeConstraintPopup(session: AtContainerStop) {
  const found = unscannedGoods(session)
  if (!found) return
  const { isStock } = found
  const { missing, quick, codeLength } = sides[isStock ? 'stock' : 'delivery']
  const scans = (session.settings[codeLength] ?? 0) > 0
  const confirmed = await dialogService.popup({
    title: 'Thông báo',
    body: markup(`<b>${missing}</b>`),
    buttons: [
      { text: 'Đóng' },
      {
        text: quick,
        main: true,
        onTap: () => (scans ? scanBarcode(session, isStock) : updateGroupStatus(session, found)),
      },
    ],
  }).closed
  if (confirmed) await session.reload()
}

/** Confirms the remaining lines of one side. False: the server has not accepted it. */
async function updateGroupStatus(session: AtContainerStop, { isStock: IsStock, lines }: Unscanned): Promise<boolean> {
  const { trip, stop } = session
  const { state } = sides[IsStock ? 'stock' : 'delivery']
  const ListID = lines.map(({ ID }) => ID)
  const isDone = () => !session.trip.ListGroupProduct.some(line => ListID.includes(line.ID) && line[state] === 1)
  const reply = await actOnContainer(
    trip,
    'barcodescan',
    unless(isDone, { IsStock, ListID, Barcode: '', DITOGroupProductID: -1 }),
    { stop, once: {} },
  )
  if (!reply) return false
  // `ErrorCode` without `Error` is only a warning.
  if (reply.ErrorCode) void dialogService.tell(reply.ErrorCode)
  const mark = (line: COTOGroupProduct) => (reply.ListUpdated?.includes(line.ID) ? { ...line, [state]: 2 } : line)
  // Shows the result until the trip has been loaded again.
  session.trip = { ...session.trip, ListGroupProduct: session.trip.ListGroupProduct.map(mark) }
  return true
}
