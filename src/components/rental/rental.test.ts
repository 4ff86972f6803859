/*
 * Plays the day of a rented truck through the app's screens against a test server, from the
 * driver's side and from the vendor's. `open` puts the newest shift into the state that a test
 * needs and returns helpers that act as the user. Faults are set with `tenant.answer` just before
 * the tap that should meet them, and writing straight to a server record stands for what somebody
 * else has done. The tests then compare three things: what the screen says, what was posted
 * (`steps`, `attached`) and what the server holds (`newest`).
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { odometerRules, shiftsOf } from '../../../server/data/rental-shifts'
import type { Tenant } from '../../../server/tenant'
import { openApp, type TestTenant } from '../../../tests/open-app'
import { waiting } from '../../../tests/photo-store'
import { takePhoto } from '@/device/camera'
import { shiftStatus, type ItemRental } from '@/records/rental'
import type { RightsReply } from '@/records/user'
import { apiService } from '@/services/api/api.service'
import { closeCover, goInRole, goState, top } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { mgr } from '@/services/session/sign-in-client'

// Object URLs are replaced by made-up ones, each with its own random number. No test looks at the
// picture behind them.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })
beforeEach(() => {
  // The reset clears the count of calls, on which some tests rely, and also the answer, so the
  // photo has to be supplied again.
  vi.mocked(takePhoto)
    .mockReset()
    .mockResolvedValue(new File(['shot'], 'shot.jpg'))
})

/**
 * These are the server's own records, not copies. Tests assign to them to change what the next
 * reading brings.
 */
const shiftsAt = (site: Tenant) => site.data(shiftsOf).map(({ record }) => record)
/** The newest shift, as the server has it. */
const newest = (tenant: TestTenant) => shiftsAt(tenant.tenants[0]).at(-1)!

const screens = { driver: 'rental_driver_vehicle', vendor: 'rental_sale_vehicle' } as const
/**
 * Clears the times and the overtime at the end of the day, which the test data may have filled.
 * What a test passes as `runs` is spread after this and wins.
 */
const none = { ETDRequest: null, ETARequest: null, ETA: null, DateStart: null, DateEnd: null, DOEnd: null }

/** The screen of either side; `runs` is a shift that the driver has begun. */
async function open(as: 'driver' | 'vendor', runs?: Partial<ItemRental>) {
  const { tenant, user } = await openApp(screens[as], {
    as,
    // An empty object still makes the shift a running one without times. Only leaving `runs` out
    // keeps the test data as they are.
    prepare: site => runs && Object.assign(shiftsAt(site).at(-1)!, { StatusID: shiftStatus.running, ...none, ...runs }),
  })
  // Taps the buttons in turn and waits for each to appear. Of several with the same name the last
  // is taken, which is the one in the topmost dialog when dialogs lie over the screen.
  const tap = async (...names: string[]) => {
    for (const name of names) {
      const found = await screen.findAllByRole('button', { name })
      await user.click(found.at(-1)!)
    }
  }
  // The triple click selects what the field holds, so the typed text replaces it instead of being
  // added to it.
  const type = async (text: string) => {
    const field = await waitFor(() => document.querySelector<HTMLInputElement>('[role=dialog] :is(textarea, input)')!)
    await user.tripleClick(field)
    await user.keyboard(text)
  }
  const tab = async (name: string) => user.click(await screen.findByRole('tab', { name }))
  return { tenant, user, tap, type, tab }
}

/** Somebody else takes the phone. */
async function signIn(name: 'driver' | 'vendor') {
  // The app keeps running while the user changes. The rights are read anew before the new user's
  // screen opens.
  await mgr.auth4.login(name, 'demo')
  loginService.setInfo(await apiService.call<RightsReply>({ url: apiService.url.DOD.App_GetAuthorization }))
  goInRole(screens[name])
}

/** What a side has posted. */
const steps = (tenant: TestTenant, side: 'Driver' | 'Sale' = 'Driver') =>
  tenant
    .calls(`Mobile_${side}_VehicleRental_Action`)
    .map(body => (body as { action: { ActionType: string; Item: ItemRental } }).action)
