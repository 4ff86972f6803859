import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { stopStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Saving } from '@/flows/quantities/shortage'
import SelectsPopup from '../selects.popup.vue'
import { changeLoad, mayLeave, type Line, type Page } from './change-load'

interface Place {
  LocationID: number
  Name: string
}
interface Ahead {
  ListStandHub?: Place[] | null
  ListLocationToHasYetToCome?: Place[] | null
}
type Trip = Page['trip']
const { DOD } = apiService.url

const placeSelect = (title: string, data: Place[]) => selectOne(title, 'Name', 'LocationID', data)

const noYards = 'Vui lòng thiết lập bãi xe trước'

/** Drops goods that are on the truck at a yard, from where another truck delivers them. */
export async function dropGoods(page: Page) {
  const ahead = await read<Ahead>(DOD.Manager_Distribution_GroupOfProduct_DropHubData, {
    data: { MasterID: page.id, IsLoadStandHub: true },
  })
  if (ahead === undefined) return
  const { ListStandHub, ListLocationToHasYetToCome } = ahead ?? {}
  if (!ListStandHub?.length) return dialogService.tell(noYards)
  if (!ListLocationToHasYetToCome?.length)
    return dialogService.tell('Chỉ những hàng hóa đã nhận hàng nhưng chưa tới điểm giao mới được rã')
  const yard = reactive(placeSelect('Chọn bãi xe rã hàng', ListStandHub))
  const points = reactive({
    ...placeSelect('Chọn các điểm giao', ListLocationToHasYetToCome),
    isMultiSelect: true,
    isCloseWhenSelected: false,
  })

  await drop(page, [yard, points], async note => {
    const ListID = points.lstSelected.map(({ LocationID }) => LocationID)
    if (!yard.lstSelected.length) return dialogService.deny('Bạn chưa chọn bãi xe')
    if (!ListID.length) return dialogService.deny('Bạn chưa chọn điểm giao')
    const message = 'Rã đơn hàng COD cuối cùng trong chuyến sẽ làm mất dữ liệu ứng COD của chuyến. Xác nhận rã hàng?'
    if (!(await mayLeave(page, ListID, message))) return false
    const isAhead = ({ trip }: Page) =>
      ListID.every(id =>
        trip.ListLocation.some(stop => stop.LocationID === id && stop.DITOLocationStatusID === stopStatus.planned),
      )
    const linesOf = ({ ListGroupProduct }: Trip) =>
      ListGroupProduct.filter(({ CATLocationToID }) => ListID.includes(CATLocationToID))
    return post(page.only(isAhead), { ActionType: 'dropHub', idsOf: () => ListID, linesOf }, yard, note)
  })
}

/** Drops all returned goods at a yard. */
export async function dropReturns(page: Page) {
  const yards = await read<Place[]>(DOD.Manager_Distribution_GroupOfProductReturn_DropHubData, {
    data: { MasterID: page.id, IsLoadStandHub: true },
  })
  if (yards === undefined) return
  if (!yards?.length) return dialogService.tell(noYards)
  const yard = reactive(placeSelect('Chọn điểm rã hàng', yards))

  await drop(page, [yard], async note => {
    if (!yard.lstSelected.length) return dialogService.deny('Bạn chưa chọn điểm rã hàng')
    const linesOf = ({ ListGroupProductReturn }: Trip) => ListGroupProductReturn
    const idsOf = (trip: Trip) => linesOf(trip).map(({ OPSGroupProductID }) => OPSGroupProductID)
    return post(page, { ActionType: 'dropHubGroupReturn', idsOf, linesOf }, yard, note)
  })
}

async function drop(page: Page, selects: SelectOptions<Place>[], save: (note: string) => Saving) {
  const form = reactive({ selects, note: '' })
  const dropped = await dialogService.popup({
    title: 'Ghi nhận thông tin rã hàng',
    body: SelectsPopup,
    popupdata: form,
    buttons: [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: async () => !!(await save(form.note)) }],
  }).closed
  if (dropped) await page.reload()
}

interface Drop {
  ActionType: string
  /** What is posted as `ListID`. */
  idsOf: (trip: Trip) => unknown[]
  /** The lines that leave the truck. */
  linesOf: (trip: Trip) => Line[]
}

function post(
  page: Page,
  { ActionType, idsOf, linesOf }: Drop,
  { lstSelected: [{ LocationID }] }: SelectOptions<Place>,
  ReasonSplitProduct: string,
) {
  const action = (now: Trip) => ({
    ActionType,
    MasterID: page.id,
    ListID: idsOf(now),
    LocationID,
    ReasonSplitProduct,
  })
  return changeLoad(page, linesOf(page.trip), action, {
    sent: action(page.trip),
    part: now => ({
      lines: linesOf(now).map(({ OPSGroupProductID }) => OPSGroupProductID),
      yards: now.ListLocation.filter(stop => stop.LocationID === LocationID).length,
    }),
    isMade: (now, before) => !now.lines.length && now.yards > before.yards,
  })
}
