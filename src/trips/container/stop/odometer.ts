import { VERSION_STRING } from '@/app/build'
import { addPhotos } from '@/flows/photos/add-photos'
import { photoRule } from '@/services/photo/photo-rule'
import { askKMEnd, askOdometer } from '@/trips/odometer'
import { tripPhotos } from '@/trips/papers/trip-photos'
import { takeStep } from '@/trips/stop/take-step'
import { actOnContainer } from '../actions'
import type { AtContainerStop, ContainerSession, ContainerStep } from './container-kind'

/** The same reading again changes nothing. */
const usual = { close: 'Hủy Bỏ', done: 'Thao tác thành công !!!' }

/** The reading at the start. Answers whether the server has it. */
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

/** The reading at the end of the trip. */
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

/** Answers whether the trip has the photo that it demanded, and the driver still waits for it. */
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
  // Until the trip is loaded again, when the server says so itself.
  session.trip = { ...session.trip, [demand]: false }
  return true
}

export async function takePictureKMEndTrip(session: AtContainerStop, step: ContainerStep) {
  if (await photographOdometer(session, 'IsMobileContConstraintTakePictureKMEndTrip')) await takeStep(session, step)
}
