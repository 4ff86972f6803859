/*
 * These tests change the office's records while a screen of the running trip is open, and check
 * that a background read neither wipes out what the driver types nor covers it with a message.
 * They start from a helper that hands out the trip as the server holds it, so that a test alters
 * the record and then calls renewScreen to have the phone read it. Faults set on the tenant delay,
 * cut or lose a chosen answer, which puts the race between typing, reading and posting under the
 * test's control. The later tests follow the driver to the screen he is led to when a stop or the
 * trip has closed, vanished or changed under him.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { stopStatus, tripStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { goState, top } from '@/services/navigation'
import { renewScreen } from '@/services/unsent'
import { showMustConfirm } from '../../trip/trip-notices'
import { giveTrip } from '../../../../../server/data/distribution'
import type { Fault } from '../../../../../server/line'
import { answersHeard, postedActions, runningTrip } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

/** The first delivery of the trip that `driver` runs. */
const ID = 10100103
const message = 'Chuyến đổi sang cổng số 3'
/**
 * The message is stored with markup and looked for as plain text, so a test that finds it also
 * shows that the tags were rendered and not printed.
 */
const news = { MustConfirmMessageID: 71, MustConfirmMessage: `<b>${message}</b>` }

/** A screen of the running trip, and its record at the office. */
async function open(state: 'distribution_showStatusLocation' | 'distribution_status') {
  // The record is assigned inside prepare, which has to run before openApp is done, since the code
  // below reads it without a check.
  let trip!: DITOMaster
  const { tenant, user } = await openApp(state, {
    as: 'driver',
    params: state === 'distribution_status' ? {} : { ID },
    prepare(site) {
      trip = runningTrip(site).record
      apiService.setIDDITOMaster(trip.ID)
    },
  })
  // The stop is looked up again at each call, because a test may replace ListLocation. Once the
  // stop has been taken out of the trip, this gives undefined.
  const stop = (): DITOLocation => trip.ListLocation.find(stop => stop.ID === ID)!
  // Taps one button after another and waits for each to appear, so a list of names is a road
  // through menus and dialogs. Of several buttons with the same name the last in the document is
  // taken, which is the one in the dialog opened last.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  // Hidden text boxes count too: a dialog on top hides the field below it from the accessibility
  // tree, and the text in that field is what has to survive.
  const typed = () => screen.getAllByRole<HTMLTextAreaElement>('textbox', { hidden: true }).map(({ value }) => value)
  return { tenant, user, trip, stop, tap, typed }
}

test.each([
  ['a stop', 'distribution_showStatusLocation', ['Sửa ghi chú']],
  ['the board', 'distribution_status', ['Công cụ của chuyến', 'Ghi chú chuyến', 'Sửa']],
] as const)(
  'what the driver types at %s stands while the trip is read again, and under a message of the office',
  async (_, state, road) => {
    const { user, trip, stop, tap, typed } = await open(state)
    await screen.findByText('Đại lý Minh Phát')
    await tap(...road)
    await user.type((await screen.findAllByRole('textbox')).at(-1)!, 'Giao cửa sau')

    // Both kinds of notice are put on the record at once, the office's message and the fleet's
    // unread one. The new stop name further down is the sign that the read has reached the screen.
    Object.assign(trip, news, { IsMobileConstraintReadNotifyFromFleet: true })
    stop().LocationName = 'Đại lý Minh Phát 2'
    await renewScreen()
    await screen.findByText('Đại lý Minh Phát 2')
    // If the first query finds something, that is the value checked; otherwise the second is. The
    // line therefore passes when both notices are absent.
    expect(screen.queryByText(message) ?? screen.queryByText('Có tin nhắn chưa đọc từ đội xe')).toBeNull()
    expect(typed()).toContain('Giao cửa sau')

    // The same message is shown twice on purpose: it has one ID, and a single dialog must come of
    // it.
    showMustConfirm(trip)
    showMustConfirm(trip)
    expect(await screen.findAllByText(message)).toHaveLength(1)
    await tap('Xem sau')
    expect(typed()).toContain('Giao cửa sau')
  },
)

