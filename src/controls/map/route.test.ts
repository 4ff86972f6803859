/*
 * Checks how a reply of the route service becomes a road and its caption, with `fetch` replaced so
 * that no request leaves the test.
 */
import { expect, test, vi } from 'vitest'
import { findRoad, roadText } from './route'

const answer = (body: unknown, status = 200) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(body), { status }))
const step = (distance: number, duration: number, ...coordinates: [number, number][]) => ({
  distance,
  duration,
  geometry: { coordinates },
})

test('a road is the sum of the steps of all its legs', async () => {
  // The second route must not count. The first gives 1.2 + 1.3 + 60 = 62.5 km and 1.5 + 1 + 60 =
  // 62.5 minutes, both rounded to 63 after adding; kilometres rounded per step would make 62.
  answer({
    code: 'Ok',
    routes: [
      {
        legs: [
          { steps: [step(1200, 90, [106, 10], [106.1, 10]), step(1300, 60, [106.1, 10], [106.1, 10.1])] },
          { steps: [step(60_000, 3600, [106.1, 10.1], [106.5, 10.5])] },
        ],
      },
      { legs: [{ steps: [step(9, 9, [1, 1])] }] },
    ],
  })
  const road = await findRoad('', [
    [10, 106],
    [10.5, 106.5],
  ])
  expect(road).toEqual({
    distance: 63,
    duration: 63,
    path: [
      [10, 106],
      [10, 106.1],
      [10, 106.1],
      [10.1, 106.1],
      [10.1, 106.1],
      [10.5, 106.5],
    ],
  })
  expect(roadText(road)).toBe('63 km, 1 giờ 3 phút')
})

test('a refusal of the route service is a failure', async () => {
  // This reply has no `routes`, so the code must be checked before they are read.
  answer({ code: 'NoRoute' })
  await expect(
    findRoad('', [
      [10, 106],
      [11, 106],
    ]),
  ).rejects.toThrow('NoRoute')
  answer({ code: 'InvalidUrl' }, 400)
  await expect(
    findRoad('', [
      [10, 106],
      [11, 106],
    ]),
  ).rejects.toMatchObject({ code: 'InvalidUrl' })
})
