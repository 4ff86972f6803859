/*
 * Drives the stop's page through its buttons and checks what reaches the server: uploads,
 * deletions and the lists that are read. `openStop` prepares the sample trip, opens one of its
 * stops and hands back the IDs that the posts must carry; camera and library are mocks that give
 * ready-made files. The last test builds a session by hand instead, so that it can change the
 * chosen orders between two posts of the same photo.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos, takePhoto } from '@/device/camera'
import { stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { settings } from '../../../../../../server/operations/general/general'
import { tripID } from '../../../../../../server/data/trips'
import { runningTrip } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'
import { general } from '../profile'
import type { AtStop } from '../../../trip/stop/stop-session'
import { onNavigateMakeImage } from './stop-photo-tasks'

const picture = (name: string) => new File([name], `${name}.jpg`)
// The reset also drops recorded calls, so tests that count photos or expect none are not misled by
// an earlier test.
beforeEach(() => {
  vi.mocked(takePhoto).mockReset().mockResolvedValue(picture('shot'))
  // Asked for many, the library gives two files, otherwise one. Hence the two `stored` entries
  // after "Tải ảnh" and the single `item` after one picked photo.
  vi.mocked(pickPhotos)
    .mockReset()
    .mockImplementation(async ({ many }) => (many ? ['a', 'b'].map(picture) : [picture('one')]))
})

/** The stops of the sample trip: the pick-up is behind the driver, and he has arrived at the first delivery. */
const places = { pickUp: 1, delivery: 2, byType: 3 }

/**
 * What a test alters in the sample data before the page opens. Without `at` it is the first
 * delivery.
 */
interface Change {
  at?: keyof typeof places
  trip?: Partial<DITOMaster>
  stop?: Partial<DITOLocation>
  settings?: SysSetting
}

async function openStop({ at = 'delivery', trip, stop, settings: more }: Change = {}) {
  const MasterID = tripID('CHUNG-TU-1')
  // A stop's ID is built from its trip's: for trip 7, the delivery in place 2 would be 702.
  const ID = MasterID * 100 + places[at]
  let place = 0
  const { tenant, user } = await openApp('distribution_showStatusLocation', {
    as: 'papers',
    params: { ID },
    prepare(tenant) {
      const { record } = runningTrip(tenant, 'papers')
      apiService.setIDDITOMaster(MasterID)
      const here = record.ListLocation.find(other => other.ID === ID)!
      place = here.LocationID
      // `stop` is applied last, so a test can put the stop back to planned although it starts as
      // arrived.
      Object.assign(here, { DITOLocationStatusID: stopStatus.arrived }, stop)
      Object.assign(record, trip)
      Object.assign(tenant.data(settings), more)
    },
  })
  // Taps the buttons one after another and waits for each to appear, so one call can go through a
  // sheet that an earlier tap opens.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  // The page has to be drawn before a test looks for anything without waiting.
  await screen.findByRole('button', { name: 'Chụp ảnh' })
  const where = { MasterID, LocationID: place, OPSLocationID: ID }
  // The two orders of the delivery follow from the trip's ID as well: for trip 7 they would be 70
  // and 500070.
  return { tenant, user, tap, where, orders: [MasterID * 10, MasterID * 10 + 500_000] }
}

/**
 * The build's versions vary, so any text will do. They still have to be there, because `toEqual`
 * compares whole posts.
 */
const versions = { Version: expect.any(String), VersionString: expect.any(String) }
const stored = expect.objectContaining({ FilePath: expect.any(String) })

test('whoever has no photo is kept from leaving, takes one for two orders, and goes', async () => {
  const { tenant, user, tap, where, orders } = await openStop()
  await tap('RA')
  await screen.findByText('Vui lòng chụp hình chứng từ trước khi rời điểm giao.')
  // The list was opened with `atLeastOne`, so it cannot be applied before an order is ticked.
  expect(screen.getByRole('button', { name: 'Áp dụng' })).toHaveProperty('disabled', true)
  // Both orders are ticked, and the single post below must name both.
  for (const row of screen.getAllByRole('option')) await user.click(row)
  await tap('Áp dụng', 'Chụp hình chứng từ')
  await waitFor(() =>
    expect(tenant.calls('Distribution_ActionPODFile')).toEqual([
      { ActionType: 'add', ...where, ListOrderID: orders, item: stored, ...versions },
    ]),
  )
  // The accepted photo marked the stop as photographed in the session without loading the trip
  // again, and leaving now gets as far as the question.
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
})

