/*
 * Handles the photo buttons of a container stop: taking photos, adding several from the library,
 * and viewing them. A task settles in turn whether the trip is locked (only when adding), which
 * kind of photo is meant and, where the trip wants it, which orders the papers are for. `ownerOf`
 * turns these answers into the owner that the shared photo flows work with. Papers sorted by type
 * leave this path for a screen of their own. Cancelling a question ends the task.
 */
import { chooseAction } from '@/flows/ask'
import { addPhotos } from '@/flows/photos/add-photos'
import type { PhotoOwner, PhotoSource } from '@/flows/photos/photo-owner'
import { showPhotos } from '@/flows/photos/use-photos'
import { stopKind } from '@/records/container'
import { goState } from '@/services/navigation'
import { packed } from '../../trip/papers/packed'
import { isUnlocked } from '../../trip/papers/trip-photos'
import type { AtContainerStop } from '../stop/container-kind'
import { photographsContainers } from '../stop/facts'
import { allPapers, choosePaperOrder, choosePaperOrders, type PapersFor } from './paper-orders'
import { hasRoom, photosOfStop, roomAt, containerPapers } from './stop-photos'

/** The photo buttons of a container stop. `ofStop`: the photos belong to the stop, and not to papers. */

const isLocked = ({ trip }: AtContainerStop) => !isUnlocked(trip.IsMobileConstraintPODImageLockedMaster)
/**
 * Without `papers` the photos belong to all containers of the stop. For photos of the stop itself
 * `papers` plays no part.
 */
const ownerOf = (session: AtContainerStop, ofStop: boolean, papers = allPapers(session)): PhotoOwner =>
  ofStop ? photosOfStop(session) : containerPapers(session, papers)

/** Whether papers are photographed type by type, on a screen of their own. */
const isByType = ({ trip, stop }: AtContainerStop) =>
  !!trip.IsMobileContPODByOrderWithTypeOfPOD && !!stop.HasDeliveryPODConfig

const openPapersByType = ({ trip, stop }: AtContainerStop, { containers, orders = [] }: PapersFor, viewOnly?: true) =>
  goState('cont_pod_image_with_type', {
    masterID: trip.ID,
    currentLocationID: stop.ID,
    viewOnly,
    opsContainers: packed(containers),
    orders: packed(orders.map(({ OrderID, OrderCode }) => ({ OrderID, OrderCode }))),
  })

/**
 * Photographs a paper, or a container where the trip wants that. Opened by a guard of the departure, and not `byHand`,
 * it says that a photo is missing.
 */
export async function makeImage_Click(session: AtContainerStop, byHand = false) {
  if (isLocked(session)) return
  const hint = byHand ? undefined : 'Vui lòng chụp hình chứng từ trước khi rời điểm.'
  // Undefined means that the driver cancelled. Papers without `orders` mean that he was not asked
  // for any, and the task goes on.
  const papers = session.trip.IsMobileContPODByOrder ? await choosePaperOrders(session, hint) : allPapers(session)
  if (!papers) return
  // Only deliveries are photographed type by type; other stops go on to the choice of source.
  if (papers.orders && session.stop.isCheck === stopKind.delivery && isByType(session))
    return openPapersByType(session, papers)
  const chosen = await chooseAction(sourcesAt(session), { title: 'Lựa chọn', hint, cancel: 'Đóng' })
  if (chosen)
    await addPhotos({
      ...ownerOf(session, chosen.ofStop || !!session.stop.IsInspectionStand, papers),
      sources: { [chosen.source]: chosen.text },
    })
}

interface Source {
  text: string
  source: PhotoSource
  ofStop: boolean
}
const sources: Source[] = [
  { text: 'Chọn hình ảnh chứng từ', source: 'library', ofStop: false },
  { text: 'Chụp hình chứng từ', source: 'camera', ofStop: false },
  { text: 'Chọn hình container', source: 'library', ofStop: true },
  { text: 'Chụp hình container', source: 'camera', ofStop: true },
]

/**
 * Drops the library where only the camera is allowed, and container photos where the stop takes
 * none. With both limits just "Chụp hình chứng từ" is left, which is then called "Chụp hình" as
 * there is nothing to tell it from.
 */
function sourcesAt(session: AtContainerStop): Source[] {
  const offered = sources.filter(
    ({ source, ofStop }) =>
      (source === 'camera' || !session.trip.IsMobileImageConstraintCamera) &&
      (!ofStop || photographsContainers(session)),
  )
  return offered.length > 1 ? offered : offered.map(source => ({ ...source, text: 'Chụp hình' }))
}

/** Photographs a container. */
export const camera_Click = (session: AtContainerStop) =>
  addPhotos({ ...photosOfStop(session), sources: { camera: '' } })

/** Adds several photos from the phone's library at once. */
export async function onSelectMultiImage(session: AtContainerStop) {
  const { trip, stop } = session
  if (isLocked(session)) return
  const kinds = [
    { text: 'Chọn nhiều hình ảnh chứng từ', ofStop: false },
    { text: 'Chọn nhiều hình ảnh container', ofStop: true },
  ]
  // Without container photos there is nothing to ask, and the kind follows from the stop.
  const kind = photographsContainers(session) ? await chooseAction(kinds) : { ofStop: !!stop.IsInspectionStand }
  if (!kind) return
  // An inspection stand takes as many at once as papers do.
  const isCounted = kind.ofStop && !stop.IsInspectionStand
  // A full stop is refused here, before the library opens.
  if (isCounted && !hasRoom(session)) return
  // Where photos belong to orders, they are taken one by one: the driver chooses the orders for each.
  if (trip.IsMobileContPODByOrder) return makeImage_Click(session, true)
  const room = roomAt(session)
  // The room left replaces the trip's own maximum: with two photos allowed and one stored it is 1.
  // Unlimited room is infinite and is passed on as undefined, that is, as no limit.
  const demands = () => (isCounted ? { ...trip, MaximumImagesCount: Number.isFinite(room) ? room : undefined } : trip)
  // `mayAdd` is cleared after the spread, so a check brought by the owner does not run; the room
  // was already checked above.
  await addPhotos({ ...ownerOf(session, kind.ofStop), mayAdd: undefined, demands, sources: { several: '' } })
}

/**
 * Does not ask for the lock: photos of a locked trip can still be viewed.
 */
export async function show_listImage(session: AtContainerStop) {
  const { trip, stop } = session
  const kinds = [
    { text: 'Xem hình ảnh chứng từ', ofStop: false },
    { text: 'Xem hình ảnh container', ofStop: true },
  ]
  const kind = photographsContainers(session) ? await chooseAction(kinds) : kinds[0]
  if (!kind) return
  // Orders matter only for papers, so container photos go straight to their list.
  if (kind.ofStop || !trip.IsMobileContPODByOrder) return showList(session, kind.ofStop || !!stop.IsInspectionStand)
  const papers = await choosePaperOrder(session)
  if (!papers) return
  if (papers.orders && isByType(session)) return openPapersByType(session, papers, true)
  await showList(
    session,
    !papers.orders && !trip.IsMobileContPODByOrderWithContainerAndOrder && !!stop.IsInspectionStand,
    papers,
  )
}

/**
 * The title names containers only for counted stop photos; at an inspection stand the photos kept
 * with the stop are papers to the driver.
 */
const showList = (session: AtContainerStop, ofStop: boolean, papers?: PapersFor) =>
  showPhotos(ownerOf(session, ofStop, papers), {
    title: ofStop && !session.stop.IsInspectionStand ? 'Danh sách hình container' : 'Danh sách hình chứng từ',
    tap: 'view',
  })
