/*
 * Plays a driver who photographs, views and deletes papers and container photos at a stop, with
 * camera and library mocked and the server simulated. `open` brings up an arrived stop, `carrying`
 * gives the trip containers and order lines, and the trip's flags decide which questions come up.
 * The tests then compare the requests that reached the server, since these show which containers,
 * orders or stop a photo was attached to.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos, takePhoto } from '@/device/camera'
import { stopStatus, type COTOContainer, type COTOGroupProduct, type COTOMaster } from '@/records/container'
import { getParams, top } from '@/services/navigation'
import { unpacked } from '../../trip/papers/packed'
import { openContainerStop, type Change } from '../../../../../tests/container'

const picture = (name: string) => new File([name], `${name}.jpg`)
// Call counts and answers must not leak from one test to the next, as several tests count the
// photos taken.
beforeEach(() => {
  vi.mocked(takePhoto)
    .mockReset()
    .mockImplementation(async () => picture('shot'))
  // Gives two files for `many` whatever limit was asked for, which lets the depot test go past its
  // room.
  vi.mocked(pickPhotos)
    .mockReset()
    .mockImplementation(async ({ many }) => (many ? ['a', 'b'] : ['one']).map(picture))
})

/** The empty depot, whose containers are photographed too, and the delivery. */
const [depot, delivery] = [3, 5]

/**
 * The second container has no number, so it is offered as "Cont 2".
 */
const containers: COTOContainer[] = [
  { ID: 1, ContainerNo: 'TCLU1' },
  { ID: 2, ContainerNo: '' },
]
/**
 * Pairs of container and order. Order 12 lies in both containers: grouped by order there are two
 * rows, 11 and 12, but by container and order there are three.
 */
const orders = [
  [1, 11],
  [1, 12],
  [2, 12],
]

/**
 * The stop counts as arrived unless `stop` says otherwise, as it is spread last.
 */
async function open(place: number, { trip, stop }: Change = {}) {
  const opened = await openContainerStop(place, { trip, stop: { COTOLocationStatusID: stopStatus.arrived, ...stop } })
  const { user } = opened
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  const choose = async (...names: string[]) => {
    for (const name of names) await user.click(await screen.findByRole('option', { name }))
  }
  // Waits for the stop's page, so that a test can look for missing buttons without being too
  // early.
  await screen.findByRole('button', { name: 'Chụp ảnh' })
  return { ...opened, tap, choose }
}

/** Two containers, of which each has papers for an order of its own. */
function carrying(more: Partial<COTOMaster>): Partial<COTOMaster> {
  const lines = orders.map(([OPSContainerID, OrderID], i) => ({
    ID: i + 1,
    OPSContainerID,
    OrderID,
    OrderCode: `SO${OrderID}`,
    LocationFromID: 0,
    LocationToID: 603,
  }))
  return { ListContainer: containers, ListGroupProduct: lines as COTOGroupProduct[], ...more }
}
const byOrder = { IsMobileContPODByOrder: true }
/**
 * Builds on `byOrder` because the container flag alone makes nobody ask for orders.
 */
const byContainer = { ...byOrder, IsMobileContPODByOrderWithContainerAndOrder: true }

const stored = expect.objectContaining({ FilePath: expect.any(String) })
const VersionString = expect.any(String)
/**
 * What requests about a stop have in common. The stop's ID follows from its place: the delivery,
 * 5, is 910005.
 */
const where = (place: number) => ({ MasterID: 9100, OPSLocationID: 910000 + place, VersionString })

