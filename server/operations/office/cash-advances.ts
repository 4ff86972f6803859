import { codStatus, type MonitorCOD } from '../../../src/records/cod.ts'
import type { DITOLocation } from '../../../src/records/distribution.ts'
import { advanceStatus } from '../../../src/records/money.ts'
import { sum } from '../../../src/services/values.ts'
import { advanceOf, approveAdvance } from '../../actions/meridox.ts'
import { fullName } from '../../data/accounts.ts'
import { siteTrips, within, type Trip } from '../../data/distribution.ts'
import { isChosen, isFound, pageOf, type Searched } from '../../data/searched.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'
import { advancePhotos } from '../general/photos.ts'

interface Advance {
  trip: Trip
  stop: DITOLocation
}
const advances = (tenant: Tenant): Advance[] =>
  siteTrips(tenant).flatMap(trip =>
    trip.record.ListLocation.filter(({ CODAdvanceStatusID }) => CODAdvanceStatusID).map(stop => ({ trip, stop })),
  )

const statuses: Record<number, number> = {
  [advanceStatus.due]: codStatus.notAdvanced,
  [advanceStatus.declared]: codStatus.declared,
  [advanceStatus.approved]: codStatus.advanced,
}

function rowOf({ trip: { record }, stop }: Advance): MonitorCOD {
  const { CODDriver, CODOperator = CODDriver, AdvanceTypeID = 0, CreatedDate } = advanceOf(stop)
  const CODPlan = sum(
    record.ListGroupProduct.filter(({ CATLocationFromID }) => CATLocationFromID === stop.LocationID),
    'CODTransfer',
  )
  return {
    ID: stop.ID,
    StatusID: statuses[stop.CODAdvanceStatusID!],
    DITOMasterCode: record.Code,
    DriverName: record.DriverName1 ?? '',
    CODPlan,
    CODDriver,
    CODByOperator: CODOperator,
    CODOperatorAdvance: CODPlan - (CODOperator ?? 0),
    AdvanceTypeID,
    CreatedDate,
  }
}

/** Each driver may owe so much. */
const quota = 50_000_000

/** Cash that the drivers of one tenant advance at pick-ups, counted by its office. */
export const cashAdvances: Operations = {
  MONMonitorCOD_List: ({
    body: { filter, request },
    tenant,
  }: Request<{ filter: { DateFrom: string; DateTo: string; ListStatusID: number[] }; request: Searched }>) =>
    pageOf(
      advances(tenant)
        .filter(({ trip }) => within(trip, filter.DateFrom, filter.DateTo))
        .map(rowOf)
        .filter(row => isChosen(filter.ListStatusID, row.StatusID) && isFound(row, request)),
      request,
    ),
  MONMonitorCOD_Get(request: Request<{ id: number | string }>) {
    const found = advances(request.tenant).find(({ stop }) => stop.ID === Number(request.body.id))
    if (!found) return undefined
    const row = rowOf(found)
    const CODUsed = row.CODOperatorAdvance ?? 0
    return {
      ListMonitorCOD: [{ ...row, ListFile: advancePhotos(request, found.stop.ID) }],
      ListMonitorCODQuota: [{ CODQuota: quota, CODUsed, CODRemain: quota - CODUsed }],
    }
  },
  MONMonitorCOD_Action({ body: { data }, tenant, account }: Request<{ action: 'confirm'; data: MonitorCOD }>) {
    const found = advances(tenant).find(({ stop }) => stop.ID === data.ID)
    if (found?.stop.CODAdvanceStatusID !== advanceStatus.declared)
      return { Error: 'Tạm ứng <b>không còn chờ xác nhận</b>.' }
    approveAdvance(found.trip, found.stop, data.CODByOperator ?? 0, fullName(account))
    return {}
  },
}
