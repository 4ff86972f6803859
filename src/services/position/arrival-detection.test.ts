/*
 * Replays positions through the position loop and checks what the detection makes of them:
 * notices, requests to the tenant and the screen that opens after an OK. `run` sets the running
 * trip, `drive` feeds in one position and waits until it has been read, and `notices` and `posts`
 * show the outcome. The detection keeps its state in its module, beyond the end of a single test:
 * stops already told, and the toll station being followed.
 */
import { screen, waitFor } from '@testing-library/dom'
import { afterEach, expect, test } from 'vitest'
import { replay, type Fix } from '@/device/position'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { Refusal } from '../../../server/tenant'
import { openApp, type TestTenant } from '../../../tests/open-app'
import { apiService } from '../api/api.service'
import { checkGEO, checkListStation } from './arrival-detection'
import { closeLayers, layers } from '../dialogs/layers'
import { goState } from '../navigation'
import { session } from '../session/session'
import { onRunningPosition } from './position-loop'

onRunningPosition(checkGEO)
onRunningPosition(checkListStation)

/** So many metres north of the place where all stops and stations of these tests stand. */
const north = (metres: number): Fix => ({ Lat: 10 + (metres / 6_371_000) * (180 / Math.PI), Lng: 106 })
/**
 * Reached within 300 m and left beyond 500 m; between the two, neither event happens.
 */
const place = { ...north(0), KMCome: 0.3, KMOut: 0.5 }

/** Each stop is announced once in the life of the app: every case has its own. */
let ids = 0
/**
 * `++ids` is evaluated before the name, so both carry the same number. `more` is spread last and
 * can override the place, as the cases without a position do.
 */
const stop = (more: object) => ({ ...place, ID: ++ids, LocationName: `Kho ${ids}`, ...more })

/** Without the overlay of a screen that is still loading. */
const notices = () =>
  layers
    .filter(({ kind }) => kind !== 'overlay')
    .map(({ body }) =>
      String(body).replace('Chú ý: Hệ thống phát hiện đã ', '').replace(', vui lòng vào điểm này để xác nhận', ''),
    )
const posts = (tenant: TestTenant) =>
  tenant.calls('Distribution_Action').map(body => (body as { action: Record<string, unknown> }).action)

/** The next position of the running trip. */
async function drive(fix: Fix) {
  // The old position goes first, so that the wait below ends only with one that was newly read.
  apiService.resetGPS()
  replay(
    (function* () {
      // The loop may read more than once before it is stopped, so the same position is given
      // without end.
      while (true) yield fix
    })(),
  )
  apiService.interval.startGPS(10)
  await waitFor(() => expect(apiService.getGPS()).toMatchObject(fix), { interval: 1 })
  apiService.interval.stopGPS()
}

function run(trip: object) {
  apiService.setRunning({ gpscodemobile: 'M51C688' })
  apiService.setRunningItem({ ID: 7, IsMobileAutoGEO: true, ...trip })
}

// If the wait in `drive` fails, its own stop is skipped; this keeps the loop from running on into
// the next test.
afterEach(() => {
  apiService.interval.stopGPS()
  apiService.resetGPS()
  replay()
})

/**
 * Each row gives the distance from the stop, the fields that differ and the start of the expected
 * notice; without one, silence is expected. With 0.3 km, 299 m counts as reached and 301 m does
 * not; with 0.5 km, 501 m counts as left and 499 m does not. The last rows guard against missing
 * data: a null `Lng` taken as 0 would put the stop far away and report a departure that never
 * happened.
 */
const rules: [name: string, metres: number, stop: object, notice?: string][] = [
  ['reached, planned', 299, { DITOLocationStatusID: 222 }, 'đến điểm'],
  ['just outside the arrival distance', 301, { DITOLocationStatusID: 222 }],
  ['left, arrived', 501, { DITOLocationStatusID: 223 }, 'rời điểm'],
  ['just inside the departure distance', 499, { DITOLocationStatusID: 223 }],
  ['loading is not watched', 9000, { DITOLocationStatusID: 224 }],
  ['a container stop reached', 10, { COTOLocationStatusID: 294 }, 'đến điểm'],
  ['a container stop left', 900, { COTOLocationStatusID: 295 }, 'rời điểm'],
  ['without an arrival distance', 0, { DITOLocationStatusID: 222, KMCome: 0 }],
  ['without a place', 0, { DITOLocationStatusID: 222, Lat: 0 }],
  ['without a place to leave', 9000, { DITOLocationStatusID: 223, Lng: null }],
]

