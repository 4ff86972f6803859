/*
 * Checks how a container trip becomes map markers, a route list and the tractor's track. The first
 * tests call the mapping functions directly on small trips built by `stop` and `tripOf`, where a
 * field left out falls back to a default. The last two open the app and look at the route tab,
 * once for the running trip and once for a trip that does not exist.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopKind, type COTOLocation, type COTOMaster } from '@/records/container'
import { stopMarkers } from '@/trips/cards/trip-map'
import { runningContainer } from '../../../../tests/container'
import { openApp } from '../../../../tests/open-app'
import { mapStops, mapVehicle, routeStops } from './container-map'

const stop = (ID: number, more: Partial<COTOLocation> = {}): COTOLocation => ({
  ID,
  LocationID: ID,
  LocationCode: `D${ID}`,
  LocationName: `Điểm ${ID}`,
  isCheck: stopKind.delivery,
  COTOLocationStatusID: 294,
  Lat: 10,
  Lng: 106,
  ...more,
})
/**
 * The stops have no times of their own by default, so the trip's `ETD` is the time that shows for
 * them.
 */
const tripOf = (stops: COTOLocation[], more: Partial<COTOMaster> = {}): COTOMaster => ({
  ID: 1,
  Code: 'CO1',
  StatusOfCOTOMasterID: 111,
  ETD: '2027-02-01T08:05:00',
  ListLocation: stops,
  ListContainer: [],
  ListGroupProduct: [],
  ...more,
})

test('each kind of stop has its mark; one at 0 or without coordinates has none', () => {
  const kinds = [
    stopKind.none,
    stopKind.pickUp,
    stopKind.delivery,
    stopKind.trailer,
    stopKind.stand,
    stopKind.takeEmpty,
    stopKind.returnEmpty,
    stopKind.other,
  ]
  // The kind doubles as the stop's ID, and the icons below follow the order of `kinds`. No kind at
  // all gets the same mark as a pick-up, and a trailer the same as a stand.
  const marked = stopMarkers(mapStops(tripOf(kinds.map(isCheck => stop(isCheck, { isCheck }))), {}))
  expect(marked.map(({ icon }) => icon)).toEqual([
    'LocationLeave',
    'LocationLeave',
    'LocationCome',
    'LocationStand',
    'LocationStand',
    'LocationTakeNull',
    'LocationGiveNull',
    'LocationIcon2',
  ])
  // The three stops differ in one thing each: latitude 0, no longitude, and a named type with full
  // coordinates. Only the third can be drawn.
  const places = tripOf([stop(1, { Lat: 0 }), stop(2, { Lng: null }), stop(3, { TypeOfTOLocationName: 'Giao hàng' })])
  expect(stopMarkers(mapStops(places, {}))).toMatchObject([
    {
      id: 3,
      dataItem: {
        title: 'D3',
        items: [
          { text: 'Điểm 3' },
          { title: 'Loại', text: 'Giao hàng' },
          { title: 'Thời gian', text: '01/02/2027 lúc 08:05' },
        ],
      },
    },
  ])
  // The list keeps all three stops. It reports missing coordinates for the null longitude, but not
  // for latitude 0, which merely has no marker.
  expect(routeStops(places, {}).map(({ lines }) => lines[0].text)).toEqual([
    '01/02/2027 lúc 08:05',
    'Chưa có tọa độ',
    '01/02/2027 lúc 08:05',
  ])
})

test('one tenant shows until when an empty container is returned, in the place of the time', () => {
  const back = { isCheck: stopKind.returnEmpty, DateReturnEmpty: '2027-02-03T09:00:00' }
  // The first stop has a return date but no `CutOffTime`; the second has both, a day apart, so the
  // test shows which one is used.
  const trip = tripOf([stop(1, back), stop(2, { ...back, CutOffTime: '2027-02-04T09:00:00', WarningLevel: 2 })])
  // The deadline comes from `CutOffTime` and carries the warning level. Without it the line is
  // left out, not filled with the return date.
  expect(routeStops(trip, { IsWembrix: true }).map(({ lines }) => lines)).toEqual([
    [],
    [{ text: 'Hạn trả rỗng: 04/02/2027 lúc 09:00', level: 2 }],
  ])
  // The marker on the map still shows the return date of the first stop, under the same setting.
  expect(mapStops(trip, { IsWembrix: true })[0].info?.items?.at(-1)?.text).toBe('03/02/2027 lúc 09:00')
})

test('the tractor’s way begins with its first stop', () => {
  const codes = { VehicleRegNo: '51C-1', VehicleGPSCodeMobile: 'M51C' }
  // Without an arrival at the first stop, or without stops, there is no start for the track and
  // hence no vehicle.
  expect(mapVehicle(tripOf([stop(1)], codes))).toBeUndefined()
  expect(mapVehicle(tripOf([], codes))).toBeUndefined()
  // The arrival at the first stop is passed on as it is, which is why a plain 'a' will do. The
  // second stop has no arrival, and the end is some `Date`.
  expect(mapVehicle(tripOf([stop(1, { DateCome: 'a' }), stop(2)], codes))).toMatchObject({
    plate: '51C-1',
    track: { vehiclecode: 'M51C', dtfrom: 'a', dtto: expect.any(Date), isMobile: true },
  })
})

test('the running trip is found without any other screen', async () => {
  const { tenant, user } = await openApp('container_status', { as: 'container' })
  await user.click(await screen.findByText('LỘ TRÌNH'))
  const { record } = runningContainer(tenant.tenants[0])
  await screen.findByTitle(record.VehicleRegNo!)
  // A lower bound, since the page may hold other list items besides the stops.
  expect(screen.getAllByRole('listitem').length).toBeGreaterThanOrEqual(record.ListLocation.length)
})

test('an accepted trip shows its own route, and a missing one says so', async () => {
  const { tenant, user } = await openApp('container_detail', { as: 'container', params: { masterID: 1 } })
  // Its orders say so first.
  await screen.findByText('Không tìm thấy chuyến!')
  // The first message has to be closed before the route tab can be reached, where the same text
  // must appear again.
  await user.click(screen.getByText('OK'))
  await user.click(await screen.findByText('LỘ TRÌNH'))
  await screen.findByText('Không tìm thấy chuyến!')
  // The route asks for the trip named in the parameters, not for the running one.
  expect(tenant.calls('Container_Item').at(-1)).toEqual({ id: 1 })
})