const both = ['distribution_showStatusLocation', 'distribution_status'] as const

/**
 * Opens a stop from the board, or the board from a stop: the trip shows at once, and the driver begins to type before the
 * server has answered.
 */
async function typeAtOnce(state: (typeof both)[number], fault: Fault, news: Partial<DITOMaster> = {}) {
  // The test starts on the other screen, so that the trip is already known to the phone when the
  // wanted screen opens and its buttons can be tapped before the new read is answered.
  const [other, road] =
    state === 'distribution_status'
      ? (['distribution_showStatusLocation', ['Công cụ của chuyến', 'Ghi chú chuyến', 'Sửa']] as const)
      : (['distribution_status', ['Sửa ghi chú']] as const)
  const at = await open(other)
  await screen.findAllByText('Đại lý Minh Phát')
  await vi.waitUntil(() => !screen.queryByRole('status'))
  // The news goes on the record after the first screen has settled, so the phone can learn of it
  // no earlier than with the read that is about to be disturbed.
  Object.assign(at.trip, news)
  // The fault is spent on one read. Set any earlier, it would hit the read of the first screen
  // instead.
  at.tenant.answer('Distribution_Item', { ...fault, times: 1 })
  goState(state, state === 'distribution_status' ? {} : { ID })
  await at.tap(...road)
  await at.user.type((await screen.findAllByRole('textbox')).at(-1)!, 'Giao cửa sau')
  return at
}

test.each(both)('a note stays on %s though an older answer comes after it', async state => {
  const { tenant, tap, trip, stop } = await typeAtOnce(state, { fault: 'late', seconds: 1 })
  await tap(/^Lưu/)
  // The note of a stop is kept in DriverNote and that of the trip in Note1. Looking in both lets
  // one check serve both screens.
  await waitFor(() => expect([stop().DriverNote, trip.Note1]).toContain('Giao cửa sau'))
  // The count is taken once the note is saved, so that a higher one proves a further read.
  const read = tenant.calls('Distribution_Item').length
  // The late answer is dropped, and the trip read again.
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(read))
  await answersHeard()
  // On the board the note stands behind the tools menu, which has to be opened again before the
  // text can be found.
  if (state === 'distribution_status') await tap('Công cụ của chuyến', 'Ghi chú chuyến')
  await screen.findByText('Giao cửa sau')
})

test.each(both)('a message of the fleet waits until the driver has typed at %s', async state => {
  const message = 'Có tin nhắn chưa đọc từ đội xe'
  const unread = { IsMobileConstraintReadNotifyFromFleet: true }
  const { tenant, tap, typed } = await typeAtOnce(state, { fault: 'late', seconds: 0.5 }, unread)
  // The answer is 500 ms late, so after 600 ms it has come with the unread message in it, and the
  // silence checked below is not just a matter of time.
  await new Promise(done => setTimeout(done, 600))
  await renewScreen()
  // Both facts are compared as one pair, so a failure shows whether the message came too early or
  // the text was lost.
  expect([screen.queryByText(message), typed().includes('Giao cửa sau')]).toEqual([null, true])
  await tap(/^(Hủy bỏ|Đóng)$/)
  await screen.findByText(message)
  await renewScreen()
  expect(screen.getAllByText(message)).toHaveLength(1)
  await tap('OK')
  await waitFor(() => expect(top.value?.state).toBe('driverMessage'))
  // Reading the fleet's message may post opsNoteRead. Anything else in the list would mean that
  // the unfinished note had been sent.
  expect(postedActions(tenant).filter(({ ActionType }) => ActionType !== 'opsNoteRead')).toEqual([])
})

test.each(both)('what he types at %s stands though the line breaks meanwhile', async state => {
  const { tenant, typed } = await typeAtOnce(state, { fault: 'cut' })
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(2))
  await answersHeard()
  expect([screen.queryByText(/Mất kết nối/), typed().includes('Giao cửa sau')]).toEqual([null, true])
})

