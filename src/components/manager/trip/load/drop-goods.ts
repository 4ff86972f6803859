import { reactive } from 'vue'
import type { SelectOptions } from '@/controls/select'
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

const placeSelect = (title: string, data: Place[], more?: Partial<SelectOptions<Place>>): SelectOptions<Place> =>
  reactive({ title, dataTextField: 'Name', dataValueField: 'LocationID', data, lstSelected: [], ...more })

const askAhead = (MasterID: string) =>
  read<Ahead>(DOD.Manager_Distribution_GroupOfProduct_DropHubData, { data: { MasterID, IsLoadStandHub: true } })
const noYards = 'Vui lòng thiết lập bãi xe trước'

/** What is on the truck is set down at a yard, and another one delivers it from there. */
export async function dropGoods(page: Page) {
  const ahead = await askAhead(page.id)
  if (ahead === undefined) return
  const { ListStandHub, ListLocationToHasYetToCome } = ahead ?? {}
  if (!ListStandHub?.length) return dialogService.tell(noYards)
  if (!ListLocationToHasYetToCome?.length)
    return dialogService.tell('Chỉ những hàng hóa đã nhận hàng nhưng chưa tới điểm giao mới được rã')
  const yard = placeSelect('Chọn bãi xe rã hàng', ListStandHub, { isCloseWhenSelected: true })
  const points = placeSelect('Chọn các điểm giao', ListLocationToHasYetToCome, { isMultiSelect: true })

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

/** All that the truck brings back is set down. */
export async function dropReturns(page: Page) {
  const yards = await read<Place[]>(DOD.Manager_Distribution_GroupOfProductReturn_DropHubData, {
    data: { MasterID: page.id, IsLoadStandHub: true },
  })
  if (yards === undefined) return
  if (!yards?.length) return dialogService.tell(noYards)
  const yard = placeSelect('Chọn điểm rã hàng', yards, { isCloseWhenSelected: true })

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
  // What becomes of the lines is for the server to say: any change shows that it has taken it.
  const linesOf = ({ ListGroupProductReturn }: Page['trip']) => JSON.stringify(ListGroupProductReturn)
  const once = page.once(ActionType, now => linesOf(now) !== linesOf(page.trip))
  return changeLoad(
    { ActionType, MasterID: page.id, ListID, LocationID, ReasonSplitProduct },
    { ...once, ...(find && { find }), sent: { ListID, LocationID, ReasonSplitProduct } },
  )
}
