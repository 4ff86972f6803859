/*
 * Lists the extra costs of a trip with asked and approved totals, and lets the driver add, view,
 * change and delete them. One set of staged photos serves both the form for a new cost and the
 * form for an edit, so each starts it anew before it opens. On saving, the photos are uploaded
 * first, and their result goes into the posted item. After a success the staged photos are reset
 * and the trip is loaded again. Whether a cost is still open is asked before a form or deletion
 * starts, and again on the loaded cost for edits and deletions.
 */
import { computed, reactive } from 'vue'
import { selectOne } from '@/controls/select'
import { showPhotos } from '@/flows/photos/use-photos'
import { addPhotos } from '@/flows/photos/add-photos'
import { costStatus, type GroupOfTrouble, type TroubleItem } from '@/records/costs'
import type { StoredPhoto } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { getParams } from '@/services/navigation'
import { sum } from '@/services/values'
import { paidOnce } from '@/trips/costs/add-once'
import { asSeen, extraCosts } from '@/trips/costs/as-seen'
import { askCost, costAsSeen, costForm, filledIn, kindOf, type CostForm, type CostPlace } from '@/trips/costs/cost-form'
import { useStagedPhotos } from '@/flows/photos/staged-photos'
import { showCost } from '@/trips/costs/show-cost'
import { formPhotos, storedPhotos, troublePhotos } from './cost-photos'
import { costedTrips } from './costed-trips'
import { useCostedTrip } from './use-costed-trip'
import TroubleDetailPopup from './trouble-detail.popup.vue'

const demands = {
  kind: 'Cần phải chọn loại phí !!!',
  level: 'Cần phải chọn mức phí !!!',
  amount: 'Cần phải nhập phí !!!',
  photo: 'Cần phải thêm hình ảnh !!!',
}
const hints = { amount: 'Nhấn vào để nhập', note: 'Ghi chú', required: true }

/**
 * The extra costs of a trip, with the approved amounts. With some settings a cost belongs to a stop, or is posted
 * together with its photos.
 */
