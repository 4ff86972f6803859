/*
 * Plays through a driver's entries and steps, and those of an account that collects cash, when
 * posts to the server get lost or are answered late. The first table describes forms: how to open,
 * fill in, correct and send one, and how to read what the server has stored in the end. The second
 * lists steps that consist of taps alone, with the part of the request that identifies them.
 * Shared helpers run both tables. The last test is written out, because it depends on leaving and
 * reopening a screen around one late answer.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { packageStatus } from '@/records/cod'
import { stopStatus as containerStatus } from '@/records/container'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { goState } from '@/services/navigation'
import { mgr } from '@/services/session/sign-in-client'
import { sampleAccounts } from '../../../../server/data/accounts'
import { handoverOf } from '../../../../server/data/cod'
import { dutiesOf } from '../../../../server/data/duties'
import { returnsOf as takenInContainers } from '../../../../server/data/container-goods'
import { returnsOf } from '../../../../server/data/returns'
import { tripID } from '../../../../server/data/trips'
import { openContainerStop, runningContainer } from '../../../../tests/container'
import { answersHeard, driversTrips, postedActions, runningTrip } from '../../../../tests/delivery'
import { testLostPosts, testLostSteps, type LostPost } from '../../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { openStop } from '../../../../tests/open-stop'

/**
 * Goes by the tenant of the current session, so it finds the right site only after the app has
 * been opened. Without a match the result is undefined in spite of the `!`, and fails where it is
 * first used.
 */
const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === mgr.getTenantID())!
/**
 * Waits for the form to appear and takes the first field, as several can carry this label.
 */
const quantity = async () => (await screen.findAllByLabelText('Sản lượng'))[0]
/** No double tap is as slow. */
const aMoment = () => new Promise(resolve => setTimeout(resolve, 450))
const notCoded = { IsMobileTruckOrderReturnNotEnterConfirmationCode: true }

/**
 * The part that two cases share: the same trip, but another stop. A stop's ID is the trip's ID
 * times 100 plus its place, so trip 101001 and place 2 would give 10100102.
 */
const takenBack = (place: number): Pick<LostPost, 'open' | 'stored'> => ({
  open: () =>
    openApp('distribution_showStatusLocation', {
      as: 'returns',
      params: { ID: tripID('TRAHANG-1') * 100 + place },
      prepare: site => void Object.assign(runningTrip(site, 'returns').record, notCoded),
    }),
  // Looks the trip up again at each call, so it gives the quantities the server holds at that
  // moment and not what the screen shows.
  stored: tenant => returnsOf(runningTrip(siteOf(tenant), 'returns')).map(({ Quantity }) => Quantity),
})

/** Three yards: the values of the table, as the last figure of their IDs. */
const yards: Record<string, RegExp> = { 5: /An Sương/, 6: /Bến Lức/, 7: /Hưng Phú/ }
/**
 * Turns a location back into the value that was chosen: 507 gives 7, the key of Hưng Phú in
 * `yards`.
 */