/**
 * Counts each post that attaches a photo, also one whose answer was made to fail.
 */
const attached = (tenant: TestTenant) => tenant.calls('Distribution_ActionMasterFile')
const said = (text: string | RegExp) => screen.findByText(text)

test('a day of a rented truck: the driver records it, the sales staff confirm its start and its end', async () => {
  const { tenant, user, tap, type, tab } = await open('driver')
  await tap('BẮT ĐẦU CHUYẾN')
  // Zero is refused but the question stays open, so 46000 goes into the same field without another
  // tap on the start button.
  await type('0')
  await tap('Đồng ý')
  await said('Lỗi: Số KM bắt đầu phải lớn hơn 0!!')
  await tap('OK')
  await type('46000')
  await tap('Đồng ý')
  await user.click(await screen.findByRole('option', { name: 'Lê Hoàng Phúc' }))
  await tap('Xác nhận')
  await said('Số phút ngoài giờ đầu ngày')
  await type('15')
  await tap('Đồng ý')
  await tap('Giờ xuất phát', 'Đồng ý')
  await screen.findByRole('button', { name: 'Giờ về kho' })
  await waitFor(() => expect(newest(tenant).ETDRequest).toBeTruthy())
  const { ID } = newest(tenant)
  expect(newest(tenant)).toMatchObject({ KMStart: 46_000, CUSDriverName: 'Lê Hoàng Phúc', DOStart: 15 })
  // The photo belongs to the new shift, and its type 1 is `odometer.start`. The one at the end of
  // the day carries 2.
  expect(attached(tenant)).toMatchObject([{ MasterID: ID, ReferTempID: 1, item: {} }])

  // The driver's screen still shows the day as it was before this.
  await signIn('vendor')
  // Only the first confirmation is refused. It must leave no trace: neither the question about
  // lateness nor, at the second try, the message that the start has been confirmed before.
  tenant.answer('Mobile_Sale_VehicleRental_Action', { fault: 'refused', text: 'Chưa đến giờ.', times: 1 })
  await tap('XÁC NHẬN')
  await type('Xe sạch')
  await tap('Đồng ý')
  await said('Chưa đến giờ.')
  await tap('Đóng')
  expect(screen.queryByText(/đi trễ không/)).toBeNull()
  await tap('Hủy Bỏ', 'XÁC NHẬN')
  expect(screen.queryByText(/đã được xác nhận trước đó/)).toBeNull()
  await type('Xe sạch, đúng hẹn')
  await tap('Đồng ý')
  await said('Bạn có muốn xác nhận tài xế đi trễ không?')
  // Until an answer has failed, the question cannot be closed this way, so "Có" is still there to
  // be tapped.
  closeCover()
  tenant.answer('Mobile_Sale_VehicleRental_Action', { fault: 500, times: 1 })
  // The first "Có" meets the error 500, "OK" puts away its message, and the second "Có" is
  // accepted by the question that stayed open.
  await tap('Có', 'OK', 'Có')
  await said('Ghi chú xác nhận 1')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The confirmation and the answer about lateness are separate posts. The second must keep the
  // note of the first and leave the shift running.
  expect(newest(tenant)).toMatchObject({ Note3: 'Xe sạch, đúng hẹn', IsLate: true, StatusID: shiftStatus.running })
  expect(screen.queryByRole('button', { name: 'XÁC NHẬN' })).toBeNull()

  await signIn('driver')
  await tap('Giờ về kho', 'Đồng ý')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Giờ về kho' })).toBeNull())
  await tap('Giờ kết thúc làm việc', 'Đồng ý')
  await said('Bạn có muốn hoàn tất chuyến?')
  await tap('Đồng ý')
  await said('Công tác qua đêm')
  await type('30')
  await tap('Đồng ý')
  await said('Số KM kết thúc')
  await type('46120')
  await tap('Đồng ý')
  await screen.findByRole('button', { name: 'BẮT ĐẦU CHUYẾN' })
  expect(newest(tenant)).toMatchObject({ StatusID: shiftStatus.completed, KMEnd: 46_120, DOEnd: 30, IsLate: true })
  // The first photo was checked above, so only its presence counts here. The second shows that the
  // end attached one more photo to the same shift.
  expect(attached(tenant)).toMatchObject([{}, { MasterID: ID, ReferTempID: 2 }])

  await signIn('vendor')
  await tab('ĐÃ CHẠY')
  const card = (await said(newest(tenant).Code!)).closest<HTMLElement>('.card')!
  await user.click(within(card).getByRole('button', { name: 'XÁC NHẬN' }))
  await type('Đủ giờ')
  await tap('Đồng ý')
  await waitFor(() =>
    expect(within(document.querySelector('.card')!).queryByRole('button', { name: 'Sửa' })).toBeNull(),
  )
  // The second confirmation approves the shift and fills `Note4`. The note from the morning in
  // `Note3` has to survive it.
  expect(newest(tenant)).toMatchObject({ StatusID: shiftStatus.approved, Note4: 'Đủ giờ', Note3: 'Xe sạch, đúng hẹn' })
})

