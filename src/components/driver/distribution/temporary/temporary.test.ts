/*
 * Tests the card of a temporary stop on the trip status screen, and the text for how long the
 * vehicle stood. The app runs against a simulated tenant, while camera and drawing are replaced.
 * The tests edit the note and the reason, add and delete a photo, and check both what the card
 * shows and what is posted. The last one opens the same tab without a running trip.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { runningTrip } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import { holdsUnsent } from '@/services/unsent'
import { getTime } from './get-time'

// Taking a photo yields a tiny blob at once. Picking from the library yields nothing, so the photo
// test has to go by the camera.
vi.mock('@/device/camera', () => ({
  takePhoto: vi.fn(async () => new Blob([new Uint8Array([0xff, 0xd8, 1])])),
  pickPhotos: vi.fn(async () => []),
}))
// Hands the photo back as it came, so that nothing has to be drawn in the test.
vi.mock('@/services/photo/draw-beside', () => ({ drawBeside: vi.fn(async ({ photo }: { photo: Blob }) => photo) }))

// Hours may take more than two digits, since padding never cuts: 6000 / 60 gives 100. Fractions
// are cut off, not rounded: 59.6 stays at 59 and cannot turn into a minute 60.
test.each([
  [75, '01 giờ 15 phút'],
  [6000, '100 giờ 00 phút'],
  [0, '00 giờ 00 phút'],
  [59.6, '00 giờ 59 phút'],
])('%s minutes are %s', (minutes, text) => {
  expect(getTime(minutes)).toBe(text)
})

/**
 * Opens the tab of temporary stops; prepare can change the tenant or its answers for the test. The
 * card is a function because it can be found only once its text has loaded.
 */
async function openTab(prepare?: Parameters<typeof openApp>[1]['prepare']) {
  const app = await openApp('distribution_status', { as: 'driver', params: { TabIndex: 3 }, prepare })
  return { ...app, card: async () => within((await screen.findByText('Ăn trưa')).closest<HTMLElement>('.card')!) }
}

test('a driver says why he stood there; nothing that he typed goes with a refusal', async () => {
  const { user, tenant, card } = await openTab()
  const stop = await card()
  await user.click(stop.getByRole('button', { name: 'Sửa ghi chú' }))
  const note = stop.getByLabelText<HTMLTextAreaElement>('Ghi chú')
  await user.clear(note)
  await user.type(note, 'Vá lốp')
  // A note that is typed but not saved counts as unsent work.
  expect(holdsUnsent()).toBe(true)
  tenant.answer('Distribution_LocationTemp_Action', { fault: 'refused', times: 1 })
  await user.click(stop.getByRole('button', { name: 'CẬP NHẬT THÔNG TIN' }))
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  // Checks the very element that was typed into, so the refusal must neither clear the field nor
  // replace it.
  expect(note.value).toBe('Vá lốp')
  await user.click(stop.getByRole('button', { name: 'Sửa lý do' }))
  await user.click(stop.getByRole('button', { name: /Nghỉ giữa ca/ }))
  // The options are looked for on the whole screen, as they do not open inside the card.
  await user.click(await screen.findByRole('option', { name: 'Sửa xe' }))
  await user.click(stop.getByRole('button', { name: 'CẬP NHẬT THÔNG TIN' }))
  await waitFor(() => expect(stop.queryByRole('button', { name: 'CẬP NHẬT THÔNG TIN' })).toBeNull())
  expect([stop.getByText('Vá lốp'), stop.getByText('Sửa xe')]).toHaveLength(2)
  // The last call is the one that matters: the one before it was refused and did not yet carry the
  // new reason.
  expect(tenant.calls('Distribution_LocationTemp_Action').at(-1)).toMatchObject({
    action: { ActionType: 'saveInfo', item: { Note: 'Vá lốp', ReasonID: 602, ReasonName: 'Sửa xe' } },
  })
})

test('a reason that the catalogue has lost keeps its name', async () => {
  // With an empty catalogue, the ID and the name can come only from the stop itself.
  const { user, tenant, card } = await openTab((_, server) =>
    server.answer('App_GroupLocationTempReason_List', () => []),
  )
  const stop = await card()
  await user.click(stop.getByRole('button', { name: 'Sửa lý do' }))
  await user.click(stop.getByRole('button', { name: 'CẬP NHẬT THÔNG TIN' }))
  await stop.findByText('Nghỉ giữa ca')
  expect(tenant.calls('Distribution_LocationTemp_Action')).toMatchObject([
    { action: { item: { ReasonID: 600, ReasonName: 'Nghỉ giữa ca' } } },
  ])
})

test('photos of a temporary stop are added and taken away', async () => {
  const { user, tenant, card } = await openTab()
  const stop = await card()
  await user.click(stop.getByRole('button', { name: 'Chụp hình' }))
  await user.click(await screen.findByRole('button', { name: 'Chụp hình chứng từ' }))
  await screen.findByText('Thao tác thành công !!!')
  await user.click(stop.getByRole('button', { name: 'Xem hình' }))
  // The card has a button of the same name, so the search is confined to the dialog.
  await user.click(within(await screen.findByRole('dialog')).getByRole('button', { name: 'Xem hình' }))
  await user.click(await screen.findByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('Không có dữ liệu')
  const [added, removed] = tenant.calls('Distribution_LocationTempPODFile_Action') as { action: object }[]
  expect(added.action).toEqual({
    ActionType: 'add',
    MasterID: 101001,
    LocationTempID: expect.any(Number),
    item: expect.objectContaining({ FilePath: expect.any(String) }),
  })
  // A photo is deleted by its own ID alone; trip and stop are not sent along.
  expect(removed).toEqual({ action: { ActionType: 'delete', ID: expect.any(Number) } })
})

test('without a running trip the accepted ones show', async () => {
  // The void keeps the assignment's value from being returned to the caller.
  await openTab(tenant => void (runningTrip(tenant).state = 'accepted'))
  await screen.findByText('Không tìm thấy chuyến đang chạy')
  await screen.findByText('Đã nhận lệnh')
})
