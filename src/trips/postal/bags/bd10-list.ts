import { stopKind, type DITOMaster } from '@/records/distribution'
import { bagStatus, type PostalBag } from '@/records/postal'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { act, heldPosition } from '../../actions'
import { contents } from './amounts'
import { listsAt, listsFor, listsOf } from './bags-at'
import { bagList, bd10Codes } from './bd10-codes'
import type { Office } from './fit'
import { gatherBags } from './gather-bags'

interface ScannedList extends PostalBag {
  /** Marks that this phone adds, and posts: the list is stored already, and its code came with figures. */
  isScanned?: true
  isBD10QrCode?: boolean
}

interface GatherBD10 extends Office {
  /** The trip as it stands now. */
  trip: () => DITOMaster
  /** The driver himself scans, or the staff of the post office. */
  by: 'driver' | 'staff'
}

/** Gathers the BD10 lists that a vehicle takes on or hands over at a stop. True: they have been posted. */
export function gatherBD10({ trip, by, ...office }: GatherBD10): Promise<boolean> {
  const { stop, hubs } = office
  const driver = by === 'driver'
  const { plain, square, refusal } = bd10Codes(office, driver ? 'BD10' : 'staff')
  const fields = { InputInt1: stop.LocationType }
  const marked = (bag: PostalBag): ScannedList => ({
    ...bag,
    ...(driver && { isScanned: true }),
    isBD10QrCode: bag.Quantity !== undefined && (bag.Quantity ?? 0) >= 0,
  })

  return gatherBags<ScannedList>({
    title: 'Danh sách BD10',
    column: 'MÃ BD10',
    trip,
    stop,
    saved: now => listsAt(now, stop).map(marked),
    // Where a post office handles the lists of others, the server names the other one.
    among: now =>
      listsOf(now).filter(({ StatusID }) => stop.LocationType === stopKind.pickUp || StatusID === bagStatus.handedOver),
    scans: [
      { caption: 'SCAN MÃ BD10', kind: 'lines', read: plain },
      { caption: 'SCAN QR BD10', kind: 'square', read: square },
    ],
    typed: { placeholder: 'Nhập tay mã BD10', read: plain },
    pick:
      stop.LocationType === stopKind.delivery
        ? {
            caption: 'DS BD10 lên',
            title: 'DS BD10 tại điểm lên',
            placeholder: 'Nhập mã BD10',
            refusal,
            rows: () =>
              listsFor(trip(), [stop.LocationCode, ...(driver ? hubs() : [])]).map(({ Code }) => bagList(Code)),
          }
        : undefined,
    detail: bag => (bag.isBD10QrCode ? [['Số lượng túi', grouped(bag.QuantityPackage)], ...contents(bag)] : undefined),
    removal:
      stop.LocationType === stopKind.pickUp
        ? {
            question: () => 'Bạn có chắc muốn xóa mã BD10 này?',
            post: (bag, how) => act(trip(), 'removeScanBD10', { ...fields, ListBD10: [bag] }, how),
          }
        : undefined,
    send(ListBD10, how, hasNew) {
      if (driver && !hasNew) return dialogService.deny('Vui lòng nhập/quét BD10 trước')
      // Only the driver is where the vehicle is.
      return act(trip(), 'confirmScanBD10', { ...fields, ListBD10, ...(driver && heldPosition()) }, how)
    },
  })
}
