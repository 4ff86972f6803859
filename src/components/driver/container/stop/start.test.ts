/*
 * Plays the start of an accepted container trip in the rendered app against a test server, and
 * compares the dialogs, the state reached and the requests posted. Most tests go through `start`,
 * which opens the trip and taps the button once; the helpers it returns then answer dialogs, wait
 * for the running trip or read the posts. The place passed in picks the prepared trip, and with it
 * what the server objects to, unless a reply is set by hand.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import { tripStatus, type COTOMaster } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import { goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import type { Fault } from '../../../../../server/line'
import type { Answer } from '../../../../../server/tenant'
import { answersHeard } from '../../../../../tests/delivery'
import { containerTrips, openAccepted, postedForContainers, type Change } from '../../../../../tests/container'

/** Opens a trip, taps the start, and answers each question by a button's caption. */
async function start(place: number, change: Change = {}, reply?: Answer | Fault) {
  // The trip must be known to the server before a reply is set or the page opened, since both the
  // page and the later comparison go by `masterID`.
  const { tenant, user, masterID } = await openAccepted(place, change)
  // Set before the tap, so that the very first start request already meets this reply.
  if (reply) tenant.answer('Container_Action', reply)
  goState('container_detail', { masterID })
  await user.click(await screen.findByRole('button', { name: 'BẮT ĐẦU' }))
  async function answer(
    question: string | RegExp,
    button: string,
    { typed, row }: { typed?: string; row?: string } = {},
  ) {
    // The dialog is found by its question and the button sought only inside it, because a caption
    // such as 'Đổi mooc' can stand on more than one button.
    const popup = within((await screen.findByText(question)).closest<HTMLElement>('[role=dialog]')!)
    if (typed) await user.type(popup.getByRole('textbox'), typed)
    if (row) await user.click(popup.getByText(row))
    await user.click(popup.getByText(button))
  }
  // A started trip shows in three places at once: the page that is open, the running flag of the
  // session and the ID kept there. Waiting for all three catches a start that changes the page but
  // not the session.
  const runs = () =>
    waitFor(() =>
      expect([top.value?.state, session.trip.running, session.containerTripID]).toEqual([
        'container_status',
        true,
        masterID,
      ]),
    )
  // `posts` is a function, so each call reads what has been sent up to that moment.
  return { tenant, user, masterID, answer, runs, posts: () => postedForContainers(tenant) }
}

/**
 * The body expected for a start. The flag is false only when the driver has agreed to go without
 * enough stock.
 */
const check = (IsCheckInventory = true) => ({ ActionType: 'startcheck', IsCheckInventory })
const odometer = 'Nhập số KM bắt đầu'

// The empty reading is turned down on the phone and asked for again, so it leaves no post. After
// 120 is stored the start runs again from its beginning, which is why the same check stands on
// both sides of the reading.
test('the server wants the odometer first, and a reading above 0', async () => {
  const { answer, runs, posts } = await start(0)
  await answer('Vui lòng nhập số KM bắt đầu.', 'Đồng ý')
  await answer(odometer, 'Đồng ý')
  await answer('Số KM cần lớn hơn 0', 'OK')
  await answer(odometer, 'Đồng ý', { typed: '120' })
  await runs()
  expect(posts()).toEqual([check(), { ActionType: 'inputkmstart', KMStart: 120 }, check()])
})

test('a trailer that is busy is changed for another one, which has to be chosen', async () => {
  const { user, answer, runs, posts, masterID, tenant } = await start(2)
  await answer(/đang chạy chuyến khác/, 'Đổi mooc')
  // The list opens with nothing chosen, and its button stays disabled until a row is tapped.
  expect((await screen.findByRole('button', { name: 'Đổi mooc' })).hasAttribute('disabled')).toBe(true)
  const trailer = (await screen.findAllByRole('option'))[0].textContent!
  await answer('Romooc', 'Đổi mooc', { row: trailer })
  await waitFor(() => expect(screen.getAllByText(new RegExp(trailer)).length).toBeGreaterThan(0))
  // Changing a busy trailer does not repeat the start by itself, unlike the odometer reading, so
  // the driver has to tap again.
  await user.click(screen.getByRole('button', { name: 'BẮT ĐẦU' }))
  await runs()
  expect(posts()).toEqual([check(), { ActionType: 'changeRomoocBusy', ID: expect.any(Number) }, check()])
  expect(tenant.calls('App_Romooc_Available_List')).toEqual([{ masterID }])
})

test('a trip may start although stock is short', async () => {
  const { answer, runs, posts } = await start(3)
  await answer(/không đủ tồn/, 'Bắt đầu chuyến')
  await runs()
  expect(posts()).toEqual([check(), check(false)])
})

// The server carries out the start but its answer never arrives. A single check among the posts
// shows that the start is not sent twice.
test('a start whose answer was lost leads on all the same', async () => {
  const { runs, posts } = await start(4, {}, { fault: 'lost', times: 1 })
  await runs()
  expect(posts()).toEqual([check()])
})

