/*
 * Checks two tenant-dependent parts of a stop's head: the distributor named as its first fact, and
 * the time shown once the driver has arrived. The cases build a bare session, call stopHead and
 * compare only the first row, so later rows do not matter.
 */
import { expect, test } from 'vitest'
import { stopKind, stopStatus, type DITOLocation } from '@/records/distribution'
import type { TenantSettings } from '@/services/session/setting.service'
import type { AtStop } from '../../trip/stop/stop-session'
import { stopHead } from './stop-head'

/**
 * Holds just enough of a session for stopHead, hence the cast. Without a partner there are no
 * order lines, and the fields in stop win over the defaults because they are spread last.
 */
const headAt = (tenant: TenantSettings, stop: Partial<DITOLocation>, partner?: string) =>
  stopHead({
    variant: 'distribution_running_detail',
    tenant,
    settings: { IsMobileTruckShowListOrder: true },
    lines: partner ? [{ PartnerName: partner }] : [],
    trip: { ListLocation: [] },
    stop: { LocationName: 'Đại lý Minh Phát', DITOLocationStatusID: stopStatus.arrived, ...stop },
  } as unknown as AtStop)

const named = 'Nhà phân phối của điểm'

test.each([
  [
    'one tenant’s delivery always',
    { IsGwendora: true },
    stopKind.delivery,
    'Đại lý Minh Phát',
    [named, 'Đại lý Minh Phát'],
  ],
  ['its delivery without orders, too,', { IsGwendora: true }, stopKind.delivery, undefined, [named, '']],
  ['its pick-up, where it is another name,', { IsGwendora: true }, stopKind.pickUp, 'An Phú', [undefined, 'An Phú']],
  ['another tenant’s delivery', {}, stopKind.delivery, 'An Phú', [undefined, 'An Phú']],
])('%s names the distributor', (_, tenant, LocationType, partner, line) => {
  const [{ caption, text }] = headAt(tenant, { LocationType }, partner).facts
  expect([caption, text]).toEqual(line)
})

test('a pick-up of one tenant keeps to its plan when the driver is there', () => {
  const stop = {
    LocationType: stopKind.pickUp,
    DateComeEstimate: '2027-01-01T08:00:00',
    DateCome: '2027-01-01T09:30:00',
  }
  // Both tenants get the same stop, planned for 08:00 and reached at 09:30, so the tenant flag
  // alone decides which time appears.
  const timeFor = (tenant: TenantSettings) => headAt(tenant, stop).time[0]
  expect(timeFor({ IsMeridox: true })).toEqual({ caption: 'Dự kiến nhận', text: '01/01/2027 08:00' })
  expect(timeFor({}).text).toBe('01/01/2027 09:30')
})
