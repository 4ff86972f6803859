/*
 * Mounts the map with a stubbed `fetch` and checks its route requests, its track requests and its
 * markers. The stub records each request in `asked` and leaves it pending, so a test decides in
 * which order answers arrive and with what status. `show` hands the map reactive props; a test
 * then changes these and watches for new requests, `onTrack` calls or markers. Each test has to
 * call `show`, because the clean-up unmounts the app it creates.
 */
import { screen, waitFor } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h, nextTick, reactive, type App } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { session } from '@/services/session/session'
import type { MarkerItem } from './map/types'
import MapView from './MapView.vue'

type Given = InstanceType<typeof MapView>['$props']
/**
 * Removes `readonly` from the component's props, so that tests can assign them after mounting.
 */
type Props = { -readonly [Name in keyof Given]: Given[Name] }
let app: App

/** Each request waits until the test answers it. */
const asked: { address: string; answer: (body: unknown, status?: number) => void }[] = []
const requests = (part: string) => asked.filter(({ address }) => address.includes(part))

beforeEach(() => {
  asked.length = 0
  vi.stubGlobal(
    'fetch',
    (address: string) =>
      new Promise(resolve => {
        asked.push({ address, answer: (body, status = 200) => resolve(new Response(JSON.stringify(body), { status })) })
      }),
  )
})
afterEach(() => app.unmount())

function show(more: Partial<Props>) {
  const onTrack = vi.fn()
  // Rendering reads this reactive object, so a later assignment to one of its fields reaches the
  // mounted map.
  const props = reactive({ center: [10.76, 106.66], onTrack, ...more }) as Props
  app = createApp({ render: () => h(MapView, props) })
  app.mount(document.body.appendChild(document.createElement('div')))
  return { props, onTrack, user: userEvent.setup() }
}

test("the tenant's route service is asked for the road of each neighbouring pair", async () => {
  session.sysSetting = { APICallOSM: 'https://roads.example' }
  const { props } = show({
    stops: [
      [10.9, 106.7],
      [10.7, 106.5],
      [10.5, 106.4],
    ],
  })
  // Stops are given as latitude and longitude, but the address wants longitude first: [10.9,
  // 106.7] becomes "106.7,10.9". Three stops make two pairs, hence two requests.
  expect(requests('/route/').map(({ address }) => address)).toEqual(
    ['106.7,10.9;106.5,10.7', '106.5,10.7;106.4,10.5'].map(
      pair =>
        `https://roads.example/route/v1/driving/${pair}?overview=full&alternatives=true&steps=true&geometries=geojson`,
    ),
  )
  // A single stop has no neighbour, so the count stays at two.
  props.stops = [[10.9, 106.7]]
  await nextTick()
  expect(requests('/route/')).toHaveLength(2)
})

test('an answer that a newer track has overtaken is dropped, and a failure says nothing', async () => {
  const track = { vehiclecode: 'A', dtfrom: '2027-01-02T07:00:00', dtto: '2027-01-02T08:00:00' }
  const { props, onTrack } = show({ track })
  props.track = { ...track, vehiclecode: 'B' }
  await waitFor(() => expect(requests('/gps/')).toHaveLength(2))
  const [first, second] = requests('/gps/')
  // The newer request, for B, is answered first; the one for A follows only after B's track has
  // been reported.
  second.answer([
    { Lat: 10, Lng: 106 },
    { Lat: 11, Lng: 106 },
  ])
  await waitFor(() =>
    expect(onTrack.mock.calls).toEqual([[{ first: { Lat: 10, Lng: 106 }, last: { Lat: 11, Lng: 106 } }]]),
  )
  first.answer([
    { Lat: 20, Lng: 106 },
    { Lat: 21, Lng: 106 },
  ])

  props.track = { ...track, vehiclecode: 'C' }
  await waitFor(() => expect(requests('gpsCode=C')).toHaveLength(1))
  requests('gpsCode=C')[0].answer({ message: 'gone' }, 500)
  props.track = { ...track, vehiclecode: 'D' }
  await waitFor(() => expect(requests('gpsCode=D')).toHaveLength(1))
  requests('gpsCode=D')[0].answer([])
  // The two calls are B's track and D's empty one. A's late answer or C's status 500 would have
  // raised the count if either had been reported.
  await waitFor(() => expect(onTrack).toHaveBeenCalledTimes(2))
  expect(onTrack).toHaveBeenLastCalledWith({})
})

test('a tapped marker shows its texts as texts; markers come and go with their layer', async () => {
  const marker: MarkerItem = {
    position: [10.8, 106.7],
    layer: 'trip',
    dataItem: { title: '<b>K01</b>', items: [{ title: 'Địa điểm', text: 'Kho <i>2</i>' }] },
    onClick: vi.fn(),
  }
  const { props, user } = show({
    markers: [
      marker,
      { position: [10.7, 106.7], text: '51C-678.91', showTitle: true },
      { position: [10.6, 106.7], layer: 'unknown', text: 'nowhere' },
    ],
    layers: [{ name: 'trip', text: 'Thông tin chuyến', isShowed: true }],
  })
  // The title is looked up with its angle brackets: had it been taken as markup, the tags would be
  // missing from the text.
  await user.click(await screen.findByTitle('<b>K01</b>'))
  expect(screen.getByText('Kho <i>2</i>')).toBeTruthy()
  expect(marker.onClick).toHaveBeenCalledOnce()
  // Its layer is not among `layers`, so this marker stays hidden.
  expect(screen.queryByTitle('nowhere')).toBeNull()

  await user.click(screen.getByRole('button', { name: 'Thông tin chuyến' }))
  await waitFor(() => expect(screen.queryByTitle('<b>K01</b>')).toBeNull())
  expect(screen.getByText('51C-678.91')).toBeTruthy()
  // Pushed through the reactive props: a push onto the plain array would go unnoticed. This marker
  // names no layer, so the layer switched off above does not hide it.
  props.markers!.push({ position: [10.5, 106.7], text: 'late' })
  expect(await screen.findByTitle('late')).toBeTruthy()
})