test.each(rules)('a stop %s', async (_, metres, more, notice) => {
  const watched = stop(more)
  run({ ListLocation: [watched] })
  const expected = notice ? [`${notice} ${watched.LocationName}`] : []
  await drive(north(metres))
  expect(notices()).toEqual(expected)
  // A move of 0.1 m stays on the same side of every threshold, so a second notice could only come
  // from telling the same event twice.
  await drive(north(metres + 0.1))
  expect(notices()).toEqual(expected)
})

test('a replayed drive checks a trip in and out at its stops', async () => {
  const { tenant, user } = await openApp('distribution_new', { as: 'driver' })
  const [{ ID }] = await apiService.call<DITOMaster[]>({
    url: apiService.url.DOD.Distribution_MasterList,
    data: { dtfrom: '2000', dtto: '2100', TypeID: 4 },
  })
  // Fetches the trip again and makes it the running one. The detection reads a stop's status from
  // that record: until it says arrived, no departure is looked for.
  const load = async () => {
    const trip = await apiService.call<DITOMaster>({ url: apiService.url.DOD.Distribution_Item, data: { id: ID } })
    apiService.setRunning({ gpscodemobile: trip.VehicleGPSCodeMobile })
    apiService.setRunningItem({ ...trip, IsMobileAutoGEO: true, IsMobileAutoLocation: true })
    return trip
  }
  const { ListLocation } = await load()
  const ahead = ListLocation.filter(({ DITOLocationStatusID }) => DITOLocationStatusID === stopStatus.planned)
  expect(ahead).toHaveLength(3)
  for (const { ID: stop, Lat, Lng, LocationName } of ahead) {
    // 0.01 degrees of latitude are about 1.1 km, which has to lie beyond the stop's departure
    // distance.
    for (const [part, status, notice] of [
      [0, stopStatus.arrived, 'đến'],
      [0.01, stopStatus.left, 'rời'],
    ] as const) {
      await drive({ Lat: Lat! + part, Lng: Lng! })
      await screen.findByText(new RegExp(`đã ${notice} điểm ${LocationName}`))
      // The check-in is sent without being awaited, so the trip is loaded until the server shows
      // the new status. The last load also prepares the running trip for the next event.
      await waitFor(async () =>
        expect((await load()).ListLocation.find(({ ID }) => ID === stop)?.DITOLocationStatusID).toBe(status),
      )
      if (stop !== ahead[2].ID) await user.keyboard('{Escape}')
    }
  }
  // Three stops, each with one arrival and one departure.
  expect(posts(tenant)).toHaveLength(6)
  expect(posts(tenant)[0]).toEqual({
    ActionType: 'locationcome',
    DITOMasterID: ID,
    OPSLocationID: ahead[0].ID,
    OPSLocationDate: expect.stringMatching(/Z$/),
    Lat: ahead[0].Lat,
    Lng: ahead[0].Lng,
    StandID: 0,
    TypeOfStandID: 2,
    Version: expect.any(String),
    VersionString: expect.any(String),
  })
})