test('whoever starts a trip that the office has started already goes on with it', async () => {
  // The reply changes the record before it refuses, as if the office had been faster. Without an
  // `ErrorCode` the refusal is merely shown, and renewing the screen afterwards finds the trip
  // running.
  const { answer, runs } = await start(4, {}, ({ tenant, body }) => {
    const trip = containerTrips(tenant).find(({ record }) => record.ID === body.action.COTOMasterID)!
    trip.state = 'running'
    trip.record.StatusOfCOTOMasterID = tripStatus.running
    return { Error: 'Chuyến đã được xử lý.' }
  })
  await answer('Chuyến đã được xử lý.', 'Đóng')
  await runs()
})

// Each reply carries more than one hint or an unknown code, and the button offered tells which
// branch won: first `KMStart`, then `IsChangeMooc`, then the stock.
test.each<[string, ServerReply, string]>([
  ['the odometer before the trailer', { Error: 'Thiếu', ErrorCode: 'KMStart', IsChangeMooc: true }, 'Hủy'],
  ['the trailer before the stock', { Error: 'Thiếu', ErrorCode: 'LackOfInventory', IsChangeMooc: true }, 'Đổi mooc'],
  ['anything else only as it is', { Error: 'Thiếu', ErrorCode: 'Late' }, 'Đóng'],
])('a refused start names %s', async (_, reply, button) => {
  await start(4, {}, () => reply)
  const popup = within((await screen.findByText('Thiếu')).closest<HTMLElement>('[role=dialog]')!)
  expect(popup.getByRole('button', { name: button })).toBeTruthy()
  expect(top.value?.state).toBe('container_detail')
})

test.each<[Partial<COTOMaster>, string | RegExp]>([
  [{ VehicleGPSCodeMobile: '', VehicleCode: '51C1' }, 'Chưa nhập mã GPS Mobile cho xe 51C1'],
  [{ IsMobileContConstraintTakePictureKMStartTrip: true }, 'Vui lòng chụp hình Km bắt đầu'],
])('with %o the server is not asked yet', async (trip, text) => {
  // These conditions are checked on the phone ahead of the request, so the list of posts has to
  // stay empty.
  const { posts } = await start(4, { trip })
  await screen.findByText(text)
  expect(posts()).toEqual([])
})

test('the photo of the odometer comes before the start; without one the next tap asks again', async () => {
  const { tenant, user, masterID, answer, runs, posts } = await start(4, {
    trip: { IsMobileContConstraintTakePictureKMStartTrip: true },
  })
  // Only the first call yields no photo; the second attempt falls back to the usual mock.
  vi.mocked(takePhoto).mockResolvedValueOnce(undefined)
  await answer('Vui lòng chụp hình Km bắt đầu', 'OK')
  await user.click(await screen.findByText('OK'))
  expect([posts(), tenant.calls('App_UploadFile')]).toEqual([[], []])
  await user.click(screen.getByRole('button', { name: 'BẮT ĐẦU' }))
  await answer('Vui lòng chụp hình Km bắt đầu', 'OK')
  // No further tap on the start is needed here: once the photo is stored, the start is tried again
  // by itself.
  await runs()
  const [photo] = tenant.calls('Distribution_ActionMasterFile')
  expect(photo).toMatchObject({
    ActionType: 'add',
    MasterID: masterID,
    VersionString: expect.any(String),
    item: { FilePath: expect.any(String) },
  })
  // The photo at the start belongs to the trip as a whole, so it must not name a stop.
  expect(photo).not.toHaveProperty('ReferTempID')
  expect(posts()).toEqual([check()])
})

test('until the list of the other trips is there, the page shows that it loads', async () => {
  const { tenant, masterID } = await openAccepted(4)
  await screen.findAllByText('CHI TIẾT')
  // A promise that never settles keeps the list pending for the rest of the test.
  tenant.answer('Container_MasterList', () => new Promise(() => {}))
  goState('container_detail', { masterID })
  await waitFor(() => expect(tenant.calls('Container_Item')).toHaveLength(1))
  // Lets the other answers come in first, so that the overlay can only be due to the list.
  await answersHeard()
  expect(document.querySelector('.overlay')).toBeTruthy()
})

test('a trip without a trailer is given one', async () => {
  const { user, masterID, tenant } = await openAccepted(1)
  goState('container_detail', { masterID })
  await user.click(await screen.findByRole('button', { name: 'NHẬP SỐ ROMOOC' }))
  const save = await screen.findByRole('button', { name: 'Lưu' })
  expect(save.hasAttribute('disabled')).toBe(true)
  const [trailer] = screen.getAllByRole('option')
  const plate = trailer.textContent!
  await user.click(trailer)
  await user.click(save)
  await screen.findByText('ROMOOC:')
  expect(screen.getByText(plate)).toBeTruthy()
  expect(screen.queryByRole('button', { name: 'NHẬP SỐ ROMOOC' })).toBeNull()
  // A trip without a trailer uses `changeMooc`, not the `changeRomoocBusy` that replaces a busy
  // one.
  expect(postedForContainers(tenant)).toEqual([{ ActionType: 'changeMooc', ID: expect.any(Number) }])
})
