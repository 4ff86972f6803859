/*
 * Checks the position loop through `apiService`, with a replayed place, a clock that the test
 * moves and a stubbed `fetch`. A test first calls `follow`, which signs in and fixes the time.
 * Most then call `standing`, which starts the loop, and move on with `ticks`. What the loop did is
 * read from the noted requests and from the position that the screens share. The timer and that
 * position live in a module and outlast a test, so they are cleared after each one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { position, replay } from '@/device/position'
import * as store from '@/device/position-store'
import type { QueuedPosition } from '@/device/position-store'
import { startServer } from '../../../tests/open-app'
import { apiService } from '../api/api.service'
import { session } from '../session/session'
import { mgr } from '../session/sign-in-client'
import { openVault } from '../storage/vault'

const somewhere = { Lat: 10.7437, Lng: 106.5878 }
const run = { gpscodemobile: 'M51C688', regNo: '51C-688.91', isBidding: false }

/** A driver is signed in, the clock stands at 08:15:30.123 UTC, and every request but the sign-in is noted. */
async function follow() {
  startServer()
  await openVault()
  await mgr.auth4.login('driver', 'demo')
  vi.useFakeTimers({ now: new Date('2026-03-02T08:15:30.123Z') })
  // Makes a new Response for each call, because the body of a Response can be read only once.
  const answer = vi.fn(() => Promise.resolve(new Response(null, { status: 204 })))
  const requests: { url: URL; headers: Record<string, string>; body: unknown }[] = []
  // Set after the sign-in, which would otherwise get the empty 204 as its answer.
  vi.stubGlobal('fetch', (address: string, { headers, body }: RequestInit) => {
    requests.push({
      url: new URL(address, location.origin),
      headers: headers as Record<string, string>,
      body: body ? JSON.parse(body as string) : undefined,
    })
    return answer()
  })
  return {
    requests,
    answer,
    to: (path: string) => requests.filter(({ url }) => url.pathname.includes(path)).map(({ body }) => body),
  }
}

// `startGPS` keeps a timer that is already set, so one left over from the former test would stop
// the next test from starting its own.
afterEach(() => {
  apiService.interval.stopGPS()
  apiService.resetGPS()
  replay()
})

/**
 * Fifteen seconds is the loop's default period. The async form also lets promises settle between
 * the timers, so one tick's search and requests can finish before the next begins.
 */
const ticks = (count: number) => vi.advanceTimersByTimeAsync(count * 15_000)

function standing() {
  replay(
    (function* () {
      // Without an end, so that no number of ticks runs out of positions.
      while (true) yield somewhere
    })(),
  )
  apiService.interval.startGPS()
}

test('each position of a running trip goes to the GPS service by the clock of Vietnam', async () => {
  const { requests } = await follow()
  standing()
  // A second start must not add a second timer: the single request expected below would then be
  // two.
  apiService.interval.startGPS()
  await ticks(1)
  expect(requests).toEqual([])
  expect(apiService.getGPS()).toEqual({ ...somewhere, GPSDate: new Date('2026-03-02T08:15:45.123Z') })

  apiService.setRunning(run)
  await ticks(1)
  // The second tick falls at 08:16:00.123 UTC; seven hours on, that is 15:16:00.123. The first
  // position, found before `setRunning`, is not sent afterwards.
  expect(requests).toMatchObject([
    {
      headers: { k: mgr.getUser()!.HeaderKey, d: mgr.getUser()!.Domain, 'Accept-Language': 'vi-VN' },
      body: [
        { VehicleCode: 'M51C688', ...somewhere, GPSDate: '2026-03-02T15:16:00.123Z', Note: '[MA] Foreground mode' },
      ],
    },
  ])
  // The true time stays in the app.
  expect(apiService.getGPS()!.GPSDate).toEqual(new Date('2026-03-02T08:16:00.123Z'))
  apiService.interval.stopGPS()
  await ticks(3)
  expect(requests).toHaveLength(1)
})

test('a position without an answer waits in the phone, a refused one does not', async () => {
  const { answer, to } = await follow()
  const rows: QueuedPosition[] = []
  vi.spyOn(store, 'positionStore').mockResolvedValue({
    add: async position => void rows.push({ ...position, id: rows.length }),
    all: async () => [...rows],
    // The ids equal the indexes here because the queue is emptied as a whole, so an id range can
    // be cut out by index.
    remove: async (first, last) => void rows.splice(first, last - first + 1),
  })
  standing()
  apiService.setRunning(run)
  // The three answers meet the first three ticks: status 0 and 503 keep their position, 400 drops
  // it.
  answer.mockImplementationOnce(() => Promise.reject(new TypeError('offline')))
  answer.mockImplementationOnce(() => Promise.resolve(new Response('busy', { status: 503 })))
  answer.mockImplementationOnce(() => Promise.resolve(new Response('unknown', { status: 400 })))
  await ticks(3)
  expect(rows).toHaveLength(2)
  // The fourth tick sends its own position, and its success sends the two waiting ones as one
  // batch. The fifth sends one again, hence 1, 2, 1. The 503 above causes no pause, since only an
  // error for a queued batch does.
  await ticks(2)
  expect([
    rows,
    to('/gps')
      .slice(3)
      .map(batch => (batch as object[]).length),
  ]).toEqual([[], [1, 2, 1]])
})

