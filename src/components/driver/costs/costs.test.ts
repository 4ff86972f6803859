/*
 * Works the cost and toll fee screens of delivery and container trips as a driver would, against a
 * server whose records and failures a test can set. `open` prepares the trips, starts the app at a
 * state and returns helpers that tap, choose and type by visible text. A test then compares what
 * the screen shows with the actions that were posted. A failing answer has to be set before the
 * tap that sends the request, and a count of posts means something only once the screen has
 * settled, hence the waiting before most of them.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import type { TroubleItem } from '@/records/costs'
import type { DITOMaster } from '@/records/distribution'
import { tripID } from '../../../../server/data/trips'
import { openApp, type OpenOptions } from '../../../../tests/open-app'
import { driversTrips, postedActions } from '../../../../tests/delivery'
import { waiting } from '../../../../tests/photo-store'

// The stub gives a picture without any pixels, so tests can follow where a photo goes but not what
// it looks like.
vi.stubGlobal('createImageBitmap', async () => ({}))
// Assigned onto `URL` instead of replacing it, so that `new URL` goes on working. The random part
// gives each photo an address of its own.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

type State =
  | 'distribution_trouble'
  | 'distribution_trouble_old'
  | 'distribution_station'
  | 'container_trouble'
  | 'container_trouble_old'
  | 'container_station'
/**
 * The values may be any text, but the names count: `toEqual` fails on a field that is missing or
 * extra. Some container screens post `VersionString` alone, so they do not use this.
 */
const versions = { Version: expect.any(String), VersionString: expect.any(String) }

/**
 * Signs in as a driver and opens a state. A test that passes its own `prepare` replaces the
 * default one, so `trip` has no effect beside it.
 */
