/*
 * Drives the driver's photo screens through the rendered app, from the tap on a button to the
 * requests that the test tenant records. Most tests start with `open`, which waits for photos to
 * be on the page, then tap their way through and compare the photo count with the one taken
 * before. `waiting` is the store of photos that have not been attached yet; tests read it to see
 * that a photo is kept while it is under way and let go afterwards. Lost answers, refusals and
 * ended sessions are set up before the tap that runs into them.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import type { StateName } from '@/app/states'
import { text } from '@/app/texts'
import { pickPhotos, takePhoto } from '@/device/camera'
import { position } from '@/device/position'
import type { Operation } from '@/app/endpoints'
import { goBack, goState, top } from '@/services/navigation'
import { apiService } from '@/services/api/api.service'
import { setGPS } from '@/services/position/position-loop'
import { openApp, type OpenOptions, type TestTenant } from '../../../../tests/open-app'
import { waiting } from '../../../../tests/photo-store'

const picture = (name: string) => new File([name], `${name}.jpg`)
// Puts back the defaults that a test may have replaced. The camera mock is reset as well, because
// some tests count its calls. The picker returns three files when `many` is set and otherwise one,
// hence the `before + 3` and `before + 1` below.
beforeEach(() => {
  vi.mocked(takePhoto).mockReset().mockResolvedValue(picture('shot'))
  vi.mocked(pickPhotos).mockImplementation(async ({ many }) => (many ? ['a', 'b', 'c'].map(picture) : [picture('one')]))
})

/**
 * Throws when there is no photo at all, so it can count only on screens that keep at least one.
 */
const shown = () => screen.getAllByRole('button', { name: 'Xem hình' })

/**
 * Resolves once the first photos are on the page, so that a count taken right after it has
 * something to count.
 */
async function open<Name extends StateName>(
  state: Name,
  params: OpenOptions<Name>['params'],
  prepare?: OpenOptions<Name>['prepare'],
  as = 'driver',
) {
  const { tenant, user } = await openApp(state, { as, params, prepare })
  await screen.findAllByRole('button', { name: 'Xem hình' })
  // Waits for each button before clicking it. One call can therefore go through a menu, a dialog
  // and its confirmation, in the order given.
  const tap = async (...names: string[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  // Both fields are cleared first, since typing would add to whatever they already hold.
  async function signIn(name: string) {
    const account = await screen.findByPlaceholderText('Tài khoản')
    await user.clear(account)
    await user.type(account, name)
    await user.clear(screen.getByPlaceholderText('Mật khẩu'))
    await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
    await tap('ĐĂNG NHẬP')
  }
  return { tenant, tap, signIn }
}

/** The server takes the next request of this kind, and its answer is lost on the way. */
function loseAnswer(operation: Operation) {
  // Keeps the `fetch` in place at this moment. The stub passes requests on to it, so the tenant
  // still gets and records them.
  const connected = fetch
  let lost = false
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    const reply = await connected(address, init)
    // Only the first matching request loses its answer, and only after the server has handled it.
    // Later ones get through, so a second try can succeed.
    if (lost || !address.endsWith(operation)) return reply
    lost = true
    throw new TypeError('Failed to fetch')
  })
}

const tripID = 101030

// The pictures are uploaded and attached, but the answer to the attaching is lost. The second "Xác
// nhận" must find out that they have arrived instead of posting them again: three more photos are
// shown, with one upload and one attaching recorded.
test('a connection lost in the middle of a batch leaves every picture chosen, and none goes up twice', async () => {
  const { tenant, tap } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
  const before = shown().length
  loseAnswer('Distribution_ActionMasterFiles')
  await tap('Thêm hình ảnh', 'Chọn nhiều hình ảnh', 'Xác nhận')
  await screen.findByText(text('Popup_DataError'))
  await tap('OK', 'Xác nhận')
  await screen.findByText('Upload hình ảnh thành công')
  await waitFor(() => expect(shown()).toHaveLength(before + 3))
  expect(tenant.calls('App_UploadFiles')).toHaveLength(1)
  expect(tenant.calls('Distribution_ActionMasterFiles')).toHaveLength(1)
})

