/*
 * Stands in for the phone's photo store with an array in memory; `lastID` only grows, so no ID
 * returns after a removal.
 */
import type { photoStore as phones, WaitingPhoto } from '@/device/photo-store'

/** The photos that wait on the phone. */
export const waiting: WaitingPhoto[] = []
let lastID = 0

export const photoStore: typeof phones = {
  async add(photo) {
    waiting.push({ ...photo, id: ++lastID })
    return lastID
  },
  all: async () => [...waiting],
  async remove(id) {
    const place = waiting.findIndex(photo => photo.id === id)
    if (place >= 0) waiting.splice(place, 1)
  },
}