test('the office’s message comes with the driver’s own step', async () => {
  const { trip, tap, stop } = await open('distribution_showStatusLocation')
  Object.assign(trip, news)
  // The stop is set back to planned, so that the screen offers the arrival button.
  stop().DITOLocationStatusID = stopStatus.planned
  await tap('VÀO', 'Đồng ý')
  await screen.findByText(message)
  await tap('Xem sau')
  // The message was put off, and its ID is still on the trip. Another read must not bring it back.
  await renewScreen()
  await answersHeard()
  expect(screen.queryByText(message)).toBeNull()
})

test('a stop that the office has closed, or a trip that has ended, is left all the same', async () => {
  const { trip, stop } = await open('distribution_showStatusLocation')
  await screen.findByText('Đại lý Minh Phát')
  stop().DITOLocationStatusID = stopStatus.left
  await renewScreen()
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  await screen.findByText('Đại lý Minh Phát')
  trip.StatusOfDITOMasterID = tripStatus.completed
  await renewScreen()
  await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
})

test('a stop that the office has left for the driver opens at the first tap', async () => {
  const { tenant, stop, tap } = await open('distribution_status')
  await screen.findByText('Đại lý Minh Phát')
  await answersHeard()
  stop().DITOLocationStatusID = stopStatus.left
  await tap(/^Đại lý Minh Phát/)
  // One read belongs to the board and one to the tap. A third would mean that the stop had to be
  // opened twice.
  await waitFor(() => expect(tenant.calls('Distribution_Item')).toHaveLength(2))
  await answersHeard()
  await screen.findByText('Đã rời điểm')
  expect(top.value?.state).toBe('distribution_showStatusLocation')
})

test('a stop that the driver has left before its first answer came does not hold him, though the departure’s was lost', async () => {
  const { tenant, stop, tap } = await open('distribution_status')
  stop().DITOLocationStatusID = stopStatus.arrived
  await renewScreen()
  // The stop's first read takes 1.5 seconds, so the driver leaves while it is under way. The
  // departure is carried out at the server and its answer is lost; the single posted action below
  // shows that it is not sent again.
  tenant.answer('Distribution_Item', { fault: 'late', seconds: 1.5, times: 1 })
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap(/^Đại lý Minh Phát/, 'RA', 'Đồng ý', 'OK')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'locationleave' }])
})