/** All of the day is behind the driver but its end. */
const evening = { ETDRequest: '2026-01-05T01:00:00Z', ETARequest: '2026-01-05T09:00:00Z', ETA: '2026-01-05T10:00:00Z' }

// Covers both ways out of a lost answer: trying again at the start of the shift, and giving up at
// its end.
test('a lost answer to the start or the end costs nothing: the next try finds it, and so does whoever gives up', async () => {
  const { tenant, user, tap } = await open('driver')
  // Starting takes two posts, "startCheck" and then "start". With `every: 2` the first gets
  // through and the answer to the second is lost.
  const lose = () => tenant.answer('Mobile_Driver_VehicleRental_Action', { fault: 'lost', every: 2, times: 1 })
  await waitFor(() => expect(document.querySelector('.start')).toBeTruthy())
  const before = newest(tenant).ID
  lose()
  await tap('BẮT ĐẦU CHUYẾN', 'Đồng ý')
  await user.click(await screen.findByRole('option', { name: 'Lê Hoàng Phúc' }))
  await tap('Xác nhận')
  await said('Số phút ngoài giờ đầu ngày')
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await screen.findByRole('button', { name: 'Giờ xuất phát' })
  // The new shift has the next ID. The photo must reach it although the app never saw the first
  // answer.
  await waitFor(() => expect(attached(tenant)).toMatchObject([{ MasterID: before + 1 }]))
  // "start" appears once: the second "Đồng ý" found the shift that the first had begun and did not
  // begin another.
  expect(steps(tenant).map(({ ActionType }) => ActionType)).toEqual(['startCheck', 'start'])

  // Moves the day on to the evening directly on the server. Opening the screen again makes it read
  // these times.
  Object.assign(newest(tenant), evening)
  goState('rental_driver_vehicle')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Giờ về kho' })).toBeNull())
  await tap('Giờ kết thúc làm việc')
  await said('Bạn có muốn hoàn tất chuyến?')
  await tap('Đồng ý')
  await said('Công tác qua đêm')
  await tap('Đồng ý')
  await said('Số KM kết thúc')
  tenant.answer('Mobile_Driver_VehicleRental_Action', { fault: 'lost', times: 1 })
  // Here the user gives up after the lost answer. The shift has been completed all the same, so he
  // is told that his input was saved, and the photo is still sent.
  await tap('Đồng ý', 'OK', 'Hủy Bỏ')
  await said(/Nội dung gửi lần trước đã được lưu/)
  await waitFor(() => expect(attached(tenant)).toMatchObject([{}, { MasterID: before + 1, ReferTempID: 2 }]))
  await tap('OK')
  await screen.findByRole('button', { name: 'BẮT ĐẦU CHUYẾN' })
})

