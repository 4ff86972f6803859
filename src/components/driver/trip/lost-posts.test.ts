import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus as containerStatus } from '@/records/container'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { goState } from '@/services/navigation'
import { mgr } from '@/services/session/sign-in-client'
import { returnsOf as takenInContainers } from '../../../../server/data/container-goods'
import { returnsOf } from '../../../../server/data/returns'
import { tripID } from '../../../../server/data/trips'
import { openContainerStop, runningContainer } from '../../../../tests/container'
import { answersHeard, driversTrips, postedActions, runningTrip } from '../../../../tests/delivery'
import { testLostPosts, type LostPost } from '../../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { openStop } from '../../../../tests/open-stop'

const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === mgr.getTenantID())!
const quantity = async () => (await screen.findAllByLabelText('Sản lượng'))[0]
/** No double tap is as slow. */
const aMoment = () => new Promise(resolve => setTimeout(resolve, 450))
const notCoded = { IsMobileTruckOrderReturnNotEnterConfirmationCode: true }

const takenBack = (place: number): Pick<LostPost, 'open' | 'stored'> => ({
  open: () =>
    openApp('distribution_showStatusLocation', {
      as: 'returns',
      params: { ID: tripID('TRAHANG-1') * 100 + place },
      prepare: site => void Object.assign(runningTrip(site, 'returns').record, notCoded),
    }),
  stored: tenant => returnsOf(runningTrip(siteOf(tenant), 'returns')).map(({ Quantity }) => Quantity),
})

/** Three yards: the values of the table, as the last figure of their IDs. */
const yards: Record<string, RegExp> = { 5: /An Sương/, 6: /Bến Lức/, 7: /Hưng Phú/ }
const yardOf = (stop: { LocationID: number }) => stop.LocationID - 500
const addsYard = {
  begin: ['Thêm bãi'],
  fill: async ({ user }, value) => user.click(await screen.findByRole('option', { name: yards[value] })),
  send: ['Đồng ý'],
} satisfies Partial<LostPost>
/** The yards in the order in which they were added. */
const added = (stops: { ID: number; LocationID: number; CreatedFrom?: number; AllowRemoveHub?: boolean }[]) =>
  stops
    .filter(stop => stop.CreatedFrom === 3 || stop.AllowRemoveHub)
    .sort((one, other) => one.ID - other.ID)
    .map(yardOf)

const posts: Record<string, LostPost> = {
  'a yard on the way': {
    ...addsYard,
    open: () => openApp('distribution_status', { as: 'driver' }),
    giveUp: ['Đóng'],
    stored: tenant => added(runningTrip(siteOf(tenant)).record.ListLocation),
    colleague(tenant) {
      const { record } = runningTrip(siteOf(tenant))
      record.ListLocation.push({ ...record.ListLocation.at(-1)!, ID: 1, LocationID: 507, CreatedFrom: 3 })
    },
  },
  'a yard between two stops of a container trip': {
    ...addsYard,
    open: () =>
      openApp('container_status', {
        as: 'container',
        prepare: site => runningContainer(site).record.ListLocation.forEach(stop => (stop.IsUnloadLoad = false)),
      }),
    giveUp: ['Đóng'],
    stored: tenant => added(runningContainer(siteOf(tenant)).record.ListLocation),
  },

  'goods taken back': {
    ...takenBack(2),
    begin: ['HÀNG LẤY VỀ', 'Thêm hàng lấy về'],
    fill: async ({ type }, value) => type(await quantity(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy bỏ'],
  },
  'goods of another order': {
    ...takenBack(5),
    begin: ['THU HỒI KHÁC ĐƠN', 'Thêm hàng lấy về'],
    async fill({ tap, type }, value) {
      await type(await quantity(), value)
      await tap('Đồng ý')
      await aMoment()
    },
    async correct({ tap, type }, value) {
      await tap('Chỉnh sửa')
      await type(await quantity(), value)
      await tap('Đồng ý')
      await aMoment()
    },
    send: ['Lưu'],
    giveUp: ['Đóng'],
  },
  'goods taken back from a container': {
    open: () =>
      openContainerStop(5, {
        trip: { IsMobileContShowGroupReturn: true },
        stop: { COTOLocationStatusID: containerStatus.arrived },
      }),
    begin: ['HÀNG LẤY VỀ', /Thêm hàng lấy về/],
    fill: async ({ type }, value) => type(await quantity(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant => takenInContainers(runningContainer(siteOf(tenant))).map(({ Quantity }) => Quantity),
  },
  'a list of bags': {
    open: () =>
      openStop('THU-3BC', 1, {
        trip: { TypeOfTransportModeID: 2 },
        stop: { DITOLocationStatusID: stopStatus.arrived },
      }),
    begin: ['SẢN LƯỢNG ĐA PHƯƠNG THỨC', 'TẠO BD10'],
    async fill({ choose, type, user }, value) {
      await choose(/Mã bưu cục nhận/, '850000')
      await type(screen.getByPlaceholderText('Nhập số lượng'), value)
      await user.click(screen.getByRole('radio', { name: 'BD10 hàng nhập' }))
    },
    correct: ({ type }, value) => type(screen.getByPlaceholderText('Nhập số lượng'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant => driversTrips(siteOf(tenant), 'bags')[0].record.ListBD10DPT?.map(bag => bag.QuantityPackage) ?? [],
  },
  'a toll fee': {
    open: () =>
      openApp('distribution_station', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListStation = [])),
      }),
    begin: ['Thêm phí trạm'],
    fill: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhấn vào để nhập'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListStation?.map(fee => fee.Price) ?? []),
    amends: true,
  },
  'an extra cost': {
    open: () =>
      openApp('distribution_trouble', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListTrouble = [])),
      }),
    begin: ['Thêm phí phát sinh'],
    async fill({ choose, type }, value) {
      await choose(/^Chọn loại phí/, 'Bốc xếp')
      await type(await screen.findByPlaceholderText('Nhập phí'), value)
    },
    correct: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhập phí'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListTrouble?.map(({ Cost }) => Cost) ?? []),
    amends: true,
  },
}

