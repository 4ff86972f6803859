import { VERSION_STRING } from '@/app/build'
import type { DITOLocation } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api.service'
import { dialogService } from '@/services/dialog.service'
import { write, type WriteOptions } from '@/services/write'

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

export type TripActionType = keyof typeof carried

export interface ActOptions extends WriteOptions {
  /** The stop that the action concerns. */
  stop?: Pick<DITOLocation, 'ID' | 'LocationID'>
  /** Some roads to an action send the position along where others do not. */
  position?: boolean
}

/** The shared position, or nothing in its place. */
export function heldPosition() {
  const held = apiService.getGPS()
  return { Lat: held?.Lat ?? null, Lng: held?.Lng ?? null }
}

/** Posts one action on a delivery trip. Undefined: refused or failed, and the driver has been told. */
export function act<Reply extends ServerReply>(trip: { ID: number }, type: TripActionType, fields: object = {}, how: ActOptions = {}): Promise<Reply | undefined> {
  return write<Reply>(apiService.url.DOD.Distribution_Action, tripAction(trip, type, fields, how), how)
}

/** The body that an action posts. */
function tripAction(trip: { ID: number }, ActionType: TripActionType, fields: object = {}, { stop, position }: Pick<ActOptions, 'stop' | 'position'> = {}) {
  const carries: Common[] = carried[ActionType]
  const common: Record<Common, object> = {
    stop: { OPSLocationID: stop?.ID },
    place: { CATLocationID: stop?.LocationID },
    time: { OPSLocationDate: new Date() },
    position: heldPosition(),
    Version: { Version: VERSION_STRING },
    VersionString: { VersionString: VERSION_STRING },
  }
  const along = position && !carries.includes('position') ? [...carries, 'position' as const] : carries
  return { action: Object.assign({ ActionType, DITOMasterID: trip.ID }, ...along.map(name => common[name]), fields) }
}

/** A trip may demand a position for its actions. Tells the driver when there is none. */
export function hasPosition(trip: { IsMobileActionConstraintGPSRunning?: boolean }): boolean {
  const { Lat, Lng } = heldPosition()
  if (!trip.IsMobileActionConstraintGPSRunning || (Lat !== null && Lng !== null && Lat >= 0 && Lng >= 0)) return true
  warningNotGPS()
  return false
}

export const warningNotGPS = () =>
  void dialogService.alert({ title: 'Thông báo', message: 'Vui lòng bật GPS điện thoại để thao tác chức năng này.' })