test('where no photo is demanded the odometer alone begins a shift, and a refusal leaves it standing', async () => {
  const { tenant, tap, type } = await open('driver')
  tenant.tenants[0].data(odometerRules).IsMobileTruckRentalTripConstraintPODStart = false
  goState('rental_driver_vehicle')
  // The second reading shows that the screen has asked again since the rule was changed. Starting
  // earlier could still demand a photo.
  await waitFor(() => expect(tenant.calls('Mobile_Driver_VehicleRental_Item')).toHaveLength(2))
  await tap('BẮT ĐẦU CHUYẾN')
  await type('50000')
  tenant.answer('Mobile_Driver_VehicleRental_Action', { fault: 'refused', text: 'Xe đang sửa.', times: 1 })
  await tap('Đồng ý')
  await said('Xe đang sửa.')
  // The refused question keeps its figure, so 50000 goes out again without being typed.
  await tap('Đóng', 'Đồng ý')
  await screen.findByRole('button', { name: 'Giờ xuất phát' })
  expect(newest(tenant)).toMatchObject({ KMStart: 50_000, StatusID: shiftStatus.running })
  expect(takePhoto).not.toHaveBeenCalled()
})

// The server attaches the photo but its answer is lost, so the app has to treat it as unsent until
// it has looked.
test('a photo that did not reach its shift outlives the screen, and is neither stored nor attached twice', async () => {
  const { tenant, tap } = await open('driver', evening)
  const { ID } = newest(tenant)
  tenant.answer('Distribution_ActionMasterFile', { fault: 'lost', times: 1 })
  await tap('Giờ kết thúc làm việc', 'Đồng ý')
  await said('Công tác qua đêm')
  await tap('Đồng ý')
  await said('Số KM kết thúc')
  await tap('Đồng ý')
  await tap('OK')
  await said('Hình KM kết thúc chưa gửi')
  // Leaving takes the screen away with all it holds. That the photo can be sent again afterwards
  // shows that it was stored outside the screen.
  goState('main')
  await waitFor(() => expect(screen.queryByText('Hình KM kết thúc chưa gửi')).toBeNull())
  goState('rental_driver_vehicle')
  await tap('Gửi lại hình ảnh')
  await waitFor(() => expect(screen.queryByText('Hình KM kết thúc chưa gửi')).toBeNull())
  // Sending again finds the photo on the shift's list, so there is still a single attachment. The
  // file was uploaded once, too.
  expect(attached(tenant)).toMatchObject([{ MasterID: ID, ReferTempID: 2 }])
  expect(tenant.calls('App_UploadFile')).toHaveLength(1)
  expect(waiting).toEqual([])
})

// Goes through three refusals in one evening: negative overtime, an odometer below the start, and
// a refusal by the server. The first two close the question and the flow begins again; the third
// leaves it open.
test('a refused end keeps what was typed and photographed, and a better one goes out with them', async () => {
  const { tenant, tap, type } = await open('driver', { ...evening, KMStart: 100 })
  // `evening` already has the end of work, so no time is asked for. The single "Đồng ý" answers
  // whether to complete the shift.
  await tap('Giờ kết thúc làm việc', 'Đồng ý')
  await type('-5')
  await tap('Đồng ý')
  await said('Số phút ngoài giờ cuối ngày không được nhỏ hơn 0')
  await tap('OK', 'Giờ kết thúc làm việc', 'Đồng ý')
  await type('20')
  await tap('Đồng ý')
  await said('Số KM kết thúc')
  // 99 is less than the start of 100 and is refused by the app itself, before a photo is taken or
  // anything is posted.
  await type('99')
  await tap('Đồng ý')
  await said('Số KM kết thúc phải lớn hơn hoặc bằng số KM bắt đầu!!')
  await tap('OK', 'Giờ kết thúc làm việc', 'Đồng ý')
  await type('20')
  await tap('Đồng ý')
  await said('Số KM kết thúc')
  await type('150')
  tenant.answer('Mobile_Driver_VehicleRental_Action', { fault: 'refused', text: 'Số KM chưa đúng.', times: 1 })
  await tap('Đồng ý')
  await said('Số KM chưa đúng.')
  await tap('Đóng')
  // Only the odometer is typed again. The 20 minutes and the photo from the refused try go out
  // with the new figure.
  await type('160')
  await tap('Đồng ý')
  await screen.findByRole('button', { name: 'BẮT ĐẦU CHUYẾN' })
  expect(newest(tenant)).toMatchObject({ DOEnd: 20, KMEnd: 160 })
  // One photo serves both "complete" posts, because the staged one is taken up again after the
  // refusal.
  expect(takePhoto).toHaveBeenCalledTimes(1)
  expect(steps(tenant).map(({ ActionType }) => ActionType)).toEqual(['complete', 'complete'])
})

