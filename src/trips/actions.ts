import { VERSION_STRING } from '@/app/build'
import type { DITOLocation } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Once } from '@/services/api/once'
import { write, type WriteOptions } from '@/services/api/write'
import { loading } from '@/services/dialogs/toast'

export type Common = 'stop' | 'place' | 'time' | 'position' | 'VersionString' | 'Version'

export const versions: Common[] = ['Version', 'VersionString']

/** What each action on a delivery trip carries beside its own fields. No more and no less goes along. */
const carried = {
  accept: ['position', ...versions],
  reject: ['position', ...versions],
  unPauseTrip: ['stop', ...versions],
  pauseTrip: ['stop', ...versions],

  startcheck: versions,
  start: ['position', ...versions],
  inputkmstart: versions,
  inputkmend: versions,
  inputkmleave: ['stop', 'time', ...versions],
  sortLocation: ['position', ...versions],

  locationcome: ['stop', 'time', 'position', ...versions],
  locationloadingstart: ['stop', 'time', 'position', ...versions],
  locationloadingend: ['stop', 'time', 'position', ...versions],
  locationleave: ['stop', 'time', 'position', ...versions],
  locationComeUndo: ['stop', 'time', 'position', ...versions],

  barcodescan: ['stop', 'place', 'time', 'position', ...versions],
  revertgroup: ['stop', 'place', 'time', 'position', ...versions],
  deletegroup: ['stop', 'place', 'time', 'position', ...versions],
  cancelgroup: ['stop', 'place', 'time', 'position', ...versions],

  locationupdate: ['stop', 'time', 'position', ...versions],
  changeHub: ['stop'],
  notedriverlocation: ['stop', ...versions],
  paymentcollectlocation: ['stop', ...versions],
  datecomedriverlocation: ['stop', 'time', 'position', ...versions],
  estimatetodelivery: ['stop', 'time', 'position', ...versions],
  checkQRCodeLocation: ['stop', ...versions],
  addReasonDeliveryLate: ['stop', ...versions],
  addLocationTo: ['stop', ...versions],
  cancel_addLocationTo: ['stop', ...versions],
  recordRentalOrder: versions,
  changeDriverEx: ['stop', 'place', ...versions],

  callCus: ['stop', 'place', 'position', ...versions],
  callSalesman: ['stop', 'place', 'position', ...versions],

  checkCompleteTrip: ['position', ...versions],
  completeTrip: ['position', ...versions],
  completemaster: ['position', ...versions],

  opsNoteRead: versions,
  notedriver: versions,
  notesubdriver: versions,

  actionRequest: ['stop', 'place', 'position', ...versions],
  cancelActionRequest: ['stop', 'place', ...versions],
  locationrepickup: ['stop', 'time', 'position', ...versions],
  locationcancelgetbylocationto: ['stop', 'position', ...versions],
  locationcancel: ['stop', 'position', ...versions],
  deliveryFailed: ['stop', 'position', ...versions],
  deliveryAfter_Redelivery2: ['stop', 'position', ...versions],
  deliveryAfter_ReturnOrder2: ['stop', 'position', ...versions],
  deliveryAfter_Failed: ['stop', 'position', ...versions],

  gengroupreturn: ['place', 'time', ...versions],
  addgroupreturn: ['place', ...versions],
  genCombineProductReturn: ['stop', 'place'],
  updateQuantityReturn: ['stop', ...versions],

  editgroupstock: ['stop', ...versions],
  orderNote: ['stop', 'place', ...versions],
  locationcantpickup: ['stop', ...versions],
  editgroupdelivery: versions,
  updateGroup: ['stop', 'place', ...versions],
  actionRequestOTPConfirmDelivery: ['stop', 'position', ...versions],

  confirmpaymentorder: ['stop', ...versions],
  confirmnopaymentorder: ['stop', ...versions],
  confirmpaymentcod: ['stop', 'place', 'position', ...versions],
  confirmpaymentcodall: ['stop', 'place', 'position', ...versions],
  deliveryConfirm: ['stop', 'place', 'position', ...versions],
  confirmCOD7pk: ['stop', 'place', 'position', ...versions],
  confirmCollectShell: ['stop', 'place', 'position', ...versions],
  changePaymentMethod: ['stop', 'place', 'position', ...versions],
  locationCancelDelivery: ['stop', 'place', 'position', ...versions],
  surveyLocation: ['stop', 'place', 'position', ...versions],
  codAdvance: ['stop', 'place', ...versions],
  confirmPick: ['stop', 'place', ...versions],
  confirmDeliveryAndCod: ['stop', 'place', ...versions],
  unConfirmDeliveryAndCod: ['stop', 'place', ...versions],

  dockCome: ['stop', 'place', 'position', 'Version'],
  checkDockQR: ['stop', 'place', ...versions],
  dockLoading: ['stop', 'place', 'position', ...versions],
  checkDockQRAddAndInto: ['stop', 'place', ...versions],
  dockLoadingQRAddAndInto: ['stop', 'place', 'position', ...versions],
  dockEndQROutDock: ['stop', 'place', 'position', ...versions],
  genOTP: ['stop', 'place', 'position', 'Version'],
  confirmOTP: ['stop', 'place', 'position', 'Version'],
  meregeLocationDelivery: ['stop'],

  dropHub: versions,
  addHub: ['stop', 'VersionString'],
  removeHub: ['stop', 'VersionString'],
  checkScanBD10: ['stop', ...versions],
  cancelLocation: ['stop', ...versions],
  undoCancelLocation: ['stop', ...versions],
  checkConnectBD10: ['VersionString'],
  setConnectBD10: ['VersionString'],
  cancelConnectBD10: ['VersionString'],
  confirmScanBD10Unload: ['position', 'VersionString'],
  confirmScanBD10Load: ['position', 'VersionString'],
  confirmScanBD10: ['stop', ...versions],
  removeScanBD10: ['stop', ...versions],
  confirmScanBD6_BD13: ['stop', 'position', ...versions],
  removeScanBD6_BD13: ['stop', ...versions],
  autoGenBD10: ['stop', ...versions],
  autoGenBD10Multi: ['stop', ...versions],
  removeScanBD10Multi: ['stop', ...versions],
  confirmScanBD8Multi: ['stop', 'position', ...versions],
  removeScanBD8Multi: ['stop', ...versions],

  scanSealOut: ['stop', ...versions],
  scanRollCage: ['stop', ...versions],
  scanRollCageReturn: ['stop', ...versions],
  deleteRollCageReturn: ['stop', ...versions],
  updateInspection: ['stop', ...versions],
  confirmCheckSO: ['stop', 'place', 'position', ...versions],

  editQuantityTripCompleted: versions,
  actionRequestExceededTripEdited: versions,

  addtrouble: versions,
  edittrouble: versions,
  deletetrouble: versions,
  addstationmanual: versions,
  editstationmanual: versions,
  deletestationmanual: versions,
  comfirmcoload: versions,
  comfirmcoloadmul: versions,
  comfirmcoloadbydelivery: versions,
  comfirmcoloadbydeliverymul: versions,
  sendgroupcoload: versions,
  sendgroupcoloadmul: versions,
  sendgroupcoloadbydelivery: versions,
  sendgroupcoloadbydeliverymul: versions,
} satisfies Record<string, Common[]>

