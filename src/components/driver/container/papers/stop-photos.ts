import { VERSION_STRING } from '@/app/build'
import { photoRequests, withStop, type PhotoOwner } from '@/flows/photos/photo-owner'
import { dialogService } from '@/services/dialogs/dialog.service'
import { hasValue } from '@/services/values'
import { paperRequests, type PaperPhoto } from '../../trip/papers/paper-requests'
import { isUnlocked, unlessLocked } from '../../trip/papers/trip-photos'
import type { AtContainerStop } from '../stop/container-kind'
import type { PapersFor } from './paper-orders'

/** The photos of a container stop, one owner for each kind. */

/** The part of a stop that its photos need. The board of the running trip can provide it too. */
type Photographed = Pick<AtContainerStop, 'trip' | 'stop' | 'reload' | 'isInSight'>

const common = (session: Photographed): Partial<PhotoOwner> => ({
  ...unlessLocked(session.trip.IsMobileConstraintPODImageLockedMaster),
  demands: () => session.trip,
  // If the driver has left the stop, the next screen loads the trip itself.
  accepted: () => session.isInSight() && session.reload(),
  texts: { ...withStop, removed: 'Xóa hình ảnh thành công!', removeFailed: '' },
})

/** Photos of the papers of containers and orders. */
export function containerPapers(
  session: AtContainerStop,
  { containers, orders = [] }: PapersFor,
): PhotoOwner<PaperPhoto> {
  const { trip, stop } = session
  const { list, attach, remove } = paperRequests.CO
  const owner = {
    MasterID: trip.ID,
    OPSLocationID: stop.ID,
    ListOPSContainerID: containers.map(({ ID }) => ID),
    ListOrderID: orders.length ? orders.map(({ OrderID }) => OrderID) : undefined,
  }
  return {
    ...common(session),
    list: () => list(owner),
    add: files => attach(files, owner, stop),
    remove: photo => remove(photo, owner, stop),
  }
}

/** How many more photos the stop takes. A trip that names no number sets no limit. */
export const roomAt = ({ trip: { MobileContAllowLocationEmptyPODFile_NumOfFiles: most }, stop }: Photographed) =>
  (most ?? Infinity) - (stop.NumOfPODUploaded ?? 0)

/** A stop whose photos the server does not count always has room, also where the trip's number is 0. */
export const hasRoom = (session: Photographed) =>
  !hasValue(session.stop.NumOfPODUploaded) ||
  roomAt(session) > 0 ||
  dialogService.deny(
    'Bạn đã thêm đủ số lượng hình ảnh container cho phép. Vui lòng xóa bớt hình ảnh đã có nếu muốn tiếp tục thao tác.',
  )

/** Photos of the stop itself, such as those of its containers or at an inspection stand. */
export const photosOfStop = (session: Photographed): PhotoOwner => ({
  ...common(session),
  ...photoRequests(
    {
      list: 'Container_COLocationFileList',
      one: 'Container_ActionCOLocationFile',
      several: 'Container_ActionCOLocationFiles',
    },
    {
      list: () => ({
        masterID: session.trip.ID,
        locationID: session.stop.LocationID,
        opsLocationID: session.stop.ID,
        OPSLocationID: session.stop.ID,
      }),
      owner: () => ({
        MasterID: session.trip.ID,
        LocationID: session.stop.LocationID,
        OPSLocationID: session.stop.ID,
        VersionString: VERSION_STRING,
      }),
    },
  ),
  mayAdd: () => isUnlocked(session.trip.IsMobileConstraintPODImageLockedMaster) && hasRoom(session),
})
