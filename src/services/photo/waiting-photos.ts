import { onScopeDispose, watch } from 'vue'
import { onPhotoOfLastRun } from '@/device/camera'
import { photoStore } from '@/device/photo-store'
import { dialogService } from '../dialogs/dialog.service'
import { session } from '../session/session'
import { onSession } from '../session/session-events'
import { mgr } from '../session/sign-in-client'
import { cookiesService } from '../storage/cookies.service'

/**
 * Photos that have not reached their record. Each is kept on the phone from the start: should the app or the session end,
 * its user is offered it where he photographs next.
 */

const me = () => `${session.tenant} ${session.email}`
const group = 'waitingPhotos'
/** The user who has been told of his photo. */
let informed = ''

/** Called before the camera opens: if the app ends in the meantime, the photo belongs to this user. */
export const noteUser = () => cookiesService.put(group, 'user', me())

/** A photo that was kept in this run. */
interface Kept {
  id: Promise<number | undefined>
  /** The screens and requests that have it in hand. */
  hands: number
}
const kept = new WeakMap<Blob, Kept>()
/** Photos that a screen is using, or that are just being removed: they are not offered. */
const withheld = new Set<Kept>()

/** Keeps photos that somebody has in hand, until they are let go or dropped. */
function holdPhotos(photos: Blob[]) {
  for (const photo of photos) {
    const one = kept.get(photo) ?? { id: store(photo), hands: 0 }
    one.hands++
    kept.set(photo, one)
    withheld.add(one)
  }
}

/** A screen no longer uses these photos. If none does, they are offered to their user again. */
function letGoPhotos(photos: Blob[]) {
  for (const photo of photos) {
    const one = kept.get(photo)
    if (one && !--one.hands) withheld.delete(one)
  }
}

/** They have reached their record, or nobody wants them. */
export function dropPhotos(photos: Blob[]) {
  for (const photo of photos) {
    const one = kept.get(photo)
    if (!one) continue
    kept.delete(photo)
    withheld.add(one)
    void one.id
      .then(id => (id === undefined ? undefined : photoStore.remove(id)))
      .catch(fault => console.error('A photo was left behind:', fault))
  }
}

const store = (photo: Blob) => keepPhoto(photo).catch(fault => void console.error('The photo was not kept:', fault))

export async function keepPhoto(photo: Blob, owner = me()) {
  informed = ''
  return photoStore.add({ owner, photo })
}

/** While photos are sent, they are in hand. */
export async function whileHeld<Result>(photos: Blob[], work: Promise<Result>): Promise<Result> {
  holdPhotos(photos)
  try {
    return await work
  } finally {
    letGoPhotos(photos)
  }
}

/**
 * Photos that only a screen holds. If the user leaves the screen they are thrown away. If the session or the app ends,
 * they are kept for him.
 */
export function useWaitingPhotos(held: () => Blob[]) {
  const owner = me()
  let photos: Blob[] = []
  const stop = watch(
    held,
    now => {
      const gone = photos.filter(photo => !now.includes(photo))
      holdPhotos(now.filter(photo => !photos.includes(photo)))
      photos = [...now]
      giveUp(gone)
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => {
    stop()
    // A screen that waits behind the sign-in is given up when somebody else comes.
    if (mgr.getUser() && me() === owner) giveUp(photos)
    else letGoPhotos(photos)
    photos = []
  })
  /** The screen has no use for it any more, but its user may. */
  return function leave(photo: Blob) {
    letGoPhotos(photos.filter(other => other === photo))
    photos = photos.filter(other => other !== photo)
  }
}

/** Those that are still on their way are not given up. */
function giveUp(photos: Blob[]) {
  letGoPhotos(photos)
  dropPhotos(photos.filter(photo => !kept.get(photo)?.hands))
}

/** The user's oldest one. A broken database keeps nobody from the camera. */
export async function waitingPhoto() {
  const ids = () => Promise.all([...withheld].map(({ id }) => id))
  const before = await ids()
  const photos = await photoStore.all().catch(error => console.error('The waiting photos were not read:', error))
  const others = [...before, ...(await ids())]
  return photos?.find(({ id, owner }) => owner === me() && !others.includes(id))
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
