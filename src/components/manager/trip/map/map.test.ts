/*
 * Checks the map of a trip on two levels. The first tests call the functions of `trip-on-map` with
 * small hand-made trips and compare colours, times and tracks. The later ones open the page,
 * switch between its tabs and count the requests, since the map is to share the trip that the page
 * has loaded and to load one itself only where there is none to share.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openManaged } from '../../../../../tests/managed-trip'
import { openApp } from '../../../../../tests/open-app'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '@/records/managed-trips'
import { goBack, goState } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { containerStops, containerVehicle, deliveryStops, deliveryVehicle } from './trip-on-map'

const place = { Lat: 10, Lng: 106, LocationName: 'Kho', LocationCode: 'K' }
/**
 * Only the fields that a test needs are filled in; the cast hides the rest. The `ETD` is there as
 * the last resort for a stop without times.
 */
const deliveryTrip = (ListLocation: object[], more: object = {}) =>
  ({ ListLocation, ETD: '2027-02-01T06:00:00', ...more }) as ManagerDITOMaster
/**
 * Reads the first stop only, and relies on the time being the last item of its info.
 */
const timeOf = ([stop]: ReturnType<typeof deliveryStops>) => stop.info?.items?.at(-1)?.text

test.each([
  [222, 'orange', 'orange'],
  [221, 'orange', 'orange'],
  [223, 'brown', 'yellow'],
  [225, 'brown', 'yellow'],
  [226, 'deepblue', 'deepblue'],
])(
  'a stop at status %i is %s where goods are loaded, and %s where they are delivered',
  (DITOLocationStatusID, ...colours) => {
    // The stop for loading comes first and the one for delivery second, in the order of the two
    // colours in the table.
    const stops = [true, false].map(IsStock => ({ ...place, IsStock, DITOLocationStatusID }))
    expect(deliveryStops(deliveryTrip(stops))).toMatchObject([
      { icon: 'NewGet', color: colours[0] },
      { icon: 'NewDelivery', color: colours[1] },
    ])
  },
)

test('a stop shows the last that happened there, one of a container its arrival', () => {
  const times = { DateCome: '2027-02-01T08:00:00', LoadingEnd: '2027-02-01T09:00:00', DateLeave: '2027-02-01T10:00:00' }
  // `DateLeave` (10:00) wins over `LoadingEnd` (09:00) and `DateCome` (08:00). The stop without
  // times below falls back on the trip's `ETD`, 06:00.
  expect(timeOf(deliveryStops(deliveryTrip([{ ...place, ...times }])))).toBe('01/02/2027 lúc 10:00')
  expect(timeOf(deliveryStops(deliveryTrip([place])))).toBe('01/02/2027 lúc 06:00')
  const containerTrip = { ListLocation: [{ ...place, ...times, COTOLocationStatusID: 298 }] } as ManagerCOTOMaster
  expect(containerStops(containerTrip)).toMatchObject([{ icon: 'NewGet', color: 'deepblue' }])
  // The same three times give 08:00 here, since the arrival comes before the departure for a
  // container stop.
  expect(timeOf(containerStops(containerTrip))).toBe('01/02/2027 lúc 08:00')
})

test('the way of a vehicle that has not started begins a minute ago, that of a tractor at midnight', () => {
  // Months count from 0, so this is 1 February, 00:03. Three minutes past midnight shows whether a
  // step back crosses into the day before.
  const now = new Date(2027, 1, 1, 0, 3)
  const vessel = deliveryTrip([], { TypeOfVehicleID: 950, StatusID: 8 })
  expect(deliveryVehicle(vessel, now)).toMatchObject({
    icon: 'NewWaterWay',
    color: 'teal',
    track: { dtfrom: new Date(2027, 1, 1, 0, 2), dtto: now },
  })
  // Five minutes before 00:03 is 23:58 on 31 January, and the start of that day is 31 January,
  // 00:00.
  expect(containerVehicle({} as ManagerCOTOMaster, now).track!.dtfrom).toEqual(new Date(2027, 0, 31))
  expect(containerVehicle({ ATD: 'a', ATA: 'b' } as ManagerCOTOMaster, now).track).toMatchObject({
    dtfrom: 'a',
    dtto: 'b',
  })
})

test('a container trip is drawn as its page has loaded it, and another one by itself', async () => {
  const { user, tenant, driver } = await openManaged('CO')
  await user.click(screen.getByRole('tab', { name: 'LỘ TRÌNH' }))
  await screen.findByTitle(driver().VehicleRegNo!)
  // One request in all: the map has drawn the record that the page had already loaded.
  expect(tenant.calls('Manager_Item_Cont')).toHaveLength(1)
  goState('manager_container_detail', { id: 9105 })
  await waitFor(() => expect(tenant.calls('Manager_Item_Cont')).toHaveLength(2))
  goBack()
  // It opens with the map, and the page beside it has not been built.
  await screen.findByTitle(driver().VehicleRegNo!)
  // The map has asked for the trip by itself, and for the right one: 9100, not 9105, which was
  // open in between.
  expect(tenant.calls('Manager_Item_Cont').at(-1)).toEqual({ id: '9100' })
})

test('the road is measured from the truck, again when that has driven on for five minutes', async () => {
  const { user, tenant, driver, tap } = await openManaged('DI')
  settingService.data.IsRequestGoogleGetDistance = true
  await user.click(screen.getByRole('tab', { name: 'LỘ TRÌNH' }))
  await screen.findByTitle(driver().VehicleRegNo!)
  const ask = async () => {
    await tap('Khoảng cách')
    await screen.findByText(/^Khoảng cách: .* KM/)
    await tap('Đóng')
  }
  await ask()
  await ask()
  // Two questions lead to one request, so the second was answered from the first. The road ends at
  // the last stop of the trip.
  expect(tenant.calls('App_GetDistance')).toEqual([
    {
      action: {
        LocationID: driver().ListLocation.at(-1)!.LocationID,
        FromLat: expect.any(Number),
        FromLng: expect.any(Number),
      },
    },
  ])
  // The genuine function is kept beforehand, as the replacement would otherwise call itself
  // without end. Six minutes are just beyond the limit of five.
  const { now } = Date
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 6 * 60_000)
  await ask()
  expect(tenant.calls('App_GetDistance')).toHaveLength(2)
})

test('the stops on the map are those of the page beside it, also after a change there', async () => {
  const { user, tenant, tap } = await openManaged('DI')
  const loads = () => tenant.calls('Distribution_Manager_Item').length
  const open = async (name: string) => user.click(screen.getByRole('tab', { name }))
  for (const name of ['LỘ TRÌNH', 'TRẠNG THÁI', 'LỘ TRÌNH', 'TRẠNG THÁI']) {
    await open(name)
    // Waits until no loading sign is left, so that a request started by the tab would be counted
    // below.
    await vi.waitUntil(() => !screen.queryByRole('status'))
  }
  expect(loads()).toBe(1)
  await tap('Vào điểm', 'Đồng ý')
  await screen.findByRole('button', { name: 'Ra điểm' })
  await open('LỘ TRÌNH')
  // The second load belongs to the change of the stop. Opening the map afterwards adds none.
  expect(loads()).toBe(2)
})

test('a trip that is gone says so', async () => {
  // No trip has this id. The page reports it first, and after that message is closed the map has
  // to say so in its own place.
  const { user } = await openApp('manager_distribution_detail', { as: 'dispatcher', params: { id: 1 } })
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await user.click(screen.getByRole('tab', { name: 'LỘ TRÌNH' }))
  await screen.findByText('Không tìm thấy chuyến!')
})
