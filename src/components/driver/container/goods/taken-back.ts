import { shallowReactive } from 'vue'
import { chooseRow } from '@/flows/ask'
import type { ReturnLine } from '@/records/return-line'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { fillReturns, numbered } from '../../trip/returns/enter-returns'
import { productsOf, standPicker, type Stock } from '../../trip/returns/return-pickers'
import { takenBack } from '../../trip/returns/taken-back'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'
import TakenBackPopup from './taken-back.popup.vue'

const { DOD } = apiService.url

/** Goods that the driver has taken back on this trip. */
export interface TakenBack {
  stored: ReturnLine[]
  add(): unknown
}

/** The open list of goods, with what its flows need. */
interface OpenList {
  session: AtContainerStop
  goods: ReturnType<typeof takenBack>
}

/** Opens the list of goods that the driver takes back from customers, with the places that they go to. */
export async function onInputGroupProductReturn_Click(session: AtContainerStop) {
  const { trip } = session
  const popupdata: TakenBack = shallowReactive({ stored: [], add: () => add(list) })
  const goods = takenBack(popupdata, { place: `${trip.ID}`, url: DOD.Container_GroupReturn_List, masterID: trip.ID })
  const list: OpenList = { session, goods }
  if (await goods.readAgain())
    dialogService.popup({ title: 'Hàng lấy về', body: TakenBackPopup, popupdata, buttons: [{ text: 'Hủy bỏ' }] })
}

/** Has the server prepare new lines, and the driver fill them in. */
async function add(list: OpenList) {
  const { session, goods } = list
  const { trip, stop } = session
  // Stores nothing: the server only makes lines for the form.
  const made = await actOnContainer(trip, 'gengroupreturn', {}, { stop })
  if (!made) return
  const form = {
    lines: numbered(made.ListReturn ?? []),
    code: '',
    asks: { group: false, unit: false, stand: true, code: true },
    namesProducts: true,
    pick: pickersOf(session),
  }
  await fillReturns(form, {
    close: 'Hủy Bỏ',
    expected: stop.ConfirmCode,
    noStand: 'Vui lòng chọn bãi khi chọn "Về bãi"',
    async save(ListGroupReturn) {
      const { body, how } = goods.adds({ ListGroupReturn }, ListGroupReturn)
      return !!(await actOnContainer(trip, 'addgroupreturn', body, { stop, ...how }))
    },
  })
}

/** Lists to pick from for a line. The choice is written into the line. */
function pickersOf({ trip, stop }: AtContainerStop) {
  async function stock(line: ReturnLine) {
    const stocks = await read<Stock[]>(DOD.App_Stock_List, { masterID: trip.ID, locationID: stop.LocationID })
    if (stocks === undefined) return
    const rows = stocks ?? []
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
