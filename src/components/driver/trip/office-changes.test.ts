/*
 * Checks what happens when the office changes a trip or a cost while the driver is about to
 * confirm something. Each case taps up to the last question, changes the server's records behind
 * the screen's back, and then gives the last tap. The driver must be told, and nothing may be
 * posted. The site handed to `prepare` is kept, so that the later change reaches the same records
 * the app is served from.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { StateName } from '@/app/states'
import { tripStatus as containerStatus } from '@/records/container'
import { costStatus } from '@/records/costs'
import { stopKind, stopStatus, tripStatus } from '@/records/distribution'
import { tripID } from '../../../../server/data/trips'
import type { Tenant } from '../../../../server/tenant'
import { postedForContainers, runningContainer } from '../../../../tests/container'
import { driversTrips, postedActions, runningTrip } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'

interface Pair {
  as: string
  state: StateName
  params?: object
  prepare?: (site: Tenant) => unknown
  /** What the driver taps and chooses, up to the last question. */
  first: (string | RegExp)[]
  office: (site: Tenant) => unknown
  last: string
  /**
   * The notice to expect; without it, the general one about the changed trip.
   */
  reads?: string | RegExp
}

const changed = 'Trạng thái chuyến vừa được thay đổi, vui lòng kiểm tra lại.'
const ends = (site: Tenant) => (runningTrip(site).record.StatusOfDITOMasterID = tripStatus.completed)
const endsContainer = (site: Tenant) => (runningContainer(site).record.StatusOfCOTOMasterID = containerStatus.completed)
/**
 * Searches by state, so an offer that has been rejected is no longer found by the next call.
 */
const offered = (site: Tenant) => driversTrips(site).find(({ state }) => state === 'new')!
const costsTrip = (site: Tenant) =>
  driversTrips(site, 'costs').find(({ record }) => record.ID === tripID('PHI-1'))!.record
/**
 * Cuts the trip's costs down to the first one and sets it to waiting. The record itself is kept,
 * so the office can call this again to get hold of the same cost and then approve it. The list
 * must not be empty.
 */
const waitingCost = (site: Tenant) => {
  const cost = costsTrip(site).ListTrouble![0]
  costsTrip(site).ListTrouble = [Object.assign(cost, { TroubleCostStatusID: costStatus.waiting })]
  return cost
}

const pairs: Record<string, Pair> = {
  'a trip that the office has completed is not paused': {
    as: 'driver',
    state: 'distribution_status',
    first: ['Công cụ của chuyến', 'Tạm dừng chuyến'],
    office: ends,
    last: 'Xác nhận',
  },
  'a trip that the office has completed gets no yard': {
    as: 'driver',
    state: 'distribution_status',
    first: ['Thêm bãi', /An Sương/],
    office: ends,
    last: 'Đồng ý',
  },
  'a trip with a new delivery is not ended without a word about it': {
    as: 'driver',
    state: 'distribution_status',
    prepare: site => Object.assign(runningTrip(site).record, { IsCompletedMobile: true, TypeOfTripID: 1 }),
    first: ['HOÀN THÀNH CHUYẾN'],
    // The new stop copies the last one but is a planned delivery, so the trip has open work that
    // the driver's question did not take into account.
    office(site) {
      const { ListLocation: stops } = runningTrip(site).record
      stops.push({
        ...stops.at(-1)!,
        ID: 1,
        LocationType: stopKind.delivery,
        DITOLocationStatusID: stopStatus.planned,
      })
    },
    last: 'Đồng ý',
  },
  'an offer that the office has withdrawn is not accepted': {
    as: 'driver',
    state: 'distribution_new',
    first: ['NHẬN LỆNH'],
    office: site => (offered(site).state = 'rejected'),
    last: 'Đồng ý',
  },
  'a container trip that the office has completed is not paused': {
    as: 'container',
    state: 'container_status',
    first: ['Công cụ của chuyến', 'Tạm dừng chuyến'],
    office: endsContainer,
    last: 'Đồng ý',
  },
  'a cost that the office has approved meanwhile is not changed': {
    as: 'costs',
    state: 'distribution_trouble_old',
    params: { ID: tripID('PHI-1') },
    prepare: waitingCost,
    first: ['Xem chi tiết Chờ duyệt', 'Sửa'],
    office: site => Object.assign(waitingCost(site), { TroubleCostStatusID: costStatus.approved }),
    last: 'Lưu',
    reads: /^Phí phát sinh đã được duyệt/,
  },
}

test.each(Object.keys(pairs))('%s', async name => {
  const { as, state, params, prepare, first, office, last, reads = changed } = pairs[name]
  let site!: Tenant
  const { tenant, user } = await openApp(state, {
    as,
    params: params as never,
    prepare(own) {
      site = own
      prepare?.(own)
    },
  })
  // A text stands for a button and a pattern for an option in a list; the cases rely on this in
  // `first`. The last match is taken, which is the one in the dialog when the screen behind it has
  // a button of the same name.
  const tap = async (name: string | RegExp) =>
    user.click((await screen.findAllByRole(typeof name === 'string' ? 'button' : 'option', { name })).at(-1)!)
  for (const name of first) await tap(name)
  // Has to come after the first taps and before the last: any earlier, and the screen could
  // already show the change.
  office(site)
  await tap(last)
  // Waiting for the notice comes first. Checked right after the tap, the empty list would prove
  // little, as a post might still follow.
  await screen.findByText(reads)
  expect([...postedActions(tenant), ...postedForContainers(tenant)]).toEqual([])
})