// Each row gives the state of the shift, the button to tap and the message expected. In the
// fourth, dinner has a start but no end, since `none` has cleared the end.
test.each<[Partial<ItemRental>, string, string]>([
  [{}, 'Giờ về kho', 'Vui lòng ghi nhận giờ xuất phát trước!!'],
  [{}, 'Giờ kết thúc làm việc', 'Vui lòng ghi nhận giờ về kho trước!!'],
  [{ ...evening, CUSDriverID: -1 }, 'Giờ kết thúc làm việc', 'Vui lòng chọn người sử dụng xe!!'],
  [{ ...evening, DateStart: evening.ETA }, 'Giờ kết thúc làm việc', 'Vui lòng nhập thời gian kết thúc đi ăn tối!!'],
  [{}, 'Đi ăn tối', 'Vui lòng ghi nhận giờ kết thúc làm việc trước.'],
  [{}, 'Nhập phí phát sinh', 'Vui lòng ghi nhận giờ xuất phát trước ghi nhập chi phí phát sinh!'],
])('with %o "%s" says what is missing', async (runs, button, refusal) => {
  const { tenant, tap } = await open('driver', runs)
  await tap(button)
  await said(refusal)
  // The refusal has to come before any post, so that nothing is recorded out of order.
  expect(steps(tenant)).toEqual([])
})

test('the end of dinner leads to the end of the shift, also if the answer to its beginning was lost', async () => {
  const { tenant, tap } = await open('driver', evening)
  // Nothing has been recorded yet, so `end` reads the plan once more, still finds no start and
  // refuses.
  await tap('Đi ăn tối', 'Thời gian kết thúc')
  await said('Vui lòng ghi nhận thời gian bắt đầu đi ăn tối trước!!')
  // The start is stored on the server while the popup still shows none. The next tap on the end
  // therefore depends on `end` reading the plan again first.
  tenant.answer('Mobile_Driver_PlanDinner_Action', { fault: 'lost', times: 1 })
  await tap('OK', 'Thời gian bắt đầu', 'Đồng ý', 'OK')
  expect(newest(tenant).DateStart).toBeTruthy()
  await tap('Thời gian kết thúc', 'Đồng ý')
  // The question about the end of the day follows directly. Nobody is asked again whether to
  // complete the shift.
  await said('Công tác qua đêm')
  expect(newest(tenant).DateEnd).toBeTruthy()
})

test('who uses the truck stays the same when nobody else is chosen', async () => {
  const { tenant, user, tap } = await open('driver', { CUSDriverID: 7002, CUSDriverName: 'Lê Hoàng Phúc', DOStart: 10 })
  // Confirming the person who is already chosen closes the dialog and posts nothing.
  await tap('Chọn', 'Xác nhận')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(steps(tenant)).toEqual([])
  await tap('Chọn')
  await user.click(await screen.findByRole('option', { name: 'Trần Văn Tư' }))
  await tap('Xác nhận')
  await said('Số phút ngoài giờ đầu ngày')
  await tap('Đồng ý')
  // The question about overtime starts with the recorded 10, and agreeing without typing keeps it.
  await waitFor(() => expect(newest(tenant)).toMatchObject({ CUSDriverName: 'Trần Văn Tư', DOStart: 10 }))
})