test('who leaves a stop reads once which goods have been added, however late the page is read again', async () => {
  const { tenant, trip, stop, tap } = await open('distribution_showStatusLocation')
  stop().DITOLocationStatusID = stopStatus.arrived
  await renewScreen()
  const line = trip.ListGroupProduct.find(({ CATLocationToID }) => CATLocationToID === stop().LocationID)!
  // The copy differs from the real line in its ID alone, which is enough for it to count as newly
  // added goods.
  trip.ListGroupProduct.push({ ...line, ID: 1 })
  // No number of times is given here, so the delay is not limited to the next read. The second
  // departure must get by without asking about the same goods again.
  tenant.answer('Distribution_Item', { fault: 'late', seconds: 0.5 })
  await tap('RA', 'Đồng ý')
  await screen.findByText(/^Hàng hóa vừa được thay đổi.* · Mới thêm$/s)
  await tap('OK', 'RA', 'Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
})

test.each([
  [tripStatus.completed, 'distribution_showStatusLocation', ['Sửa ghi chú']],
  [tripStatus.planned, 'distribution_showStatusLocation', ['Sửa ghi chú']],
  [tripStatus.completed, 'distribution_status', ['Công cụ của chuyến', 'Ghi chú chuyến', 'Sửa']],
] as const)(
  'with the trip at %i the driver is led on from %s, but not before he has closed what he types in',
  async (status, state, road) => {
    const { user, trip, tap, typed } = await open(state)
    await screen.findByText('Đại lý Minh Phát')
    await tap(...road)
    await user.type((await screen.findAllByRole('textbox')).at(-1)!, 'Giao cửa sau')
    // The status changes while the note is open. The driver stays where he is until he closes the
    // field, and is then led to distribution_accept for a planned trip as well as for a completed
    // one.
    trip.StatusOfDITOMasterID = status
    await renewScreen()
    await answersHeard()
    expect(typed()).toContain('Giao cửa sau')
    await tap(/^(Hủy bỏ|Đóng)$/)
    await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
  },
)

test.each([
  ['the stop', 'distribution_status', 'Điểm không còn trong chuyến!'],
  ['the trip', 'distribution_accept', 'Hiện tại chưa có chuyến đang chạy'],
] as const)('where the office has taken %s away the driver is told, and finds his way', async (what, state, text) => {
  const { tenant, trip, stop, tap } = await open('distribution_showStatusLocation')
  await screen.findByText('Đại lý Minh Phát')
  if (what === 'the stop') trip.ListLocation = trip.ListLocation.filter(other => other !== stop())
  else {
    // The running trip is handed to the driver of the other trip, whose own trip is paused first.
    // The phone still shows the stop and finds out when the driver tries to arrive.
    const [site] = tenant.tenants
    const { record } = Object.assign(runningTrip(site, 'consent'), { state: 'paused' })
    giveTrip(site, runningTrip(site), record.CUSDriverID)
  }
  await tap('VÀO', 'Đồng ý', 'OK')
  await screen.findByText(text)
  await waitFor(() => expect(top.value?.state).toBe(state))
})

test('who leaves a stop that another phone has left already is told, and gets on with his trip', async () => {
  const { stop, tap } = await open('distribution_showStatusLocation')
  stop().DITOLocationStatusID = stopStatus.arrived
  await renewScreen()
  await screen.findByText('Đã đến điểm')
  // There is no renewScreen after this change, so the phone still takes the stop for arrived and
  // offers the departure.
  stop().DITOLocationStatusID = stopStatus.left
  await tap('RA', 'Đồng ý')
  await screen.findByText(/^Trạng thái điểm vừa được thay đổi/)
  await tap('OK')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
})

test.each([
  ['needs no further question', false],
  ['is the driver’s again once the office has added goods', true],
])('a departure that never reached the server does not start again by itself, and %s', async (_, isAdded) => {
  const { tenant, user, trip, stop, tap } = await open('distribution_showStatusLocation')
  trip.IsMobileInspectionCheck = true
  Object.assign(stop(), { IsInspectionStand: true, DITOLocationStatusID: stopStatus.arrived })
  await renewScreen()
  await tap('RA')
  await user.click(await screen.findByText('Đạt'))
  // The result arrives; the departure that follows it at once does not.
  tenant.answer('Distribution_Action', { fault: 'cut', every: 2, times: 1 })
  await tap('Cập nhật', 'OK')
  await renewScreen()
  await answersHeard()
  expect([top.value?.state, stop().DITOLocationStatusID]).toEqual([
    'distribution_showStatusLocation',
    stopStatus.arrived,
  ])
  if (isAdded) {
    // New goods make the earlier consent void. Writing a note in between shows that the waiting
    // departure does not slip out with another action.
    const line = trip.ListGroupProduct.find(({ CATLocationToID }) => CATLocationToID === stop().LocationID)!
    trip.ListGroupProduct.push({ ...line, ID: 1 })
    await tap('RA')
    await screen.findByText(/ · Mới thêm$/)
    await tap('OK', 'Sửa ghi chú')
    await user.type(await screen.findByRole('textbox'), 'Thêm một đơn')
    await tap('Lưu')
    await screen.findByText('Thêm một đơn')
  }
  // Without new goods the inspection and the consent still hold, and one tap is enough. With them
  // the driver is asked to agree again.
  await tap('RA', ...(isAdded ? ['Đồng ý'] : []))
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
})
