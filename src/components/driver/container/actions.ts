/*
 * Builds and posts the actions on a container trip. One table names the common fields each action
 * takes along, and `actOnContainer` passes that list with the stop to `carry`, lays the action's
 * own fields over the result and hands the body to `write`. A second, smaller table sends some
 * actions to another operation. The names of the actions come from the first table, so a new
 * action starts with an entry there.
 */
import type { Operation } from '@/app/endpoints'
import { apiService } from '@/services/api/api.service'
import { wrapped, write, type Making } from '@/services/api/write'
import { aboutTrip, carry, appVersion, type ActOptionsFor, type Common } from '@/trips/actions'

/**
 * The actions that name this list share one array, so a field added or taken out here changes the
 * body of each of them, from `locationcome` to `locationupdate`.
 */
const step: Common[] = ['stop', 'time', 'position', 'VersionString']
/**
 * Differs from `step` in that it has the place but no time. The two dock checks in the table spell
 * out their own lists because they go without the position.
 */
const docked: Common[] = ['stop', 'place', 'position', ...appVersion]

/** The fields that each action on a container trip carries beside its own, no more and no less. */
const carried = {
  accept: ['VersionString'],
  reject: ['VersionString'],
  startTripReject: ['VersionString'],
  checkTripBreakMooc: ['VersionString'],

  startcheck: ['VersionString'],
  inputkmstart: ['VersionString'],
  inputkmend: ['VersionString'],
  changeMooc: ['VersionString'],
  changeRomoocBusy: ['VersionString'],

  locationcome: step,
  locationgatein: step,
  locationloadingstart: step,
  locationloadingend: step,
  locationleave: step,
  checkQRCodeLocation: ['stop', ...appVersion],
  changeStand: ['stop', 'VersionString'],
  cancelstand: ['VersionString'],
  locationupdate: step,

  checkDockQR: ['stop', 'place', ...appVersion],
  dockLoading: docked,
  checkDockQRAddAndInto: ['stop', 'place', ...appVersion],
  dockLoadingQRAddAndInto: docked,
  dockEndQROutDock: docked,

  UpdateOrderCont: ['VersionString'],
  editlocationdrivernote: ['stop', 'VersionString'],
  changeDriverEx: ['stop', 'place', ...appVersion],
  updateInspection: ['stop', ...appVersion],
  updateDelivery: ['place', ...appVersion],

  barcodescan: ['stop', 'place', 'time', 'position', ...appVersion],
  revertgroup: ['stop', 'place', 'time', 'position', ...appVersion],
  deletegroup: ['stop', 'place', 'time', 'position', ...appVersion],
  cancelgroup: ['stop', 'place', 'time', 'position', ...appVersion],
  updatemastergroup: ['stop', 'time', 'VersionString'],
  updatemastergroupmultiple: ['stop', 'time', 'VersionString'],
  editgroupproducttransfer: ['VersionString'],
  editgroupproduct: ['VersionString'],
  gengroupreturn: ['place', 'time', 'VersionString'],
  addgroupreturn: ['place', 'VersionString'],
  actionRequest: ['stop', 'position', ...appVersion],
  updateQuantityReturnSameOrder: ['stop', 'position', ...appVersion],

  addStand: ['stop', 'VersionString'],
  removeStand: ['stop', 'VersionString'],
  hewdowncontainer: ['VersionString'],
  breakmoocnext: ['VersionString'],
  breakmoocops: ['VersionString'],
  notedriver: ['VersionString'],
  changeMoocBusy: ['VersionString'],
  changeMooc2: ['VersionString'],
  allowtostop: ['VersionString'],
  addHub: ['stop', 'VersionString'],
  removeHub: ['stop', 'VersionString'],

  addtrouble: ['VersionString'],
  edittrouble: ['VersionString'],
  deletetrouble: ['VersionString'],
  addstationmanual: ['VersionString'],
  editstationmanual: ['VersionString'],
  deletestationmanual: ['VersionString'],

  depotget: [],
  depotreturn: [],
  depotget_carrier: [],
  depotreturn_carrier: [],
  seaport: [],
} satisfies Record<string, Common[]>

/**
 * `satisfies` checks the table without widening its keys to `string`. So this is a union of the
 * exact names, and a misspelt action fails to compile.
 */
export type ContainerAction = keyof typeof carried

/** The operations for the few actions that don't go to `Container_Action`. */
const endpoints: Partial<Record<ContainerAction, Operation>> = {
  addHub: 'Container_ActionAsync',
  removeHub: 'Container_ActionAsync',
  depotget: 'Mobile_Container_EditLocation',
  depotreturn: 'Mobile_Container_EditLocation',
  depotget_carrier: 'Mobile_Container_EditLocation',
  depotreturn_carrier: 'Mobile_Container_EditLocation',
  seaport: 'Mobile_Container_EditLocation',
}

/**
 * Posts one action on a container trip. Undefined: refused or failed, and the driver has been told. An unknown position
 * goes out empty: the driver is not asked for one.
 */
export function actOnContainer<Fields extends object | Making = object | Making>(
  trip: { ID: number },
  ActionType: ContainerAction,
  fields: Fields = {} as Fields,
  { stop, once, ...how }: ActOptionsFor<Fields> = {},
) {
  // The own fields are spread last, so they win over a common field of the same name. For
  // `seaport`, whose list is empty, no common field is asked for beside `ActionType` and
  // `COTOMasterID`.
  const bodyOf = (own: object) => ({
    action: { ActionType, COTOMasterID: trip.ID, ...carry(carried[ActionType], stop), ...own },
  })
  // `addHub` finds `Container_ActionAsync` in the table, while `locationcome` has no entry and
  // falls back to `Container_Action`. `fields` may be a `Making` instead of a plain object, so
  // `bodyOf` is handed over and not called here.
  return write(apiService.url.DOD[endpoints[ActionType] ?? 'Container_Action'], wrapped(fields, bodyOf), {
    ...how,
    once: aboutTrip(once, trip.ID, ActionType, fields, stop),
  })
}