test('only a failed search of the loop forgets the position, and none begins while another is open', async () => {
  await follow()
  standing()
  await ticks(1)
  const search = vi.spyOn(position, 'now').mockRejectedValue(new Error('Timeout'))
  apiService.setGPS()
  await vi.advanceTimersByTimeAsync(0)
  // 0.01 degrees of latitude are about 1112 metres, so the failed `setGPS` has left the last
  // position in place.
  expect(apiService.checkDistance(10.7537, 106.5878)).toBeCloseTo(1112, 0)
  await ticks(1)
  expect(apiService.getGpsCoordinates()).toEqual({ lat: null, lng: null })
  expect(apiService.checkDistance(10.7537, 106.5878)).toBe(-1)

  let answer = (_: typeof somewhere) => {}
  // The reset also clears the count of calls. The promise stays open until `answer` is called, so
  // the first of the five ticks searches and the other four return at once.
  search.mockReset().mockReturnValue(new Promise(resolve => (answer = resolve)))
  await ticks(5)
  expect(search).toHaveBeenCalledTimes(1)
  answer(somewhere)
  await ticks(1)
  expect(search).toHaveBeenCalledTimes(2)
})

test('the tender platform gets ten positions at a time, and later what it missed', async () => {
  const { answer, to } = await follow()
  standing()
  apiService.setRunning({ ...run, isBidding: true })
  await ticks(9)
  expect(to('/tender/')).toEqual([])
  answer.mockImplementation(() => Promise.resolve(new Response('busy', { status: 503 })))
  // The tenth and eleventh positions each set off a post, of 10 and then 11, and both fail, so the
  // track keeps everything.
  await ticks(2)
  answer.mockImplementation(() => Promise.resolve(new Response(null, { status: 204 })))
  // The first of these ticks delivers all 12 and empties the track. The next ten fill it again,
  // which makes the last post of 10. It begins with the thirteenth tick: 13 times 15 seconds after
  // 08:15:30.123 is 08:18:45.123.
  await ticks(11)
  const posts = to('/tender/') as { vNumber: string; locs: { t: number; l: number[] }[] }[]
  expect(posts.map(({ locs }) => locs.length)).toEqual([10, 11, 12, 10])
  expect(posts[3].vNumber).toBe('51C-688.91')
  expect(posts[3].locs[0]).toEqual({ t: Date.parse('2026-03-02T08:18:45.123Z'), l: [10.7437, 106.5878] })
})

test('nothing of a trip that has ended goes out under the next one', async () => {
  const { to } = await follow()
  standing()
  apiService.setRunning({ ...run, isBidding: true })
  apiService.setRunningItem({ ID: 7 })
  // Nine is one short of a batch, here and for both later trips: a single position carried over
  // would set off a post to the tender platform.
  await ticks(9)
  apiService.setComplete()
  await ticks(1)
  expect(to('/gps')).toHaveLength(9)
  // The rating that follows reads it.
  expect(apiService.getRunningItem()).toEqual({ ID: 7 })

  // Without a vehicle code `setRunning` returns before it marks the trip as running.
  apiService.setRunning({ gpscodemobile: '', isBidding: true, regNo: '51C-700.02' })
  expect(apiService.getRunning()).toBe(false)
  apiService.setRunning({ gpscodemobile: 'M51C700', isBidding: true, regNo: '51C-700.02' })
  await ticks(9)
  // The dispatcher has given the driver another trip, and no screen has noticed the end of this one.
  apiService.setRunning({ gpscodemobile: 'M51C701', isBidding: true, regNo: '51C-701.03' })
  // The new plate has emptied the track, although the former trip was still running.
  await ticks(9)
  expect(to('/tender/')).toEqual([])
  expect(session.trip).toMatchObject({ gpscodemobile: 'M51C701', regNo: '51C-701.03' })
})

test('a report of a missing position keeps its note whole', async () => {
  const { requests } = await follow()
  apiService.SendGPSPingFailed('M51C688', 'DITOMaster: DI26-1, Location: Kho A&B #2 = 3')
  // Read without waiting, so the request has to go out within the call itself.
  const { url, body } = requests[0]
  expect(url.pathname).toBe('/dev/gps/v1/gps/mobile/gps-off')
  // An unencoded `&` in the note would add a parameter here, and an unencoded `#` would cut off
  // all that follows it.
  expect([...url.searchParams.keys()]).toEqual(['t', 'note', 'gpsCode', 'offTime'])
  expect(url.searchParams.get('note')).toBe(`${apiService.getDomain()}, DITOMaster: DI26-1, Location: Kho A&B #2 = 3`)
  expect(url.searchParams.get('offTime')).toMatch(/^2026-03-02 \d\d:15:30$/)
  expect(body).toBeUndefined()
})