testLostPosts(posts)

/** A step has nothing to fill in: what the screen shows after a loss decides. */
interface Step {
  state: 'distribution_status' | 'distribution_new'
  prepare?: (trip: DITOMaster, all: ReturnType<typeof driversTrips>) => unknown
  taps: string[]
  /** The buttons of the second try, if a question stays open. */
  again?: string[]
  action: string
}
const steps: Record<string, Step> = {
  'a pause': {
    state: 'distribution_status',
    taps: ['Công cụ của chuyến', 'Tạm dừng chuyến', 'Xác nhận'],
    again: ['Xác nhận'],
    action: 'pauseTrip',
  },
  'the end of a trip': {
    state: 'distribution_status',
    prepare: trip => (trip.IsCompletedMobile = true),
    taps: ['HOÀN THÀNH CHUYẾN', 'Đồng ý'],
    action: 'completemaster',
  },
  'a yard that is taken out': {
    state: 'distribution_status',
    prepare: trip => (trip.ListLocation.at(-1)!.CreatedFrom = 3),
    taps: ['Xóa bãi', 'Đồng ý'],
    action: 'removeHub',
  },
  'an accepted offer': {
    state: 'distribution_new',
    prepare: (_, all) =>
      all
        .filter(({ state }) => state === 'new')
        .slice(1)
        .forEach(trip => (trip.state = 'rejected')),
    taps: ['NHẬN LỆNH', 'Đồng ý'],
    action: 'accept',
  },
}
test.each(Object.keys(steps).flatMap(name => (['lost', 'cut'] as const).map(fault => [name, fault] as const)))(
  '%s goes out again only if it has not arrived (%s)',
  async (name, fault) => {
    const { state, prepare, taps, again = taps, action } = steps[name]
    const { tenant, user } = await openApp(state, {
      as: 'driver',
      prepare: site => void prepare?.(runningTrip(site).record, driversTrips(site)),
    })
    const tap = async (names: string[]) => {
      for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    }
    const offered = () => screen.queryAllByRole('button', { name: taps[0] }).length
    tenant.answer('writes', { fault, times: 1 })
    await tap([taps[0]])
    const before = offered()
    await tap([...taps.slice(1), 'OK'])
    if (fault === 'cut' || again !== taps) await tap(again)
    await waitFor(() => expect(offered()).toBeLessThan(before))
    expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual(
      Array(fault === 'cut' ? 2 : 1).fill(action),
    )
  },
)

test('an arrival whose answer came after the driver had gone back can be undone, and made once more', async () => {
  const ID = 10100103
  const { tenant, user } = await openApp('distribution_showStatusLocation', {
    as: 'driver',
    params: { ID },
    prepare(site) {
      const { record } = runningTrip(site)
      record.IsMobileAllowUndoComeIn = true
      record.ListLocation.find(stop => stop.ID === ID)!.IsDockRegisterCancel = true
    },
  })
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  tenant.answer('Distribution_Action', { fault: 'late', seconds: 0.3, times: 1 })
  await tap('VÀO', 'Đồng ý')
  goState('distribution_accept')
  await aMoment()
  await answersHeard()
  goState('distribution_showStatusLocation', { ID })
  await tap('VÀO')
  await screen.findByText('Bạn có chắc muốn hoàn tác vào điểm?')
  await tap('Đồng ý')
  await screen.findByText('Chưa đến điểm')
  await tap('VÀO', 'Đồng ý')
  const arrivals = () => postedActions(tenant).filter(({ ActionType }) => ActionType === 'locationcome')
  await waitFor(() => expect(arrivals()).toHaveLength(2))
})
