import { shallowRef } from 'vue'
import { attach, type Attaching } from '@/flows/photos/attach-photos'
import type { PhotoChoice } from '@/flows/photos/photo-owner'
import { useStagedPhotos } from '@/flows/photos/staged-photos'
import type { PODFile } from '@/records/files'
import type { ItemRental } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { goState } from '@/services/navigation'
import { session } from '@/services/session/session'
import { cookiesService } from '@/services/storage/cookies.service'
import type { Tools } from './shift-facts'

const { DOD } = apiService.url

/** The buttons that show the photos, where the shift `by` says that there are any. */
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

/** A photo that is stored, and belongs to a shift. */
export interface OdometerPhoto {
  shiftID: number
  kind: (typeof odometer)[keyof typeof odometer]
  file: PODFile
}

/** The office reads the figures from it: it goes up as it was taken. */
const choice: PhotoChoice = { sources: { camera: 'Chụp hình' }, rule: () => ({ quality: 100 }), asItIs: true }

const owner = 'rentalDriverVehicleComponent'
const me = () => `unsent ${session.tenant} ${session.email}`
const unsentOf = (user: string) => cookiesService.get<OdometerPhoto[]>(owner, user) ?? []
/** Whose shift is there, and which have not reached it. No other screen can add them: they wait here, over a restart too. */
const unsent = shallowRef<OdometerPhoto[]>([])

function keep(user: string, photos: OdometerPhoto[]) {
  cookiesService.put(owner, user, photos)
  if (user === me()) unsent.value = photos
}

const photosOf = ({ shiftID, kind }: OdometerPhoto): Attaching => ({
  list: () => ({ url: DOD.Distribution_MasterRentalFileList, data: { masterID: shiftID, typeID: kind } }),
  add: ([item]) => ({
    url: DOD.Distribution_ActionMasterFile,
    data: { ActionType: 'add', MasterID: shiftID, ReferTempID: kind, item },
  }),
})

async function send(photo: OdometerPhoto, isRepeated = true) {
  const user = me()
  const isSame = ({ file }: OdometerPhoto) => file.FilePath === photo.file.FilePath
  if (!unsentOf(user).some(isSame)) keep(user, [...unsentOf(user), photo])
  if (await attach(photosOf(photo), { files: [photo.file], several: false, isRepeated }))
    keep(
      user,
      unsentOf(user).filter(other => !isSame(other)),
    )
}

/** Photos of the odometer at the start and at the end of a shift. */
export function useOdometerPhotos() {
  const photos = useStagedPhotos(choice)
  unsent.value = unsentOf(me())
  return {
    unsent,
    send,
    begin: () => photos.begin(),
    /** Stores the photo that the user takes now, or the one that he has taken before it was refused. */
    async take(): Promise<PODFile | undefined> {
      if (!photos.list.length && !(await photos.add())) return undefined
      return (await attempt(photos.store()))?.[0]
    },
    /** Its shift is there. */
    give(photo: OdometerPhoto) {
      photos.begin()
      return send(photo, false)
    },
  }
}
export type OdometerPhotos = ReturnType<typeof useOdometerPhotos>
