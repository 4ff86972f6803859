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

  callCus: ['stop', 'place', 'position', ...versions],
  callSalesman: ['stop', 'place', 'position', ...versions],

  checkCompleteTrip: ['position', ...versions],
  completeTrip: ['position', ...versions],
  completemaster: ['position', ...versions],

  opsNoteRead: versions,
  notedriver: versions,
  notesubdriver: versions,

  dropHub: versions,
  addHub: ['stop', 'VersionString'],
  removeHub: ['stop', 'VersionString'],
  checkScanBD10: ['stop', ...versions],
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
