import { stopStatus, tripStatus, type COTOLocation, type COTOMaster } from '@/records/container'
import type { SysSetting } from '@/records/settings'
import { sampleAccounts } from '../server/data/accounts'
import { containerTripsOf } from '../server/data/container'
import { settings } from '../server/operations/general/general'
import type { Tenant } from '../server/tenant'
import { openApp, type TestTenant } from './open-app'

/** The trips of the sample container driver, to change before a screen asks for them. */
export const containerTrips = (tenant: Tenant) =>
  containerTripsOf(
    tenant,
    sampleAccounts().find(({ userName }) => userName === 'container')!,
  )
export const runningContainer = (tenant: Tenant) => containerTrips(tenant).find(({ state }) => state === 'running')!

export interface Change {
  trip?: Partial<COTOMaster>
  stop?: Partial<COTOLocation>
  settings?: SysSetting
}

/** Opens an accepted trip of the container driver's, by its place among them. No trip of his is running. */
export async function openAccepted(place: number, change: Change = {}) {
  let masterID = 0
  const prepare = (tenant: Tenant) => {
    const trips = containerTrips(tenant)
    for (const trip of trips) if (trip.state === 'running') trip.state = 'completed'
    const { record } = trips.filter(({ state }) => state === 'accepted')[place]
    masterID = record.ID
    Object.assign(record, change.trip)
    Object.assign(tenant.data(settings), change.settings)
  }
  const opened = await openApp('container_accept', { as: 'container', prepare })
  return { ...opened, masterID }
}

/** Opens a stop of the running trip, by its place in it. Those before it are behind the driver. */
export function openContainerStop(place: number, change: Change = {}) {
  return openApp('container_showStatusLocation', {
    as: 'container',
    params: { opsLocationID: 910000 + place },
    prepare(tenant) {
      const { record } = runningContainer(tenant)
      Object.assign(record, { StatusOfCOTOMasterID: tripStatus.running }, change.trip)
      record.ListLocation.slice(0, place - 1).forEach(stop =>
        Object.assign(stop, { COTOLocationStatusID: stopStatus.left, DateLeave: new Date().toISOString() }),
      )
      Object.assign(record.ListLocation[place - 1], change.stop)
      Object.assign(tenant.data(settings), change.settings)
    },
  })
}

/** What the app has posted for container trips, oldest first. */
export const containerPosts = (tenant: TestTenant) =>
  tenant
    .calls('Container_Action')
    .map(body => (body as { action: { ActionType: string } & Record<string, unknown> }).action)

/** The same, without the fields that every post carries. */
export const postedForContainers = (tenant: TestTenant) =>
  containerPosts(tenant).map(({ COTOMasterID: _, Version: _v, VersionString: _s, ...action }) => action)
