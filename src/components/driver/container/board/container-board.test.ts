/*
 * Opens the app as a container driver against a test server and checks where the board leads him:
 * to the stops of the running trip, the accepted trips, the rating, a message or the papers.
 * `prepare` changes the server's records or answers before the board loads, and the results are
 * read from the screen, the navigation's top entry and the session. The last tests need no app:
 * they call `containerStopRow` and `mayPutDown` with small hand-made stops and trips.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, tripStatus, type COTOLocation, type COTOMaster } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { renewScreen } from '@/services/unsent'
import type { Tenant } from '../../../../../server/tenant'
import { runningContainer } from '../../../../../tests/container'
import { answersHeard } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import { containerStopRow, mayPutDown } from './container-stop-row'

test('the board finds the running trip, takes it up and opens its stops', async () => {
  const { user } = await openApp('container_status', { as: 'container' })
  await user.click(await screen.findByText('Cảng Cái Cui'))
  expect(top.value).toMatchObject({ state: 'container_showStatusLocation', params: { opsLocationID: '910005' } })
  expect(session).toMatchObject({
    containerTripID: 9100,
    containerTripCode: expect.stringContaining('CO'),
    trip: { running: true, gpscodemobile: runningVehicle },
  })
})

// The place in the list decides, not the higher ID: 9100 comes after 9101 and is the one taken.
test('of several running trips the last one counts', async () => {
  const { tenant } = await openApp('container_status', {
    as: 'container',
    prepare: (_, server) => server.answer('Container_MasterList', () => [{ ID: 9101 }, { ID: 9100 }]),
  })
  await screen.findByText('Cảng Cái Cui')
  // Comparing the whole list of calls also proves that 9101 was never asked for.
  expect(tenant.calls('Container_Item')).toEqual([{ id: 9100 }])
})

// Each row holds a screen, the operation that is refused there and a text that appears only once
// the load has worked.
test.each([
  ['container_status', 'Container_Item', 'Cảng Cái Cui'],
  ['container_accept', 'Container_MasterList', 'CHI TIẾT'],
  ['container_duty_run', 'Manager_MasterContainerDuty_ListContainer', /^Kho trực/],
] as const)('%s says why its load was refused, and tries again', async (state, operation, content) => {
  const { user } = await openApp(state, {
    as: 'container',
    // `times: 1` limits the refusal to one answer, so the load that follows the OK can succeed.
    prepare: (_, server) => server.answer(operation, { fault: 'refused', text: 'Đang đối soát', times: 1 }),
  })
  await screen.findByText(/Đang đối soát/)
  await user.click(screen.getByText('OK'))
  expect((await screen.findAllByText(content)).length).toBeGreaterThan(0)
})

const runningVehicle = 'M51C698'
/**
 * Changes the record the server answers from, so it has to run in `prepare` to count for the first
 * load.
 */
const ended = (tenant: Tenant) => void (runningContainer(tenant).record.StatusOfCOTOMasterID = tripStatus.completed)

test.each([
  ['no running trip', (tenant: Tenant) => void (runningContainer(tenant).state = 'accepted')],
  ['a trip that has ended meanwhile', ended],
  [
    'a trip that the office has taken back to the plan',
    (tenant: Tenant) => void (runningContainer(tenant).record.StatusOfCOTOMasterID = tripStatus.planned),
  ],
])('with %s the board gives way to the accepted trips, and the phone follows none', async (_, change) => {
  await openApp('container_status', {
    as: 'container',
    prepare(tenant) {
      change(tenant)
      // The phone starts out with a running trip. Without this, `running` could be false at the
      // end although the board had cleared nothing.
      apiService.setRunning({ gpscodemobile: runningVehicle })
    },
  })
  await screen.findByText('Chưa có chuyến nào đang chạy !!!')
  await screen.findByText('Đã nhận lệnh')
  expect(session.trip.running).toBe(false)
})

