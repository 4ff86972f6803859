import { resultOf, written } from './position-store'

export interface WaitingPhoto {
  /** Higher for each newer photo. */
  id: number
  /** The user who took it. */
  owner: string
  photo: Blob
}

async function table(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  const opening = indexedDB.open('waitingPhotos', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('photo', { keyPath: 'id', autoIncrement: true })
  return (await resultOf(opening)).transaction('photo', mode).objectStore('photo')
}

/** Photos that wait on the phone until they can be used. They outlast a restart. */
export const photoStore = {
  /** Answers the photo's id. Rejects if the phone has no room for it. */
  async add(waiting: Omit<WaitingPhoto, 'id'>): Promise<number> {
    const photos = await table('readwrite')
    const added = photos.add(waiting)
    await written(photos)
    return added.result as number
  },
  all: async () => resultOf<WaitingPhoto[]>((await table('readonly')).getAll()),
  async remove(id: number) {
    const photos = await table('readwrite')
    photos.delete(id)
    await written(photos)
  },
}
