/*
 * Lists meetings of a driver and the office over the same record and hands them to `testMeetings`.
 * In each entry `open` shows a screen, `begin` starts the driver's change, `meanwhile` alters the
 * server's record behind his back, and `send` confirms; `told` is the notice that he must then
 * read. Entries with `posted` also give the body that finally goes out, built on the office's new
 * data. The helpers at the top look the record up in the tenant at each call, so they change what
 * the server holds and not what the screen has read.
 */
import { screen } from '@testing-library/dom'
import {
  stopStatus as containerStopStatus,
  tripStatus as containerStatus,
  type COTOGroupProduct,
} from '@/records/container'
import { costStatus } from '@/records/costs'
import { stopKind, stopStatus, tripStatus } from '@/records/distribution'
import { goState } from '@/services/navigation'
import { tripID } from '../../../../server/data/trips'
import type { Tenant } from '../../../../server/tenant'
import { containerTrips, openAccepted, openContainerStop, runningContainer } from '../../../../tests/container'
import { driversTrips, runningTrip } from '../../../../tests/delivery'
import type { Hand } from '../../../../tests/lost-posts'
import { openApp } from '../../../../tests/open-app'
import { testMeetings } from '../../../../tests/two-users'

/**
 * Expected wherever the trip itself has moved on: completed, withdrawn, or given another stop.
 */
const changed = 'Trạng thái chuyến vừa được thay đổi, vui lòng kiểm tra lại.'
const ends = (site: Tenant) => (runningTrip(site).record.StatusOfDITOMasterID = tripStatus.completed)
const endsContainer = (site: Tenant) => (runningContainer(site).record.StatusOfCOTOMasterID = containerStatus.completed)
const offered = (site: Tenant) => driversTrips(site).find(({ state }) => state === 'new')!
const costsTrip = (site: Tenant) =>
  driversTrips(site, 'costs').find(({ record }) => record.ID === tripID('PHI-1'))!.record
/**
 * Cuts the list down to its first cost and makes that one waiting. The answer is the stored object
 * itself, so a caller can go on to change it.
 */
const waitingCost = (site: Tenant) => {
  const cost = costsTrip(site).ListTrouble![0]
  costsTrip(site).ListTrouble = [Object.assign(cost, { TroubleCostStatusID: costStatus.waiting })]
  return cost
}

/**
 * Spread into the trip below, so that the office's change from 10 to 8 never reaches this
 * constant.
 */
const ofContainer = { ID: 1, OPSContainerID: 1, OrderID: 11, LocationToID: 603, QuantityBBGN: 10 } as COTOGroupProduct
/** A cost of 100,000, and the screen that lists it first. */
const tyre = (site: Tenant) => driversTrips(site, 'legs')[0].record.ListTrouble![1]
const costsOfLegs = () =>
  openApp('distribution_trouble', {
    as: 'legs',
    params: { ID: tripID('PHI-CHANG') },
    prepare: site => void (driversTrips(site, 'legs')[0].record.ListTrouble![0].TroubleCostStatusID = 237),
  })
