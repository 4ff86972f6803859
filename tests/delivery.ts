import { apiService } from '@/services/api/api.service'
import { sampleAccounts } from '../server/data/accounts'
import { tripsOf } from '../server/data/distribution'
import type { Tenant } from '../server/tenant'
import type { TestTenant } from './open-app'

/** The trips of a sample driver, to change before a screen asks for them. */
export const driversTrips = (tenant: Tenant, driver = 'driver') =>
  tripsOf(
    tenant,
    sampleAccounts().find(({ userName }) => userName === driver)!,
  )
export const runningTrip = (tenant: Tenant, driver?: string) =>
  driversTrips(tenant, driver).find(({ state }) => state === 'running')!

/** What the app has posted for delivery trips, oldest first. */
export const postedActions = (tenant: TestTenant) =>
  tenant
    .calls('Distribution_Action')
    .map(body => (body as { action: { ActionType: string } & Record<string, unknown> }).action)

/** Settles when all earlier answers of the server have reached the app: it waits for a later one. */
export const answersHeard = () => apiService.call({ url: apiService.url.DOD.App_SYSSettingSystem })