test('"Không chọn" takes no photo, and the orders of the last choice go along with the next one', async () => {
  const { tenant, user, tap, orders } = await openStop()
  await tap('Tải ảnh')
  // Index 1 is the second order, which is why `orders[1]` alone is expected in the post.
  await user.click((await screen.findAllByRole('option'))[1])
  await tap('Áp dụng', 'Xác nhận')
  await screen.findByText('Upload hình ảnh thành công')
  await tap('Chụp ảnh', 'Không chọn')
  expect(takePhoto).not.toHaveBeenCalled()
  // Still one post, the one from the library: clearing the choice sent nothing more.
  expect(tenant.calls('Distribution_ActionPODFiles')).toMatchObject([
    { ListOrderID: [orders[1]], files: [stored, stored] },
  ])
})

test.each([
  ['Chụp ảnh', 'Distribution_ActionPODPickupFile', { item: stored }],
  ['Tải ảnh', 'Distribution_ActionPODPickupFiles', { files: [stored, stored] }],
] as const)('at a pick-up "%s" posts %s', async (button, operation, files) => {
  // At a pick-up no order list comes up, so the source sheet follows the first tap directly and
  // `ListOrderID` stays empty. One photo travels as `item`, several as `files`.
  const { tenant, tap, where } = await openStop({ at: 'pickUp' })
  await tap(button, button === 'Chụp ảnh' ? 'Chọn hình ảnh chứng từ' : 'Xác nhận')
  await waitFor(() =>
    expect(tenant.calls(operation)).toEqual([{ ActionType: 'add', ...where, ListOrderID: [], ...files, ...versions }]),
  )
})

// The position is checked in the photo flow, after the orders are chosen. Its row therefore turns
// `IsMobilePODByOrder` off, or the order list would come up first. The library has no such row
// because `onSelectMultiImageClick` takes that check away.
test.each<[string, string, Change, string | RegExp]>([
  ['Chụp ảnh', 'a locked trip', { trip: { IsMobileConstraintPODImageLockedMaster: true } }, /^Chuyến đã khóa/],
  ['Tải ảnh', 'a locked trip', { trip: { IsMobileConstraintPODImageLockedMaster: true } }, /^Chuyến đã khóa/],
  [
    'Chụp ảnh',
    'a stop not yet reached',
    { stop: { DITOLocationStatusID: stopStatus.planned } },
    'Vui lòng thao tác vào điểm trước khi chụp ảnh chứng từ.',
  ],
  [
    'Tải ảnh',
    'a stop not yet reached',
    { stop: { DITOLocationStatusID: stopStatus.planned } },
    'Vui lòng thao tác vào điểm trước khi chọn ảnh chứng từ.',
  ],
  [
    'Chụp ảnh',
    'an unknown position',
    { trip: { IsMobilePODByOrder: false }, settings: { IsMobileActionConstraintGPSRunning: true } },
    /^Vui lòng bật GPS/,
  ],
])('"%s" refuses %s', async (button, _, change, reason) => {
  const { tap } = await openStop(change)
  await tap(button)
  await screen.findByText(reason)
  // A refusal has to come before either source is opened, not just before the upload.
  expect([vi.mocked(takePhoto).mock.calls, vi.mocked(pickPhotos).mock.calls]).toEqual([[], []])
})

test('the photos of one order are looked at, and the last one stays', async () => {
  const { tenant, user, tap, where, orders } = await openStop({ stop: { IsPODUploaded: true } })
  await tap('Xem ảnh')
  await user.click((await screen.findAllByRole('option'))[0])
  // A function, because the list is drawn anew after a deletion and has to be queried again.
  const shown = () => screen.getAllByRole('button', { name: 'Xem hình' })
  await waitFor(() => expect(shown()).toHaveLength(2))
  // Looking at one order uses the list by order, not the list of the whole stop.
  expect(tenant.calls('Distribution_PODFileByOrderList')).toEqual([{ ...where, OrderID: orders[0] }])
  await user.click(shown()[0])
  await tap('Xóa')
  await screen.findByText('Bạn có chắc muốn xóa chứng từ này khỏi danh sách?')
  await tap('Xác nhận')
  await waitFor(() => expect(shown()).toHaveLength(1))
  expect(tenant.calls('Distribution_ActionPODFile')).toEqual([
    { ActionType: 'delete', ...where, ID: expect.any(Number), item: '', ...versions },
  ])
  // Two photos allowed one to go. Now one is left and the stop is arrived, between planned and
  // loaded, so `mayRemovePaper` refuses and the photo stays.
  await user.click(shown()[0])
  await tap('Xóa')
  await screen.findByText('Vui lòng cần có ít nhất 1 hình ảnh chứng từ.')
})

