import { shallowReactive } from 'vue'
import { chooseRow } from '@/flows/ask'
import type { ReturnLine } from '@/records/return-line'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { fillReturns, numbered } from '@/trips/returns/enter-returns'
import { productsOf, standPicker, type Stock } from '@/trips/returns/return-pickers'
import { actOnContainer } from '../actions'
import { onceOnly } from '@/trips/once-only'
import type { AtContainerStop } from '../stop/container-kind'
import TakenBackPopup from './taken-back.popup.vue'

const { DOD } = apiService.url

/** What the driver has taken back on this trip. */
export interface TakenBack {
  stored: ReturnLine[]
  add(): unknown
}

const storedOf = ({ trip }: AtContainerStop) =>
  read<ReturnLine[]>(DOD.Container_GroupReturn_List, { masterID: trip.ID })

/** Goods that the driver takes back from a customer, and where they go. */
export async function onInputGroupProductReturn_Click(session: AtContainerStop) {
  const stored = await storedOf(session)
  if (stored === undefined) return
  const popupdata: TakenBack = shallowReactive({ stored: stored ?? [], add: () => add(session, popupdata) })
  dialogService.popup({ title: 'Hàng lấy về', body: TakenBackPopup, popupdata, buttons: [{ text: 'Hủy bỏ' }] })
}

/** New lines as the server prepares them, for the driver to fill in. */
async function add(session: AtContainerStop, list: TakenBack) {
  const { trip, stop } = session
  const made = await actOnContainer(trip, 'gengroupreturn', {}, { stop })
  if (!made) return
  const form = {
    lines: numbered(made.ListReturn ?? []),
    code: '',
    asks: { group: false, unit: false, stand: true, code: true },
    namesProducts: true,
    pick: pickersOf(session),
  }
  const { save, isUnsure } = saver(session, list)
  const filled = await fillReturns(form, {
    close: 'Hủy Bỏ',
    expected: stop.ConfirmCode,
    noStand: 'Vui lòng chọn bãi khi chọn "Về bãi"',
    save,
  })
  // Whoever gives up after a lost answer has to see whether the goods are listed, or he enters them twice.
  if (!filled && (await isUnsure())) await readAgain(session, list)
}

/** Answers whether the list has grown. */
async function readAgain(session: AtContainerStop, list: TakenBack): Promise<boolean | undefined> {
  const before = list.stored.length
  const stored = await storedOf(session)
  if (stored === undefined) return undefined
  list.stored = stored ?? []
  return list.stored.length > before
}

function saver(session: AtContainerStop, list: TakenBack) {
  const { trip, stop } = session
  let sending: Promise<boolean> | undefined
  let unsure = false
  const again = () => readAgain(session, list)
  const once = onceOnly(again)
  const post = (ListGroupReturn: ReturnLine[]) =>
    once(ListGroupReturn, failed => {
      const lost = (error: unknown) => {
        unsure = true
        failed(error)
      }
      return actOnContainer(
        trip,
        'addgroupreturn',
        { ListGroupReturn },
        { stop, failed: lost, accepted: () => void again() },
      )
    })
  return {
    save: (lines: ReturnLine[]) => (sending = post(lines)),
    /** Whether an answer was lost; one that is still to come is waited for. */
    isUnsure: async () => (await sending, unsure),
  }
}

/** What is picked for a line. Each writes into it. */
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
