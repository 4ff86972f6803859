import type { COTOLocation, COTOMaster } from '@/records/container'
import type { AtStop, Guard, StepRun, StopSession } from '../../trip/stop/stop-session'
import type { StopContainer } from './containers'

/** The second kind of stop screen: a container trip before its start, or a stop of the running one. */
export interface Container {
  trip: ContainerTrip
  stop: COTOLocation
  variant: 'containerdetail' | 'container_status_location'
  step: ContainerStep
  place: ContainerPlace
  tasks: ContainerTasks
  besides: ContainerMore
}

export type ContainerSession = StopSession<Container>
export type AtContainerStop = AtStop<Container>
export type ContainerRun = StepRun<Container>
export type ContainerGuard = Guard<Container>

export interface ContainerTrip extends COTOMaster {
  /** Before this trip's start: the driver runs another one. */
  HasRunning?: boolean
  /** It runs already, although the driver is on the page before its start. */
  hasBegun?: boolean
}

export type ContainerStep =
  'locationcome' | 'locationgatein' | 'locationloadingstart' | 'locationloadingend' | 'locationleave'

/** The places of the page where controls stand. */
export type ContainerPlace =
  | 'tripCode'
  | 'start'
  | 'trailer'
  | 'crew'
  | 'steps'
  | 'place'
  | 'photos'
  | 'actions'
  | 'container'
  | 'numbers'
  | 'driverNote'
  | 'foot'

interface ContainerMore {
  /** The containers that the stop concerns; before the start, all containers of the trip. */
  containers: StopContainer[]
  /** The dispatcher has been asked for something at this stop. */
  hasRequests: boolean
  /** The driver's answer about the goods, with their real quantities. It lasts as long as the screen is open. */
  isDelivery: boolean
  isNotDelivery: boolean
}

/** Tasks that need nothing but the stop. */
type PlainTask =
  | 'showBarcodeMaster'
  | 'changeStand'
  | 'cancelStand'
  | 'updateLocation'
  | 'changeDriverNoteLocation'
  // Numbers and quantities
  | 'onInputGroupProductLoad_Click'
  | 'onInputGroupProductUnLoad_Click'
  | 'onInputGroupProductReturn_Click'
  | 'onReturnSameOrder'
  // Photos and codes
  | 'onSelectMultiImage'
  | 'show_listImage'
  | 'camera_Click'
  | 'showBarcodeConstraintPopup'
  | 'scanQRDockLoading'
  | 'scanQROutDockEnd'

/** What a driver may have to do, by the name of the operation that does it. */
export interface ContainerTasks extends Record<PlainTask, (session: AtContainerStop) => unknown> {
  /** Before the start, when there is no stop. */
  addRomooc(session: ContainerSession): unknown
  inputContInformationBeforeStartTrip(session: ContainerSession): unknown
  /** Before the arrival only a guard can open it, not the driver. */
  inputInfomation(session: AtContainerStop, byHand?: boolean): unknown
  onChangeDriver(session: ContainerSession, seat: 'sub' | 'loading'): unknown
  /** `then` follows in place of the reload. */
  inputKMEnd(session: AtContainerStop, then?: () => unknown): unknown
  /** Takes the step again when the photo is there. */
  takePictureKMEndTrip(session: AtContainerStop, step: ContainerStep): unknown
  /** Whether the server has accepted the code of the place. */
  scanQRCodeCome(session: AtContainerStop): Promise<boolean>
  /** Opened by a guard, it says that photos are missing. */
  makeImage_Click(session: AtContainerStop, byHand?: boolean): unknown
  /**
   * If a guard has opened one of these three, the stop is left afterwards. They have to open as long as it can be left.
   */
  inputQuantityMaster_Click(session: AtContainerStop, byHand?: boolean): unknown
  updateStandInspection(session: AtContainerStop, byHand?: boolean): unknown
  updateDeliveryStatus(session: AtContainerStop, byHand?: boolean): unknown
  /** `isStock`: goods that are loaded, or delivered. Without it the kind of the stop decides. */
  scanBarcode(session: AtContainerStop, isStock?: boolean): unknown
  /** These two are about one container. */
  openOrderDetail(session: ContainerSession, container: StopContainer): unknown
  editLocation(session: AtContainerStop, container: StopContainer): unknown
}
