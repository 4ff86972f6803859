import { screen, waitFor } from '@testing-library/dom'
import { expect, vi } from 'vitest'
import type { Operation } from '@/app/endpoints'
import { siteContainerTrips } from '../server/data/container'
import { siteTrips } from '../server/data/distribution'
import type { Tenant } from '../server/tenant'
import { answersHeard } from './delivery'
import { openApp, tapper, type TestTenant } from './open-app'

const states = { CO: 'manager_container_detail', DI: 'manager_distribution_detail' } as const
/** A running trip and a planned one of the driver who signs in under this name. */
const trips = { CO: { running: 9100, planned: 9105 }, DI: { running: 101_001, planned: 101_003 } }
const driverLists = {
  CO: 'Manager_Container_DriverByVendorList',
  DI: 'Manager_Distribution_DriverByVendor_List',
} as const

interface Opened {
  state?: keyof (typeof trips)['CO']
  prepare?: (site: Tenant, server: TestTenant) => void
}

/** The page of a trip that the dispatcher steers. */
export async function openManaged(kind: keyof typeof states, { state = 'running', prepare }: Opened = {}) {
  const id = trips[kind][state]
  const { tenant, user } = await openApp(states[kind], { as: 'dispatcher', params: { id }, prepare })
  const site = tenant.tenants.find(({ id }) => id === 'mekong')!
  await screen.findByRole('button', { name: 'Thao tác' })
  await vi.waitUntil(() => !screen.queryByRole('status'))
  // The page does not wait for the lists of vehicles and drivers.
  await vi.waitUntil(() => tenant.calls(driverLists[kind]).length)
  await answersHeard()
  const tap = tapper(user)
  return {
    id: String(id),
    tenant,
    site,
    user,
    tap,
    /** From the list of a select. */
    async pick(field: RegExp, row: string | RegExp) {
      await tap(field)
      await user.click(await screen.findByRole('option', { name: row }))
    },
    /** What its driver's phone is told. */
    driver: () => [...siteTrips(site), ...siteContainerTrips(site)].find(({ record }) => record.ID === id)!.record,
    last: (operation: Operation) => tenant.calls(operation).at(-1),
  }
}
/** No popup is open any more. */
export const closed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
/** No trip of the site is on the road. */
export const freeDriver = (site: Tenant) => {
  for (const trip of [...siteTrips(site), ...siteContainerTrips(site)])
    if (trip.state === 'running') trip.state = 'accepted'
}