test('whoever leaves while his photo goes up finds it attached, once, and the screen in sight knows of it', async () => {
  const { tenant, tap } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
  // The promise's executor runs at once, so `arrive` is already the real resolver when the upload
  // is held open. The test can then change screens while the photo is still under way.
  let arrive = () => {}
  const arrived = new Promise<void>(resolve => (arrive = resolve))
  tenant.answer('App_UploadFile', () => arrived.then(() => ({ FilePath: 'late.jpg' })))
  await tap('Thêm hình ảnh', 'Chụp hình')
  await waitFor(() => expect(tenant.calls('App_UploadFile')).toHaveLength(1))
  goState('distribution_status')
  await screen.findByText('Đại lý Minh Phát')
  // Counted before the upload is let through, so that a higher count afterwards means that the
  // screen in sight has loaded its trip again.
  const loads = tenant.calls('Distribution_Item').length
  arrive()
  await waitFor(() => expect(tenant.calls('Distribution_ActionMasterFile')).toHaveLength(1))
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(loads))
})

// The session ends at a different step in each case: a single photo has been uploaded and fails
// when it is attached, while a batch already fails at its upload.
test.each([
  ['Chụp hình', 'Distribution_ActionMasterFile', 1],
  ['Chọn nhiều hình ảnh', 'App_UploadFiles', 3],
] as const)(
  '"%s": under a session that ends at %s photos wait for their user’s sign-in, and go on by themselves',
  async (source, operation, photos) => {
    const { tenant, tap, signIn } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
    const before = shown().length
    tenant.answer(operation, { fault: 401, times: 1 })
    await tap('Thêm hình ảnh', source)
    // A batch has to be confirmed before it goes up; a single photo needs no further tap.
    if (photos > 1) await tap('Xác nhận')
    await screen.findByText(/Phiên đăng nhập đã hết hạn/)
    await tap('OK')
    await signIn('driver')
    await waitFor(() => expect(shown()).toHaveLength(before + photos))
    expect(waiting).toEqual([])
  },
)

test('a photo under which another user signs in is left to its own', async () => {
  const { tenant, tap, signIn } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
  tenant.answer('Distribution_ActionMasterFile', { fault: 401, times: 1 })
  await tap('Thêm hình ảnh', 'Chụp hình')
  await screen.findByText(/Phiên đăng nhập đã hết hạn/)
  await tap('OK')
  await signIn('dispatcher')
  // The login form must be gone first, or the store would be read before the other user is signed
  // in.
  await waitFor(() => expect(screen.queryByPlaceholderText('Tài khoản')).toBeNull())
  // An array in `toMatchObject` must match in length too: exactly one photo is left, still under
  // the driver's name.
  expect(waiting).toMatchObject([{ owner: expect.stringContaining('driver@') }])
})

test('a photo is safe on the phone from the start, until its record has it', async () => {
  const { tenant, tap } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
  // `look` notes how many photos are stored at the moment each request reaches the server. `[1,
  // 1]` means that the photo was kept during the upload and the attaching; the empty store at the
  // end means that it was dropped only after that.
  const safe: number[] = []
  const look = (reply: object) => () => {
    safe.push(waiting.length)
    return reply
  }
  tenant.answer('App_UploadFile', look({ FilePath: 'shot.jpg' }))
  tenant.answer('Distribution_ActionMasterFile', look({}))
  await tap('Thêm hình ảnh', 'Chụp hình')
  await screen.findByText('Thao tác thành công !!!')
  expect([safe, waiting]).toEqual([[1, 1], []])
})

