import { computed, shallowRef } from 'vue'
import { askText } from '@/flows/ask'
import { scanCode } from '@/flows/scan-code'
import { apiService } from '@/services/api/api.service'
import { refuse } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { backTo, getParams, top, useVisit } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import { offerScan } from '@/trips/gates/scan-again'
import { isStock } from '../../container/stop/stop-kinds'
import { goodsAt, isWaiting, linesOfCode, scanState, sides, type CodedLine, type Scanning } from './goods'
import { scanOnce, type ScanAction } from './scan-once'
import { scannedTrips } from './scanned-trips'

/** The goods that an action is about: lines, or a code that only the server can match. */
interface Named {
  DITOGroupProductID?: number
  ListID?: number[]
  Barcode?: string
}

/** Whether the goods belong to a container trip, by the parameters or else by the trip that the phone runs. */
function isContainerTrip({ isContainer, comType }: ReturnType<typeof getParams>): boolean {
  if (isContainer) return isContainer === 'true'
  if (comType === 'containerBarcode') return true
  return apiService.getIDCOTOMaster() !== undefined && apiService.getIDDITOMaster() === undefined
}

/** The goods of one stop, confirmed line by line: by their codes, or by hand. */
export function useBarcode() {
  const params = getParams()
  const visit = useVisit()
  const isInSight = () => top.value === visit
  const system = useSysSetting()
  const kind = scannedTrips[isContainerTrip(params) ? 'CO' : 'DI']
  const stopID = Number(params.ID ?? params.opsLocationID ?? params.CATLocationID)
  const at = shallowRef<Scanning>()
  let loads = 0

  const load = useRenewal(async () => {
    const asked = ++loads
    const id = Number(params.masterID) || (await kind.find())
    // Trip and settings together decide which fields the screen shows and asks for.
    const [trip] = await Promise.all([id ? kind.load(id) : undefined, system.ready])
    if (asked !== loads || !isInSight()) return
    if (!trip) return leave('Chuyến không còn tồn tại!', 3000)
    const stop = trip.ListLocation.find(({ ID }) => ID === stopID)
    if (!stop) return leave('Điểm không còn tồn tại!', 2500)
    const takesOn = params.isStock ? params.isStock === 'true' : isStock(stop)
    at.value = { kind, trip, stop, side: sides[takesOn ? 'stock' : 'delivery'] }
  })
  const reload = () => load().catch(error => void dialogService.alertErr(error))

  function leave(template: string, timehide: number) {
    backTo(kind.board)
    loading.show({ template, timehide })
  }

  const ListBarcode = computed(() => (at.value ? goodsAt(at.value) : []))

  /** Posts an action. After every answer, also a refusal, the list is loaded again. */
  async function post(ActionType: ScanAction, named: Named, tell: (error: string) => unknown = error => refuse(error)) {
    const { trip, stop, side } = at.value!
    const { DITOGroupProductID = -1, ListID = [], Barcode = '' } = named
    const lines = [DITOGroupProductID, ...ListID].filter(ID => ID > 0)
    const { MobileTruckBarcodeRule, MobileTruckBarcodeField, IsMobileTruckAutoApplyOrder } = trip
    const fields = {
      DITOGroupProductID,
      ListID,
      Barcode,
      IsStock: side.name === 'stock',
      MobileTruckBarcodeRule,
      MobileTruckBarcodeField,
      IsMobileTruckAutoApplyOrder,
    }
    function refusal(error: string) {
      if (isInSight()) void reload()
      return tell(error)
    }
    const { body, once } = scanOnce(() => at.value!, { action: ActionType, lines, code: Barcode, fields })
    const reply = await kind.act(trip, ActionType, body, { stop, refusal, once })
    if (reply) void reload()
    return reply
  }

  /** Confirms goods. They are marked by the reply at once, before the trip is loaded again. */
  async function updateBarcode(named: Named) {
    const reply = await post('barcodescan', named, error => offerNext(error, named.Barcode))
    if (!reply) return undefined
    const { trip, side } = at.value!
    const state = named.Barcode ? scanState.scanned : side.byHand
    const ListGroupProduct = trip.ListGroupProduct.map(line =>
      reply.ListUpdated?.includes(line.ID) ? { ...line, [side.state]: state } : line,
    )
    at.value = { ...at.value!, trip: { ...trip, ListGroupProduct } }
    if (reply.ErrorCode) await dialogService.tell(reply.ErrorCode)
    return reply
  }

  function offerNext(why: string, last?: string) {
    function next() {
      // Closes a popup whose entry was refused: the next scan takes its place.
      dialogService.closeAllPopup()
      return scanBarcode(last)
    }
    return offerScan({ isInSight }, markup(`<b>${why}</b>`), next, 'Dừng quét', 'Quét tiếp')
  }

  /** Scans the next code. `last` is ignored, because it may still be in front of the camera. */
  async function scanBarcode(last?: string) {
    const code = await scanCode({ last })
    if (code) await checkBarcode(code)
  }

  async function checkBarcode(code: string) {
    const found = linesOfCode(at.value!, ListBarcode.value, code)
    if (typeof found === 'string') return offerNext(found, code)
    const reply = found && (await updateBarcode({ Barcode: code, ...found }))
    const { trip, side } = at.value!
    if (reply?.ListUpdated?.length && trip.ListGroupProduct.some(line => isWaiting(line, side))) await scanBarcode(code)
  }

  async function manualBarcode_Click({ ID, barcode }: CodedLine) {
    const { side } = at.value!
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: side.question }))) return
    const length = system.value.value[kind.codeLength[side.name]] ?? 0
    const save = () => updateBarcode({ DITOGroupProductID: ID })
    await (length > 0 && barcode ? validateBarcodeInput(barcode, length, save) : save())
  }

  /** Asks for the last characters of the code, which prove that the driver has the goods in front of him. */
  const validateBarcodeInput = (barcode: string, length: number, save: () => Promise<object | undefined>) =>
    askText({
      title: 'Xác nhận mã barcode',
      placeholder: `Nhập ${length} ký tự cuối của mã barcode`,
      rows: 1,
      close: 'Hủy',
      agree: 'Xác nhận',
      save,
      check(text) {
        const typed = text.trim()
        if (typed.length < length)
          return `Nhập tối thiểu ${length} ký tự cuối của mã barcode để xác nhận nhận hàng hóa. Vui lòng xác nhận lại !!!`
        return typed.slice(-length) === barcode.slice(-length) ? undefined : 'Mã không đúng, vui lòng kiểm tra lại !!!'
      },
    })

  async function revertClick({ ID }: CodedLine) {
    const message = markup('<b>Bạn muốn hủy nhận đơn hàng này!!!</b>')
    if (await dialogService.confirm({ title: 'Thông báo', message, cancelText: 'Hủy bỏ', takesAway: true }))
      await post('revertgroup', { ListID: [ID] })
  }

  async function deleteOrderBacode({ ID }: CodedLine) {
    const isSure = await dialogService.confirm({
      title: 'Xác nhận',
      message: 'Bạn có chắc muốn hủy hàng hóa này?',
      takesAway: true,
    })
    if (isSure) await post(at.value!.side.remove, { ListID: [ID] })
  }

  void reload()
  return {
    at,
    ListBarcode,
    scanBarcode,
    manualBarcode_Click,
    revertClick,
    deleteOrderBacode,
    Count: computed(() => ListBarcode.value.filter(line => !isWaiting(line, at.value!.side)).length),
    barcodeDisplayFields: computed(() =>
      [...(system.value.value[kind.shown] ?? [])].sort((a, b) => (a.STT ?? 0) - (b.STT ?? 0)),
    ),
  }
}