test('neither side undoes what the other has written since its screen was drawn', async () => {
  const { tenant, tap, type } = await open('vendor', evening)
  // The card has to be drawn before the record changes. Otherwise the screen would already know
  // the new values and the test would prove nothing.
  await said(newest(tenant).Code!)
  Object.assign(newest(tenant), { DOEnd: 45, Note5: 'Kẹt xe' })
  await tap('Sửa')
  await type('-1')
  await tap('Đồng ý')
  await said('Số phút ngoài giờ đầu ngày không được nhỏ hơn 0')
  await tap('OK', 'Sửa')
  await type('25')
  await tap('Đồng ý')
  // The vendor changes only the minutes at the start of the day. The driver's 45 at its end must
  // not fall back to the null that the screen was drawn with.
  await waitFor(() => expect(newest(tenant)).toMatchObject({ DOStart: 25, DOEnd: 45 }))
  expect(steps(tenant, 'Sale')).toMatchObject([{ ActionType: 'editDO', Item: { Note5: 'Kẹt xe', HourETA: /:/ } }])
})

// The second row has an empty note and yet shows its label: there the group alone makes the start
// count as confirmed. The third offers neither the button nor the note.
test.each<[Partial<ItemRental>, boolean, boolean]>([
  [{ PHTGroupOfLocationID: null }, true, false],
  [{ PHTGroupOfLocationID: 1, Note3: '' }, false, true],
  [{ PHTGroupOfLocationID: 2 }, false, false],
])('with %o the start can be confirmed: %s; its note shows: %s', async (runs, canConfirm, showsNote) => {
  const { tenant } = await open('vendor', runs)
  await said(newest(tenant).Code!)
  expect([!!screen.queryByRole('button', { name: 'XÁC NHẬN' }), !!screen.queryByText('Ghi chú xác nhận 1')]).toEqual([
    canConfirm,
    showsNote,
  ])
})

test('a start that has been confirmed is not confirmed again; a screen follows what the server says last', async () => {
  // A group of 0 does not count as confirmed, but the note does. The markup in it has to appear as
  // plain characters, not as bold text.
  const { tenant, tap, tab } = await open('vendor', { PHTGroupOfLocationID: 0, Note3: '<b>Sớm</b>' })
  await tap('XÁC NHẬN')
  await said('Chuyến đã được xác nhận trước đó! Ghi chú xác nhận trước đó: <b>Sớm</b>')
  await tap('OK')
  // The shift is completed elsewhere while its card is on the screen. Coming back to the running
  // ones must read them again and drop it.
  newest(tenant).StatusID = shiftStatus.completed
  await tab('ĐÃ CHẠY')
  await said('TỪ NGÀY')
  await tab('ĐANG CHẠY')
  await waitFor(() => expect(document.querySelector('.card')).toBeNull())
})

test('an arrival is recorded at its point; the next one begins with what was typed', async () => {
  const { tenant, tap, type } = await open('vendor', {})
  goState('rental_sale_location')
  const { ID, ListLocation } = newest(tenant)
  await screen.findAllByRole('button', { name: 'ĐẾN' })
  await tap('ĐẾN')
  await type('46010')
  // The arrival is stored but its answer is lost. The second "Đồng ý" has to recognise it, so the
  // list below holds one post.
  tenant.answer('Mobile_Sale_VehicleRental_Action', { fault: 'lost', times: 1 })
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // `toEqual` is strict here: of the shift only the ID may be sent, so an arrival cannot overwrite
  // its other fields.
  expect(steps(tenant, 'Sale')).toEqual([
    { ActionType: 'come', Item: { ID }, LocationID: ListLocation![2].ID, KM: 46_010, Note: '' },
  ])
  await said(/^\d\d\/\d\d\/\d{4} lúc \d\d:\d\d$/)
  await tap('ĐẾN')
  // The next point is offered the last figure, 46010, shown with a separator for the thousands.
  expect(await screen.findByDisplayValue('46,010')).toBeTruthy()
  expect(top.value!.state).toBe('rental_sale_location')
})

// The counterpart of a lost answer: the server has nothing, so the second "Đồng ý" must post
// again. Exactly one more shift shows that it did so once.
test('a start that never reached the server goes out again', async () => {
  const { tenant, tap, type } = await open('driver')
  tenant.tenants[0].data(odometerRules).IsMobileTruckRentalTripConstraintPODStart = false
  goState('rental_driver_vehicle')
  await waitFor(() => expect(tenant.calls('Mobile_Driver_VehicleRental_Item')).toHaveLength(2))
  const before = shiftsAt(tenant.tenants[0]).length
  await tap('BẮT ĐẦU CHUYẾN')
  await type('50000')
  tenant.answer('Mobile_Driver_VehicleRental_Action', { fault: 'cut', times: 1 })
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await screen.findByRole('button', { name: 'Giờ xuất phát' })
  expect(shiftsAt(tenant.tenants[0])).toHaveLength(before + 1)
  expect(newest(tenant)).toMatchObject({ KMStart: 50_000, StatusID: shiftStatus.running })
})