/** Types a text into the field and saves; the next time another one. */
function entering(hint: string, ...texts: string[]) {
  // All calls share one `texts` array, and each takes the first text out of it: with '123000' and
  // '100000' the first save enters 123000 and the next 100000. There must be a text for every
  // save.
  return async ({ tap, type }: Hand) => {
    await type(await screen.findByPlaceholderText(hint), texts.shift()!)
    await tap('Lưu')
  }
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
      // The new stop copies the last one to have all its fields. Its own ID, kind and status make
      // it a planned delivery that the driver has not seen when he ends the trip.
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
  'the trailer that the office has given a trip meanwhile is told before the driver’s own choice replaces it': {
    async open() {
      const opened = await openAccepted(1)
      goState('container_detail', { masterID: opened.masterID })
      return opened
    },
    begin: async ({ tap, user }) => {
      await tap('NHẬP SỐ ROMOOC')
      await user.click(await screen.findByRole('option', { name: /51R-149.35/ }))
    },
    // Index 1 among the accepted trips matches the one passed to `openAccepted`. The driver has
    // picked 51R-149.35 by now, so the notice has to end with the office's 51R-128.26, and his own
    // choice is still posted as `changeMooc`.
    meanwhile: site =>
      Object.assign(containerTrips(site).filter(({ state }) => state === 'accepted')[1].record, {
        RomoocID: 2,
        RomoocRegNo: '51R-128.26',
      }),
    send: ['Lưu'],
    told: [/^Romooc vừa được thay đổi.*51R-128.26$/s],
    posted: { action: { ActionType: 'changeMooc' } },
  },
  'of a container that goes back as a whole, all goes back that the office has counted': {
    open: () =>
      openContainerStop(5, {
        trip: { ListContainer: [{ ID: 1 }], ListGroupProduct: [{ ...ofContainer }] },
        stop: { COTOLocationStatusID: containerStopStatus.arrived, ActionConfigs: ['ReturnSameOrder'] },
      }),
    async begin({ tap, choose, user }) {
      await tap('TRẢ VỀ CÙNG ĐƠN')
      await user.click(await screen.findByRole('checkbox'))
      await choose(/Chọn lý do trả về/, 'Giao sai hàng')
    },
    // The form was opened at 10. The post has to return 8, because `IsReturnAll` goes with what is
    // counted at the time of sending.
    meanwhile: site => (runningContainer(site).record.ListGroupProduct[0].QuantityBBGN = 8),
    send: ['Lưu'],
    told: [/^Số liệu vừa được người khác thay đổi/],
    posted: {
      action: {
        ActionRequest: {
          ListContainer: [{ IsReturnAll: true, ListOrder: [{ ListGroupProduct: [{ ID: 1, QuantityReturn: 8 }] }] }],
        },
      },
    },
  },
  'a cost’s form shows what is stored: the first amount, entered once more, is a change': {
    open: costsOfLegs,
    begin: ({ tap }) => tap('Xem chi tiết', 'Sửa'),
    // The form began with 100,000 and the office stores 90,000. Saving 123,000 brings up the
    // notice; entering 100,000 after it equals the first amount but differs from the stored one,
    // so it must be posted.
    meanwhile: site => (tyre(site).Cost = 90_000),
    send: entering('Nhập phí', '123000', '100000'),
    told: [/^Chi phí vừa được thay đổi.*90,000/s],
    posted: { action: { TroubleItem: { Cost: 100_000, Description: 'Bánh sau bên phải' } } },
  },
  'a note on a toll fee leaves the office’s amount': {
    open: () =>
      openApp('distribution_station', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare(site) {
          // With a single fee left, the button for the note can only belong to the fee whose price
          // changes below.
          const [fee] = costsTrip(site).ListStation!
          Object.assign(costsTrip(site), { ListStation: [fee], IsMobileTruckDisableStationAction: true })
        },
      }),
    begin: ({ tap }) => tap('Sửa ghi chú'),
    // The post carries the whole fee, so the price read at the opening would undo the office's
    // 45,000. The note is given twice: once for the save that meets the notice, once for the save
    // that posts.
    meanwhile: site => (costsTrip(site).ListStation![0].Price = 45_000),
    send: entering('*Ghi chú', 'Mất vé', 'Mất vé'),
    told: [/^Phí trạm vừa được thay đổi.*45,000/s],
    posted: { action: { StationItem: { Price: 45_000, Note: 'Mất vé' } } },
  },
  'a cost that the office has approved meanwhile is not changed': {
    open: () =>
      openApp('distribution_trouble_old', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => void waitingCost(site),
      }),
    begin: ({ tap }) => tap('Xem chi tiết Chờ duyệt', 'Sửa'),
    // The second call of `waitingCost` is there to reach the stored cost. It sets waiting again,
    // and the assignment around it then puts approved in its place.
    meanwhile: site => Object.assign(waitingCost(site), { TroubleCostStatusID: costStatus.approved }),
    send: ['Lưu'],
    told: [/^Phí phát sinh đã được duyệt/],
  },
})
