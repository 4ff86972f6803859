import { tripStatus, type COTOMaster } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import { refuse } from '@/services/api/refuse'
import { toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { renewScreen } from '@/services/unsent'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { ifOffered } from '@/trips/if-offered'
import { listTrips } from '@/trips/list-trips'
import { hasVehicleCode, noneRuns } from '../../trip/start-trip'
import { actOnContainer } from '../actions'
import { takeUpContainerTrip } from '../running-trip'
import type { ContainerSession } from './container-kind'
import { lacksNumber } from './facts'
import { inputKmStart, photographOdometer } from './odometer'
import { changeRomoocBusy } from './trailers'

/**
 * Whether the trip is on its way, or over. A paused one may have the status of a running one, but is not listed among
 * them.
 */
export async function hasBegun({ ID, ETD, StatusOfCOTOMasterID: status }: COTOMaster): Promise<boolean> {
  if (status !== tripStatus.running) return status > tripStatus.running
  return (await listTrips('Container_MasterList', 'running', toDate(ETD))).some(trip => trip.ID === ID)
}

/**
 * Starts an accepted trip and opens it. If something has to be entered first, the start is then tried again from the
 * beginning.
 */
export async function startTrip(session: ContainerSession, IsCheckInventory = true): Promise<void> {
  const { trip } = session
  if (!hasVehicleCode(trip) || !noneRuns(trip) || !(await isPrepared(session))) return
  const fields = ifOffered(async () => {
    const now = await loadContainerTrip(trip.ID)
    return !!now && !(await hasBegun(now)) && { IsCheckInventory }
  })
  const how = { refusal: 'caller', accepted: () => takeUpContainerTrip(trip), once: {} } as const
  const reply = await actOnContainer(trip, 'startcheck', fields, how)
  if (!reply) return
  if (reply.Error) await remedy(session, reply)
  else session.leave()
}

/** Whether the trip has all that the driver has to enter before the server checks it. Asks him for what is missing. */
async function isPrepared(session: ContainerSession): Promise<boolean> {
  const { trip, settings, profile } = session
  const { inputContInformationBeforeStartTrip: enterNumbers } = profile.tasks
  if (trip.IsMobileContConstraintTakePictureKMStartTrip) {
    await dialogService.tell('Vui lòng chụp hình Km bắt đầu')
    if (await photographOdometer(session, 'IsMobileContConstraintTakePictureKMStartTrip')) void startTrip(session)
    return false
  }
  if (!enterNumbers || !settings.IsContConstraintInputContainerNoWhenStartTrip || !lacksNumber(session)) return true
  await dialogService.tell('Vui lòng nhập số cont cho chuyến trước khi bắt đầu.')
  void enterNumbers(session)
  return false
}

/** Tells why a start was refused, and offers to mend that. */
async function remedy(session: ContainerSession, { Error = '', ErrorCode, IsChangeMooc }: ServerReply) {
  const asks = (cancelText?: string, okText?: string) =>
    dialogService.confirm({ title: 'Thông báo', message: markup(Error), cancelText, okText })
  if (ErrorCode === 'KMStart') {
    if ((await asks()) && (await inputKmStart(session))) await startTrip(session)
  } else if (IsChangeMooc) {
    if (await asks('Đóng', 'Đổi mooc')) await changeRomoocBusy(session)
  } else if (ErrorCode === 'LackOfInventory') {
    if (await asks('Quay lại', 'Bắt đầu chuyến')) await startTrip(session, false)
  } else {
    await refuse(Error, 'close')
    // The office may have started the trip, or taken it away.
    if (session.isInSight()) void renewScreen()
  }
}
