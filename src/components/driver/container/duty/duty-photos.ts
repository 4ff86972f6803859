import { onScopeDispose } from 'vue'
import { choosePhotos } from '@/flows/photos/add-photos'
import type { DutyContainer, DutyOrder } from '@/records/container'
import type { PODFile } from '@/records/files'
import type { ErrorReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { dialogService, alreadyTold } from '@/services/dialogs/dialog.service'
import { escaped, markup } from '@/services/dialogs/layers'
import { top, useVisit } from '@/services/navigation'
import { photoRule, preparePhoto } from '@/services/photo/prepare-photo'
import { located } from '@/services/photo/upload-photo'
import { dropPhotos, useWaitingPhotos, whileHeld } from '@/services/photo/waiting-photos'
import { useUnsent } from '@/services/unsent'
import { distinct } from '@/services/values'
import { attachToContainer } from './duty-requests'

/** A photo that is not attached to its container yet. `file` is set once the server has stored it. */
interface DutyPhoto {
  container: DutyContainer
  picture: Blob
  file?: PODFile
  /** The photo was posted before. The server may have attached it, and only the answer was lost. */
  tried?: boolean
  /** On its way. The screen sends what waits whenever it is read again, but not this one. */
  isUnderWay?: boolean
}

interface DutyPhotosOptions {
  duty: () => DutyOrder
  /** Asks the server for the watched containers. */
  watched: () => Promise<DutyContainer[]>
}

/** Photos of the containers of a duty. They wait on the phone until their container is entered as watched. */
export function useDutyPhotos({ duty, watched }: DutyPhotosOptions) {
  const visit = useVisit()
  // Kept with the visit: the photos are still there when the driver comes back from the duty's costs.
  visit.kept.dutyPhotos ??= []
  const photos = visit.kept.dutyPhotos as DutyPhoto[]
  const addresses = new Map<Blob, string>()
  const hasLeft = () => top.value !== visit

  function addressOf(picture: Blob): string {
    if (!addresses.has(picture)) addresses.set(picture, URL.createObjectURL(picture))
    return addresses.get(picture)!
  }

  const isOf =
    ({ OPSContainerID }: DutyContainer) =>
    ({ container }: DutyPhoto) =>
      container.OPSContainerID === OPSContainerID

  /** The container's newest waiting photo, or else the stored one. */
  function pictureOf(container: DutyContainer): string | null | undefined {
    const waiting = photos.findLast(isOf(container))
    return waiting ? addressOf(waiting.picture) : container.FilePath
  }

  async function take(container: DutyContainer): Promise<boolean> {
    const demands = () => duty()
    const taken = await choosePhotos({
      cameraOnly: () => true,
      demands,
      texts: { camera: 'Chụp hình không thành công.' },
    })
    if (!taken) return false
    const [photo] = taken.photos
    // A photo that this phone can't prepare is sent as it is.
    const picture = await attempt(preparePhoto(photo, photoRule(duty())).catch(() => photo))
    if (!picture) return false
    photos.push({ container, picture })
    return true
  }

  async function send(photo: DutyPhoto) {
    photo.file ??= await apiService.file({ url: apiService.url.DOD.App_UploadFile, file: photo.picture })
    const { FilePath } = photo.file
    if (
      photo.tried &&
      (await watched()).some(container => isOf(container)(photo) && container.FilePath?.endsWith(FilePath))
    )
      return
    photo.tried = true
    unrefused(await apiService.call(attachToContainer(photo.container.OPSContainerID, [located(photo.file)])))
  }

  const photosFor = (containers: DutyContainer[]) =>
    photos.filter(photo => !photo.isUnderWay && containers.some(container => isOf(container)(photo)))

  /**
   * Sends all photos of these containers side by side, and again as often as the driver likes. Those that fail go on
   * waiting.
   */
  async function sendFor(containers: DutyContainer[]): Promise<void> {
    const failed: DutyPhoto[] = []
    let why: unknown
    const sendOne = (photo: DutyPhoto) => {
      photo.isUnderWay = true
      const sent = send(photo).finally(() => (photo.isUnderWay = false))
      return whileHeld([photo.picture], sent).then(
        () => {
          drop(photo)
          dropPhotos([photo.picture])
        },
        error => {
          failed.push(photo)
          why ??= error
        },
      )
    }
    await attempt(Promise.all(photosFor(containers).map(sendOne)))
    // If the session has ended, the photos are already kept for its user elsewhere.
    if (!failed.length || why === alreadyTold) return
    if (hasLeft()) return leaveAll(failed)
    const names = escaped(distinct(failed.map(({ container }) => container.ContainerNo)).join(', '))
    const reason = (why as ErrorReply).ErrorMessage ?? ''
    const message = markup(`Chưa gửi được hình của container ${names}. ${reason}<br>Bạn muốn gửi lại?`)
    if (await dialogService.confirm({ title: 'Thông báo', message, okText: 'Gửi lại', cancelText: 'Để sau' }))
      await sendFor(containers)
  }

  const drop = (photo: DutyPhoto) => void (photos.includes(photo) && photos.splice(photos.indexOf(photo), 1))

  /** Leaves photos to the phone's store: the driver is offered them the next time he takes a photo. */
  function leaveAll(failed: DutyPhoto[]) {
    for (const photo of failed) {
      leave(photo.picture)
      drop(photo)
    }
  }

  /**
   * Clears the photos at the end of the duty. Unsent photos of watched containers are kept for the driver, those of
   * other containers are thrown away.
   */
  function end(watched: DutyContainer[]) {
    leaveAll(photosFor(watched))
    photos.splice(0)
  }

  useUnsent(() => photos.length)
  const leave = useWaitingPhotos(() => photos.map(({ picture }) => picture))
  onScopeDispose(() => addresses.forEach(address => URL.revokeObjectURL(address)))
  return { pictureOf, take, sendFor, waitsFor: (container: DutyContainer) => photos.some(isOf(container)), end }
}