// Trip 5 is the one the phone knows as running, and the rating must still open for 9100, the trip
// that the board has read.
test('a trip that has ended is rated, whatever trip the phone ran before', async () => {
  const { user } = await openApp('container_status', {
    as: 'container',
    prepare(tenant, server) {
      ended(tenant)
      const settings = { IsMobileAllowDriverRatingTripComplete: true }
      // `setTimeout` passes `settings` on to `resolve`, so the setting that allows the rating
      // arrives 50 ms late. The offer to rate has to wait for it.
      server.answer('App_SYSSettingSystem', () => new Promise(resolve => setTimeout(resolve, 50, settings)))
      apiService.setRunningItem({ ID: 5, Code: 'DI5' })
    },
  })
  await user.click(await screen.findByText('Đánh giá'))
  expect(top.value).toMatchObject({
    state: 'container_rating_trip',
    params: { ID: '9100', Rating: '0', ViewOnly: 'false' },
  })
})

test('the fleet’s unread message comes first: the trip is not taken up', async () => {
  const { user } = await openApp('container_status', {
    as: 'container',
    prepare: tenant => void (runningContainer(tenant).record.IsMobileConstraintReadNotifyFromFleet = true),
  })
  await screen.findByText('Có tin nhắn chưa đọc từ đội xe')
  await user.click(screen.getByText('OK'))
  expect([top.value?.state, session.trip.running]).toEqual(['driverMessage', false])
})

test('read again in the background, the trip leads nobody to a message; ended, it does', async () => {
  // Assigned in `prepare`, which runs while the app opens. It is the server's own record, so the
  // changes further down show up in the next answer.
  let trip!: COTOMaster
  await openApp('container_status', {
    as: 'container',
    prepare: tenant => void (trip = runningContainer(tenant).record),
  })
  await screen.findByText(trip.ListLocation[2].LocationName)
  trip.IsMobileConstraintReadNotifyFromFleet = true
  // The new name shows that the renewal has reached the screen. Without that wait, the missing
  // dialog would prove nothing, as the answer might still be on its way.
  trip.ListLocation[2].LocationName = 'Cảng Hiệp Phước'
  await renewScreen()
  await screen.findByText('Cảng Hiệp Phước')
  expect(screen.queryByRole('dialog')).toBeNull()
  trip.StatusOfCOTOMasterID = tripStatus.completed
  await renewScreen()
  await expect.poll(() => top.value?.state).toBe('container_accept')
})

test('whoever has left the board is not led away by what it finds', async () => {
  // Keeps the `resolve` of the pending answer, so that the test decides when the list arrives.
  let answer: ((rows: object[]) => void) | undefined
  await openApp('container_status', {
    as: 'container',
    prepare: (_, server) =>
      server.answer('Container_MasterList', () => new Promise<object[]>(resolve => (answer = resolve))),
  })
  // The request must be under way before the driver leaves. Otherwise the late answer, the case in
  // question, would not arise.
  await expect.poll(() => answer).toBeTruthy()
  goState('driverMessage')
  // An empty list means no running trip, which would lead a driver who is still on the board to
  // the accepted trips.
  answer?.([])
  await answersHeard()
  expect(top.value?.state).toBe('driverMessage')
})

test('a trip’s papers stand in its menu; a single one stands for itself', async () => {
  const { user } = await openApp('container_status', {
    as: 'container',
    // With these papers switched off, only the driver's own are left, and the menu names them
    // directly. The null `IsRunningMaster1` is there for the trailer entry, which must be missing.
    prepare: tenant =>
      void Object.assign(runningContainer(tenant).record, {
        IsMobileShowAssetLicence: false,
        IsMobileShowCustomerContract: false,
        TypeOfPrintTOMaster: '',
        IsRunningMaster1: null,
      }),
  })
  await user.click(await screen.findByLabelText('Công cụ của chuyến'))
  await screen.findByText('Ghi chú chuyến')
  expect(screen.queryByText('Đổi mooc')).toBeNull()
  await user.click(screen.getByText('Giấy tờ tài xế'))
  expect(top.value).toMatchObject({
    state: 'container_master_order_file_list',
    params: { typeID: 'Driver', viewTitle: 'Giấy tờ tài xế' },
  })
})

