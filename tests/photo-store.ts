import type { photoStore as phones, WaitingPhoto } from '@/device/photo-store'

/**
 * Photos that wait on the phone, for a test that looks at them:
 * `vi.mock('@/device/photo-store', () => import('…/tests/photo-store'))`.
 */
export const waiting: WaitingPhoto[] = []
let ids = 0

export const photoStore: typeof phones = {
  async add(photo) {
    waiting.push({ ...photo, id: ++ids })
    return ids
  },
  all: async () => [...waiting],
  async remove(id) {
    const place = waiting.findIndex(photo => photo.id === id)
    if (place >= 0) waiting.splice(place, 1)
  },
}
