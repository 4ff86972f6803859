import { onScopeDispose } from 'vue'
import { onPhotoOfLastRun } from '@/device/camera'
import { photoStore } from '@/device/photo-store'
import { dialogService } from '../dialogs/dialog.service'
import { session } from '../session/session'
import { onSession } from '../session/session-events'
import { mgr } from '../session/sign-in-client'
import { cookiesService } from '../storage/cookies.service'

/**
 * Photos that never reached their record, since the app or the session ended under them. Each waits for its user, who
 * is offered it where he photographs next.
 */

const me = () => `${session.tenant} ${session.email}`
const group = 'waitingPhotos'
/** Who knows of his photo. */
let informed = ''

/** Whoever opens the camera: should the app end meanwhile, the photo is his. */
export const noteUser = () => cookiesService.put(group, 'user', me())

export async function keepPhoto(photo: Blob, owner = me()) {
  await photoStore.add({ owner, photo })
  informed = ''
}

/** Photos that only a screen holds outlast a session that ends under it. */
export function useWaitingPhotos(held: () => Blob[]) {
  const owner = me()
  onScopeDispose(() => {
    // A screen that waits behind the sign-in is given up when somebody else comes.
    if (mgr.getUser() && me() === owner) return
    for (const photo of held()) keepPhoto(photo, owner).catch(fault => console.error('The photo was not kept:', fault))
  })
}

/** The user's oldest one. A broken database keeps nobody from the camera. */
export async function waitingPhoto() {
  const photos = await photoStore.all().catch(error => console.error('The waiting photos were not read:', error))
  return photos?.find(({ owner }) => owner === me())
}

export const dropPhoto = ({ id }: { id: number }) => photoStore.remove(id)

export function installWaitingPhotos() {
  onSession('started', announce)
  void onPhotoOfLastRun(async photo => {
    await keepPhoto(photo, cookiesService.get<string>(group, 'user') ?? undefined)
    await announce()
  })
}

async function announce() {
  if (informed === me() || !(await waitingPhoto())) return
  informed = me()
  const message =
    'Hình bạn chụp trước đó chưa được gửi và vẫn còn trong máy. Hãy mở lại nơi cần hình và bấm chụp hình để dùng hình này.'
  await dialogService.alert({ title: 'Thông báo', message, notice: true })
}