const isLate = /đi trễ không/
/**
 * Overrides whatever confirmation the test data hold, so that the button to confirm is offered.
 */
const unconfirmed = { PHTGroupOfLocationID: null, Note3: null, ApprovedDate: null }
test.each<['lost' | 'late', string]>([
  ['lost', 'its answer is lost, and the question given up'],
  ['late', 'the question is given up while it waits'],
])('whether the driver was late is asked if a confirmation has arrived though (%s) %s', async fault => {
  const { tenant, tap, type } = await open('vendor', unconfirmed)
  await tap('XÁC NHẬN')
  await type('Xe sạch')
  // "lost" stores the note and drops the answer; "late" holds the answer back for 0.2 seconds,
  // long enough to give up before it comes.
  tenant.answer('Mobile_Sale_VehicleRental_Action', { fault, seconds: 0.2, times: 1 })
  await tap('Đồng ý')
  if (fault === 'lost') await tap('OK')
  // The post must be on its way before the question is given up. Otherwise there would be nothing
  // left that could still arrive.
  await waitFor(() => expect(steps(tenant, 'Sale')).toHaveLength(1))
  await tap('Hủy Bỏ')
  if (fault === 'lost') {
    await said(/Nội dung gửi lần trước đã được lưu/)
    await tap('OK')
  }
  await said(isLate)
  // The app ends now, and the question is still open.
  goState('main')
  // The open question is kept in storage, so the newly opened screen asks it again.
  goState('rental_sale_vehicle')
  await said(isLate)
  await tap('Có')
  await waitFor(() => expect(newest(tenant).IsLate).toBe(true))
  await waitFor(() => expect(screen.queryByText(isLate)).toBeNull())
  goState('main')
  goState('rental_sale_vehicle')
  // Waits until the screen has its shift. Before that the question would be missing in any case,
  // and the check below would pass without meaning.
  await said(newest(tenant).Code!)
  expect(screen.queryByText(isLate)).toBeNull()
})

test('a colleague has confirmed the start meanwhile: his note stands, and he is the one who is asked', async () => {
  const { tenant, tap, type } = await open('vendor', unconfirmed)
  await tap('XÁC NHẬN')
  await type('Xe sạch')
  // The colleague's note arrives while this user's dialog is open, so it is the sending that has
  // to notice the change.
  Object.assign(newest(tenant), { PHTGroupOfLocationID: 1, Note3: 'Thiếu gương' })
  await tap('Đồng ý')
  await said(/vừa được thay đổi/)
  await tap('OK', 'Hủy Bỏ')
  await said('Thiếu gương')
  // Nothing was posted, and the note on the shift is not this user's, so he is not asked about
  // lateness.
  expect([steps(tenant, 'Sale'), screen.queryByText(isLate)]).toEqual([[], null])
})

test('minutes of overtime start with what the other side has recorded, and leave it if they stay the same', async () => {
  const { tenant, tap } = await open('vendor', { DOStart: 0 })
  await said(newest(tenant).Code!)
  // The screen was drawn with 0. The question has to open with the 15 that the server holds by
  // now.
  newest(tenant).DOStart = 15
  await tap('Sửa')
  expect(await screen.findByDisplayValue('15')).toBeTruthy()
  // This changes while the question shows 15. Agreeing to the untouched 15 is no edit, so the post
  // carries 20. The cleared `DOEnd` goes out as 0.
  newest(tenant).DOStart = 20
  await tap('Đồng ý')
  await waitFor(() => expect(steps(tenant, 'Sale')).toMatchObject([{ Item: { DOStart: 20, DOEnd: 0 } }]))
})
