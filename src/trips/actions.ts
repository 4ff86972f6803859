import { VERSION_STRING } from '@/app/build'
import type { DITOLocation } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { write, type WriteOptions } from '@/services/api/write'

type Common = 'stop' | 'place' | 'time' | 'position' | 'VersionString' | 'Version'

const versions: Common[] = ['Version', 'VersionString']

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
  locationcantpickup: ['stop', ...versions],
  editgroupdelivery: versions,
  actionRequestOTPConfirmDelivery: ['stop', 'position', ...versions],

  confirmpaymentorder: ['stop', ...versions],
  confirmnopaymentorder: ['stop', ...versions],
  confirmpaymentcod: ['stop', 'place', 'position', ...versions],
  confirmpaymentcodall: ['stop', 'place', 'position', ...versions],
  confirmCOD7pk: ['stop', 'place', 'position', ...versions],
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

  scanSealOut: ['stop', ...versions],
  scanRollCage: ['stop', ...versions],
  scanRollCageReturn: ['stop', ...versions],
  deleteRollCageReturn: ['stop', ...versions],
  updateInspection: ['stop', ...versions],
  confirmCheckSO: ['stop', 'place', 'position', ...versions],
} satisfies Record<string, Common[]>

interface ActOptions extends WriteOptions {
  /** The stop that the action concerns. */
  stop?: Pick<DITOLocation, 'ID' | 'LocationID'>
}

/** The shared position, or nothing in its place. */
export function heldPosition() {
  const held = apiService.getGPS()
  return { Lat: held?.Lat ?? null, Lng: held?.Lng ?? null }
}

/** Posts one action on a delivery trip. Undefined: refused or failed, and the driver has been told. */
export function act(trip: { ID: number }, ActionType: keyof typeof carried, fields: object = {}, { stop, ...how }: ActOptions = {}) {
  const common: Record<Common, object> = {
    stop: { OPSLocationID: stop?.ID },
    place: { CATLocationID: stop?.LocationID },
    time: { OPSLocationDate: new Date() },
    position: heldPosition(),
    Version: { Version: VERSION_STRING },
    VersionString: { VersionString: VERSION_STRING },
  }
  const action = Object.assign({ ActionType, DITOMasterID: trip.ID }, ...carried[ActionType].map(name => common[name]), fields)
  return write(apiService.url.DOD.Distribution_Action, { action }, how)
}

/** A trip may demand a position for its actions. Tells the driver when there is none. */
export function hasPosition(trip: { IsMobileActionConstraintGPSRunning?: boolean }): boolean {
  const { Lat, Lng } = heldPosition()
  const isKnown = (Lat ?? -1) >= 0 && (Lng ?? -1) >= 0
  if (isKnown || !trip.IsMobileActionConstraintGPSRunning) return true
  warningNotGPS()
  return false
}

export const warningNotGPS = () =>
  void dialogService.tell('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
