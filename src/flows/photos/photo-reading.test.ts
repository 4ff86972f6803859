/*
 * Drives the photo block and the number dialog as a driver would, against `tenant`, which answers
 * the server calls and records them, and a fake camera. `open` prepares the app and returns
 * helpers that share one list of figures, filled through `onRead`, so a test can compare what the
 * driver sees with the requests that were sent. The failure tests override an answer, let one step
 * fail, then clear the override and tap again. The last test opens the app itself, because there
 * the block is shown by `askNumber`.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { Refusal } from '../../../server/tenant'
import { openApp } from '../../../tests/open-app'
import { takePhoto } from '@/device/camera'
import { askNumber } from '../ask'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { readings, type Figure, type Reading, type ReadingOwner } from './photo-reading'
import PhotoReading from './PhotoReading.vue'

// Vitest hoists this call above the imports, so the modules under test get the fake camera as
// well.
vi.mock('@/device/camera', () => ({
  takePhoto: vi.fn(async () => new Blob(['x'.repeat(30_000)])),
  pickPhotos: vi.fn(),
}))
Object.assign(URL, { createObjectURL: () => 'blob:photo', revokeObjectURL: () => {} })

/**
 * Both numbers are truthy, so the record counts as existing and the block asks for a registered
 * photo as soon as it opens.
 */
const trip: ReadingOwner = { TripTypeID: 1, MasterID: 7 }

async function open() {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  // The block is shown only while its system setting is exactly `true`, so the settings have to be
  // there before a popup opens.
  await useSysSetting().ready
  const tap = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }))
  const photograph = async (button: string) => {
    // The expression also matches a longer button name. The plain string in the next step has to
    // match the whole name, so it finds the photo source and not the block's own button.
    await tap(new RegExp(button))
    await tap('Chụp hình')
  }
  const figures: Figure[] = []
  /** A popup with the block in it, closed and opened again by a second call. */
  function show(kind: Reading, owner: ReadingOwner) {
    // Closing first makes the second call mount a new block, which loads the stored photo again.
    // `figures` is not emptied in between.
    dialogService.closeAllPopup()
    dialogService.popup({ body: () => h(PhotoReading, { kind, owner, onRead: figure => figures.push(figure) }) })
  }
  // The action numbers in the order of the requests, including those that opening a block sends by
  // itself.
  const actions = () =>
    tenant
      .calls('MobileDriver_OCRAction')
      .map(body => (body as { request: { ActionTypeID: number } }).request.ActionTypeID)
  return { tenant, tap, photograph, figures, show, actions }
}

test('the odometer is read from one photo, which the trip keeps until it is deleted', async () => {
  const { tenant, tap, photograph, figures, show, actions } = await open()
  show(readings.kmEnd, trip)
  await photograph('Chụp hình công tơ mét')
  await waitFor(() => expect(figures).toEqual([129_300]))
  // The first 6 is sent on opening, without a file, and asks for a registered photo. The second 6
  // registers the uploaded file, and 2 reads the figure from it.
  expect(actions()).toEqual([6, 6, 2])
  expect(tenant.calls('MobileDriver_OCRAction').at(-1)).toMatchObject({
    request: { TripTypeID: 1, MasterID: 7, File: { FileName: 'img' } },
  })

  // The photo has an id and its figure has been read, so `take` stops with this message before it
  // asks for a source.
  await tap(/Chụp hình công tơ mét/)
  await screen.findByText('Chỉ được ghi nhận 1 hình ảnh, vui lòng xóa hình cũ trước khi thao tác')
  await tap('OK')

  show(readings.kmEnd, trip)
  // The second figure comes from the stored photo: the new block reports it without a tap.
  await waitFor(() => expect(figures).toEqual([129_300, 129_300]))
  // A refused removal has to leave the photo in place, otherwise there would be no button for the
  // second try below.
  tenant.answer('MobileDriver_OCRAction', () => ({ Error: 'Chuyến đã khóa' }))
  await tap('Xóa ảnh')
  await screen.findByText('Chuyến đã khóa')
  await tap('OK')
  tenant.instead.clear()
  await tap('Xóa ảnh')
  await screen.findByText('Đã xóa hình ảnh.')
  expect(screen.queryByRole('button', { name: 'Xem ảnh' })).toBeNull()
})

