/*
 * Builds the driver's buttons at an inspection stand: the results, and one for photos.
 * `inspectionTools` hands the results to the shared inspection helpers. The photo button reads the
 * stored photos first and then opens the camera flow or a choice. Both photo flows work on the one
 * `PhotoOwner` from `inspectionPhotos`, which carries the requests, the permissions and the reload
 * after a change.
 */
import { versions } from '@/app/build'
import { chooseAction } from '@/flows/ask'
import { addPhotos } from '@/flows/photos/add-photos'
import { photoRequests, type PhotoOwner } from '@/flows/photos/photo-owner'
import { showPhotos } from '@/flows/photos/use-photos'
import { stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { StoredPhoto } from '@/records/files'
import { read } from '@/services/api/read'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { hasPosition } from '@/trips/actions'
import type { StopTool } from '@/trips/cards/stop-row'
import { resultTools, updateInspection } from '../../trip/inspection'
import { mayRemovePaper, paperTexts } from '../stop/papers/document-photos'
import { paperPhoto } from '../stop/papers/stop-photos'
import { isUnlocked, paperFiles } from '../../trip/papers/trip-photos'

/** The driver's buttons at an inspection stand. He can't enter a result while he is at another stop. */
export function inspectionTools(trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>): StopTool[] {
  // The stand's own status doesn't count, or arriving there would lock the results. With the stand
  // and one more stop both arrived, the results are disabled.
  const isBusy = ({ ID, DITOLocationStatusID: status }: DITOLocation) =>
    ID !== stop.ID && (status === stopStatus.arrived || status === stopStatus.loading)
  return [
    ...resultTools({
      now: stop.HubStatusID,
      disabled: trip.ListLocation.some(isBusy),
      reload,
      save: (result, fields, how) => updateInspection(trip, stop, result, fields, how),
    }),
    { text: 'Chụp hình', icon: 'photograph', run: () => showPopupUpdatePod(trip, stop, reload) },
  ]
}

/** The photos of an inspection, which are stored with the papers of a pick-up. */
const inspectionPhotos = (trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>): PhotoOwner => ({
  ...paperPhoto({ trip, tenant: settingService.data }),
  ...photoRequests(paperFiles.pickUp, {
    // `list` finds the photos, `owner` goes with both adding and deleting, and `added` goes with
    // new photos alone. The spelling of the keys differs between the requests and has to stay so.
    list: () => ({ masterID: trip.ID, locationID: stop.LocationID, opsLocationID: stop.ID }),
    owner: () => ({ MasterID: trip.ID, LocationID: stop.LocationID, ...versions }),
    added: () => ({ OPSLocationID: stop.ID }),
  }),
  // Both must hold: the trip's photo lock permits it and a position is at hand. Settings that are
  // not loaded yet are treated as empty.
  mayAdd: () => isUnlocked(trip.IsMobileConstraintPODImageLockedMaster) && hasPosition(session.sysSetting ?? {}),
  mayRemove: photos => mayRemovePaper(trip, photos.length),
  // A removal reloads the board; an added photo doesn't.
  accepted: change => change === 'removed' && reload(),
  asItIs: true,
  texts: paperTexts,
})

/** Takes the first photo at once. If there are photos already, the driver chooses between taking and viewing them. */
async function showPopupUpdatePod(trip: DITOMaster, stop: DITOLocation, reload: () => Promise<void>) {
  const photos = inspectionPhotos(trip, stop, reload)
  const { url, data } = photos.list()
  const taken = await read<StoredPhoto[]>(url, data ?? undefined)
  // `undefined` is a failed request and ends here, so a failure isn't taken for a stand without
  // photos. `null` and an empty list both go on to the first photo.
  if (taken === undefined) return
  if (!taken?.length) return addPhotos(photos)
  const choices = [
    { text: 'Chụp hình', run: () => addPhotos(photos) },
    { text: 'Xem hình', run: () => showPhotos(photos) },
  ]
  await chooseAction(choices, {
    title: 'Chụp hình kiểm hóa',
    hint: 'Hình ảnh',
    cancel: 'Đóng',
    // Waits for the chosen flow to finish and drops its result.
    run: async ({ run }) => void (await run()),
  })
}
