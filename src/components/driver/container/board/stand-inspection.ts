/*
 * Gives an inspection stand its buttons on the board: those that put down a result, and one that
 * opens a popup for photos and second seals. Results are posted through `actOnContainer`, seals
 * through `updateOrderCont`, and photos through the owner that `photosOf` builds. Both buttons and
 * popup work on the board's trip and use its `reload` to fetch it anew.
 */
import { reactive } from 'vue'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { stopStatus, type COTOLocation } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { settingService } from '@/services/session/setting.service'
import type { StopTool } from '@/trips/cards/stop-row'
import { resultTools } from '../../trip/inspection'
import { unlessLocked } from '../../trip/papers/trip-photos'
import { actOnContainer } from '../actions'
import { copiesOf, type ContainerCopies } from '../numbers/copies'
import { updateOrderCont } from '../numbers/update-order-cont'
import { photosOfStop } from '../papers/stop-photos'
import { containersByPlace } from '../stop/containers'
import type { RunningBoard } from './running-board'
import StandContainersPopup from './stand-containers.popup.vue'

/** Buttons on the board for a stand where containers are inspected. */
export function inspectionTools(board: RunningBoard, stand: COTOLocation): StopTool[] {
  const { trip, reload } = board
  // Another stop at `arrived` or `loading` blocks the results; one at `loaded` no longer does. The
  // stand itself is left out, or the driver's own arrival there would disable its buttons.
  const isBusy = ({ ID, COTOLocationStatusID: status }: COTOLocation) =>
    ID !== stand.ID && (status === stopStatus.arrived || status === stopStatus.loading)
  return [
    ...resultTools({
      now: stand.HubStatusID,
      disabled: trip.ListLocation.some(isBusy),
      reload,
      save: (HubStatusID, fields, how) =>
        actOnContainer(trip, 'updateInspection', { HubStatusID, ...fields }, { stop: stand, ...how }),
    }),
    { text: 'Chụp hình', icon: 'photograph', run: () => showPopupOrderConts(board, stand) },
  ]
}

export interface StandContainers extends ContainerCopies {
  /** Shown in capitals, as the server wants them. */
  isUppercase: boolean
  photos: PhotoOwner
}

/** Opens the stand's photos, and the second seals of its containers. */
async function showPopupOrderConts(board: RunningBoard, stand: COTOLocation) {
  const { trip, reload } = board
  // `copiesOf` gets a function that reads `board.trip` at each call. A list taken from the `trip`
  // above would stay tied to the record from before a reload.
  const form: StandContainers = reactive({
    ...copiesOf(() => containersByPlace(board.trip, stand)),
    isUppercase: !!settingService.data.isUppercase,
    photos: photosOf({ trip, reload }, stand),
  })
  const save = {
    text: 'Lưu',
    main: true,
    disabled: () => !form.containers.length,
    onTap: () => updateOrderCont(trip, form),
  }
  const saved = await dialogService.popup({
    title: 'Chụp hình kiểm hóa',
    body: StandContainersPopup,
    popupdata: form,
    buttons: [{ text: 'Hủy bỏ' }, save],
  }).closed
  // A cancelled popup gives no truthy result, so the trip is fetched again only after a save.
  if (saved) await reload()
}

/**
 * The same photos as on the stop's own screen, but without a limit to their number or their size.
 */
const photosOf = ({ trip, reload }: Pick<RunningBoard, 'trip' | 'reload'>, stop: COTOLocation): PhotoOwner => ({
  ...photosOfStop({ trip, stop, reload, isInSight: () => true }),
  ...unlessLocked(trip.IsMobileConstraintPODImageLockedMaster),
  // These keys come after both spreads and so replace what the stop's own screen uses. The rule
  // still follows the demands, and only its `limit` is removed.
  rule: demands => ({ ...photoRule(demands), limit: undefined }),
  asItIs: true,
  sources: trip.IsMobileImageConstraintCamera
    ? { camera: 'Chụp hình' }
    : { library: 'Chọn hình ảnh chứng từ', camera: 'Chụp hình chứng từ' },
})