export function useStopCosts(variant: 'DI' | 'CO') {
  const kind = costedTrips[variant]
  const costed = useCostedTrip(kind)
  // Without the parameter this is NaN, which equals no ID: a new cost then starts with the first
  // stop, and the field stays free to change.
  const openedFromStop = Number(getParams().opsLocationID)
  const lstTrouble = computed(() => costed.trip?.ListTrouble ?? [])
  const byStop = () => !!costed.settings.IsMobileTroubleByLocation

  // The form opened last. The photos are set up once, before any form exists, and find the chosen
  // kind through this variable.
  let form: CostForm | undefined
  const readsPhotos = () => (costed.trip?.OCRTrouble_ValidateTypeID ?? 0) > 0
  // Depends on the kind chosen at the moment. With a validate type of 1 and the list [3, 8], kind
  // 8 requires photos and kind 5 doesn't; with no kind chosen, -1 is looked up.
  const isRequired = () =>
    readsPhotos() && !!form && !!costed.trip?.OCRTrouble_ListGroupOfTroubleApplyID?.includes(kindOf(form)?.ID ?? -1)
  const photos = Object.assign(useStagedPhotos(formPhotos), {
    isRequired,
    // The CO variant offers the photo field for other kinds too, as long as the trip has a
    // validate type above 0.
    isShown: () => isRequired() || (variant === 'CO' && readsPhotos()),
  })

  const loadKinds = () => read<GroupOfTrouble[]>(apiService.url.DOD.App_GroupTrouble_List, { dt: new Date() })

  function isOpen(cost?: TroubleItem) {
    // Without a cost only the trip's approval counts, as for a new one. With a cost, a status
    // other than waiting locks it as well.
    const isLocked = costed.trip?.IsTroubleApproved || (cost && cost.TroubleCostStatusID !== costStatus.waiting)
    return !isLocked || dialogService.deny('Phí phát sinh đã được duyệt hoặc bị khóa, không thể thêm hoặc chỉnh sửa!!!')
  }

  /** The field for the stop of a cost, if costs belong to stops. */
  function stopField(
    choose: (stops: CostPlace[]) => CostPlace | undefined,
    isDisabled: (chosen?: CostPlace) => boolean,
  ) {
    // Without the setting the form gets no stop field, and `stopOf` then gives undefined.
    if (!byStop()) return undefined
    const stops = costed.trip!.ListLocation.map(({ ID, LocationName }) => ({ ID, Name: LocationName }))
    const chosen = choose(stops)
    return reactive({
      ...selectOne<CostPlace>('Chọn điểm', 'Name', 'ID', stops, chosen),
      isRequire: true,
      isDisabled: isDisabled(chosen),
    })
  }
  const stopOf = ({ place }: CostForm) => place?.lstSelected[0]?.ID

  /** The entries of the form, with its photos, which are uploaded first. */
  async function itemOf(own: CostForm) {
    // If there is no result from the upload, the item is falsy too, and the callers post nothing.
    // An empty list is truthy, so a cost without photos goes through.
    const ListFile = await attempt(photos.store({ together: true }))
    return ListFile && { ...filledIn(own), ListFile, TypeOfValidateOCRID: costed.trip!.OCRTrouble_ValidateTypeID ?? 0 }
  }

  // In an edit the stop sits inside TroubleItem, and null stands for none. A new cost carries it
  // beside TroubleItem instead.
  const changed = (ID: number, own: CostForm, item: object) => ({
    TroubleItem: { ID, ...item, OPSLocationID: stopOf(own) ?? null },
  })

  function saved() {
    photos.begin()
    return costed.reload()
  }

  const paid = paidOnce(extraCosts, { subject: () => `costs of ${costed.ID}`, load: costed.costsNow })

  async function addTrouble() {
    const kinds = await loadKinds()
    if (kinds === undefined || !isOpen()) return
    photos.begin()
    // If the screen was opened from a stop, the cost belongs to it, and the stop can't be changed.
    const place = stopField(
      stops => stops.find(({ ID }) => ID === openedFromStop) ?? stops[0],
      chosen => chosen?.ID === openedFromStop,
    )
    // `own` ties the functions below to this form, even when `form` has moved on to another one.
    const own = (form = costForm({
      kinds: (kinds ?? []).filter(({ TypeOfGroupTroubleID }) => TypeOfGroupTroubleID === kind.costs),
      hints,
      place,
      photos,
    }))
    async function save() {
      const item = await itemOf(own)
      const OPSLocationID = stopOf(own)
      if (!item) return undefined
      // Turns the addition into an edit of a given row, with the same entries and the photos
      // already uploaded.
      const amend = ({ ID }: TroubleItem) => kind.act(costed.trip!, 'edittrouble', changed(ID, own, item))
      const fields = { TroubleItem: { ID: -1, ...item }, OPSLocationID }
      const { body, once } = paid.adds({ ...item, OPSLocationID }, fields, amend)
      return kind.act(costed.trip!, 'addtrouble', body, { once })
    }
    if (
      await askCost(own, {
        title: 'Phí phát sinh',
        close: 'Đóng',
        demands: { ...demands, place: 'Cần phải chọn điểm !!!' },
        save,
      })
    )
      await saved()
  }

  async function showTrouble(cost: TroubleItem) {
    const kinds = await loadKinds()
    if (kinds === undefined) return
    const wish = await showCost(cost, { title: 'Xem Sự Cố', body: TroubleDetailPopup, close: 'Đóng' })
    // Asked only after the driver wants a change, so a locked cost can still be viewed.
    if (!wish || !isOpen(cost)) return
    await (wish === 'edit' ? editTrouble(cost, kinds ?? []) : deleteTrouble(cost))
  }

  async function deleteTrouble(cost: TroubleItem) {
    // The check sees the status as loaded now, so a cost decided on meanwhile isn't deleted.
    const fields = asSeen(extraCosts, [cost], costed.costsNow)(([now]) => isOpen(now) && { TroubleItem: now })
    if (await kind.act(costed.trip!, 'deletetrouble', fields, { once: paid.removes(cost) })) await costed.reload()
  }

  async function editTrouble(cost: TroubleItem, kinds: GroupOfTrouble[]) {
    const listed = await read<StoredPhoto[]>(apiService.url.DOD[`${kind.name}_TroubleFileList`], { troubleid: cost.ID })
    if (listed === undefined) return
    // The photos come from two places, the cost's own list and the separate file list, and either
    // may be null. Both are staged, because saving posts the staged photos as the cost's ListFile.
    photos.begin(storedPhotos([...(cost.ListFile ?? []), ...(listed ?? [])]))
    // A cost without a stop ID is matched by the stop's name. If two stops share that name,
    // `findLast` below takes the later one.
    const isStopOfCost = (stop: CostPlace) =>
      cost.OPSLocationID ? stop.ID === cost.OPSLocationID : stop.Name === cost.LocationName
    const own = (form = costForm({
      kinds,
      cost,
      hints,
      place: stopField(
        stops => stops.findLast(isStopOfCost),
        () => true,
      ),
      photos,
    }))
    // The server stores only the amount of a price level, so the level is found by it.
    own.level.lstSelected = own.level.data.filter(({ Price }) => Price === cost.Cost).slice(0, 1)
    const ifSeen = costAsSeen(own, costed.costsNow)
    async function save() {
      const item = await itemOf(own)
      // `item` may be undefined here, but the return below then posts nothing.
      const fields = ifSeen(([now]) => isOpen(now) && changed(cost.ID, own, item!))
      // A repeated post does no harm, so it needs no `once`.
      return item && kind.act(costed.trip!, 'edittrouble', fields)
    }
    if (await askCost(own, { title: 'Sửa Sự Cố', close: 'Hủy Bỏ', demands, save })) await saved()
  }

  const photosOf = (cost: TroubleItem) => troublePhotos(kind, costed.trip!, cost)

  return reactive({
    costed,
    lstTrouble,
    addTrouble,
    showTrouble,
    byStop: computed(byStop),
    totalCost: computed(() => sum(lstTrouble.value, 'Cost')),
    totalApprovedCost: computed(() => sum(lstTrouble.value, 'ApprovedCost')),
    showImages: (cost: TroubleItem) =>
      showPhotos(photosOf(cost), { title: 'Danh sách hình phát sinh', empty: 'Không có hình ảnh nào' }),
    // Adds photos to a cost that is already listed, apart from those staged for the form.
    addImages: (cost: TroubleItem) => addPhotos(photosOf(cost)),
  })
}
