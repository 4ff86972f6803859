import type { AtStop, StopSession, StopStep } from './stop-session'

/** The places of a delivery stop's page where controls stand. */
export type DeliveryPlace =
  | 'tripCode'
  | 'crew'
  | 'start'
  | 'steps'
  | 'place'
  | 'steps7pk'
  | 'photos'
  | 'details'
  | 'calls7pk'
  | 'goods'
  | 'actions'
  | 'docks'
  | 'orderLine'
  | 'endOdometer'
  | 'driverNote'
  | 'driverEstimate'
  | 'receiver'
  | 'foot'
  | 'foot7pk'
  | 'back7pk'

/** Tasks that need nothing but the stop. */
// prettier-ignore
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

/** The tasks of a driver at a delivery stop, by the names of their operations. */
export interface StopTasks extends Record<PlainTask, (session: AtStop) => unknown> {
  /** Before the start, when there is no stop. */
  onChangeDriver(session: StopSession, seat: 'sub' | 'loading'): unknown
  onChangeVehicle(session: StopSession): unknown
  /** Whether the arrival may go on. */
  addReasonDeliveryLate(session: AtStop): Promise<boolean>
  /** Whether the driver has shown the seal that the step asks for: the one he came with, or the one he leaves with. */
  openPopupScanSeal(session: AtStop, step: StopStep): Promise<boolean>
  /** Whether the server has accepted the code of the place. */
  scanQRCodeCome(session: AtStop): Promise<boolean>
  /** Opened by a guard, it says that photos are missing. */
  onNavigateMakeImage(session: AtStop, byHand?: boolean): unknown
  /** If a guard has opened it, the stop is left once the result is stored. */
  updateStandInspection(session: AtStop, byHand?: boolean): unknown
  /** For all orders, or for one. */
  onNavigateInputQuantityReceive(session: AtStop, orderID?: number): unknown
  /** The quantities for one delivery place. */
  onOpenLocationDetailGroupProduct(session: AtStop, locationToID?: number): unknown
  productReturn(session: AtStop, ofOtherOrder?: boolean): unknown
  showPopupListRollCage(session: AtStop, returned?: boolean): unknown
  scanQRLocation(session: AtStop, step?: StopStep): unknown
  /** Only where orders are confirmed one by one: asks the dispatcher for something of this kind, by `requestKind`. */
  goToSendRequest?(session: AtStop, kind: number): unknown
  goToSendRequestReDelivery?(session: AtStop): unknown
  goToOrderRequestDetail?(session: AtStop, orderID: number): unknown
}
export type StopTask = keyof StopTasks
