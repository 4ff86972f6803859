/*
 * Offers the goods of one trip to another vehicle in a popup, and posts which of them the driver
 * has ticked. The trip is loaded first; `sendCoload` then asks the server for the goods, fills the
 * shared `popupdata` and opens the popup, whose main button runs `handOver`. The request that
 * lists the goods serves a second time after an unclear answer, to find out whether an earlier
 * hand-over went through.
 */
import { reactive, shallowReactive } from 'vue'
import { scanCode } from '@/flows/scan-code'
import type { CoLoadLine, CoLoadTarget } from '@/records/costs'
import type { DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, getParams } from '@/services/navigation'
import { attempt, unrefused } from '@/services/api/read'
import { useRenewal } from '@/services/unsent'
import { act } from '@/trips/actions'
import { changedIn } from '@/trips/made'
import { loadTrip } from '@/trips/trip-record'
import ColoadGoodsPopup from './distribution-coload.popup.vue'

/** The goods that are offered to another vehicle, and the code by which its driver proves that he takes them. */
export interface HandOver {
  lines: CoLoadLine[]
  isByDelivery: boolean
  /** Several vehicles can take goods, and each driver has his own code. */
  isMulti: boolean
  isCheckAll: boolean
  /**
   * Sent only when `isMulti` is false; otherwise `ConfirmCode` is sent in its place.
   */
  MasterReferCode: string
  ConfirmCode: string
  tick(line: CoLoadLine): void
  checkAll(): void
  scanBarcode(): Promise<void>
}

/** What the driver sees of a line. */
const keyOf = ({ LocationToName, LocationToAddress, GroupOfProductName, Quantity }: CoLoadLine) =>
  JSON.stringify([LocationToName, LocationToAddress, GroupOfProductName, Quantity])

/** Hands goods of the running trip over to another vehicle on the road. */
export function useCoload() {
  const id = Number(getParams().ID)
  // Only the replacement of `trip` is tracked, not a change inside the record.
  const coload = shallowReactive({ trip: undefined as DITOMaster | undefined, sendCoload })

  const popupdata: HandOver = reactive({
    lines: [],
    isByDelivery: false,
    isMulti: false,
    isCheckAll: false,
    MasterReferCode: '',
    ConfirmCode: '',
    // A single change ends "all", so the next `checkAll` ticks every line.
    tick(line: CoLoadLine) {
      line.IsChoose = !line.IsChoose
      popupdata.isCheckAll = false
    },
    checkAll() {
      popupdata.isCheckAll = !popupdata.isCheckAll
      for (const line of popupdata.lines) line.IsChoose = popupdata.isCheckAll
    },
    // A scan without a result keeps the code that is already there.
    async scanBarcode() {
      popupdata.MasterReferCode = (await scanCode()) ?? popupdata.MasterReferCode
    },
  })

  const load = useRenewal(async () => {
    coload.trip = await loadTrip(id)
    if (!coload.trip) void dialogService.tell('Không tìm thấy chuyến!')
  })

  async function sendCoload(target: CoLoadTarget) {
    const trip = coload.trip!
    const isMulti = !!trip.IsMobileTruckAllowCoLoadMultiple
    const isByDelivery = !!trip.IsMobileTruckAllowCoLoadByDelivery
    // Gives '', 'bydelivery', 'mul' or 'bydeliverymul'. Listing and sending must use the same
    // ending.
    const mode = `${isByDelivery ? 'bydelivery' : ''}${isMulti ? 'mul' : ''}` as const
    const to = { VehicleReferID: target.VehicleID }
    /** Stores nothing: the server only lists the goods that are still here. */
    async function offer(): Promise<CoLoadLine[]> {
      // The error has to reach the caller of `offer`. Taken for an empty list, a failed read would
      // look like a finished hand-over whenever all lines were ticked.
      const failed = (error: unknown) => {
        throw error
      }
      const how = { refusal: 'caller', anywhere: true, quiet: true, failed } as const
      return unrefused(await act(trip, `comfirmcoload${mode}`, to, how))?.ListNew ?? []
    }
    const subject = `goods of ${trip.ID} to other vehicles`
    const offered = await attempt(offer())
    if (!offered) return
    // Lines by goods group are all ticked to start with.
    const lines = offered.map(line => ({ ...line, IsChoose: !isByDelivery || !!line.IsChoose }))
    // The ticks start afresh at each opening, while typed codes stay, as neither code is set here.
    // `every` is true for an empty list, hence the check of the length.
    Object.assign(popupdata, {
      lines,
      isByDelivery,
      isMulti,
      isCheckAll: lines.length > 0 && lines.every(({ IsChoose }) => IsChoose),
    })

    const done = 'Thao tác thành công !!!'
    // Sorted, so that the same goods in another order give the same text. Ticks are not part of a
    // key, so ticking alone does not change it.
    const keys = (some: CoLoadLine[]) => JSON.stringify(some.map(keyOf).sort())
    const before = keys(offered)
    async function handOver() {
      const { ConfirmCode, MasterReferCode } = popupdata
      // Compared on the phone, and only if the vehicle has a code; a mismatch posts nothing and
      // leaves the popup open.
      if (isMulti && target.ConfirmCode && target.ConfirmCode !== ConfirmCode)
        return dialogService.deny('Mã xác nhận nhập không đúng')
      const side = isMulti ? { CUSDriverID: target.CUSDriverID, ConfirmCode } : { MasterReferCode }
      // The goods that should still be here afterwards. If A, B and C are offered and A is ticked,
      // a later list of just B and C proves that A went.
      const kept = keys(popupdata.lines.filter(({ IsChoose }) => !IsChoose))
      const find = changedIn({ load: offer, part: keys, before, isMade: left => left === kept })
      return !!(await act(
        trip,
        `sendgroupcoload${mode}`,
        { ...to, ...side, ListGroupCoLoad: popupdata.lines },
        { done, once: { subject, sent: { ...to, ...side, kept }, find } },
      ))
    }
    const buttons = [{ text: 'Hủy Bỏ' }, { text: 'Xác nhận', main: true, onTap: handOver }]
    // Closing by the cancel button stays on this page, where another vehicle can be chosen.
    if (await dialogService.popup({ title: 'Chọn hàng chuyển', body: ColoadGoodsPopup, popupdata, buttons }).closed)
      backTo('distribution_status')
  }

  load().catch(error => void dialogService.alertErr(error))
  return coload
}