export interface ActOptions extends Omit<WriteOptions, 'once'> {
  /** The stop that the action concerns. */
  stop?: Pick<DITOLocation, 'ID' | 'LocationID'>
  /** It must not reach the server twice. What it says, and of which trip and stop, is known. */
  once?: Omit<Once<ServerReply>, 'subject' | 'sent'> & Partial<Once<ServerReply>>
}

/** Fills in what a post about a trip is about. */
export const aboutTrip = (
  once: ActOptions['once'],
  tripID: number,
  action: string,
  fields: object,
  stop?: { ID: number },
): Once<ServerReply> | undefined => once && { subject: `${action} ${tripID} ${stop?.ID ?? ''}`, sent: fields, ...once }

/** The shared position, or nothing in its place. */
export function heldPosition() {
  const held = apiService.getGPS()
  return { Lat: held?.Lat ?? null, Lng: held?.Lng ?? null }
}

/** What actions on trips of any kind carry, as it stands now. */
export function carry(names: Common[], stop?: ActOptions['stop']): object {
  const common: Record<Common, object> = {
    stop: { OPSLocationID: stop?.ID },
    place: { CATLocationID: stop?.LocationID },
    time: { OPSLocationDate: new Date() },
    position: heldPosition(),
    Version: { Version: VERSION_STRING },
    VersionString: { VersionString: VERSION_STRING },
  }
  return Object.assign({}, ...names.map(name => common[name]))
}

/** Posts one action on a delivery trip. Undefined: refused or failed, and the driver has been told. */
export function act(
  trip: { ID: number },
  ActionType: keyof typeof carried,
  fields: object = {},
  { stop, once, ...how }: ActOptions = {},
) {
  const action = { ActionType, DITOMasterID: trip.ID, ...carry(carried[ActionType], stop), ...fields }
  return write(
    apiService.url.DOD.Distribution_Action,
    { action },
    { ...how, once: aboutTrip(once, trip.ID, ActionType, fields, stop) },
  )
}

/** A trip may demand a position for its actions. Tells the driver when there is none. */
export function hasPosition(trip: { IsMobileActionConstraintGPSRunning?: boolean }): boolean {
  const { Lat, Lng } = heldPosition()
  const isKnown = (Lat ?? -1) >= 0 && (Lng ?? -1) >= 0
  if (isKnown || !trip.IsMobileActionConstraintGPSRunning) return true
  warningNotGPS()
  return false
}

/** A step goes on without a position; the GPS service and the driver learn of it. */
export function reportMissingPosition({ VehicleGPSCodeMobile }: { VehicleGPSCodeMobile?: string }, note: string) {
  apiService.SendGPSPingFailed(VehicleGPSCodeMobile ?? '', note)
  loading.show({
    template: 'Kiểm tra lại mạng hoặc GPS, hệ thống sẽ không cập nhật được vị trí hiện tại của bạn !!!',
    timehide: 2500,
  })
}

export const warningNotGPS = () => void dialogService.tell('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
