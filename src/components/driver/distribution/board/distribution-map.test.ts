/*
 * Exercises the route map at two levels. The first two tests feed hand-made trips to `mapStops`,
 * `routeStops` and `mapVehicle` and compare the plain results. The other three open the whole app
 * as a test driver and check the screen, two of them also the `Distribution_Item` requests that
 * reached the test server. `tripOf` and `place` supply defaults that a test overrides, so each
 * case states just the fields it is about.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import { stopMarkers, vehicleLook } from '@/trips/cards/trip-map'
import { tripID } from '../../../../../server/data/trips/index'
import { driversTrips } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import { mapStops, mapVehicle, routeStops } from './distribution-map'

/**
 * The defaults describe a stop that can be drawn on the map and has no times. The spread comes
 * last so that an override such as `Lat: 0` wins.
 */
const place = (ID: number, more: Partial<DITOLocation> = {}): DITOLocation => ({
  ID,
  LocationID: ID,
  LocationCode: `D${ID}`,
  LocationName: `Điểm ${ID}`,
  LocationType: 3,
  SortOrder: ID,
  DITOLocationStatusID: 222,
  Lat: 10,
  Lng: 106,
  ...more,
})
const tripOf = (more: Partial<DITOMaster>): DITOMaster => ({
  ID: 1,
  Code: 'DI1',
  StatusOfDITOMasterID: 98,
  ListLocation: [],
  ListGroupProduct: [],
  ...more,
})

test('deliveries are numbered by the places that are known; each marker keeps its number in the trip', () => {
  // Stop 3 has latitude 0, which counts as having no position. It gets no marker and uses up no
  // number, so the deliveries 2 and 4 are labelled 1 and 2.
  const ListLocation = [
    place(1, { LocationType: 2, IsStock: true }),
    place(2),
    place(3, { Lat: 0 }),
    place(4, { DateComeEstimate: '2027-01-02T08:05:00' }),
  ]
  const trip = tripOf({ ListLocation })
  const markers = stopMarkers(mapStops(trip, { IsShowLocationToWithSortOrder: true }))
  expect(markers.map(({ id, icon, color, label }) => [id, icon, color, label?.text])).toEqual([
    [1, 'LocationLeave', 'blue', undefined],
    [2, 'LocationToWithSortOrder', 'steelblue', '1'],
    [4, 'LocationToWithSortOrder', 'steelblue', '2'],
  ])
  expect(markers[2].dataItem).toEqual({
    title: 'D4',
    items: [
      { title: 'Địa điểm', text: 'Điểm 4' },
      { title: 'Thời gian', text: '02/01/2027 lúc 08:05' },
    ],
  })
  // Without the tenant setting the labels go, and `IsStock` alone decides between the two icons.
  expect(stopMarkers(mapStops(trip, {})).map(({ icon }) => icon)).toEqual([
    'LocationLeave',
    'LocationCome',
    'LocationCome',
  ])
  // Index 2 is stop 3: in the list it stays in its place and tells that its position is unknown,
  // though the map leaves it out.
  expect(routeStops(trip)[2].lines.map(({ text }) => text)).toEqual([
    'Chưa có tọa độ',
    'Dự kiến đến: không có',
    'Dự kiến rời: không có',
  ])
})

test('the track is the vehicle’s, or else the phone’s, from the start until the end or now', () => {
  // The empty string matters: the vehicle's own code has to fall through to the phone's code, not
  // count as present.
  const codes = { VehicleGPSCode: '', VehicleGPSCodeMobile: 'M51C' }
  expect(mapVehicle(tripOf(codes))).toBeUndefined()
  expect(mapVehicle(tripOf({ ...codes, ATD: '2027-01-02T08:00:00' }))?.track).toEqual({
    vehiclecode: 'M51C',
    dtfrom: '2027-01-02T08:00:00',
    dtto: expect.any(Date),
    isMobile: true,
  })
  // The times are passed on as they come, so any text will do here. A finished trip ends its track
  // at `ATA`, not at the present moment.
  expect(mapVehicle(tripOf({ ...codes, VehicleGPSCode: '51C', ATD: 'a', ATA: 'b' }))?.track).toMatchObject({
    vehiclecode: '51C',
    dtto: 'b',
  })
  expect([vehicleLook({ TypeOfVehicleID: 950, StatusID: 8 }), vehicleLook({ StatusID: 6 })]).toEqual([
    { icon: 'NewWaterWay', color: 'teal' },
    { icon: 'NewTruck', color: 'orange' },
  ])
})

test('the running trip is found without any other screen, with its vehicle on the map', async () => {
  const { tenant } = await openApp('distribution_map_route', { as: 'manystops' })
  const { record } = driversTrips(
    tenant.tenants.find(({ id }) => id === 'quillbert')!,
    'manystops',
  )[0]
  await screen.findByTitle(record.VehicleRegNo!)
  // The exact list also proves that the trip was requested once.
  expect(tenant.calls('Distribution_Item')).toEqual([{ id: tripID('XEP-30') }])
  expect(screen.getAllByRole('listitem')).toHaveLength(30)
})

test('a card shows the map in the place of what it tells, and its own buttons below', async () => {
  const { tenant, user } = await openApp('distribution_new', { as: 'scans' })
  await user.click(await screen.findByRole('button', { name: 'Bản đồ lộ trình' }))
  expect(screen.queryByText('SỐ LƯỢNG')).toBeNull()
  screen.getByRole('button', { name: 'NHẬN LỆNH' })
  expect(tenant.calls('Distribution_Item')).toEqual([{ id: tripID('XEP-QUET') }])
  await user.click(await screen.findByRole('button', { name: 'Thông tin chuyến' }))
  await screen.findByText('SỐ LƯỢNG')
})

test('a trip that the server does not know is said to be missing', async () => {
  const { user } = await openApp('distribution_map_route', { as: 'sorts' })
  // The text is looked up first and its dialog taken from there, so that the tap on OK stays
  // inside this question.
  const question = (await screen.findByText('Không tìm thấy chuyến!')).closest<HTMLElement>('[role=dialog]')!
  await user.click(within(question).getByText('OK'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})
