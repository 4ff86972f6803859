import type { DITOGroupProduct, DITOLocation, DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import type { Text } from '@/services/dialogs/layers'
import type { Stand } from '../stands'

/** A trip before its start, the stop that the driver works at, or a stop of a trip that is over. */
export type StopVariant = 'distribution_accept_detail' | 'distribution_running_detail' | 'distribution_ran_detail'

/** Requests to the dispatcher about this stop. */
export interface StopRequests {
  any: boolean
  /** Some are still open. */
  open: boolean
  /** Orders with an open request to take goods back. */
  orderIDs: number[]
}

export interface PaymentType {
  ID: number
  Name: string
}

/** What all flows at a stop share. The trip is fetched anew after every step; nothing of it is changed in place. */
export interface StopSession {
  variant: StopVariant
  /** How the steps of this screen run. */
  profile: StopProfile
  trip: DITOMaster
  /** Absent before the start of a trip. */
  stop?: DITOLocation
  /** The goods lines of the stop. */
  lines: DITOGroupProduct[]
  settings: SysSetting
  tenant: TenantSettings
  requests: StopRequests
  /** The ways to pay, as the server names them. */
  paymentTypes: PaymentType[]
  /** There are photos of the place's QR codes. */
  hasQrCodeImages: boolean
  /** The user follows postal trips, and goes back to them from here. */
  tracksPost: boolean
  /** The stop that is left without a further question, as soon as it has been loaded again. */
  leavesByItself?: number
  /** Loads the trip again. */
  reload(): Promise<void>
  /** Goes back to where the stop was opened from. */
  leave(): void
}

/** A session at a stop: what the steps and the tasks of a stop are given. */
export type AtStop = StopSession & { stop: DITOLocation }

export type StopStep = 'locationcome' | 'locationComeUndo' | 'locationloadingstart' | 'locationloadingend' | 'locationleave'

/** One try of a step, on its way through the guards. */
export interface StepRun {
  step: StopStep
  session: AtStop
  /** The stand that the step leads to. */
  stand?: Stand
}

/** Go on with the next guard, end here, or post the step without a further question. */
export type Verdict = 'next' | 'stop' | 'post'
export type Guard = (run: StepRun) => Verdict | Promise<Verdict>

/** How one kind of stop screen runs its steps: its guards in their order, and its questions. */
export interface StopProfile {
  guards: Record<StopStep, Guard[]>
  /** What a driver may have to do here. A guard whose task is missing lets the step pass; a control says that it is still to come. */
  tasks: Partial<StopTasks>
  question(session: AtStop, step: StopStep): Text
}

/** Tasks that need nothing but the stop. */
type PlainTask =
  // Odometer, shift, codes, checks
  | 'inputKmLeave' | 'inputKMEnd' | 'onReCordWorkingTime' | 'quickGoods' | 'locationConfirmCode' | 'driverCheckSO' | 'confirmDriverCheckSO' | 'confirmOTPDelivery'
  | 'showPopupConfirmPickProduct' | 'showPopupConfirmDelivery' | 'showPopupConfirmEPOD'
  // Tools
  | 'showBarcodeMaster' | 'updateLocation' | 'changeHub' | 'noteDriverLocation' | 'saveDateComeEstimateDriver' | 'listCellPhone' | 'listCellPhoneSalesman'
  | 'locationEstimateToCome' | 'actionPrintBarcode' | 'loadListLocationTo' | 'cancelAddLocationTo' | 'showPopupMergeLocation'
  // Photos
  | 'onSelectMultiImageClick' | 'onNavigateShowImage' | 'onNavigateMakeQrCodeImage' | 'onNavigateShowQrCodeImage' | 'viewLocationDefaultImage'
  // Quantities, returns, deliveries that are not made
  | 'onNavigateInputQuantityDelivery' | 'onNavigateInputQuantityReturn' | 'onReturnSameOrder' | 'onNavigateInputOrderReturn' | 'onShowReturnOrder'
  | 'locationRepickup' | 'locationRedeliver' | 'locationCancelGetByLocationTo' | 'onNavigateCancelDelivery' | 'onProcessCancelDelivery'
  | 'confirmDelivery7pkView1' | 'locationRedelivery7pkView1' | 'locationCancelDelivery7pkView1'
  // Money
  | 'locationConfirmDirectPayment' | 'locationConfirmCOD' | 'paymentCollectLocation'
  // Postal bags and docks
  | 'scanBD10' | 'listBD10' | 'scanBD6_BD13' | 'listBD6_BD13' | 'createBD10' | 'showPopupListBD10MultiMode' | 'cancelLocation' | 'undoCancelLocation'
  | 'scanQRDockCome' | 'scanQRDockLoading' | 'scanQROutDockEnd' | 'onRegisterDock'

/** What a driver may have to do at a stop, by the name of the operation that does it. */
export interface StopTasks extends Record<PlainTask, (session: AtStop) => unknown> {
  /** Whether the arrival may go on. */
  addReasonDeliveryLate(session: AtStop): Promise<boolean>
  /** Whether the driver has shown the seal that the step asks for: the one he came with, or the one he leaves with. */
  openPopupScanSeal(session: AtStop, step: StopStep): Promise<boolean>
  /** Whether the server has accepted the code of the place. */
  scanQRCodeCome(session: AtStop): Promise<boolean>
  /** Opened by a guard, it says that photos are missing. */
  onNavigateMakeImage(session: AtStop, byHand?: boolean): unknown
  /** Opened by a guard, it leaves the stop when the result is in. */
  updateStandInspection(session: AtStop, byHand?: boolean): unknown
  /** For all orders, or for one. */
  onNavigateInputQuantityReceive(session: AtStop, orderID?: number): unknown
  /** The quantities for one delivery place. */
  onOpenLocationDetailGroupProduct(session: AtStop, locationToID?: number): unknown
  productReturn(session: AtStop, ofOtherOrder?: boolean): unknown
  showPopupListRollCage(session: AtStop, returned?: boolean): unknown
  scanQRLocation(session: AtStop, step?: StopStep): unknown
}
export type StopTask = keyof StopTasks
