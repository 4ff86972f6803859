/*
 * Runs the inspection buttons of the board in the whole app against a test server. `openStand`
 * signs in as a driver at an inspection stand and lets a test alter the trip or the server's
 * answers before the app opens. The tests then tap buttons by name and compare what was posted.
 * The camera and the drawing on photos are replaced, so no device is needed.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { DITOMaster } from '@/records/distribution'
import { postedActions, runningTrip } from '../../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../../tests/open-app'

const notPicture = () => new Blob(['not a picture'])
vi.mock('@/device/camera', () => ({ takePhoto: vi.fn(async () => notPicture()), pickPhotos: vi.fn() }))
// Drawing on the photo fails for the whole file, which stands for a phone that can't decode its
// own picture. The upload must go ahead regardless.
vi.mock('@/services/photo/draw-beside', () => ({
  drawBeside: vi.fn(async () => Promise.reject(new Error('unreadable'))),
}))

/** The board of a driver who stands where his load is inspected. */
async function openStand(change?: (trip: DITOMaster, server: TestTenant) => unknown) {
  const { user, tenant } = await openApp('distribution_status', {
    as: 'inspected',
    prepare: (site, server) => change?.(runningTrip(site, 'inspected').record, server),
  })
  // Several buttons can share a name, as with 'Chụp hình' on the board and in the choice above it.
  // The last one in the document is taken, which is the one opened latest.
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  return { tenant, tap, button: (name: string) => screen.findByRole<HTMLButtonElement>('button', { name }) }
}

test('a result is put down once', async () => {
  const { tenant, tap, button } = await openStand()
  await tap('Đạt')
  await screen.findByText('Đã cập nhật kết quả kiểm hóa là Đạt')
  // The board must show the new result before the next tap. Otherwise that tap could meet the old
  // button and would prove nothing about repeated results.
  await waitFor(async () => expect((await button('Đạt')).getAttribute('aria-pressed')).toBe('true'))
  await tap('Đạt')
  await tap('Không đạt')
  await screen.findByText('Đã cập nhật kết quả kiểm hóa là Không đạt')
  // Three taps lead to two posts: 2 for 'Đạt', then 1 for 'Không đạt'. The second tap on 'Đạt'
  // sends nothing, as that result already stands.
  expect(postedActions(tenant)).toEqual(
    [2, 1].map(HubStatusID => ({
      ActionType: 'updateInspection',
      DITOMasterID: expect.any(Number),
      OPSLocationID: expect.any(Number),
      OPSLocationDate: expect.any(String),
      HubStatusID,
      IsCompleteLocation: true,
      Version: '20260831',
      VersionString: '20260831',
    })),
  )
})

test('while the driver is at another stop there is no result', async () => {
  // The last stop of the trip gets a status that counts as being there. This blocks both results,
  // but photos can still be taken.
  const { button } = await openStand(trip => (trip.ListLocation.at(-1)!.DITOLocationStatusID = 224))
  expect(
    [await button('Đạt'), await button('Không đạt'), await button('Chụp hình')].map(({ disabled }) => disabled),
  ).toEqual([true, true, false])
})

test('the first photo is taken at once, and goes up even if this phone can’t read it', async () => {
  // The empty list makes the first tap go straight to taking a photo, without the choice that the
  // next test meets.
  const { tenant, tap } = await openStand((_, server) => server.answer('Distribution_PODPickupFileList', () => []))
  await tap('Chụp hình')
  await tap('Chụp hình chứng từ')
  await waitFor(() => expect(tenant.calls('Distribution_ActionPODPickupFile')).toHaveLength(1))
  // Adding sends `OPSLocationID` along; the deletion in the next test goes without it and names
  // the photo's `ID`.
  expect(tenant.calls('Distribution_ActionPODPickupFile')).toEqual([
    {
      ActionType: 'add',
      MasterID: expect.any(Number),
      LocationID: 506,
      OPSLocationID: expect.any(Number),
      item: expect.objectContaining({ FilePath: expect.any(String) }),
      Version: '20260831',
      VersionString: '20260831',
    },
  ])
})

test('photos that are there can be seen and taken away', async () => {
  const { tenant, tap } = await openStand()
  await tap('Chụp hình')
  await screen.findByText('Chụp hình kiểm hóa')
  await tap('Xem hình')
  const photos = within((await screen.findByText('Danh sách hình chứng từ')).closest<HTMLElement>('[role=dialog]')!)
  // The same name is tapped twice: first in the choice, which opens the list, then in the list
  // itself, which leads to the question about removal.
  await tap('Xem hình')
  await screen.findByText('Bạn có chắc muốn xóa chứng từ này khỏi danh sách?')
  await tap('Xác nhận')
  // The search stays within the list's dialog, so buttons of that name elsewhere can't disturb it.
  await waitFor(() => expect(photos.queryByRole('button', { name: 'Xem hình' })).toBeNull())
  expect(tenant.calls('Distribution_ActionPODPickupFile')).toEqual([
    {
      ActionType: 'delete',
      MasterID: expect.any(Number),
      LocationID: 506,
      ID: expect.any(Number),
      item: '',
      Version: '20260831',
      VersionString: '20260831',
    },
  ])
})
