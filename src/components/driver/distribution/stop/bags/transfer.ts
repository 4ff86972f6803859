/*
 * Moves bags between two postal vehicles whose trips are connected. The driver picks a direction,
 * the connection is checked or set up, and then a list of codes is scanned and confirmed in one
 * post. Each step answers a boolean that travels back up to `openTransfers`, where true closes the
 * popups and loads the board again. The bags are judged on a freshly read trip, because the other
 * driver can change them at the same time.
 */
import { chooseAction } from '@/flows/ask'
import { scanList, type Coded, type ScanList } from '@/flows/scan-list'
import { stopKind, stopStatus, type DITOMaster } from '@/records/distribution'
import { bagStatus } from '@/records/postal'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { act } from '@/trips/actions'
import { changedInTrip } from '@/trips/made'
import { tripNow } from '@/trips/trip-record'
import { bagCodeRefusal, receiverOf } from '@/trips/postal/bag-code'
import { listsOf } from '@/trips/postal/bags/bags-at'
import { isConnected, setConnect, tellUnconnected, warn, type Direction } from './connect'
import { showCode } from './show-code'

const directions: { text: string; direction: Direction }[] = [
  { text: 'Chuyển tải', direction: 'unload' },
  { text: 'Nhận Chuyển tải', direction: 'load' },
]

/** Transfers bags from one postal vehicle to another on the road. `trip` answers the trip as it stands. */
export const openTransfers = (trip: () => DITOMaster, reload: () => Promise<void>) =>
  chooseAction(directions, {
    // When nothing has changed the popups stay open and the board is not loaded, so the driver can
    // choose again.
    async run({ direction }) {
      if (!(await checkConnect(trip(), direction))) return
      dialogService.closeAllPopup()
      await reload()
    },
  })

/** Transfers bags, after the two trips have been connected. True: the connection or the bags have changed. */
async function checkConnect(trip: DITOMaster, direction: Direction): Promise<boolean> {
  // Taken before the first wait, so that it can tell later whether the driver has gone elsewhere
  // meanwhile.
  const { hasLeft } = asker()
  /** The bags on board may have changed since the board was loaded. */
  const transfer = async () => {
    // Without a fresh trip no list opens and nothing counts as changed.
    const now = await tripNow(trip)
    return !!now && transfers[direction](now)
  }
  // Three outcomes: undefined ends here without a change, true goes straight to the bags, and
  // false leads to setting up the connection.
  const connected = await isConnected(trip, direction)
  if (connected === undefined) return false
  if (connected) return transfer()
  tellUnconnected()
  // Leaves the notice on screen for a second and a half before the connection is asked for. The
  // driver may leave in that time, so `hasLeft` is asked after the wait, not before.
  await new Promise(resolve => setTimeout(resolve, 1500))
  return !hasLeft() && setConnect(trip, direction, transfer)
}

const transfers: Record<Direction, (trip: DITOMaster) => Promise<boolean>> = {
  unload: actionBD10Unload,
  load: actionBD10Load,
}

const column = 'MÃ BD10'
const barcode = { text: 'Xem barcode', icon: 'qr', run: ({ Code }: Coded) => showCode('Mã BD10', Code) }

/** Common to both lists. `refusal` only gets valid codes. */
function codes(refusal: (code: string) => string | undefined): Omit<ScanList<Coded>, 'title'> {
  // The first refusal wins. A code of 17 digits is turned down for its length and never reaches
  // `refusal`; a code that passes both becomes a new row.
  const read = (code: string, rows: Coded[]) => bagCodeRefusal(code, rows) ?? refusal(code) ?? [{ Code: code }]
  return {
    column,
    rows: [],
    scans: [{ caption: 'SCAN MÃ BD10', read }],
    typed: { placeholder: 'Nhập tay mã BD10', read },
    // A scanned code exists in the list alone until it is confirmed, so taking it out needs
    // neither a question nor a post.
    remove: () => true,
  }
}