test('the orders of a trip lead to their papers, where they have some', async () => {
  const { user } = await openApp('container_status', {
    as: 'container',
    // SO8 comes without `HasUpload`, so it must stand as plain text, while SO7 is a button.
    prepare: (_, server) =>
      server.answer('Container_MasterOrderFileList_New', () => [
        { OrderID: 7, OrderCode: 'SO7', HasUpload: true },
        { OrderID: 8, OrderCode: 'SO8' },
      ]),
  })
  await user.click(await screen.findByLabelText('Công cụ của chuyến'))
  await user.click(await screen.findByText('Chứng từ đính kèm'))
  expect((await screen.findByText('SO8')).closest('button')).toBeNull()
  await user.click(screen.getByRole('button', { name: 'SO7' }))
  expect(top.value).toMatchObject({
    state: 'container_master_order_file_list',
    params: { masterID: '9100', orderID: '7' },
  })
})

const stop = (more: Partial<COTOLocation>): COTOLocation => ({
  ID: 1,
  LocationID: 1,
  LocationName: 'Cảng',
  isCheck: 2,
  COTOLocationStatusID: stopStatus.planned,
  ...more,
})
/**
 * The trip's `ETD` is the date the rows below expect when a stop brings none of its own.
 */
const trip = (...stops: COTOLocation[]) => ({ ID: 1, ETD: '2027-02-01T08:05', ListLocation: stops }) as COTOMaster
const row = (more: Partial<COTOLocation>, tenant = {}, ofTrip = {}) =>
  containerStopRow(stop(more), { ...trip(), ...ofTrip }, tenant)

// The first line is `DateLeave`, or the trip's `ETD` without it. With `IsWembrix` it is
// `DateReturnEmpty`, and the stop that has none shows no line at all. `CutOffTime` adds a second
// line, whose label depends on `TypeOfTOLocationID`.
test.each([
  [{}, {}, ['01/02/2027 lúc 08:05']],
  [{ DateLeave: '2027-02-02T09:00', DateReturnEmpty: '2027-02-03T09:00' }, {}, ['02/02/2027 lúc 09:00']],
  [
    { DateLeave: '2027-02-02T09:00', DateReturnEmpty: '2027-02-03T09:00' },
    { IsWembrix: true },
    ['03/02/2027 lúc 09:00'],
  ],
  [{ isCheck: 6 }, { IsWembrix: true }, []],
  [{ CutOffTime: '2027-02-02T09:00' }, {}, ['01/02/2027 lúc 08:05', 'Giờ Cut-off: 02/02/2027 lúc 09:00']],
  [
    { CutOffTime: '2027-02-02T09:00', TypeOfTOLocationID: 674 },
    {},
    ['01/02/2027 lúc 08:05', 'Hạn trả rỗng: 02/02/2027 lúc 09:00'],
  ],
])('a stop with %o shows for tenant %o: %o', (more, tenant, lines) => {
  expect(row(more, tenant).lines.map(({ text }) => text)).toEqual(lines)
})

// The stop is the same both times. The flag on the trip changes the wording.
test('a stop that has been left is said in two ways; an inspection stand has its own picture', () => {
  const left = { COTOLocationStatusID: stopStatus.left }
  expect([row(left).status.text, row(left, {}, { IsMobileLoadingTime: true }).status.text]).toEqual([
    'Rời điểm',
    'Đi khỏi điểm',
  ])
  expect(row({ isCheck: 4, IsInspectionStand: true }).icon).toBe('certificate')
})

test('trailer and container are put down at an open stop, between the first departure and the last stop', () => {
  const [left, open, planned] = [stopStatus.left, stopStatus.arrived, stopStatus.planned].map(COTOLocationStatusID =>
    stop({ COTOLocationStatusID }),
  )
  // In turn: the open stop is the only one; it is the first, with no departure before it; it has a
  // departure before it and stops after it; it is the last. Only the third trip allows it.
  const trips = [[open], [open, planned, planned], [left, open, planned, planned], [left, left, left, open]].map(
    stops => trip(...stops),
  )
  expect(trips.map(trip => mayPutDown(open, trip))).toEqual([false, false, true, false])
  // The trip that allows it for the open stop still refuses a stop that is only planned.
  expect(mayPutDown(planned, trips[2])).toBe(false)
})