test('whoever gives up on a broken line finds his photo where he photographs next', async () => {
  const { tenant, tap } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
  const before = shown().length
  tenant.answer('App_UploadFile', { fault: 'cut', times: 1 })
  await tap('Thêm hình ảnh', 'Chụp hình', 'OK', 'Hủy')
  // The second "Chụp hình" offers the photo left over from the first attempt, and "Dùng hình"
  // takes it. That is why the camera has been opened only once at the end.
  await tap('Thêm hình ảnh', 'Chụp hình', 'Dùng hình')
  await waitFor(() => expect(shown()).toHaveLength(before + 1))
  expect(takePhoto).toHaveBeenCalledTimes(1)
  expect(waiting).toEqual([])
})

test('a refusal shows its text, and the same stored pictures are attached once it is lifted', async () => {
  const { tenant, tap } = await open('rental_driver_vehicle_image_pod', { idPod: tripID })
  tenant.answer('Distribution_ActionMasterFile', () => ({ Error: 'Chuyến đang được <b>đối soát</b>' }))
  await tap('Thêm hình ảnh', 'Chụp hình')
  // The text is matched against an element's own text, so this finds the `<b>` only if the
  // server's markup is rendered. Shown as plain characters, the whole sentence would be one text
  // and would not match.
  await screen.findByText('đối soát')
  expect(screen.queryByText('Thao tác thành công !!!')).toBeNull()
  // Lifts the refusal. Confirming again then only attaches the stored picture, so one upload is
  // recorded for both tries.
  tenant.instead.clear()
  await tap('OK', 'Xác nhận')
  await screen.findByText('Thao tác thành công !!!')
  expect(tenant.calls('App_UploadFile')).toHaveLength(1)
})

const stop = { masterID: tripID, locationID: 4, opsLocationID: 7 }
const ofStop = { MasterID: String(tripID), LocationID: '4' }
// The columns are the route, its parameters, the operation, the owner's fields that both requests
// carry, and the fields that only the adding one has. With `isStock` the same route posts to the
// pickup operation instead.
test.each([
  [
    'rental_driver_vehicle_image_pod',
    { idPod: tripID },
    'Distribution_ActionMasterFile',
    { MasterID: String(tripID) },
    {},
  ],
  ['container_master_image', { ID: 9 }, 'Container_ActionMasterFile', { MasterID: '9' }, {}],
  ['container_pod_image', stop, 'Container_ActionPODFile', ofStop, { OPSLocationID: '7' }],
  ['distribution_pod_image', stop, 'Distribution_ActionPODFile', ofStop, { OPSLocationID: '7' }],
  [
    'distribution_pod_image',
    { ...stop, isStock: true },
    'Distribution_ActionPODPickupFile',
    ofStop,
    { OPSLocationID: '7' },
  ],
] as const)('%s %o adds and deletes with %s', async (state, params, operation, owner, added) => {
  const { tenant, tap } = await open(state, params)
  // A fixed position, taken up by `setGPS` before the photo is added, since the request must carry
  // these very coordinates.
  vi.spyOn(position, 'now').mockResolvedValue({ Lat: 10.7, Lng: 106.6 })
  setGPS()
  const before = shown().length
  await tap('Thêm hình ảnh', 'Chọn hình ảnh')
  await waitFor(() => expect(shown()).toHaveLength(before + 1))
  // The new photo stands last, so this opens the one just added, and the deletion leaves the
  // tenant's own photos alone.
  shown().at(-1)!.click()
  await tap('Xóa', 'Đồng ý')
  await waitFor(() => expect(shown()).toHaveLength(before))
  expect(tenant.calls(operation)).toEqual([
    {
      ActionType: 'add',
      ...owner,
      ...added,
      item: expect.objectContaining({ FilePath: expect.any(String), Lat: 10.7, Lng: 106.6 }),
    },
    { ActionType: 'delete', ...owner, ID: expect.any(Number), item: '' },
  ])
})

