/*
 * Runs the postal staff's screens against a test tenant, from the filtered list through a trip and
 * its BD10 scans to a single stop. The tests change the tenant's records or its answers, act on
 * the screen as a user would, and then check what is shown and what was requested. Reopening a
 * screen with `goState` is how they make it read changed data.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { tripID } from '../../../server/data/trips'
import { driversTrips, postedActions } from '../../../tests/delivery'
import { openApp } from '../../../tests/open-app'
import { stopStatus, tripStatus, type DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { goBack, goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'

const masterID = tripID('THU-3BC')
/**
 * Answers the tenant's own record, so assigning to it changes what the server sends from then on.
 */
const postalTrip = (tenant: Parameters<typeof driversTrips>[0]) => driversTrips(tenant, 'bags')[0].record

test('postal trips are narrowed by days, route and arrival, and the arrival is kept', async () => {
  const { user, tenant } = await openApp('pos_tracking_master_list', { as: 'postal' })
  // Looks at the latest request for the list, so it can be used only once one has been made.
  const asked = () => (tenant.calls('Manager_List_Distribution_Oraxel_Trips').at(-1) as { filter: object }).filter
  await screen.findByText(/THU-3BC/)
  const { startTime, endTime } = apiService.getTimeFilter()
  expect(asked()).toMatchObject({
    DateFrom: startTime!.toISOString(),
    DateTo: endTime!.toISOString(),
    RoutingName: '',
    LocationToStatusID: 0,
    PageSize: 10,
  })

  await user.type(screen.getByRole('searchbox'), ' Kho ')
  await user.click(screen.getByRole('button', { name: /BỘ LỌC/ }))
  await user.click(await screen.findByRole('option', { name: 'Đã đến' }))
  await screen.findByText('Bộ lọc đang ẩn những dòng khác.')
  // A typed text counts only after the search was started.
  expect(asked()).toMatchObject({ RoutingName: '', LocationToStatusID: 2 })
  // Picking the arrival that is already chosen must leave it chosen rather than switch it off: the
  // reopened list is expected to ask for 2 again.
  await user.click(screen.getByRole('button', { name: /BỘ LỌC/ }))
  await user.click(await screen.findByRole('option', { name: 'Đã đến' }))
  await user.click(screen.getByRole('button', { name: 'Đóng' }))

  goState('pos_tracking_master_list')
  await waitFor(() => expect(asked()).toMatchObject({ LocationToStatusID: 2 }))
  await user.click(await screen.findByRole('button', { name: 'Bỏ lọc' }))
  // Enter starts the search. The spaces around the text are dropped, so the request says "Kho",
  // and the trip disappears because its route does not match.
  await user.type(screen.getByRole('searchbox'), ' Kho {Enter}')
  await waitFor(() => expect(asked()).toMatchObject({ RoutingName: 'Kho', LocationToStatusID: 0 }))
  await waitFor(() => expect(screen.queryByText(/THU-3BC/)).toBeNull())
})

const openTrip = (change: Partial<DITOMaster> = {}) =>
  openApp('pos_tracking_master_location', {
    as: 'postal',
    params: { masterID },
    prepare: tenant => Object.assign(postalTrip(tenant), change),
  })

test('a trip that the server refuses says why, and is asked for again', async () => {
  const { user, tenant } = await openApp('pos_tracking_master_list', { as: 'postal' })
  // `times: 1` refuses one request only, so the trip can load when it is asked for again after the
  // message is closed.
  tenant.answer('Manager_List_Distribution_Oraxel_GetItem', { fault: 'refused', text: 'Chuyến đang khóa.', times: 1 })
  goState('pos_tracking_master_location', { masterID })
  await screen.findByText(/Chuyến đang khóa/)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await screen.findAllByRole('button', { name: 'SCAN BD10' })
})