test('the papers of one order in one container: whoever has none is kept from leaving, takes one, sees it, and deletes it', async () => {
  const { tenant, tap, choose } = await open(delivery, {
    trip: carrying({ ...byContainer, IsMobilePODLocationLeave: true }),
  })
  await tap('RA')
  // This tick is for the first container, which is chosen at the start. After the change to "Cont
  // 2" it must not be posted, as only marks on rows of the chosen container count.
  await choose('SO11')
  await tap(/Chọn container/)
  await choose('Cont 2', 'SO12')
  await tap('Áp dụng')
  await screen.findByText('Vui lòng chụp hình chứng từ trước khi rời điểm.')
  await tap('Chụp hình chứng từ')
  await screen.findByText('Thao tác thành công !!!')
  // Only container 2 with order 12 is posted; the earlier tick on SO11 is gone.
  expect(tenant.calls('Container_ActionPOD')).toEqual([
    { files: [stored], request: { ActionType: 1, ...where(delivery), ListOPSContainerID: [2], ListOrderID: [12] } },
  ])
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
  await tap('Hủy', 'Xem ảnh')
  // The first container is chosen again at the start, so this is order 12 in container 1, which
  // has no photo. The one taken belongs to the same order in container 2.
  await choose('SO12')
  await screen.findByText('Không có dữ liệu')
  await tap('Đóng', 'Xem ảnh', /Chọn container/)
  await choose('Cont 2', 'SO12')
  await tap('Xem hình', 'Xóa', 'Đồng ý')
  await screen.findByText('Xóa hình ảnh thành công!')
  expect(tenant.calls('Container_ActionPOD')[1]).toEqual({
    request: { ActionType: 2, MasterID: 9100, VersionString, ListFileID: [expect.any(Number)] },
  })
})

test.each<[string, Partial<COTOMaster>, string[], string[], object]>([
  ['without orders', {}, [], [], { ListOPSContainerID: [1, 2] }],
  ['by order', byOrder, ['SO12'], ['Áp dụng'], { ListOPSContainerID: [1, 2], ListOrderID: [12] }],
  ['by order, with none ticked', byOrder, [], ['Áp dụng'], { ListOPSContainerID: [1, 2] }],
  [
    'by container alone, which nobody asks for',
    { ...byContainer, IsMobileContPODByOrder: false },
    [],
    [],
    { ListOPSContainerID: [1, 2] },
  ],
])('papers %s', async (_, trip, ticks, buttons, request) => {
  // With no ticks `choose` does nothing. Applying an empty choice still goes on to the photo, and
  // the request then names no orders.
  const { tenant, tap, choose } = await open(delivery, { trip: carrying(trip) })
  await tap('Chụp ảnh')
  await choose(...ticks)
  await tap(...buttons, 'Chọn hình ảnh chứng từ')
  await waitFor(() =>
    expect(tenant.calls('Container_ActionPOD')).toEqual([
      { files: [stored], request: { ActionType: 1, ...where(delivery), ...request } },
    ]),
  )
})

test('the only order is chosen by itself, and papers by type have a screen of their own', async () => {
  const trip = { ...carrying({ ...byOrder, IsMobileContPODByOrderWithTypeOfPOD: true }) }
  // Leaves the line of order 11 in container 1. With fewer than two orders no list is shown, and
  // the order is taken as chosen.
  trip.ListGroupProduct = trip.ListGroupProduct!.slice(0, 1)
  const { tap } = await open(delivery, { trip, stop: { HasDeliveryPODConfig: true } })
  await tap('Chụp ảnh')
  await waitFor(() => expect(top.value?.state).toBe('cont_pod_image_with_type'))
  const { orders, opsContainers, currentLocationID } = getParams()
  // Orders are cut down to ID and code for the other screen.
  expect([unpacked(orders), unpacked(opsContainers), currentLocationID]).toEqual([
    [{ OrderID: 11, OrderCode: 'SO11' }],
    [{ ID: 1, ContainerNo: 'TCLU1' }],
    '910005',
  ])
})

/**
 * Room for two photos, which the counts below build on.
 */
const photographed = { IsMobileContAllowLocationEmptyPODFile: true, MobileContAllowLocationEmptyPODFile_NumOfFiles: 2 }
const full = /^Bạn đã thêm đủ số lượng hình ảnh container cho phép/