test('a locked trip is looked at, and neither gains nor loses a photo', async () => {
  const { tenant, tap } = await open('container_master_image', { ID: 9, isNotAllowChange: true })
  await tap('Thêm hình ảnh')
  await screen.findByText(/^Chuyến đã khóa không thể chỉnh sửa/)
  await tap('OK')
  shown()[0].click()
  await tap('Xóa')
  await screen.findByText(/^Chuyến đã khóa không thể chỉnh sửa/)
  // No second dialog, such as the question whether to delete, has opened.
  expect(screen.getAllByRole('dialog')).toHaveLength(1)
  expect(tenant.calls('Container_ActionMasterFile')).toEqual([])
})

test('the viewer pages to both ends, and deletes the photo on show', async () => {
  const { tenant, tap } = await open('container_master_image', { ID: 9 })
  const last = shown().at(-1)!.querySelector('img')!.src
  // The screen starts with three photos, so one step from the second reaches the last, where "Hình
  // sau" must be disabled.
  shown()[1].click()
  await tap('Hình sau')
  expect(screen.getByRole('dialog').querySelector('img')!.src).toBe(last)
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Hình sau' }).disabled).toBe(true)
  loseAnswer('Container_ActionMasterFile')
  await tap('Xóa', 'Đồng ý')
  await screen.findByText(/^Loi \{"ErrorMessage":.*"Reload":true\}$/)
  await tap('OK')
  // The server had taken the deletion: the list says so.
  await waitFor(() => expect(shown()).toHaveLength(2))
  // Exactly one deletion, for the photo on show: the reload after the lost answer settled the
  // matter without a second request.
  expect(tenant.calls('Container_ActionMasterFile')).toMatchObject([{ ActionType: 'delete', ID: 5003 }])
})

test.each([
  ['Chụp hình', 'Chụp hình không thành công.'],
  ['Chọn hình ảnh', 'Tải hình lên không thành công.'],
  ['Chọn nhiều hình ảnh', 'No access'],
])('%s without a picture says so', async (source, reason) => {
  // Three ways to get no picture: the camera rejects, the single picker resolves to an empty list,
  // the multiple one rejects. Only the last shows the error's own text; "No camera" gives way to a
  // fixed message.
  vi.mocked(takePhoto).mockRejectedValue(new Error('No camera'))
  vi.mocked(pickPhotos).mockImplementation(({ many }) =>
    many ? Promise.reject(new Error('No access')) : Promise.resolve([]),
  )
  const { tenant, tap } = await open('container_master_image', { ID: 9 })
  await tap('Thêm hình ảnh', source)
  await screen.findByText(reason)
  expect(tenant.calls('App_UploadFile')).toEqual([])
})

// The first case names the same stop as the last, which alone would read "Chưa nhận": a `PODInfo`
// handed over with `isHasPODInfo` takes precedence over the stop's status.
test.each([
  [{ ...stop, isHasPODInfo: true, PODInfo: 'Thiếu chữ ký' }, 'Thiếu chữ ký'],
  [{ ...stop, opsLocationID: 8 }, 'Đã nhận'],
  [stop, 'Chưa nhận'],
])('above the papers of %o stands "%s"', async (params, status) => {
  await open('distribution_pod_image', params)
  await screen.findByText(status)
})

// The route decides the `typeID`: 0 asks for both readings, 1 for the start and 2 for the end.
test.each([
  ['rental_sale_vehicle_image_km', 0, 2, ['KM bắt đầu:45,210', 'KM kết thúc:45,398']],
  ['rental_sale_vehicle_image_km_start', 1, 1, ['KM bắt đầu:45,210']],
  ['rental_sale_vehicle_image_km_end', 2, 1, ['KM kết thúc:45,398']],
] as const)(
  '%s shows the odometer of a rented truck, and no more than that',
  async (state, typeID, photos, readings) => {
    const { tenant } = await open(state, { id: 7 })
    expect(tenant.calls('Distribution_MasterRentalFileList')).toEqual([{ masterID: '7', typeID }])
    // Comparing with a filled array checks two things at once: the number of photos, and that none
    // of them can be opened.
    expect(shown().map(photo => (photo as HTMLButtonElement).disabled)).toEqual(Array(photos).fill(true))
    expect([...document.querySelectorAll('dl > div')].map(({ textContent }) => textContent)).toEqual(readings)
  },
)

