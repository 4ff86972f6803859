import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Saving } from '@/flows/quantities/shortage'
import { madeIn } from '@/trips/made'
import SelectsPopup from '../selects.popup.vue'
import { changeLoad, mayLeave, type Page } from './change-load'

interface Place {
  LocationID: number
  Name: string
}
interface Ahead {
  ListStandHub?: Place[] | null
  ListLocationToHasYetToCome?: Place[] | null
}
const { DOD } = apiService.url

const placeSelect = (title: string, data: Place[]) => selectOne(title, 'Name', 'LocationID', data)

const askAhead = (MasterID: string) =>
  read<Ahead>(DOD.Manager_Distribution_GroupOfProduct_DropHubData, { data: { MasterID, IsLoadStandHub: true } })
const noYards = 'Vui lòng thiết lập bãi xe trước'

/** Drops goods that are on the truck at a yard, from where another truck delivers them. */
export async function dropGoods(page: Page) {
  const ahead = await askAhead(page.id)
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
    const isGone = (now: Ahead) =>
      !now.ListLocationToHasYetToCome?.some(({ LocationID }) => ListID.includes(LocationID))
    const find = madeIn(() => askAhead(page.id), isGone)
    return post(page, { ActionType: 'dropHub', ListID }, yard, note, find)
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
    const ListID = page.trip.ListGroupProductReturn.map(({ OPSGroupProductID }) => OPSGroupProductID)
    return post(page, { ActionType: 'dropHubGroupReturn', ListID }, yard, note)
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

function post(
  page: Page,
  { ActionType, ListID }: { ActionType: string; ListID: unknown[] },
  { lstSelected: [{ LocationID }] }: SelectOptions<Place>,
  ReasonSplitProduct: string,
  find?: Once['find'],
) {
  // The server decides what becomes of the lines. So any change to them shows that it has accepted the post.
  const linesOf = ({ ListGroupProductReturn }: Page['trip']) => JSON.stringify(ListGroupProductReturn)
  const once = page.once(ActionType, now => linesOf(now) !== linesOf(page.trip))
  return changeLoad(
    { ActionType, MasterID: page.id, ListID, LocationID, ReasonSplitProduct },
    { ...once, ...(find && { find }), sent: { ListID, LocationID, ReasonSplitProduct } },
  )
}