async function actionBD10Unload(trip: DITOMaster): Promise<boolean> {
  // A missing, null or 0 `SortOrder` counts as 1. Transferred bags with 2 are left out, so they do
  // not block another transfer.
  const confirmed = listsOf(trip).filter(
    ({ StatusID, SortOrder }) => StatusID === bagStatus.transferred && (SortOrder || 1) === 1,
  )
  // Bags of this round that have gone over are shown by themselves, with no way to scan or confirm
  // more.
  if (confirmed.length)
    return !!(await scanList<Coded>({
      title: 'DS BD10 đã xác nhận chuyển tải',
      column,
      rows: confirmed,
      tools: [barcode],
    }))
  const onBoard = listsOf(trip).filter(({ StatusID }) => StatusID === bagStatus.onBoard)
  if (!onBoard.length) return warn('Chưa có BD10 trên xe, không thể thực hiện chuyển tải!')

  return !!(await scanList({
    ...codes(code => (onBoard.some(({ Code }) => Code === code) ? undefined : `Mã BD10 [${code}] không có trên xe.`)),
    title: 'Danh sách BD10 chuyển tải',
    pick: { caption: 'DS BD10 lên', title: 'DS BD10 lên', placeholder: 'Nhập mã BD10', rows: () => onBoard },
    tools: [barcode],
    buttons: [{ text: 'Hủy kết nối', takesAway: true, onTap: async () => (await cancelConnect(trip, 'unload')) && [] }],
    confirm: rows => confirmScan(trip, rows, 'confirmScanBD10Unload', 'chuyển tải'),
  }))
}

/**
 * Unlike unloading, the codes cannot be compared with a list on board, since the bags come from
 * the other vehicle. The receiving office in the code decides instead.
 */
async function actionBD10Load(trip: DITOMaster): Promise<boolean> {
  // Delivery stops that have been left drop out, so a bag for an office already passed is refused.
  const isAhead = ({ LocationType, DITOLocationStatusID }: DITOMaster['ListLocation'][number]) =>
    LocationType === stopKind.delivery && DITOLocationStatusID !== stopStatus.left
  const offices = trip.ListLocation.filter(isAhead).map(({ LocationCode }) => LocationCode)
  return !!(await scanList({
    ...codes(code =>
      offices.includes(receiverOf(code)) ? undefined : `Mã BD10 [${code}] không thuộc các BC giao trên đường thư.`,
    ),
    title: 'Danh sách BD10 nhận chuyển tải',
    confirm: rows => confirmScan(trip, rows, 'confirmScanBD10Load', 'nhận chuyển tải'),
  }))
}

async function confirmScan(
  trip: DITOMaster,
  rows: Coded[],
  action: 'confirmScanBD10Unload' | 'confirmScanBD10Load',
  doing: string,
) {
  // Refused before the question is asked, so an empty list is never posted.
  if (!rows.length) return dialogService.deny(`Vui lòng quét các BD10 cần ${doing} trước.`)
  const message = `Bạn có chắc muốn ${doing} ${rows.length} BD10?`
  if (!(await dialogService.confirm({ title: 'Thông báo', message }))) return false
  const ListString1 = rows.map(({ Code }) => Code)
  // The status that the bags have once the post has worked: transferred after unloading, on board
  // after loading.
  const status = action === 'confirmScanBD10Unload' ? bagStatus.transferred : bagStatus.onBoard
  // Lets a repeated confirmation see that the earlier one did arrive. It counts as made when every
  // code has reached the status; a bag not found in the trip gives undefined, so two codes with
  // one missing are not made yet.
  const find = changedInTrip(trip, {
    part: now => ListString1.map(code => listsOf(now).find(({ Code }) => Code === code)?.StatusID),
    isMade: now => now.every(reached => reached === status),
  })
  return act(trip, action, { ActionNote: 'Xác nhận chuyển tải', ListString1 }, { once: { find } })
}

/** Posting this twice changes nothing. */
const cancelConnect = async (trip: DITOMaster, InputString: Direction) =>
  !!(await act(
    trip,
    'cancelConnectBD10',
    { ActionNote: 'Hủy kết nối 2 bên giữa chuyến chuyển tải & nhận chuyển tải', InputString },
    { done: 'Hủy kết nối thành công!' },
  ))