const settings = (more: object) => (_: unknown, server: TestTenant) => server.answer('App_SYSSettingSystem', () => more)

test('the running trip’s photos carry the postal driver’s note', async () => {
  const { settingService } = await import('@/services/session/setting.service')
  const { tenant, tap } = await open(
    'distribution_meridox_showPOD',
    {},
    () => void Object.assign(settingService.data, { IsOraxel: true }),
  )
  // The note is asked for before the camera opens, so cancelling it must leave the camera
  // untouched.
  await tap('THÊM HÌNH ẢNH', 'Chụp hình', 'Hủy bỏ')
  expect(takePhoto).not.toHaveBeenCalled()
  await tap('THÊM HÌNH ẢNH', 'Chụp hình')
  const field = await screen.findByPlaceholderText<HTMLTextAreaElement>('Nhập ghi chú')
  field.value = 'Thùng móp'
  // Setting `value` from a script fires no event, so the field's listener has to be told by hand.
  field.dispatchEvent(new Event('input'))
  await tap('Lưu')
  await waitFor(() =>
    expect(tenant.calls('Distribution_ActionMasterFile')).toMatchObject([{ MasterID: 101001, fileNote: 'Thùng móp' }]),
  )
})

test('a tenant that trusts the camera alone offers nothing else', async () => {
  const { tenant, tap } = await open(
    'distribution_meridox_showPOD',
    {},
    settings({ IsMobileImageConstraintCamera: true }),
  )
  // This single tap leads straight to the camera, without a menu of sources. No note is asked for
  // either, and an empty one is sent.
  await tap('THÊM HÌNH ẢNH')
  await waitFor(() => expect(tenant.calls('Distribution_ActionMasterFile')).toMatchObject([{ fileNote: '' }]))
})

test('the running trip shows its code for a scanner', async () => {
  const { tap } = await open('distribution_meridox_showPOD', {})
  await tap('QUÉT MÃ CHUYẾN')
  await screen.findByText('THÔNG TIN CHUYẾN')
  expect(screen.getByText(/^DI\d{4}-001$/, { selector: 'code' })).toBeTruthy()
  // The barcode is drawn as one `rect` per bar or so, and maybe after the dialog's text, hence the
  // wait for a good number of them.
  await waitFor(() => expect(document.querySelectorAll('[aria-label=Barcode] rect').length).toBeGreaterThan(20))
})

test.each([
  ['container_status', 'container_accept', 'container', 'Container_MasterList'],
  ['distribution_status', 'distribution_accept', 'driver', 'Distribution_MasterList'],
] as const)(
  'whoever comes back to the photos on %s after his trip has ended is led on',
  async (board, next, as, list) => {
    const { tenant, user } = await openApp(board, { as })
    await user.click(await screen.findByRole('tab', { name: 'HÌNH ẢNH' }))
    await screen.findAllByRole('button', { name: 'Xem hình' })
    goState(next)
    await waitFor(() => expect([apiService.getIDCOTOMaster(), apiService.getIDDITOMaster()]).toContain(-1))
    // The first 29 requests get an empty list and the 30th stays open, which brings a screen that
    // keeps asking to a halt.
    let asked = 0
    // An endless loop would hold up the other tests.
    tenant.answer(list, () => (++asked < 30 ? [] : new Promise(() => {})))
    goBack()
    await screen.findByText(/^Chưa có chuyến .*đang chạy !!!$/)
    expect(top.value?.state).toBe(next)
  },
)
