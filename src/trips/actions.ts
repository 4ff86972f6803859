/*
 * Builds and posts the actions that a driver takes on a delivery trip. act() looks up which common
 * fields the action carries, carry() fills them with present values, and the caller's own fields
 * are laid over them before write() sends the body. For an action that must not reach the server
 * twice, aboutTrip() adds what identifies it. act() doesn't check for a position itself: a caller
 * whose trip may demand one asks hasPosition() first and stops on false.
 */
import { VERSION_STRING } from '@/app/build'
import type { DITOLocation } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Once, OnceOrStep } from '@/services/api/once'
import { wrapped, write, type ByBody, type Making, type WriteOptions } from '@/services/api/write'
import { loading } from '@/services/dialogs/toast'

/**
 * Names of groups, not of the fields sent: `position` stands for Lat and Lng, `time` for
 * OPSLocationDate, `place` for CATLocationID. A new name also needs an entry in carry(), whose
 * Record type demands one for each.
 */
export type Common = 'stop' | 'place' | 'time' | 'position' | 'VersionString' | 'Version'

/**
 * The usual pair, though some actions list just one of them, as dockCome does with `Version` and
 * addHub with `VersionString`, and changeHub lists neither. The annotation is needed: without it
 * the array would be string[], and the lists that spread it would fail the `satisfies` check.
 */
export const appVersion: Common[] = ['Version', 'VersionString']

