/*
 * Records that goods are unloaded at a yard, either those for chosen delivery points or all
 * returned goods. Both ways first read the possible yards, then share one popup with select fields
 * and a note, and end in `post`, which tells them apart by whether it gets `places`. `post`
 * compares the newest trip with the one on the page before anything goes out. The page is reloaded
 * once the popup closes with a success.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { stopStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Saving } from '@/flows/quantities/shortage'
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
type Trip = Page['trip']
const { DOD } = apiService.url

const placeSelect = (title: string, data: Place[]) => selectOne(title, 'Name', 'LocationID', data)

const noYards = 'Vui lòng thiết lập bãi xe trước'

/** Drops goods that are on the truck at a yard, from where another truck delivers them. */
export async function dropGoods(page: Page) {
  const ahead = await read<Ahead>(DOD.Manager_Distribution_GroupOfProduct_DropHubData, {
    data: { MasterID: page.id, IsLoadStandHub: true },
  })
  // Undefined ends the action without a message here. A null answer goes on as an empty object and
  // leads to the message about missing yards.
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
    // This check comes last, after the selections are known to be complete, because it needs the
    // chosen places and may put a question to the user.
    if (!(await mayLeave(page, ListID, message))) return false
    return post(page, yard, note, ListID)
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
    // `post` takes the first selected yard apart and would throw on an empty selection, so this
    // has to be checked before the call.
    if (!yard.lstSelected.length) return dialogService.deny('Bạn chưa chọn điểm rã hàng')
    return post(page, yard, note)
  })
}

async function drop(page: Page, selects: SelectOptions<Place>[], save: (note: string) => Saving) {
  const form = reactive({ selects, note: '' })
  // The note is read from the form when the button is tapped, so `save` gets the text as it stands
  // then. Its result is reduced to true or false, which decides about the reload.
  const dropped = await dialogService.popup({
    title: 'Ghi nhận thông tin rã hàng',
    body: SelectsPopup,
    popupdata: form,
    buttons: [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: async () => !!(await save(form.note)) }],
  }).closed
  if (dropped) await page.reload()
}

/** Drops the goods for these places, or else those that are returned. */
function post(
  page: Page,
  { lstSelected: [{ LocationID }] }: SelectOptions<Place>,
  ReasonSplitProduct: string,
  places?: number[],
) {
  const linesOf = ({ ListGroupProduct, ListGroupProductReturn }: Trip) =>
    places ? ListGroupProduct.filter(line => places.includes(line.CATLocationToID)) : ListGroupProductReturn
  // `ListID` has two meanings: for a delivery it holds the IDs of the places, for returned goods
  // the `OPSGroupProductID` of each line.
  const fields = (trip: Trip) => ({
    MasterID: page.id,
    ListID: places ?? linesOf(trip).map(({ OPSGroupProductID }) => OPSGroupProductID),
    LocationID,
    ReasonSplitProduct,
  })
  // Chosen stops that are still planned. If two were planned on the page and the truck has since
  // reached one, 1 >= 2 fails and nothing is sent. For returned goods there are no places, so both
  // sides are 0 and this condition holds.
  const aheadIn = ({ ListLocation }: Trip) =>
    ListLocation.filter(stop => places?.includes(stop.LocationID) && stop.DITOLocationStatusID === stopStatus.planned)
  /** The truck may have come to one of the places meanwhile, or to its end. */
  const isOffered = (now: Trip) =>
    now.StatusOfDITOMasterID === page.status &&
    aheadIn(now).length >= aheadIn(page.trip).length &&
    (places ?? linesOf(now)).length > 0
  const ActionType = places ? 'dropHub' : 'dropHubGroupReturn'
  // The action is built from the newest trip, so returned goods that were added meanwhile are
  // included. `sent` describes the entries by the trip on the page.
  return changeLoad(page, ActionType, now => isOffered(now) && fields(now), {
    sent: fields(page.trip),
    part: now => ({
      lines: linesOf(now).length,
      yards: now.ListLocation.filter(stop => stop.LocationID === LocationID).length,
    }),
    // The drop has arrived when the goods are off the list and the yard appears as a stop more
    // often than before, say from 3 lines and 1 stop to 0 lines and 2 stops. A yard that was
    // already on the route proves nothing by itself, hence the comparison.
    isMade: (now, before) => !now.lines && now.yards > before.yards,
  })
}
