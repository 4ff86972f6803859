/*
 * Shows the goods taken back on a container trip and lets the driver add more. The list is read
 * from the server first and opens only if that succeeds. Adding asks the server for prepared
 * lines, has the driver fill them in with the help of pickers, and saves them for the current
 * stop. The list and the form share one desk, whose flag tells the list's logic when a form covers
 * it.
 */
import { shallowReactive } from 'vue'
import { chooseRow } from '@/flows/ask'
import type { ReturnLine } from '@/records/return-line'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { fillReturns, numbered } from '@/trips/returns/enter-returns'
import { productsOf, standPicker, type Stock } from '@/trips/returns/return-pickers'
import { takenBack } from '@/trips/returns/taken-back'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'
import TakenBackPopup from './taken-back.popup.vue'

const { DOD } = apiService.url

/** Goods that the driver has taken back on this trip. */
export interface TakenBack {
  stored: ReturnLine[]
  add(): unknown
}

/** The list as it stands open. */
interface Desk {
  session: AtContainerStop
  goods: ReturnType<typeof takenBack>
  /** A form lies over it. */
  isEntering: boolean
}

/** Goods that the driver takes back from a customer, and where they go. */
export async function onInputGroupProductReturn_Click(session: AtContainerStop) {
  const { trip } = session
  // The list data, the goods and the desk refer to each other, so the desk is reached through
  // functions. None of them may run before the desk is assigned below, which is why the first
  // reading comes after it.
  const popupdata: TakenBack = shallowReactive({ stored: [], add: () => add(desk) })
  const goods = takenBack(popupdata, {
    place: `${trip.ID}`,
    async load() {
      const stored = await read<ReturnLine[]>(DOD.Container_GroupReturn_List, { masterID: trip.ID })
      // An undefined answer is passed on as a failed reading; null counts as an empty list.
      return stored === undefined ? undefined : (stored ?? [])
    },
    isInSight: () => !desk.isEntering,
  })
  const desk: Desk = { session, goods, isEntering: false }
  if (await goods.readAgain())
    dialogService.popup({ title: 'Hàng lấy về', body: TakenBackPopup, popupdata, buttons: [{ text: 'Hủy bỏ' }] })
}

/** New lines as the server prepares them, for the driver to fill in. */
async function add(desk: Desk) {
  const { session, goods } = desk
  const { trip, stop } = session
  // Only makes lines for the form.
  const made = await actOnContainer(trip, 'gengroupreturn', {}, { stop })
  // Without prepared lines no form opens, and the list still counts as in sight.
  if (!made) return
  const form = {
    lines: numbered(made.ListReturn ?? []),
    code: '',
    asks: { group: false, unit: false, stand: true, code: true },
    namesProducts: true,
    pick: pickersOf(session),
  }
  // From here until the form closes, isInSight answers false for the list underneath.
  desk.isEntering = true
  const filled = await fillReturns(form, {
    close: 'Hủy Bỏ',
    expected: stop.ConfirmCode,
    noStand: 'Vui lòng chọn bãi khi chọn "Về bãi"',
    save: async ListGroupReturn =>
      !!(await actOnContainer(trip, 'addgroupreturn', { ListGroupReturn }, { stop, ...goods.adds(ListGroupReturn) })),
  })
  desk.isEntering = false
  // The flag is cleared before this call, so the list counts as in sight again when givenUp runs.
  if (!filled) await goods.givenUp()
}

/** Lists to pick from for a line. The choice is written into the line. */
function pickersOf({ trip, stop }: AtContainerStop) {
  async function stock(line: ReturnLine) {
    const stocks = await read<Stock[]>(DOD.App_Stock_List, { masterID: trip.ID, locationID: stop.LocationID })
    if (stocks === undefined) return
    const rows = stocks ?? []
    // Preselects the place that the line already has. Closing the picker without a choice leaves
    // the line as it was.
    const selected = rows.find(({ LocationID }) => LocationID === line.LocationToID)
    const chosen = await chooseRow({
      title: 'Chọn điểm trả về',
      rows,
      key: ({ LocationID }) => LocationID,
      lines: ({ Address }) => [Address],
      selected,
    })
    if (chosen) Object.assign(line, { LocationToID: chosen.LocationID, LocationToName: chosen.Name })
  }

  async function product(line: ReturnLine) {
    const products = await productsOf(line)
    if (products === undefined) return
    const rows = products ?? []
    const selected = rows.find(({ ProductID }) => ProductID === line.ProductID)
    const chosen = await chooseRow({
      title: 'Chọn hàng hóa',
      rows,
      key: ({ ProductID }) => ProductID,
      lines: ({ ProductName }) => [ProductName],
      selected,
    })
    if (chosen) Object.assign(line, { ProductID: chosen.ProductID, ProductName: chosen.ProductName })
  }

  return { stock, product, stand: standPicker(trip) }
}