test('a depot wants its containers on photos, and no more than it has room for', async () => {
  const { tenant, tap } = await open(depot, { trip: photographed })
  // Leaving is held up until a container has been photographed; this takes the first of the two
  // photos.
  await tap('RA', 'OK')
  await waitFor(() =>
    expect(tenant.calls('Container_ActionCOLocationFile')).toEqual([
      { ActionType: 'add', ...where(depot), LocationID: 601, item: stored },
    ]),
  )
  await tap('Tải ảnh', 'Chọn nhiều hình ảnh container', 'Xác nhận')
  await screen.findByText('Upload hình ảnh thành công')
  // One of two places is taken, so the library is asked for at most 1.
  expect(pickPhotos).toHaveBeenCalledWith(expect.objectContaining({ many: true, limit: 1 }))
  // Photos chosen together are posted in one request.
  expect(tenant.calls('Container_ActionCOLocationFiles')).toEqual([
    { ActionType: 'add', ...where(depot), LocationID: 601, files: [stored, stored] },
  ])
  // Three by now: the library of the test knows no limit.
  await tap('Tải ảnh', 'Chọn nhiều hình ảnh container')
  await screen.findByText(full)
  await tap('OK', 'Chụp ảnh', 'Chụp hình container')
  await screen.findByText(full)
  // The camera was used only for the departure: a full depot refuses before a photo is taken.
  expect(takePhoto).toHaveBeenCalledTimes(1)
  await tap('OK', 'Xem ảnh', 'Xem hình ảnh container')
  const list = await screen.findByRole('dialog', { name: 'Danh sách hình container' })
  expect(within(list).getAllByRole('button', { name: 'Xem hình' })).toHaveLength(3)
})

test('at an inspection stand even papers are kept with the stop', async () => {
  const { tenant, tap } = await open(delivery, {
    stop: { IsInspectionStand: true },
    trip: { IsMobileImageConstraintCamera: true },
  })
  // The trip allows the camera only, so there is no button for the library.
  expect(screen.queryByRole('button', { name: 'Tải ảnh' })).toBeNull()
  // With a single source left, its caption is the plain "Chụp hình".
  await tap('Chụp ảnh', 'Chụp hình')
  await waitFor(() => expect(tenant.calls('Container_ActionCOLocationFile')).toHaveLength(1))
  await tap('Xem ảnh')
  // The photos are stored with the stop, yet the title still speaks of papers.
  await screen.findByRole('dialog', { name: 'Danh sách hình chứng từ' })
  expect(tenant.calls('Container_COLocationFileList')).toEqual([
    { masterID: 9100, locationID: 603, opsLocationID: 910005, OPSLocationID: 910005 },
  ])
})

test('an inspection stand whose photos are not counted takes them, though its trip names 0 for its containers', async () => {
  // A limit of 0 would leave no room if it were applied to this stand.
  const { tenant, tap } = await open(delivery, {
    stop: { IsInspectionStand: true },
    trip: { IsMobileImageConstraintCamera: true, MobileContAllowLocationEmptyPODFile_NumOfFiles: 0 },
  })
  await tap('Chụp ảnh', 'Chụp hình')
  await waitFor(() => expect(tenant.calls('Container_ActionCOLocationFile')).toHaveLength(1))
})

test.each(['Chụp ảnh', 'Tải ảnh'])('a locked trip takes nothing by "%s"', async button => {
  const { tap } = await open(delivery, { trip: { IsMobileConstraintPODImageLockedMaster: true } })
  await tap(button)
  await screen.findByText(/^Chuyến đã khóa/)
  // The lock is checked before camera or library opens, so the driver takes no photo in vain.
  expect([takePhoto, pickPhotos].map(pick => vi.mocked(pick).mock.calls)).toEqual([[], []])
})

test('a photo whose answer was lost is attached once', async () => {
  const { tenant, tap } = await open(delivery)
  // The server keeps the photo but its answer never arrives, so the driver sees an error and
  // confirms a repeat.
  tenant.answer('Container_ActionPOD', { fault: 'lost', times: 1 })
  await tap('Chụp ảnh', 'Chụp hình chứng từ', 'OK', 'Xác nhận')
  await screen.findByText('Thao tác thành công !!!')
  // The repeat ends in success without a second post, which would have attached the photo twice.
  expect(tenant.calls('Container_ActionPOD')).toHaveLength(1)
})
