import { VERSION_STRING } from '@/app/build'
import { addPhotos } from '@/flows/photos/add-photos'
import { photoRule } from '@/services/photo/photo-rule'
import { askKMEnd, askOdometer } from '../../trip/odometer'
import { tripPhotos } from '../../trip/papers/trip-photos'
import { takeStep } from '../../trip/stop/take-step'
import { actOnContainer } from '../actions'
import type { AtContainerStop, ContainerSession, ContainerStep } from './container-kind'

const usual = { close: 'Hủy Bỏ', done: 'Thao tác thành công !!!' }

/** Asks for the reading at the start. Posting it twice changes nothing. True: the server has it. */
export async function inputKmStart({ trip }: ContainerSession): Promise<boolean> {
  const { close, done } = usual
  const noted = await askOdometer({
    title: 'Nhập số KM bắt đầu',
    close,
    photo: { kind: 'kmStart', TripTypeID: 2, MasterID: trip.ID },
    save: KMStart => actOnContainer(trip, 'inputkmstart', { KMStart }, { done }),
  })
  return !!noted
}

/** Asks for the reading at the end of the trip. Posting it twice changes nothing. */
export async function inputKMEnd(
  session: Pick<ContainerSession, 'trip' | 'reload'>,
  then: () => unknown = session.reload,
) {
  const { trip } = session
  const { close, done } = usual
  const noted = await askKMEnd(trip, 2, {
    close,
    save: KMEnd => actOnContainer(trip, 'inputkmend', { KMEnd }, { done }),
  })
  if (!noted) return
  // Later guards may refuse the step: the reading is kept, so that it is not asked for again.
  session.trip = { ...trip, KMEnd: noted }
  await then()
}

type PhotoDemand = 'IsMobileContConstraintTakePictureKMStartTrip' | 'IsMobileContConstraintTakePictureKMEndTrip'

/** Takes the photo that the trip demands. True: it is stored, and the driver is still on this screen. */
export async function photographOdometer(session: ContainerSession, demand: PhotoDemand): Promise<boolean> {
  const { trip, stop } = session
  let isThere = false
  await addPhotos({
    // Photos of odometers are kept with those of delivery trips.
    ...tripPhotos('Distribution', trip, () => ({ ReferTempID: stop?.ID, VersionString: VERSION_STRING })),
    cameraOnly: () => true,
    rule: () => photoRule({}),
    texts: { added: '' },
    accepted: () => (isThere = true),
  })
  if (!isThere || !session.isInSight()) return false
  // Holds until the trip is loaded again. By then the server no longer demands the photo.
  session.trip = { ...session.trip, [demand]: false }
  return true
}

export async function takePictureKMEndTrip(session: AtContainerStop, step: ContainerStep) {
  if (await photographOdometer(session, 'IsMobileContConstraintTakePictureKMEndTrip')) await takeStep(session, step)
}
