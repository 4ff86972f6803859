/*
 * Checks in the whole app, against a simulated server, how trips are started straight from the
 * lists. The tests first shape the tenant's trips, then click through the dialogs as the driver
 * would, and finally compare the actions that were posted. The exact list of actions matters,
 * because a start must neither be missing nor be sent twice.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { Tenant } from '../../../../../server/tenant'
import { driversTrips, postedActions, runningTrip } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

/** A new trip that starts with its acceptance, and nothing else on the list. */
function startsOnAccept(tenant: Tenant, running: boolean) {
  // Changes the tenant's records in place, so it has to run in `prepare`, before the app reads
  // them.
  for (const trip of driversTrips(tenant)) {
    if (trip.state === 'running' && !running) trip.state = 'paused'
    if (trip.state === 'new' && !trip.record.IsMobileTruckAutoStartOnAccept) trip.state = 'rejected'
    trip.record.IsMobileConstraintKM = false
  }
}

// Without a running trip, acceptance and start go out as one action with `IsAccept`. With one,
// only the acceptance is posted.
test.each([
  [
    'starts with it',
    false,
    'Chuyến đang chạy',
    { ActionType: 'start', ActionNote: 'Bắt đầu chuyến nhanh 2', IsAccept: true, InputString1: 'Trần Văn Tư' },
  ],
  [
    'waits while another trip runs',
    true,
    'Đã nhận lệnh',
    { ActionType: 'accept', ActionNote: 'Nhận lệnh khi không thể bắt đầu chuyến nhanh vì có chuyến đang chạy' },
  ],
])('a trip that starts on its acceptance %s', async (_, running, title, action) => {
  const { tenant, user } = await openApp('distribution_new', {
    as: 'driver',
    // The change of the driver's name is allowed only in the case that starts, so that the other
    // case goes straight to the question.
    prepare(tenant) {
      startsOnAccept(tenant, running)
      driversTrips(tenant).forEach(({ record }) => (record.IsMobileTruckAllowChangeDriverName = !running))
    },
  })
  // Several cards may have this button, and the first one is used.
  await user.click((await screen.findAllByText('NHẬN LỆNH'))[0])
  if (!running) {
    await user.type(await screen.findByPlaceholderText('Nhập họ và tên tài xế'), 'Trần Văn Tư')
    await user.click(screen.getByText('Xác nhận'))
  }
  await screen.findByText('Bạn muốn nhận lệnh này?')
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText(title, { selector: 'header h1' })
  // The array has a single element, so a second posted action would fail the test.
  expect(postedActions(tenant)).toEqual([expect.objectContaining(action)])
})

test('while a trip runs none is started from its card', async () => {
  await openApp('distribution_accept', { as: 'driver' })
  // Waits for the cards first. On a page that is still empty, the check for the missing button
  // would pass without proving anything.
  await screen.findAllByText('CHI TIẾT')
  expect(screen.queryByText('BẮT ĐẦU NHANH')).toBeNull()
})

test('a tenant has the driver look at the trip and at earlier ones before a fast start', async () => {
  const { tenant, user } = await openApp('distribution_accept', {
    as: 'central',
    prepare(tenant) {
      runningTrip(tenant, 'central').state = 'paused'
      // Keeps exactly two accepted trips in play: the one to start and the one that should go
      // earlier.
      const [chosen, other, ...rest] = driversTrips(tenant, 'central').filter(({ state }) => state === 'accepted')
      rest.forEach(trip => (trip.state = 'rejected'))
      const ListCOD = [
        { OrderCode: 'SO1', CODPrice: 1_250_000 },
        { OrderCode: 'SO2', CODPrice: 250_000 },
      ]
      Object.assign(chosen.record, { IsMobileTruckDisableReject: true, ListCOD })
      // One minute before the chosen trip is enough to make the other one the earlier.
      const earlier = new Date(Date.parse(chosen.record.ETD!) - 60_000).toISOString()
      Object.assign(other.record, { Code: 'DI-SOM', IsMobileTruckDisableReject: false, ETD: earlier })
    },
  })
  await user.click(await screen.findByText('Bắt đầu chạy'))
  // The sum of both payments: 1,250,000 + 250,000.
  await screen.findByText('1,500,000')
  await user.click(screen.getByText('Xác nhận'))
  await screen.findByText('DI-SOM', { selector: '[role=dialog] b' })
  // After the first confirmation nothing may be posted yet, as the question about the earlier trip
  // is still open.
  expect(postedActions(tenant)).toEqual([])
  await user.click(screen.getByText('Bắt đầu chạy', { selector: '[role=dialog] *' }))
  await screen.findByText('Chuyến đang chạy', { selector: 'header h1' })
  expect(postedActions(tenant)).toEqual([
    expect.objectContaining({ ActionType: 'start', ActionNote: 'Bắt đầu chuyến nhanh 3' }),
  ])
})