/** The fields that each action on a delivery trip carries beside its own, no more and no less. */
const carried = {
  accept: ['position', ...appVersion],
  reject: ['position', ...appVersion],
  unPauseTrip: ['stop', ...appVersion],
  pauseTrip: ['stop', ...appVersion],

  startcheck: appVersion,
  start: ['position', ...appVersion],
  inputkmstart: appVersion,
  inputkmend: appVersion,
  inputkmleave: ['stop', 'time', ...appVersion],
  sortLocation: ['position', ...appVersion],

  locationcome: ['stop', 'time', 'position', ...appVersion],
  locationloadingstart: ['stop', 'time', 'position', ...appVersion],
  locationloadingend: ['stop', 'time', 'position', ...appVersion],
  locationleave: ['stop', 'time', 'position', ...appVersion],
  locationComeUndo: ['stop', 'time', 'position', ...appVersion],

  barcodescan: ['stop', 'place', 'time', 'position', ...appVersion],
  revertgroup: ['stop', 'place', 'time', 'position', ...appVersion],
  deletegroup: ['stop', 'place', 'time', 'position', ...appVersion],
  cancelgroup: ['stop', 'place', 'time', 'position', ...appVersion],

  locationupdate: ['stop', 'time', 'position', ...appVersion],
  changeHub: ['stop'],
  notedriverlocation: ['stop', ...appVersion],
  paymentcollectlocation: ['stop', ...appVersion],
  datecomedriverlocation: ['stop', 'time', 'position', ...appVersion],
  estimatetodelivery: ['stop', 'time', 'position', ...appVersion],
  checkQRCodeLocation: ['stop', ...appVersion],
  addReasonDeliveryLate: ['stop', ...appVersion],
  addLocationTo: ['stop', ...appVersion],
  cancel_addLocationTo: ['stop', ...appVersion],
  recordRentalOrder: appVersion,
  changeDriverEx: ['stop', 'place', ...appVersion],

  callCus: ['stop', 'place', 'position', ...appVersion],
  callSalesman: ['stop', 'place', 'position', ...appVersion],

  checkCompleteTrip: ['position', ...appVersion],
  completeTrip: ['position', ...appVersion],
  completemaster: ['position', ...appVersion],

  opsNoteRead: appVersion,
  notedriver: appVersion,
  notesubdriver: appVersion,

  actionRequest: ['stop', 'place', 'position', ...appVersion],
  cancelActionRequest: ['stop', 'place', ...appVersion],
  locationrepickup: ['stop', 'time', 'position', ...appVersion],
  locationcancelgetbylocationto: ['stop', 'position', ...appVersion],
  locationcancel: ['stop', 'position', ...appVersion],
  deliveryFailed: ['stop', 'position', ...appVersion],
  deliveryAfter_Redelivery2: ['stop', 'position', ...appVersion],
  deliveryAfter_ReturnOrder2: ['stop', 'position', ...appVersion],
  deliveryAfter_Failed: ['stop', 'position', ...appVersion],

  gengroupreturn: ['place', 'time', ...appVersion],
  addgroupreturn: ['place', ...appVersion],
  genCombineProductReturn: ['stop', 'place'],
  updateQuantityReturn: ['stop', ...appVersion],

  editgroupstock: ['stop', ...appVersion],
  orderNote: ['stop', 'place', ...appVersion],
  locationcantpickup: ['stop', ...appVersion],
  editgroupdelivery: appVersion,
  updateGroup: ['stop', 'place', ...appVersion],
  actionRequestOTPConfirmDelivery: ['stop', 'position', ...appVersion],

  confirmpaymentorder: ['stop', ...appVersion],
  confirmnopaymentorder: ['stop', ...appVersion],
  confirmpaymentcod: ['stop', 'place', 'position', ...appVersion],
  confirmpaymentcodall: ['stop', 'place', 'position', ...appVersion],
  deliveryConfirm: ['stop', 'place', 'position', ...appVersion],
  confirmCOD7pk: ['stop', 'place', 'position', ...appVersion],
  confirmCollectShell: ['stop', 'place', 'position', ...appVersion],
  changePaymentMethod: ['stop', 'place', 'position', ...appVersion],
  locationCancelDelivery: ['stop', 'place', 'position', ...appVersion],
  surveyLocation: ['stop', 'place', 'position', ...appVersion],
  codAdvance: ['stop', 'place', ...appVersion],
  confirmPick: ['stop', 'place', ...appVersion],
  confirmDeliveryAndCod: ['stop', 'place', ...appVersion],
  unConfirmDeliveryAndCod: ['stop', 'place', ...appVersion],

  dockCome: ['stop', 'place', 'position', 'Version'],
  checkDockQR: ['stop', 'place', ...appVersion],
  dockLoading: ['stop', 'place', 'position', ...appVersion],
  checkDockQRAddAndInto: ['stop', 'place', ...appVersion],
  dockLoadingQRAddAndInto: ['stop', 'place', 'position', ...appVersion],
  dockEndQROutDock: ['stop', 'place', 'position', ...appVersion],
  genOTP: ['stop', 'place', 'position', 'Version'],
  confirmOTP: ['stop', 'place', 'position', 'Version'],
  meregeLocationDelivery: ['stop'],

  dropHub: appVersion,
  addHub: ['stop', 'VersionString'],
  removeHub: ['stop', 'VersionString'],
  checkScanBD10: ['stop', ...appVersion],
  cancelLocation: ['stop', ...appVersion],
  undoCancelLocation: ['stop', ...appVersion],
  checkConnectBD10: ['VersionString'],
  setConnectBD10: ['VersionString'],
  cancelConnectBD10: ['VersionString'],
  confirmScanBD10Unload: ['position', 'VersionString'],
  confirmScanBD10Load: ['position', 'VersionString'],
  confirmScanBD10: ['stop', ...appVersion],
  removeScanBD10: ['stop', ...appVersion],
  confirmScanBD6_BD13: ['stop', 'position', ...appVersion],
  removeScanBD6_BD13: ['stop', ...appVersion],
  autoGenBD10: ['stop', ...appVersion],
  autoGenBD10Multi: ['stop', ...appVersion],
  removeScanBD10Multi: ['stop', ...appVersion],
  confirmScanBD8Multi: ['stop', 'position', ...appVersion],
  removeScanBD8Multi: ['stop', ...appVersion],

  scanSealOut: ['stop', ...appVersion],
  scanRollCage: ['stop', ...appVersion],
  scanRollCageReturn: ['stop', ...appVersion],
  deleteRollCageReturn: ['stop', ...appVersion],
  updateInspection: ['stop', ...appVersion],
  confirmCheckSO: ['stop', 'place', 'position', ...appVersion],

  editQuantityTripCompleted: appVersion,
  actionRequestExceededTripEdited: appVersion,

  addtrouble: appVersion,
  edittrouble: appVersion,
  deletetrouble: appVersion,
  addstationmanual: appVersion,
  editstationmanual: appVersion,
  deletestationmanual: appVersion,
  comfirmcoload: appVersion,
  comfirmcoloadmul: appVersion,
  comfirmcoloadbydelivery: appVersion,
  comfirmcoloadbydeliverymul: appVersion,
  sendgroupcoload: appVersion,
  sendgroupcoloadmul: appVersion,
  sendgroupcoloadbydelivery: appVersion,
  sendgroupcoloadbydeliverymul: appVersion,
} satisfies Record<string, Common[]>

/** `subject` is filled in, and `sent` if the fields are given. */
type Known = Partial<Once<ServerReply>>
/**
 * Adds `find` for posts whose `sent` can't be filled in beforehand: if the fields come from a
 * function, aboutTrip() has nothing to put there and leaves it undefined.
 */
type Searched = Known & Pick<Once<ServerReply>, 'find'>

/**
 * Replaces the `once` of WriteOptions with a looser one, since the subject is composed here from
 * action, trip and stop. A given `stop` becomes part of that subject in any case, but its IDs are
 * sent only if the action's list names `stop` or `place`.
 */
