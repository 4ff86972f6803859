import { stopKind, stopStatus } from '@/records/distribution'
import { registersOnly } from '@/trips/rules'
import { isDelivery, isPickUp, statusOf } from '../../trip/stop/stop-facts'
import type { AtStop, StopSession } from '../../trip/stop/stop-session'

export { takesStockByDelivery } from '../../trip/stop/stop-facts'

/** Conditions for whole parts of the page. */

export const isBeforeStart = ({ variant }: StopSession) => variant === 'distribution_accept_detail'
export const isRunning = ({ variant }: StopSession) => variant === 'distribution_running_detail'

export const hasStopBar = ({ tenant, trip }: AtStop) => !tenant.Is7pk && !trip.IsMobileTruckDisableLocationAction

export const hasActions = ({ stop, trip }: AtStop) => stop.LocationType !== stopKind.stand && !trip.IsMasterRepair
export const hasMainActions = (session: AtStop) =>
  hasActions(session) && !session.tenant.Is7pk && !registersOnly(session)

/** Whether the stop where the driver is working has notes, contacts and the buttons of the footer. */
export const hasRunningFoot = (session: AtStop) =>
  isRunning(session) && !session.tenant.Is7pk && !registersOnly(session)
export const has7pkFoot = (session: AtStop) => isRunning(session) && !!session.tenant.Is7pk

/** Deliveries of the tenant `7pk` have their own views. */
export const is7pkDelivery = (session: AtStop) => !!session.tenant.Is7pk && isDelivery(session)

/** Goods are loaded or unloaded at the stop, so goods and bags can be scanned. */
export const handlesGoods = (session: AtStop) => isPickUp(session) || isDelivery(session)

export const isPlanned = (session: AtStop) => statusOf(session) === stopStatus.planned
export const hasArrived = (session: AtStop) => statusOf(session) > stopStatus.planned
/** Loading or unloading has not begun yet. */
export const isBeforeLoading = (session: AtStop) => isPlanned(session) || statusOf(session) === stopStatus.arrived
/** Between arrival and the end of loading. */
export const isAtWork = (session: AtStop) =>
  statusOf(session) === stopStatus.arrived || statusOf(session) === stopStatus.loading