test('the staff scans at its post office without a position, and goes on at the stop itself', async () => {
  const { user, tenant } = await openTrip()
  // Another company's server may leave out what the phone knows.
  tenant.alter<DITOMaster>('Manager_List_Distribution_Oraxel_GetItem', ({ ID: _, ...trip }) => trip)
  // Opens the trip again so that it is read without its `ID`. The later post must still name
  // `masterID`, which then comes from the screen's parameters.
  goState('pos_tracking_master_location', { masterID })
  const scan = async (place: number) => user.click((await screen.findAllByRole('button', { name: 'SCAN BD10' }))[place])
  await scan(0)
  // The first confirmation fails. The scanned code has to survive the message, so that it can be
  // sent again without typing.
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1 })
  await user.type(screen.getByPlaceholderText('Nhập tay mã BD10'), '700100850000260901{Enter}')
  await user.click(screen.getByRole('button', { name: 'Xác nhận' }))
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await screen.findByText('700100850000260901')
  await user.click(screen.getByRole('button', { name: 'Xác nhận' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await scan(0)
  await screen.findByRole('img', { name: 'Đã lưu' })
  // Index 1 is the repeated post; index 0 is the refused one.
  expect(postedActions(tenant)[1]).toMatchObject({
    ActionType: 'confirmScanBD10',
    DITOMasterID: masterID,
    InputInt1: 2,
  })
  expect(postedActions(tenant)[1]).not.toHaveProperty('Lat')
  // The scan popup was opened twice, yet the post office was looked up once.
  expect(tenant.calls('Distribution_GetRoutingLocationHub')).toHaveLength(1)
  await user.click(screen.getByRole('button', { name: 'Đóng' }))

  // Another list may have forgotten which trip that was. The phone is not in the vehicle.
  apiService.setIDDITOMaster(-1)
  await user.click(screen.getByRole('button', { name: /Cần Thơ -- 900000/ }))
  await screen.findByText('Giao hàng tại')
  // Opening a stop from here must not mark the trip as running on this phone.
  expect(session.trip.running).toBe(false)
  goBack()
  await screen.findByText(/^THU-3BC · /)
})

test('a stop shows when it was last worked at, else when it will be', async () => {
  // Months count from 0, so 8 is September. The date is built in local time, so the screen shows
  // 08:30 in any time zone.
  const day = (date: number) => new Date(2026, 8, date, 8, 30).toISOString()
  await openApp('pos_tracking_master_location', {
    as: 'postal',
    params: { masterID },
    prepare(tenant) {
      const trip = postalTrip(tenant)
      trip.ETD = day(1)
      // Arrival on the 2nd and departure on the 3rd are both set, with no end of loading; the stop
      // shows the later, 03/09/2026.
      Object.assign(trip.ListLocation[0], {
        DITOLocationStatusID: stopStatus.left,
        DateCome: day(2),
        DateLeave: day(3),
        LoadingEnd: null,
      })
      // Without an estimate of its own, the second stop falls back to the trip's `ETD`,
      // 01/09/2026.
      Object.assign(trip.ListLocation[1], { DateComeEstimate: null })
    },
  })
  await screen.findByText('Thời gian: 03/09/2026 08:30')
  await screen.findByText('Thời gian: 01/09/2026 08:30')
})

test('a trip that is linked to another one waits; one that is over leads back to the list', async () => {
  const { user, tenant } = await openTrip({ ParentID: 5 })
  // Both ways on, scanning and opening a stop, must end in a message, and neither may ask for the
  // post office.
  for (const name of ['SCAN BD10', /Cần Thơ -- 900000/]) {
    await user.click((await screen.findAllByRole('button', { name }))[0])
    await user.click(await screen.findByRole('button', { name: 'OK' }))
  }
  expect(tenant.calls('Distribution_GetRoutingLocationHub')).toEqual([])
  // Completes the trip on the server while the app is open; the next reading finds it over and
  // leads back to the list.
  postalTrip(tenant.tenants.find(({ id }) => id === 'buuchinh')!).StatusOfDITOMasterID = tripStatus.completed
  goState('pos_tracking_master_location', { masterID })
  await screen.findByText('Chuyến đã hoàn tất hoặc đã hủy')
  expect(top.value?.state).toBe('pos_tracking_master_list')
})