test('photos of the QR code’s place mark their button, and cannot be deleted', async () => {
  const { tenant, user, tap, where } = await openStop()
  const button = () => screen.getByRole('button', { name: 'Ảnh QR' })
  expect(button().className).not.toContain('active')
  await tap('Chụp QR', 'Chụp hình ảnh vị trí dán QR')
  await screen.findByText('Upload hình ảnh thành công')
  // `accepted` sets `hasQrCodeImages` on the session, so the button changes without the list being
  // read again.
  expect(button().className).toContain('active')
  expect(tenant.calls('Distribution_ActionQRcodeFiles')).toEqual([
    { ActionType: 'add', LocationID: where.LocationID, files: [stored], ...versions },
  ])
  await tap('Ảnh QR')
  await user.click(await screen.findByRole('button', { name: 'Xem hình' }))
  await screen.findByText('Hình ảnh vị trí dán QR code')
  // `qrPhotos` gives no `mayRemove`, and the opened photo then has no delete button.
  expect(screen.queryByRole('button', { name: 'Xóa' })).toBeNull()
})

test.each(['Chụp ảnh', 'Xem ảnh'])('"%s" leads to the papers by type where the stop names them', async button => {
  const { user, tap } = await openStop({ at: 'byType' })
  await tap(button)
  await user.click((await screen.findAllByRole('option'))[0])
  // Photographing allows several orders and needs to be confirmed; looking goes on as soon as one
  // row is tapped.
  if (button === 'Chụp ảnh') await tap('Áp dụng')
  await screen.findByText(button === 'Chụp ảnh' ? 'Upload chứng từ' : 'Xem chứng từ', { selector: 'header h1' })
  await screen.findByText('Phiếu giao hàng có chữ ký')
})

test('a list that does not load says so and opens nothing; the signatures of the place have a list of their own', async () => {
  const { tenant, tap } = await openStop()
  tenant.answer('Distribution_QRcodeFileList', { fault: 500 })
  await tap('Ảnh QR')
  await screen.findByText(/Máy chủ gặp lỗi/)
  await tap('OK')
  // With the error message closed, no photo popup may be left behind it.
  expect(screen.queryByRole('dialog')).toBeNull()
  await tap('HÌNH ẢNH ĐIỂM')
  await screen.findByText('Hình ảnh chữ ký')
  expect(screen.getAllByRole('button', { name: 'Xem hình' })).toHaveLength(1)
})

test('a photo keeps the orders that it was taken for, and none of an earlier one', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'papers' })
  const trip = {
    ...runningTrip(
      tenant.tenants.find(({ id }) => id === 'taydo')!,
      'papers',
    ).record,
    IsMobilePODByOrder: false,
  }
  // `places` counts from 1 and the list of stops from 0, hence the minus one.
  const at = general.at(trip, trip.ListLocation[places.delivery - 1].ID)
  const session = {
    ...general.unknown(),
    trip,
    ...at,
    stop: { ...at.stop, DITOLocationStatusID: stopStatus.arrived },
    photoOrders: [5],
    tenant: {},
    settings: {},
    profile: general,
  }
  // The first post alone fails; the confirmed retry below sends the same photo again.
  tenant.answer('Distribution_ActionPODFile', { fault: 500, times: 1 })
  // Not awaited, since it goes on through the taps below. Opened by hand, it shows no hint about a
  // missing photo.
  void onNavigateMakeImage(session as unknown as AtStop, true)
  await user.click(await screen.findByRole('button', { name: 'Chụp hình chứng từ' }))
  await screen.findByText(/^Có lỗi|Máy chủ/)
  // The driver has opened an order since.
  session.photoOrders = [6]
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await user.click(await screen.findByRole('button', { name: 'Xác nhận' }))
  // Photographing replaced [5] with [] at the start, because this trip does not go by order. The
  // later [6] shows up in neither post: a retry carries the orders fixed for the photo, not those
  // the session holds by then.
  await waitFor(() =>
    expect(tenant.calls('Distribution_ActionPODFile')).toMatchObject([{ ListOrderID: [] }, { ListOrderID: [] }]),
  )
})
