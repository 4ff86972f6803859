import { computed, reactive, shallowReactive, shallowRef } from 'vue'
import { isListed } from '@/flows/photos/attach-photos'
import type { PhotoChoice } from '@/flows/photos/photo-owner'
import { useStagedPhotos } from '@/flows/photos/staged-photos'
import type { PODFile, StoredPhoto } from '@/records/files'
import type { ItemRental } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { goState } from '@/services/navigation'
import { session } from '@/services/session/session'
import { cookiesService } from '@/services/storage/cookies.service'
import type { Tools } from './shift-facts'

const { DOD } = apiService.url

/** The buttons that show a shift's photos. The settings in `by` decide which of them there are. */
export function photoTools({ ID: id }: ItemRental, by: ItemRental): Tools {
  const text = 'Xem hình'
  return {
    ...(by.IsMobileTruckRentalTripConstraintPODStart && {
      'KM bắt đầu': { text, run: () => goState('rental_sale_vehicle_image_km_start', { id }) },
    }),
    ...(by.IsMobileTruckRentalTripConstraintPODComplete && {
      'KM kết thúc': { text, run: () => goState('rental_sale_vehicle_image_km_end', { id }) },
    }),
  }
}

export const odometer = { start: 1, end: 2 } as const

/** A photo whose file is stored on the server, and the shift to which it belongs. */
interface OdometerPhoto {
  shiftID: number
  kind: (typeof odometer)[keyof typeof odometer]
  file: PODFile
}

/** The office reads the figures from the photo, so it keeps its full quality. */
const choice: PhotoChoice = { sources: { camera: 'Chụp hình' }, rule: () => ({ quality: 100 }), asItIs: true }

const owner = 'rentalDriverVehicleComponent'
const me = () => `unsent ${session.tenant} ${session.email}`
const keptOf = (user: string) => cookiesService.get<OdometerPhoto[]>(owner, user) ?? []

/**
 * Photos of an existing shift that have not reached it yet. Only this screen can add them, so they are stored here and
 * survive a restart.
 */
const kept = shallowRef<OdometerPhoto[]>([])
const underWay = shallowReactive(new Set<string>())

function keep(user: string, photos: OdometerPhoto[]) {
  cookiesService.put(owner, user, photos)
  if (user === me()) kept.value = photos
}

/** Attaches a photo to its shift, wherever the user goes meanwhile. */
async function send(photo: OdometerPhoto) {
  const { shiftID, kind, file } = photo
  const user = me()
  const others = () => keptOf(user).filter(other => other.file.FilePath !== file.FilePath)
  const accepted = () => keep(user, others())
  async function isAttached() {
    const photos = await apiService.call<StoredPhoto[] | undefined>({
      url: DOD.Distribution_MasterRentalFileList,
      data: { masterID: shiftID, typeID: kind },
    })
    return isListed(file, unrefused(photos) ?? [])
  }

  // A photo that is still waiting may have been attached, its answer lost.
  const isKnown = keptOf(user).length > others().length
  const found = isKnown ? await attempt(isAttached()) : false
  if (found) return accepted()
  if (found === undefined) return
  keep(user, [...others(), photo])
  underWay.add(file.FilePath)
  await write(
    DOD.Distribution_ActionMasterFile,
    { ActionType: 'add', MasterID: shiftID, ReferTempID: kind, item: file },
    { refusal: 'close', anywhere: true, accepted },
  )
  underWay.delete(file.FilePath)
}

export type OdometerPhotos = ReturnType<typeof useOdometerPhotos>

/** Photos of the odometer at the start and at the end of a shift. */
export function useOdometerPhotos() {
  const photos = useStagedPhotos(choice)
  kept.value = keptOf(me())
  return reactive({
    unsent: computed(() => kept.value.filter(({ file }) => !underWay.has(file.FilePath))),
    send,
    begin: () => photos.begin(),
    /** Stores a new photo, or the one that the user took before an earlier try failed. */
    async take(): Promise<PODFile | undefined> {
      if (!photos.list.length && !(await photos.add())) return undefined
      return (await attempt(photos.store()))?.[0]
    },
    /** Sends a photo to its shift, once the shift exists on the server. */
    give(photo: OdometerPhoto) {
      photos.begin()
      return send(photo)
    },
  })
}