async function open(
  state: State,
  as: string,
  { params, trip, prepare }: { trip?: Partial<DITOMaster> } & Omit<OpenOptions<State>, 'as'> = {},
) {
  // The same fields go into every trip of the driver, before the app opens. Without `trip` nothing
  // is changed.
  const change: typeof prepare = tenant => driversTrips(tenant, as).forEach(({ record }) => Object.assign(record, trip))
  const { tenant, user } = await openApp(state, { as, params, prepare: prepare ?? change })
  const tap = async (...names: (string | RegExp)[]) => {
    // Names are tapped one after another, since a button may appear only through the tap before
    // it. Of several matches the last is taken: the button of a dialog over that of the screen
    // beneath, or the last row of a list.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // The field is a pattern because its button also carries the chosen value in its name, as in
  // `Mức phí … Xe từ 5 tấn`.
  async function choose(field: RegExp, name: string) {
    await tap(field)
    await user.click(await screen.findByRole('option', { name }))
  }
  // Clears first, because a form may open with values in it. An empty text leaves the field empty,
  // which is how a missing amount is tried.
  const type = async (hint: string, text: string) => {
    const field = await screen.findByPlaceholderText(hint)
    await user.clear(field)
    if (text) await user.type(field, text)
  }
  return { tenant, user, tap, choose, type }
}
/**
 * Gives an empty list when no dialog is open, where `getAllByRole` would throw, so that a length
 * of 0 can be waited for.
 */
const dialogs = () => screen.queryAllByRole('dialog')

const legs = tripID('PHI-CHANG')

test('totals are those of all costs, whatever the filters show; a cost without a state counts as approved', async () => {
  const cost = { GroupOfTroubleID: 380, GroupOfTroubleName: 'Bốc xếp' }
  // The costs are 1, 10, 100 and 1,000, so each digit of a total tells which costs are in it.
  // Approved comes to 1,100: the 100 of state 239 and the 1,000 that has no state.
  const ListTrouble = [
    { TroubleCostStatusID: 237, RouteID: 41 },
    { TroubleCostStatusID: 238 },
    { TroubleCostStatusID: 239 },
    {},
  ].map((more, i) => ({ ...cost, ID: i + 1, Cost: 10 ** i, ...more }))
  const { tap, user } = await open('distribution_trouble', 'legs', { params: { ID: legs }, trip: { ListTrouble } })
  const totals = () =>
    ['Tổng phí chuyến', 'Tổng phí chuyến đã duyệt', 'Tổng phí chuyến chưa duyệt', 'Tổng phí chuyến từ chối'].map(name =>
      screen.getByText(name).nextElementSibling!.textContent!.trim(),
    )
  await screen.findByText('Tổng phí chuyến')
  expect(totals()).toEqual(['1,111', '1,100', '1', '10'])
  await tap(/BỘ LỌC/i, 'Chặng vận hành (0)')
  await user.click(await screen.findByRole('option', { name: 'Kho - Nhà phân phối' }))
  await tap('Áp dụng')
  // Only the first cost has leg 41. Waiting for the single row makes sure that the filter is at
  // work before the totals are compared again.
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Xem chi tiết' })).toHaveLength(1))
  expect(totals()).toEqual(['1,111', '1,100', '1', '10'])
})

test('a refused cost keeps its form; one whose answer was lost is not asked for twice', async () => {
  const { tenant, tap, choose, type } = await open('distribution_trouble', 'legs', { params: { ID: legs } })
  await tap('Thêm phí phát sinh', 'Lưu')
  await screen.findByText('Vui lòng chọn chặng vận hành')
  await tap('OK')
  await choose(/^Chặng vận hành/, 'Kho - Nhà phân phối')
  await choose(/^Chọn loại phí/, 'Bốc xếp')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập phí')
  await tap('OK')
  await type('Nhập phí', '250000')

  // This answer stays in force until the next `answer` for the same address replaces it.
  tenant.answer('Distribution_Action', () => ({ Error: 'Đã khóa sổ' }))
  await tap('Lưu')
  await screen.findByText('Đã khóa sổ')
  await tap('OK')
  // A lost answer means that the server has stored the cost but the driver sees a broken
  // connection. The note typed afterwards must therefore reach the stored cost as an edit.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Lưu')
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  await type('Nhập ghi chú', 'Hai người')
  await tap('Lưu')
  await screen.findByText('Lưu ý: Chụp hình cho phí phát sinh!')
  const TroubleItem = { GroupOfTroubleID: 380, GroupOfTroubleName: 'Bốc xếp', Cost: 250_000, RouteID: 41 }
  // The first post, which the office refused, is left out. Of the other two, the add is the one
  // whose answer was lost, and the next save turns into `edittrouble` instead of a second add.
  expect(postedActions(tenant).slice(1)).toEqual([
    {
      ActionType: 'addtrouble',
      DITOMasterID: legs,
      COTOMasterID: legs,
      TroubleItem: { ID: -1, Description: '', ...TroubleItem },
      ...versions,
    },
    {
      ActionType: 'edittrouble',
      DITOMasterID: legs,
      COTOMasterID: legs,
      TroubleItem: expect.objectContaining({ Description: 'Hai người', ...TroubleItem }),
      ...versions,
    },
  ])
  // The trip starts with two costs, so three rows mean that the new one was stored once. A
  // repeated add would give four.
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Xem chi tiết' })).toHaveLength(3))
})

test('an edit needs an amount, asks a new kind for its level, and leaves the list alone until it is accepted', async () => {
  const { tenant, tap, choose, type } = await open('distribution_trouble', 'legs', { params: { ID: legs } })
  await tap('Xem chi tiết', 'Sửa')
  await type('Nhập phí', '')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập phí')
  await tap('OK')
  await choose(/^Chọn loại phí/, 'Gửi xe qua đêm')
  await tap('Lưu')
  await screen.findByText('Vui lòng chọn mức phí')
  await tap('OK')
  await choose(/^Mức phí/, 'Xe từ 5 tấn')
  tenant.answer('Distribution_Action', { fault: 500, times: 1 })
  // The save fails, `OK` closes the message and `Hủy Bỏ` gives up the form. The level had set the
  // amount to 120,000, which must not have reached the list.
  await tap('Lưu', 'OK', 'Hủy Bỏ')
  expect(screen.queryByText('120,000')).toBeNull()
  await tap('Xem chi tiết', 'Xóa')
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Xem chi tiết' })).toHaveLength(1))
  // Both taps on `Xem chi tiết` open the last cost. The deletion names kind 382, not the 381 of
  // the failed edit, so the listed cost was left as it was.
  expect(postedActions(tenant)).toMatchObject([
    {
      ActionType: 'edittrouble',
      TroubleItem: {
        GroupOfTroubleID: 381,
        Cost: 120_000,
        Description: 'Bánh sau bên phải',
        MasterCode: 'PHI-CHANG',
        TroubleCostStatusID: 237,
      },
    },
    { ActionType: 'deletetrouble', TroubleItem: { GroupOfTroubleID: 382 } },
  ])
})

test('what the office has changed in a cost meanwhile is told before the driver’s own change goes over it', async () => {
  let cost!: TroubleItem
  const { tap, type } = await open('distribution_trouble', 'legs', {
    params: { ID: legs },
    // Keeps hold of the server's own record of the second cost, so the test can later change it as
    // the office would and read what was saved. `void` drops the value of the assignment.
    prepare: tenant => void (cost = driversTrips(tenant, 'legs')[0].record.ListTrouble![1]),
  })
  await tap('Xem chi tiết', 'Sửa')
  await type('Nhập phí', '110000')
  // Has to happen while the form is open: the form then still holds the old values, and the save
  // is what finds the difference.
  Object.assign(cost, { Cost: 90_000, Description: 'Theo hóa đơn' })
  await tap('Lưu')
  await screen.findByText(/Vá vỏ · 90,000 · Theo hóa đơn/)
  // Still the office's amount, so the first save has only told the news. The form then takes over
  // the office's note, which the driver had not touched, and keeps the typed 110,000 for the
  // second save.
  expect(cost.Cost).toBe(90_000)
  await tap('OK')
  expect(screen.getByDisplayValue('Theo hóa đơn')).toBeTruthy()
  await tap('Lưu')
  await waitFor(() => expect(cost).toMatchObject({ Cost: 110_000, Description: 'Theo hóa đơn' }))
})

test('a change whose answer was lost is no news in the next form, though the list does not show it yet', async () => {
  const { tenant, tap, type } = await open('distribution_trouble', 'legs', { params: { ID: legs } })
  await tap('Xem chi tiết', 'Sửa')
  await type('Nhập phí', '60000')
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // The costs are read once before the change, and once after it.
  tenant.answer('Distribution_Item', { fault: 'cut', every: 2, times: 1 })
  await tap('Lưu', 'OK', 'Hủy Bỏ', 'Xem chi tiết', 'Sửa')
  // The server already has 60,000, but the reading after the change was cut off, so the form opens
  // with the old 100,000.
  expect((await screen.findByPlaceholderText<HTMLInputElement>('Nhập phí')).value).toBe('100,000')
  await type('Nhập phí', '65000')
  await tap('Lưu')
  // No dialog may be left. Had the driver's own 60,000 been taken for a change by the office, a
  // message would still stand here and 65,000 would not have been posted.
  await waitFor(() => expect(dialogs()).toHaveLength(0))
  expect(postedActions(tenant).at(-1)).toMatchObject({ TroubleItem: { Cost: 65_000 } })
})

test.each<[State, string, string]>([
  ['distribution_trouble', 'legs', 'Phí phát sinh đã được duyệt hoặc bị khóa, không thể thêm hoặc chỉnh sửa.'],
  ['distribution_trouble_old', 'costs', 'Phí phát sinh đã được duyệt hoặc bị khóa, không thể thêm hoặc chỉnh sửa!!!'],
])('%s: costs that the office has closed stay as they are', async (state, as, text) => {
  const { tenant, tap } = await open(state, as, {
    params: { ID: as === 'legs' ? legs : tripID('PHI-1') },
    trip: { IsTroubleApproved: true },
  })
  await tap('Thêm phí phát sinh')
  await screen.findByText(text)
  await tap('OK')
  await tap(/Xem chi tiết/)
  // The two screens guard a closed cost differently: one shows the delete button and refuses the
  // tap, the other has no such button in the dialog. In both cases nothing is posted.
  if (state === 'distribution_trouble') await tap('Xóa')
  // The last one is the office's own.
  else expect((await screen.findByRole('dialog')).textContent).not.toContain('Xóa')
  expect(postedActions(tenant)).toEqual([])
})

test('a cost of a stop goes with the stop that it was opened from; a photo that is demanded can be taken, and goes up once', async () => {
  const ID = tripID('PHI-1')
  // Stops are numbered from their trip: trip 12 would have 1203 as this one.
  const stop = ID * 100 + 3
  const { tenant, tap, choose, type } = await open('distribution_trouble_old', 'costs', {
    params: { ID, opsLocationID: stop },
    trip: { OCRTrouble_ValidateTypeID: 2, OCRTrouble_ListGroupOfTroubleApplyID: [380] },
  })
  await tap('Thêm phí phát sinh')
  // The stop came with the address of the screen, so the driver cannot pick another.
  expect((await screen.findByRole('button', { name: /^Chọn điểm/ })).getAttribute('aria-disabled')).toBe('true')
  await choose(/^Chọn loại phí/, 'Bốc xếp')
  // Zero is an amount like any other here, and it is posted as `Cost: 0`. Only the missing photo
  // holds the save back, since kind 380 is on the trip's list of kinds that demand one.
  await type('Nhấn vào để nhập', '0')
  await tap('Lưu')
  await screen.findByText('Cần phải thêm hình ảnh !!!')
  await tap('OK', 'Thêm hình ảnh', 'Chụp hình')
  // One dialog left means that the sheet with the photo sources has closed and the form is on top
  // again.
  await waitFor(() => expect(dialogs()).toHaveLength(1))
  await screen.findByRole('button', { name: 'Xóa ảnh' })
  expect(takePhoto).toHaveBeenCalledOnce()

  // The photo is uploaded before the action is posted. When the action fails, the form keeps the
  // photo, and the second save uses the upload that is already there, so `App_UploadFiles` is
  // called once.
  tenant.answer('Distribution_Action', { fault: 500, times: 1 })
  await tap('Lưu', 'OK')
  expect(screen.getByRole('button', { name: 'Xóa ảnh' })).toBeTruthy()
  await tap('Lưu')
  await waitFor(() => expect(dialogs()).toHaveLength(0))
  expect(tenant.calls('App_UploadFiles')).toHaveLength(1)
  const TroubleItem = {
    ID: -1,
    GroupOfTroubleID: 380,
    GroupOfTroubleName: 'Bốc xếp',
    Cost: 0,
    Description: '',
    TypeOfValidateOCRID: 2,
    ListFile: [expect.objectContaining({ FilePath: expect.any(String) })],
  }
  expect(postedActions(tenant).at(-1)).toEqual({
    ActionType: 'addtrouble',
    DITOMasterID: ID,
    OPSLocationID: stop,
    TroubleItem,
    ...versions,
  })
})

test('a photo whose form is given up, since another driver signs in, waits for its own', async () => {
  const { tenant, tap, choose, type } = await open('distribution_trouble_old', 'costs', {
    params: { ID: tripID('PHI-1') },
    trip: { OCRTrouble_ValidateTypeID: 2, OCRTrouble_ListGroupOfTroubleApplyID: [380] },
  })
  await tap('Thêm phí phát sinh')
  await choose(/^Chọn loại phí/, 'Bốc xếp')
  await type('Nhấn vào để nhập', '5000')
  await tap('Thêm hình ảnh', 'Chụp hình')
  await screen.findByRole('button', { name: 'Xóa ảnh' })
  // Ends all sessions on the server, so the next save is turned away and the app asks for a new
  // sign-in.
  tenant.sessions.clear()
  await tap('Lưu')
  await screen.findByText(/Phiên đăng nhập đã hết hạn/)
  await tap('OK')
  await type('Tài khoản', 'driver')
  await type('Mật khẩu', 'demo')
  await tap('ĐĂNG NHẬP')
  await waitFor(() => expect(screen.queryByPlaceholderText('Tài khoản')).toBeNull())
  // Another driver is signed in by now, yet the photo is still stored under the one who took it.
  expect(waiting).toMatchObject([{ owner: expect.stringContaining('costs@') }])
})

test('an edit keeps the level that was paid, and the photos that are there', async () => {
  const ID = tripID('PHI-1')
  // The record has a kind and an amount but no level. The form has to show the level `Xe từ 5 tấn`
  // for 120,000 all the same, and saving must not alter the amount.
  const cost = {
    ID: 7,
    GroupOfTroubleID: 381,
    GroupOfTroubleName: 'Gửi xe qua đêm',
    Cost: 120_000,
    TroubleCostStatusID: 237,
  }
  const { tenant, tap } = await open('distribution_trouble_old', 'costs', {
    params: { ID },
    trip: { ListTrouble: [cost] },
  })
  await tap(/Xem chi tiết/, 'Sửa')
  await screen.findByRole('button', { name: /^Mức phí.*Xe từ 5 tấn/ })
  await tap('Lưu')
  await waitFor(() => expect(dialogs()).toHaveLength(0))
  const [photo] = await tenant.calls('Distribution_TroubleFileList')
  expect(photo).toEqual({ troubleid: 7 })
  // Nothing was changed in the form, so this is what an edit sends by itself: the stored photo
  // goes along, with its address in both fields, as `storedPhotos` builds it.
  expect(postedActions(tenant)).toMatchObject([
    {
      ActionType: 'edittrouble',
      TroubleItem: {
        ID: 7,
        Cost: 120_000,
        OPSLocationID: null,
        TypeOfValidateOCRID: 0,
        ListFile: [
          { AttachmentFile: expect.stringContaining('bien-lai'), FilePath: expect.stringContaining('bien-lai') },
        ],
      },
    },
  ])
})

test('a toll fee is added once; the next one begins with what was filled in; a station that is no longer listed stays', async () => {
  const ID = tripID('PHI-1')
  const fee = { ID: 5, LocationID: 99, LocationName: 'Trạm cũ', Price: 20_000, Quantity: 3, Note: '' }
  const { tenant, tap, type } = await open('distribution_station', 'costs', {
    params: { ID },
    trip: { ListStation: [fee, { ...fee, ID: 6, IsAuto: true }] },
  })
  // Two fees of 20,000. The price is not multiplied by the 3 tickets, which would give 120,000.
  await screen.findByText('40,000 ₫')
  await tap('Thao tác')
  await screen.findByText('Phí trạm tạo tự động, không được phép thao tác!')
  await tap('OK', 'Thêm phí trạm', 'Lưu')
  await screen.findByText('Vui lòng nhập phí.')
  await tap('OK')
  await type('Nhấn vào để nhập', '35000')
  await type('*Số lượng vé', '0')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập số lượng vé lớn hơn 0.')
  await tap('OK')
  await type('*Số lượng vé', '2')
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // The first save is stored but its answer is lost; the second must find that out and post
  // nothing. The sum becomes 40,000 + 35,000 = 75,000, again without counting the 2 tickets.
  await tap('Lưu', 'OK', 'Lưu')
  await screen.findByText('75,000 ₫')

  await tap('Thêm phí trạm')
  expect((await screen.findByPlaceholderText<HTMLInputElement>('Nhấn vào để nhập')).value).toBe('35,000')
  await tap('Hủy Bỏ')
  const StationItem = { LocationID: 1, Price: 35_000, Quantity: 2, Note: '' }
  expect(postedActions(tenant)).toEqual([
    { ActionType: 'addstationmanual', DITOMasterID: ID, StationItem, ...versions },
  ])
})

test('a fee whose form was closed before the answer is told of in the next form, which keeps its own', async () => {
  const ID = tripID('PHI-1')
  const { tenant, tap, type } = await open('distribution_station', 'costs', {
    params: { ID },
    trip: { ListStation: [] },
  })
  await tap('Thêm phí trạm')
  await type('Nhấn vào để nhập', '35000')
  // The answer takes a second, which leaves time to close the form and open the next one before it
  // arrives.
  tenant.answer('Distribution_Action', { fault: 'late', seconds: 1, times: 1 })
  await tap('Lưu', 'Hủy Bỏ', 'Thêm phí trạm', 'Lưu')
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  // The message and the second form beneath it, which stays open with its own content.
  expect(dialogs()).toHaveLength(2)
  await tap('OK', 'Hủy Bỏ')
  // The fee and the sum.
  expect(await screen.findAllByText('35,000 ₫')).toHaveLength(2)
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual(['addstationmanual'])
})

// The number of tickets must come back as it was, even 0 or nothing. A new fee with 0 tickets is
// refused, but that check may not stop a note.
test.each([3, 0, null])('fees that the office has closed only take a note: %s tickets', async Quantity => {
  const ID = tripID('PHI-1')
  const fee = { ID: 5, LocationID: 99, LocationName: 'Trạm cũ', Price: 20_000, Quantity, Note: '', IsAuto: true }
  const { tenant, tap, type } = await open('distribution_station', 'costs', {
    params: { ID },
    trip: { ListStation: [fee], IsMobileTruckDisableStationAction: true },
  })
  await tap('Sửa ghi chú')
  expect(screen.queryByRole('button', { name: 'Thêm phí trạm' })).toBeNull()
  expect((await screen.findByPlaceholderText<HTMLInputElement>('Nhấn vào để nhập')).readOnly).toBe(true)
  await type('*Ghi chú', 'Mất vé')
  await tap('Lưu')
  await waitFor(() =>
    expect(postedActions(tenant)).toMatchObject([
      { StationItem: { ID: 5, LocationID: 99, Price: 20_000, Quantity, Note: 'Mất vé' } },
    ]),
  )
})

// The rows differ in what is posted: `container_trouble` sends the trip's ID under both names and
// both version fields, while the other two send `COTOMasterID` and `VersionString` alone.
test.each<[State, string, string[], object]>([
  [
    'container_trouble',
    'Nhập phí',
    ['Chọn loại phí'],
    {
      ActionType: 'addtrouble',
      COTOMasterID: 9,
      DITOMasterID: 9,
      TroubleItem: expect.objectContaining({ GroupOfTroubleID: 390 }),
      ...versions,
    },
  ],
  [
    'container_trouble_old',
    'Nhấn vào để nhập',
    ['Chọn loại phí'],
    {
      ActionType: 'addtrouble',
      COTOMasterID: 9,
      TroubleItem: expect.objectContaining({ GroupOfTroubleID: 390, ListFile: [] }),
      VersionString: expect.any(String),
    },
  ],
  [
    'container_station',
    'Nhấn vào để nhập',
    [],
    {
      ActionType: 'addstationmanual',
      COTOMasterID: 9,
      StationItem: expect.objectContaining({ LocationID: 1 }),
      VersionString: expect.any(String),
    },
  ],
])('%s posts for a container trip', async (state, hint, kinds, action) => {
  const { tenant, tap, choose, type } = await open(state, 'container', {
    params: { ID: 9 },
    // Container trips are answered directly by the server here. The lists are null, not empty, so
    // the screens must cope with that as well.
    prepare(_, server) {
      server.answer('Container_Item', () => ({
        ID: 9,
        Code: 'CO-9',
        ListTrouble: null,
        ListStation: null,
        ListLocation: null,
      }))
      server.answer('Container_Action', () => ({}))
    },
  })
  await tap(/^Thêm phí/)
  // The toll fee form has no kind to choose, so its list is empty and the loop does nothing.
  for (const kind of kinds) await choose(new RegExp(`^${kind}`), 'Bốc xếp')
  await type(hint, '50000')
  await tap('Lưu')
  await waitFor(() => expect(tenant.calls('Container_Action')).toEqual([{ action }]))
})