export interface ActOptions<About = Searched> extends Omit<WriteOptions, 'once'> {
  /** The stop that the action concerns. */
  stop?: Pick<DITOLocation, 'ID' | 'LocationID'>
  /** For an action that must not reach the server twice. */
  once?: About
}
/** As `StepOptions`. */
export type ActStepOptions = ActOptions<Known>
/**
 * Ties the type of `once` to the type of the fields, so that the compiler can ask for different
 * details when a function makes the body than when the fields are given as an object.
 */
export type ActOptionsFor<Fields> = ActOptions<ByBody<Fields, Known, Searched>>

/** Fills in `subject` and `sent` for a post about a trip. */
export const aboutTrip = (
  once: ActStepOptions['once'],
  tripID: number,
  action: string,
  fields: object | Making,
  stop?: { ID: number },
): OnceOrStep<ServerReply> | undefined =>
  once && {
    subject: `${action} ${tripID} ${stop?.ID ?? ''}`,
    sent: typeof fields === 'function' ? undefined : fields,
    ...once,
  }

/** The phone's last known position; nulls if there is none. */
export function heldPosition() {
  // `??` turns only a missing value into null, so a coordinate of 0 is kept. Both keys are there
  // in either case, and an action that carries `position` sends nulls rather than leaving the
  // fields out.
  const held = apiService.getGPS()
  return { Lat: held?.Lat ?? null, Lng: held?.Lng ?? null }
}

/** The fields that actions on trips of any kind carry, with their present values. */
export function carry(names: Common[], stop?: ActOptions['stop']): object {
  // All groups are built at each call, and the names then pick from them, so time and position
  // belong to the moment of the call. Without a stop, OPSLocationID and CATLocationID are present
  // but undefined.
  const common: Record<Common, object> = {
    stop: { OPSLocationID: stop?.ID },
    place: { CATLocationID: stop?.LocationID },
    time: { OPSLocationDate: new Date() },
    position: heldPosition(),
    Version: { Version: VERSION_STRING },
    VersionString: { VersionString: VERSION_STRING },
  }
  // No two groups share a key, so the order of the names has no effect. For ['stop', 'Version']
  // and a stop with the ID 34 the result holds OPSLocationID 34 and Version; an empty list gives
  // an empty object.
  return Object.assign({}, ...names.map(name => common[name]))
}

/** Posts one action on a delivery trip. Undefined: refused or failed, and the driver has been told. */
export function act<Fields extends object | Making = object | Making>(
  trip: { ID: number },
  ActionType: keyof typeof carried,
  fields: Fields = {} as Fields,
  { stop, once, ...how }: ActOptionsFor<Fields> = {},
) {
  // A function, because the fields may themselves be made by one; carry() runs inside it, so the
  // values are those of the moment when the body is built. `own` is spread last and wins over a
  // carried field of the same name, which lets a caller send another OPSLocationID or time than
  // the common one.
  const bodyOf = (own: object) => ({
    action: { ActionType, DITOMasterID: trip.ID, ...carry(carried[ActionType], stop), ...own },
  })
  // The remaining options pass through unchanged. For trip 12 and stop 34, locationcome gets the
  // subject "locationcome 12 34"; without a stop the subject ends in a space after the trip.
  // Values that the caller puts into `once` override the filled-in ones, and without `once` the
  // post carries no such details.
  return write(apiService.url.DOD.Distribution_Action, wrapped(fields, bodyOf), {
    ...how,
    once: aboutTrip(once, trip.ID, ActionType, fields, stop),
  })
}

/** Whether an action may go out: a trip may demand a position for it. Tells the driver if there is none. */
export function hasPosition(trip: { IsMobileActionConstraintGPSRunning?: boolean }): boolean {
  const { Lat, Lng } = heldPosition()
  // Both coordinates must be zero or more: null becomes -1 and fails, while 0 passes. So 10.8 and
  // 106.7 count as known, but 10.8 with null doesn't.
  const isKnown = (Lat ?? -1) >= 0 && (Lng ?? -1) >= 0
  // A trip without the flag lets the action out even with no position; Lat and Lng then go as null
  // if the action carries them.
  if (isKnown || !trip.IsMobileActionConstraintGPSRunning) return true
  warningNotGPS()
  return false
}

/** Tells the GPS service and the driver that a step is taken without a position. */
export function reportMissingPosition({ VehicleGPSCodeMobile }: { VehicleGPSCodeMobile?: string }, note: string) {
  // A vehicle without a GPS code is reported with an empty one. Nothing is returned, so the step
  // itself isn't held up by this report.
  apiService.SendGPSPingFailed(VehicleGPSCodeMobile ?? '', note)
  loading.show({
    template: 'Kiểm tra lại mạng hoặc GPS, hệ thống sẽ không cập nhật được vị trí hiện tại của bạn !!!',
    timehide: 2500,
    waits: true,
  })
}

/**
 * Doesn't hand back the dialog's promise, so hasPosition() can return false at once instead of
 * waiting for the driver to close the message.
 */
export const warningNotGPS = () => void dialogService.tell('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