test('a check-in that fails leaves the stop to the driver, and the notice opens it in his role', async () => {
  const { tenant, user } = await openApp('main_manager_distribution', { as: 'everyone' })
  // The right is missing at first, so finding it after the OK proves that the stop was opened in
  // the driver's role.
  expect(session.rights).not.toContain('ActSign')
  tenant.answer('Distribution_Action', () => ({ Error: 'Điểm đã được thao tác' }))
  // More than one notice can be open; the last OK button found is the one clicked.
  const ok = async () => user.click((await screen.findAllByRole('button', { name: 'OK' })).at(-1)!)
  const arrive = async (more: object = {}) => {
    run({ IsMobileAutoLocation: true, ListLocation: [stop({ DITOLocationStatusID: 222, ...more })] })
    await drive(north(0))
  }
  await arrive()
  // The tenant's `Error` reply adds no second notice: the arrival notice already sends the driver
  // to the stop.
  expect(notices()).toEqual([`đến điểm Kho ${ids}`])
  await ok()
  expect(location.hash).toBe(`#/distribution_showStatusLocation/${ids}`)
  expect(session.rights).toContain('ActSign')

  // What has been typed meanwhile stays.
  goState('change_password')
  const first = location.hash
  await user.type(await screen.findByPlaceholderText('Nhập mật khẩu mới'), 'x')
  await arrive({ IsNotApplyMobileAutoLocation: true })
  // Still only the request of the first arrival, as this stop is exempt from automatic check-ins.
  expect(posts(tenant)).toHaveLength(1)
  await ok()
  expect(location.hash).toBe(first)

  tenant.answer('Distribution_Action', () => {
    throw new Refusal(500, { ErrorMessage: 'Máy chủ bận' })
  })
  await arrive()
  await screen.findByText('Lỗi: "Máy chủ bận"')
  // A notice that closes without its OK, as with the session, opens nothing.
  const before = location.hash
  closeLayers()
  // Lets the code that waits for the notice's answer run before the address is compared.
  await new Promise(resolve => setTimeout(resolve))
  expect(location.hash).toBe(before)
})

test('a toll station is recorded once the driver confirms that it was left', async () => {
  const { tenant, user } = await openApp('main', { as: 'dispatcher' })
  const ok = async () => user.click((await screen.findAllByRole('button', { name: 'OK' })).at(-1)!)
  const station = { ...place, ID: 31, Name: 'Trung Lương' }
  const start = (ID: number) => {
    run({ ID, IsMobileTruckAutoCheckStation: true })
    // The first station has no usable latitude and is passed over. The last shares the place of
    // the second, which is followed because it is found first.
    apiService.setListStationCheck([{ ...station, ID: 30, Lat: 0 }, station, { ...station, ID: 32 }])
  }
  start(1)
  // Arrival includes the threshold itself, so the test goes a hair beyond 300 m for silence and a
  // hair below it for the notice.
  await drive(north(300 + 1e-6))
  expect(notices()).toEqual([])
  await drive(north(299.999))
  await ok()
  // An answer that never came: the departure is told again with a later position.
  let lost = true
  tenant.answer('Distribution_Action', () => {
    if (lost) throw new Refusal(500, {})
  })
  await drive(north(501))
  await drive(north(900))
  // Two positions beyond 500 m give one notice, because the station is marked as leaving while the
  // first waits for its answer.
  expect(notices()).toEqual(['rời trạm Trung Lương'])
  await ok()
  await screen.findByText('Lỗi: "Mất kết nối Internet !!!"')
  // Closing the error ends the failed attempt. The station is still followed, so the next position
  // can report the departure again.
  await ok()
  lost = false
  await drive(north(1000))
  expect(notices()).toEqual(['rời trạm Trung Lương'])
  await ok()
  await drive(north(1100))
  expect(notices()).toEqual([])
  // The lost request and the one that succeeded.
  expect(posts(tenant)).toHaveLength(2)
  // The position is taken after the driver's OK, so the second request carries 1000 m and not the
  // 501 m at which the departure was first noticed.
  expect(posts(tenant)[1]).toEqual({
    ActionType: 'addstation',
    DITOMasterID: 1,
    StationID: 31,
    OPSLocationDate: expect.any(String),
    ...north(1000),
    StandID: 0,
    TypeOfStandID: 2,
    Version: expect.any(String),
    VersionString: expect.any(String),
  })

  // A station that one trip reached is none that the next one leaves.
  await drive(north(0))
  expect(notices()).toEqual(['tới trạm Trung Lương'])
  await ok()
  apiService.setComplete()
  // The station reached on trip 1 is still being followed here. The new trip ID makes the
  // detection drop it, or 5000 m would count as leaving it.
  start(2)
  await drive(north(5000))
  expect(notices()).toEqual([])
})