test('a photo that did not reach the server is sent again by the next tap', async () => {
  const { tenant, tap, photograph, figures, show } = await open()
  show(readings.fuel, { ReceiptID: 3 })
  // The upload fails after the photo was prepared, so the block keeps it as `unsent`.
  tenant.answer('App_UploadFile', () => {
    throw new Refusal(500, {})
  })
  await photograph('Chụp hình trụ bơm')
  await tap('OK')
  tenant.instead.clear()
  // Forgets the call made for the first tap, so that the last line speaks of the second tap alone.
  vi.mocked(takePhoto).mockClear()
  await tap(/Chụp hình trụ bơm/)
  await waitFor(() => expect(figures).toEqual([180]))
  expect(takePhoto).not.toHaveBeenCalled()
})

test('a photo whose reading was lost is read by the next tap, without another upload', async () => {
  const { tenant, tap, photograph, figures, show, actions } = await open()
  show(readings.kmEnd, trip)
  // Only the reading (2) fails. Registering returns a photo with an id, while the question on
  // opening carries no file and so gets no photo.
  tenant.answer('MobileDriver_OCRAction', ({ body: { request } }) => {
    if (request.ActionTypeID === 2) throw new Refusal(500, {})
    return { Data: request.File && { ID: 5, Url: 'https://files.example/km.jpg' } }
  })
  await photograph('Chụp hình công tơ mét')
  await tap('OK')
  tenant.instead.clear()
  await tap(/Chụp hình công tơ mét/)
  await waitFor(() => expect(figures).toEqual([129_300]))
  // Registered but unread, the photo passes the check for an existing one, and `send` skips
  // storing it. Hence one upload, and only the 2 is repeated: 6 on opening, 6 to register, 2 lost,
  // 2 answered.
  expect([tenant.calls('App_UploadFile').length, actions()]).toEqual([1, [6, 6, 2, 2]])
})

test.each<[string, unknown, Figure[]]>([
  ['0 is a figure', { KMValue: 0 }, [0]],
  ['without a figure the driver is told, and the photo stays', {}, []],
])('%s', async (_, Data, expected) => {
  const { tenant, photograph, figures, show } = await open()
  // Action 1 reads for `kmStart`. The other requests get a photo only if they carry a file, so
  // nothing is stored when the block opens.
  tenant.answer('MobileDriver_OCRAction', ({ body: { request } }) => ({
    Data: request.ActionTypeID === 1 ? Data : request.File && { ID: 5, Url: 'https://files.example/km.jpg' },
  }))
  show(readings.kmStart, trip)
  await photograph('Chụp hình công tơ mét')
  if (expected.length) await waitFor(() => expect(figures).toEqual(expected))
  else await screen.findByText('Không nhận dạng được số KM từ hình ảnh.')
  // The photo is shown in both cases. Its address carries a time and a random number, so that the
  // web view doesn't show an older photo kept under the same address.
  expect(document.querySelector<HTMLImageElement>('.photo img')!.src).toMatch(
    /^https:\/\/files.example\/km.jpg\?t=\d+&v=0\.\d+$/,
  )
})

test.each([
  ['', '129300'],
  ['7', '7'],
])('a stored figure that comes late finds "%s" typed, and leaves %s', async (typed, left) => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  await useSysSetting().ready
  // The promise assigns its own resolver here, so the test decides when the server answers.
  let arrive = () => {}
  const arrived = new Promise<void>(resolve => (arrive = resolve))
  const stored = { Data: { KMValue: 129_300, ID: 5, Url: 'https://files.example/km.jpg' } }
  tenant.answer('MobileDriver_OCRAction', () => arrived.then(() => stored))
  void askNumber({ title: 'Số KM', grouped: false, photo: { kind: readings.kmEnd, owner: trip } })
  const field = await screen.findByRole<HTMLInputElement>('textbox')
  // The request has to be on its way before anything is typed, or the figure would not be the late
  // one.
  await waitFor(() => expect(tenant.calls('MobileDriver_OCRAction')).toHaveLength(1))
  if (typed) await user.type(field, typed)
  arrive()
  // `load` sets the photo and reports the figure in one go, so once this button is there the field
  // has had its chance to change.
  await screen.findByRole('button', { name: 'Xem ảnh' })
  expect(field.value).toBe(left)
})
