import { tripStatus as containerStatus } from '@/records/container'
import { costStatus } from '@/records/costs'
import { stopKind, stopStatus, tripStatus } from '@/records/distribution'
import { tripID } from '../../../../server/data/trips'
import type { Tenant } from '../../../../server/tenant'
import { runningContainer } from '../../../../tests/container'
import { driversTrips, runningTrip } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { testMeetings } from '../../../../tests/two-users'

const changed = 'Trạng thái chuyến vừa được thay đổi, vui lòng kiểm tra lại.'
const ends = (site: Tenant) => (runningTrip(site).record.StatusOfDITOMasterID = tripStatus.completed)
const endsContainer = (site: Tenant) => (runningContainer(site).record.StatusOfCOTOMasterID = containerStatus.completed)
const offered = (site: Tenant) => driversTrips(site).find(({ state }) => state === 'new')!
const costsTrip = (site: Tenant) =>
  driversTrips(site, 'costs').find(({ record }) => record.ID === tripID('PHI-1'))!.record
const waitingCost = (site: Tenant) => {
  const cost = costsTrip(site).ListTrouble![0]
  costsTrip(site).ListTrouble = [Object.assign(cost, { TroubleCostStatusID: costStatus.waiting })]
  return cost
}

testMeetings({
  'a trip that the office has completed is not paused': {
    open: () => openApp('distribution_status', { as: 'driver' }),
    begin: ({ tap }) => tap('Công cụ của chuyến', 'Tạm dừng chuyến'),
    meanwhile: ends,
    send: ['Xác nhận'],
    told: [changed],
  },
  'a trip that the office has completed gets no yard': {
    open: () => openApp('distribution_status', { as: 'driver' }),
    begin: ({ choose }) => choose('Thêm bãi', /An Sương/),
    meanwhile: ends,
    send: ['Đồng ý'],
    told: [changed],
  },
  'a trip with a new delivery is not ended without a word about it': {
    open: () =>
      openApp('distribution_status', {
        as: 'driver',
        prepare: site => void Object.assign(runningTrip(site).record, { IsCompletedMobile: true, TypeOfTripID: 1 }),
      }),
    begin: ({ tap }) => tap('HOÀN THÀNH CHUYẾN'),
    meanwhile(site) {
      const { ListLocation: stops } = runningTrip(site).record
      stops.push({
        ...stops.at(-1)!,
        ID: 1,
        LocationType: stopKind.delivery,
        DITOLocationStatusID: stopStatus.planned,
      })
    },
    send: ['Đồng ý'],
    told: [changed],
  },
  'an offer that the office has withdrawn is not accepted': {
    open: () => openApp('distribution_new', { as: 'driver' }),
    begin: ({ tap }) => tap('NHẬN LỆNH'),
    meanwhile: site => (offered(site).state = 'rejected'),
    send: ['Đồng ý'],
    told: [changed],
  },
  'a container trip that the office has completed is not paused': {
    open: () => openApp('container_status', { as: 'container' }),
    begin: ({ tap }) => tap('Công cụ của chuyến', 'Tạm dừng chuyến'),
    meanwhile: endsContainer,
    send: ['Đồng ý'],
    told: [changed],
  },
  'a cost that the office has approved meanwhile is not changed': {
    open: () =>
      openApp('distribution_trouble_old', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => void waitingCost(site),
      }),
    begin: ({ tap }) => tap('Xem chi tiết Chờ duyệt', 'Sửa'),
    meanwhile: site => Object.assign(waitingCost(site), { TroubleCostStatusID: costStatus.approved }),
    send: ['Lưu'],
    told: [/^Phí phát sinh đã được duyệt/],
  },
})
