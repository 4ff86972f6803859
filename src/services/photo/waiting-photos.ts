import { onScopeDispose, watch } from 'vue'
import { onPhotoOfLastRun } from '@/device/camera'
import { photoStore } from '@/device/photo-store'
import { dialogService } from '../dialogs/dialog.service'
import { session } from '../session/session'
import { onSession } from '../session/session-events'
import { mgr } from '../session/sign-in-client'
import { cookiesService } from '../storage/cookies.service'

/**
 * Photos that have not reached their record yet. The phone keeps each from the moment it is taken: if the app or the
 * session ends, the user is offered the photo when he next opens the camera.
 */

const me = () => `${session.tenant} ${session.email}`
const group = 'waitingPhotos'
/** The user who has been told that a photo waits for him. */
let informed = ''

/** Call it before the camera opens: if the app ends in the meantime, the photo belongs to this user. */
export const noteUser = () => cookiesService.put(group, 'user', me())

/** A photo that was kept in this run. */
interface Kept {
  id: Promise<number | undefined>
  /** How many screens and requests are using it. */
  uses: number
}
const kept = new WeakMap<Blob, Kept>()
/** Photos that a screen is using, or that are just being removed: they are not offered. */
const withheld = new Set<Kept>()

/** Keeps photos on the phone, and counts one more screen or request that uses them. */
function holdPhotos(photos: Blob[]) {
  for (const photo of photos) {
    const entry = kept.get(photo) ?? { id: store(photo), uses: 0 }
    entry.uses++
    kept.set(photo, entry)
    withheld.add(entry)
  }
}

/** A screen or request no longer uses these photos. Once none does, they are offered to their user again. */
function letGoPhotos(photos: Blob[]) {
  for (const photo of photos) {
    const entry = kept.get(photo)
    if (entry && !--entry.uses) withheld.delete(entry)
  }
}

/** Deletes photos from the phone: they have reached their record, or the user does not want them. */
export function dropPhotos(photos: Blob[]) {
  for (const photo of photos) {
    const entry = kept.get(photo)
    if (!entry) continue
    kept.delete(photo)
    withheld.add(entry)
    void entry.id
      .then(id => (id === undefined ? undefined : photoStore.remove(id)))
      .catch(fault => console.error('A photo was left behind:', fault))
  }
}

const store = (photo: Blob) => keepPhoto(photo).catch(fault => void console.error('The photo was not kept:', fault))

export async function keepPhoto(photo: Blob, owner = me()) {
  informed = ''
  return photoStore.add({ owner, photo })
}

/** Counts photos as in use until the work, which sends them, has ended. */
export async function whileHeld<Result>(photos: Blob[], work: Promise<Result>): Promise<Result> {
  holdPhotos(photos)
  try {
    return await work
  } finally {
    letGoPhotos(photos)
  }
}

/**
 * For a screen whose photos exist nowhere else. If the user leaves the screen, they are deleted. If the session or the
 * app ends, the phone keeps them for him.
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
    // Without a session, or with somebody else's, the user has not left the screen himself: his photos are kept.
    if (mgr.getUser() && me() === owner) giveUp(photos)
    else letGoPhotos(photos)
    photos = []
  })
  /** The screen no longer uses the photo, but the phone keeps it for the user. */
  return function leave(photo: Blob) {
    letGoPhotos(photos.filter(other => other === photo))
    photos = photos.filter(other => other !== photo)
  }
}

/** The screen no longer uses the photos. They are deleted, but for those that a request is still sending. */
function giveUp(photos: Blob[]) {
  letGoPhotos(photos)
  dropPhotos(photos.filter(photo => !kept.get(photo)?.uses))
}

/**
 * The user's oldest photo that waits. If the phone's database can't be read there is none, and the camera still opens.
 */
export async function waitingPhoto() {
  const ids = () => Promise.all([...withheld].map(({ id }) => id))
  const before = await ids()
  const photos = await photoStore.all().catch(error => console.error('The waiting photos were not read:', error))
  const withheldIDs = [...before, ...(await ids())]
  return photos?.find(({ id, owner }) => owner === me() && !withheldIDs.includes(id))
}

export const dropPhoto = ({ id }: { id: number }) => photoStore.remove(id)

export function installWaitingPhotos() {
  onSession('started', announce)
  void onPhotoOfLastRun(async photo => {
    await keepPhoto(photo, cookiesService.get<string>(group, 'user') ?? undefined)
    await announce()
  })
}

/** Tells the user once that a photo waits for him. */
async function announce() {
  if (informed === me() || !(await waitingPhoto())) return
  informed = me()
  const message =
    'Hình bạn chụp trước đó chưa được gửi và vẫn còn trong máy. Hãy mở lại nơi cần hình và bấm chụp hình để dùng hình này.'
  await dialogService.alert({ title: 'Thông báo', message, notice: true })
}
