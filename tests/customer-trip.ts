import { customersOf } from '../server/data/site-trips'
import { ownCustomer } from '../server/data/company'
import { siteTrips } from '../server/data/distribution'
import type { Tenant } from '../server/tenant'
import { stopKind, stopStatus, type DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { openApp, tapper, type TestTenant } from './open-app'

/** A trip with goods of the sample customer. */
export const ownTrip = (tenant: Tenant, state = 'running') =>
  siteTrips(tenant).find(trip => trip.state === state && customersOf(trip).includes(ownCustomer))!.record

interface OpenTrip {
  settings?: SysSetting
  tenant?: TenantSettings
  /** Changes the trip before the customer sees it. */
  change?: (trip: DITOMaster) => void
  prepare?: (server: TestTenant) => void
}

/** The trip as its customer has it while its truck stands at one of his deliveries. `record` is what its driver sees. */
export async function openOwnTrip({ settings = {}, tenant: flags, change, prepare }: OpenTrip = {}) {
  const params = { masterID: '' }
  let record!: DITOMaster
  const app = await openApp('customer_distribution_detail', {
    as: 'customer',
    params,
    prepare(tenant, server) {
      record = ownTrip(tenant)
      params.masterID = String(record.ID)
      const line = record.ListGroupProduct.find(({ CustomerID }) => CustomerID === ownCustomer.id)!
      const stop = record.ListLocation.find(
        ({ LocationType, LocationID }) => LocationType === stopKind.delivery && LocationID === line.CATLocationToID,
      )!
      stop.DITOLocationStatusID = stopStatus.arrived
      Object.assign(settingService.data, flags)
      change?.(record)
      server.answer('App_SYSSettingSystem', () => settings)
      prepare?.(server)
    },
  })
  return { ...app, tap: tapper(app.user), record }
}