const yardOf = (stop: { LocationID: number }) => stop.LocationID - 500
const addsYard = {
  begin: ['Thêm bãi'],
  // The value serves as a key of `yards`, so these cases work only with 5, 6 and 7. Any other
  // value gives no name to search for.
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
  'an accepted trip that is given back': {
    open: () => openApp('distribution_accept', { as: 'driver' }),
    begin: ['HỦY LỆNH', 'Đồng ý'],
    fill: async ({ type }, value) => type(await screen.findByRole('textbox'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    // Only trips that have really become rejected count. Sorting makes the result independent of
    // the order in which the site lists its trips.
    stored: tenant =>
      driversTrips(siteOf(tenant))
        .filter(({ state }) => state === 'rejected')
        .map(({ record }) => record.Note1)
        .sort(),
  },
  'a yard on the way': {
    ...addsYard,
    open: () => openApp('distribution_status', { as: 'driver' }),
    giveUp: ['Đóng'],
    stored: tenant => added(runningTrip(siteOf(tenant)).record.ListLocation),
    // Someone else adds yard 7 to the same trip. With ID 1 it sorts before yards with higher IDs,
    // so if the driver's own yard is 5, `added` gives 7 and then 5. CreatedFrom 3 is what makes
    // `added` count the copied stop at all.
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
        // The flag is cleared on every stop of the trip, so the case does not depend on how the
        // sample data sets it.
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
    // This form has two levels: 'Đồng ý' confirms the quantity, and only 'Lưu' in `send` follows
    // for the whole. The pause keeps the next tap from being taken for the second half of a double
    // tap.
    async fill({ tap, type }, value) {
      await type(await quantity(), value)
      await tap('Đồng ý')
      await aMoment()
    },
    // The quantity has been confirmed by now, so it has to be opened again through 'Chỉnh sửa'
    // before it can be typed anew. This changes the existing line instead of adding another.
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
    // The post office is chosen first, with a wait. The later lookups do not wait, so the amount
    // and the radio button must already be on the screen by then.
    async fill({ choose, type, user }, value) {
      await choose(/Mã bưu cục nhận/, '850000')
      await type(screen.getByPlaceholderText('Nhập số lượng'), value)
      await user.click(screen.getByRole('radio', { name: 'BD10 hàng nhập' }))
    },
    // Only the amount is typed again. The post office and the kind of list remain as `fill` chose
    // them.
    correct: ({ type }, value) => type(screen.getByPlaceholderText('Nhập số lượng'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    // A trip may have no list of bags yet. That counts as an empty list, so a comparison before
    // the first post works too.
    stored: tenant => driversTrips(siteOf(tenant), 'bags')[0].record.ListBD10DPT?.map(bag => bag.QuantityPackage) ?? [],
  },
  'a toll fee': {
    open: () =>
      openApp('distribution_station', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        // Starts without fees on all trips of this account, so that whatever `stored` finds later
        // was added during the test.
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListStation = [])),
      }),
    begin: ['Thêm phí trạm'],
    fill: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhấn vào để nhập'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    // Gathers the prices over all trips of the account, so a fee that was stored twice, or with
    // the wrong trip, shows up as well.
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
    // The kind of cost chosen in `fill` stays; only the amount is replaced.
    correct: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhập phí'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListTrouble?.map(({ Cost }) => Cost) ?? []),
    amends: true,
  },
}

testLostPosts(posts)

/**
 * The result is ignored, which lets a case pass a bare assignment as its preparation.
 */
type Prepare = (trip: DITOMaster, all: ReturnType<typeof driversTrips>) => unknown
/**
 * Returns a function, so the app is opened only when the case runs. Without `prepare` the trips
 * are not even looked up, because an optional call skips its arguments.
 */
const onTrip = (state: 'distribution_status' | 'distribution_new' | 'distribution_trouble', prepare?: Prepare) => () =>
  openApp(state, { as: 'driver', prepare: site => void prepare?.(runningTrip(site).record, driversTrips(site)) })

const accountOf = (name: string) => sampleAccounts().find(({ userName }) => userName === name)!
/** A package of collected cash that is still open. */
async function openPackage() {
  // The list is opened first, because the session must exist before the site and its packages can
  // be found. The move to the detail screen is not awaited; the taps that follow have to wait for
  // their buttons.
  const opened = await openApp('manage_order_cod', { as: 'collects' })
  const { packages } = handoverOf(siteOf(opened.tenant), accountOf('collects'))
  goState('order_package_detail', { ID: packages.find(({ StatusID }) => StatusID === packageStatus.created)!.ID })
  return opened
}

// `posted` holds just the telling part of a request. Where an ID comes from the sample data, any
// number will do.
testLostSteps({
  'a pause': {
    open: onTrip('distribution_status'),
    taps: ['Công cụ của chuyến', 'Tạm dừng chuyến', 'Xác nhận'],
    again: ['Xác nhận'],
    posted: { action: { ActionType: 'pauseTrip' } },
  },
  'the end of a trip': {
    open: onTrip('distribution_status', trip => (trip.IsCompletedMobile = true)),
    taps: ['HOÀN THÀNH CHUYẾN', 'Đồng ý'],
    posted: { action: { ActionType: 'completemaster' } },
  },
  'a yard that is taken out': {
    open: onTrip('distribution_status', trip => (trip.ListLocation.at(-1)!.CreatedFrom = 3)),
    taps: ['Xóa bãi', 'Đồng ý'],
    posted: { action: { ActionType: 'removeHub' } },
  },
  'an extra cost that is deleted': {
    open: onTrip(
      'distribution_trouble',
      trip => (trip.ListTrouble = [{ ID: 1, GroupOfTroubleID: 380, GroupOfTroubleName: 'Bốc xếp', Cost: 5000 }]),
    ),
    taps: ['Xem chi tiết', 'Xóa'],
    posted: { action: { ActionType: 'deletetrouble' } },
  },
  'an accepted offer': {
    open: onTrip('distribution_new', (_, all) =>
      all
        .filter(({ state }) => state === 'new')
        .slice(1)
        .forEach(trip => (trip.state = 'rejected')),
    ),
    taps: ['NHẬN LỆNH', 'Đồng ý'],
    posted: { action: { ActionType: 'accept' } },
  },
  'the start of a duty': {
    // Duties in state 1 are moved on to 2, and the others keep their state.
    open: () =>
      openApp('container_duty_new', {
        as: 'container',
        // Only one duty runs at a time.
        prepare: site =>
          dutiesOf(site, accountOf('container')).forEach(duty => (duty.state = duty.state === 1 ? 2 : duty.state)),
      }),
    taps: ['BẮT ĐẦU', 'Đồng ý'],
    posted: { filter: { Action: 'StartDuty' } },
  },
  'an order that leaves its package of cash': {
    open: openPackage,
    taps: [/^Xóa SO/, 'Đồng ý'],
    posted: { lstID: [expect.any(Number)] },
  },
  'the end of a package of cash': {
    open: openPackage,
    taps: ['Xác nhận hoàn tất'],
    posted: { id: expect.any(Number) },
  },
})

test('an arrival whose answer came after the driver had gone back can be undone, and made once more', async () => {
  // The stop at place 3 of trip 101001, by the same rule as in `takenBack`. It has to belong to
  // the running trip, or the lookup in `prepare` fails.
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
  // Taps one button after the other. The last one of a name is taken, because a dialog can repeat
  // a name that the screen behind it also uses.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // Only the first answer is late, by 0.3 seconds. The 0.45 seconds of `aMoment` outlast it, so it
  // arrives while the other screen is open.
  tenant.answer('Distribution_Action', { fault: 'late', seconds: 0.3, times: 1 })
  await tap('VÀO', 'Đồng ý')
  goState('distribution_accept')
  await aMoment()
  await answersHeard()
  goState('distribution_showStatusLocation', { ID })
  // The same button now has to lead to the question about undoing. Had the late arrival gone
  // unnoticed, it would offer to arrive again.
  await tap('VÀO')
  await screen.findByText('Bạn có chắc muốn hoàn tác vào điểm?')
  await tap('Đồng ý')
  // Waits until the undoing shows. Otherwise the next tap could still meet the stop as reached.
  await screen.findByText('Chưa đến điểm')
  await tap('VÀO', 'Đồng ý')
  // Counts anew at each try of `waitFor`. Two are expected: the arrival with the late answer and
  // the one after the undoing. A repeated post would make three.
  const arrivals = () => postedActions(tenant).filter(({ ActionType }) => ActionType === 'locationcome')
  await waitFor(() => expect(arrivals()).toHaveLength(2))
})
