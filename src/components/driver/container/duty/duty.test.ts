/*
 * Plays a driver's duties through the opened app: starting one, ticking and photographing
 * containers, entering them as watched, and completing the duty. Each test clicks as the driver
 * would, sets faults or replies with `tenant.answer` just before the step that should meet them,
 * and then compares the recorded requests with what the screen shows. The running duty starts with
 * two watched containers, so the counts expected below are two plus those added, or less those
 * removed.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { PODFile } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { goState, top } from '@/services/navigation'
import { holdsUnsent } from '@/services/unsent'
import { openApp, type TestTenant } from '../../../../../tests/open-app'
import { waiting } from '../../../../../tests/photo-store'

/**
 * Actions of all kinds share this address, so the list mixes starts, additions, notes and removals
 * in the order they were posted. Refused posts are in it, too.
 */
const posts = (tenant: TestTenant) =>
  tenant.calls('Manager_MasterContainerDuty_Action').map(body => (body as { filter: object }).filter)
/**
 * Counts attempts, not successes: a post that was refused or whose answer was lost is listed as
 * well.
 */
const attached = (tenant: TestTenant) =>
  tenant.calls('Manager_MasterContainerDuty_ActionFiles') as { OPSContainerID: number; files: PODFile[] }[]

/**
 * Waits for the title because `useDuty` sets it only when both the duty and its containers have
 * been read. The places given to the helpers count from 0.
 */
async function openDuty(prepare?: (server: TestTenant) => void) {
  const opened = await openApp('container_duty_run', { as: 'container', prepare: (_, server) => prepare?.(server) })
  await screen.findByText(/^Lệnh trực TR-/)
  const boxes = () => screen.getAllByRole('checkbox')
  return {
    ...opened,
    // The boxes are looked up again before each click, so a place means the row on screen at that
    // moment. While a search narrows the list, 0 is the first match.
    tick: async (...places: number[]) => {
      for (const place of places) await opened.user.click(boxes()[place])
    },
    photograph: async (place: number) => opened.user.click(screen.getAllByLabelText(/^Chụp hình/)[place]),
    addWatched: () => opened.user.click(screen.getByText(/^Đã trực \d+ container$/)),
    watchedCount: () => screen.getByLabelText(/^Danh sách container đã trực/).textContent,
  }
}

// The first attempt meets the server's own refusal, which must leave the driver on the list of new
// duties. Only then is the answer replaced by an accepting one.
test('a duty starts once its driver has agreed, and only one at a time', async () => {
  const { tenant, user } = await openApp('container_duty_new', { as: 'container' })
  const [start] = await screen.findAllByText('BẮT ĐẦU')
  expect(screen.getByRole('tab', { name: 'Mới (3)' })).toBeTruthy()
  await user.click(start)
  await user.click(await screen.findByText('Đồng ý'))
  await screen.findByText(/chưa hoàn tất/)
  expect(top.value?.state).toBe('container_duty_new')
  await user.click(screen.getByText('OK'))
  tenant.answer('Manager_MasterContainerDuty_Action', () => ({}))
  await user.click(start)
  await user.click(await screen.findByText('Đồng ý'))
  await expect.poll(() => top.value?.state).toBe('container_duty_run')
  // Index 1 is the second attempt. The refused one is at index 0.
  expect(posts(tenant)[1]).toEqual({
    Action: 'StartDuty',
    MasterDutyID: 59131,
    DriverID: expect.any(Number),
    COTOMasterID: 9131,
  })
})

test('after a lost answer the tabs count anew, with the list', async () => {
  const { tenant, user } = await openApp('container_duty_new', { as: 'container' })
  await screen.findByText('Đang trực (1)')
  // The totals as they would be had the start gone through: one duty moves from new to running, so
  // 3 and 1 become 2 and 2. The driver only sees this if the tabs are counted again after the lost
  // answer.
  tenant.answer('Manager_MasterContainerDuty_TotalMaster', () => ({ TotalDutyNew: 2, TotalOnDuty: 2 }))
  tenant.answer('Manager_MasterContainerDuty_Action', { fault: 'lost', times: 1 })
  await user.click((await screen.findAllByText('BẮT ĐẦU'))[0])
  await user.click(await screen.findByText('Đồng ý'))
  await screen.findByText('Đang trực (2)')
  expect(tenant.calls('Manager_MasterContainerDuty_List')).toHaveLength(3)
})

test('a completed duty shows its first container, and the others on demand', async () => {
  // Any ID but -1 would do. The check below shows that opening the completed duties resets it.
  apiService.setIDCOTOMaster(5)
  const { user } = await openApp('container_duty_ran', { as: 'container' })
  const more = (await screen.findAllByText('Xem các cont đã trực >>'))[0]
  const card = within(more.closest('section')!)
  const containers = () => card.getAllByText(/^Loại cont/).length
  expect([containers(), apiService.getIDCOTOMaster()]).toEqual([1, -1])
  await user.click(more)
  expect(containers()).toBeGreaterThan(1)
  expect(card.getByText('Thu gọn <<')).toBeTruthy()
})

// The first free container is ticked openly, the third through the search. The third and the
// fourth are photographed, but the fourth is never ticked, so its photo must stay behind.
test('ticks count while the search hides them; photos go up with their containers alone', async () => {
  const { tenant, user, tick, photograph, addWatched, watchedCount } = await openDuty()
  const free = screen.getAllByText(/^[A-Z]{4}\d{7}$/).map(({ textContent }) => textContent!)
  await tick(0)
  await user.type(screen.getByPlaceholderText('Tìm container'), free[2].toLowerCase())
  // Until the search has narrowed the list, place 0 would still be the first container, and the
  // photo would go to the wrong one.
  await expect.poll(() => screen.getAllByRole('checkbox').length).toBe(1)
  await photograph(0)
  await tick(0)
  expect(holdsUnsent()).toBe(true)
  await user.clear(screen.getByPlaceholderText('Tìm container'))
  await photograph(3)
  // A photo of a container that isn't watched yet must wait on the phone.
  expect(attached(tenant)).toEqual([])
  await addWatched()
  await expect.poll(watchedCount).toBe('4')
  expect(posts(tenant)).toEqual([
    { Action: 'AddDuty', MasterDutyID: 59130, DriverID: expect.any(Number), ListOPSContainerID: [913002, 913004] },
  ])
  // The match covers the length of the list, too, so a second attached photo would fail here.
  expect(attached(tenant)).toMatchObject([
    {
      ActionType: 'add',
      OPSContainerID: 913004,
      files: [{ FilePath: expect.any(String) }],
      VersionString: expect.any(String),
    },
  ])
  // The other one still waits, on its row.
  expect(screen.getAllByLabelText(/^Chụp hình/).filter(button => button.querySelector('img'))).toHaveLength(1)
})

// Both photos are uploaded and posted, and one post is refused. Its second post loses only the
// answer, so the third try finds the photo among the watched containers and posts nothing.
test('a photo that fails is named, and goes up again without being attached twice', async () => {
  const { tenant, user, tick, photograph, addWatched, watchedCount } = await openDuty()
  await photograph(0)
  await photograph(1)
  await tick(0, 1)
  tenant.answer('Manager_MasterContainerDuty_ActionFiles', { fault: 'refused', text: 'Hình <b>quá mờ</b>', times: 1 })
  await addWatched()
  await screen.findByText('quá mờ', { selector: 'b' })
  tenant.answer('Manager_MasterContainerDuty_ActionFiles', { fault: 'lost', times: 1 })
  await user.click(screen.getByText('Gửi lại'))
  // The pattern allows a single container number before the full stop: the photo that went through
  // must not be named again.
  await screen.findByText(/^Chưa gửi được hình của container [A-Z]{4}\d{7}\. Mất/)
  await user.click(screen.getByText('Gửi lại'))
  await expect.poll(watchedCount).toBe('4')
  // Two uploads, since a stored file is kept for the next try. Three posts: two in the first
  // round, one in the second, none in the third.
  expect([tenant.calls('App_UploadFile').length, attached(tenant).length]).toEqual([2, 3])
})

test('while the line comes back, a photo goes up once, and takes no other one with it', async () => {
  const { tenant, user, tick, photograph, addWatched, watchedCount } = await openDuty()
  await photograph(0)
  await photograph(3)
  await tick(0)
  tenant.answer('Manager_MasterContainerDuty_Action', { fault: 'cut', times: 1 })
  tenant.answer('Manager_MasterContainerDuty_List', { fault: 'cut', times: 1 })
  await addWatched()
  await user.click(await screen.findByText('OK'))
  // The screen is read again a second after it has failed.
  tenant.answer('App_UploadFile', { fault: 'late', seconds: 1.5 })
  // The upload takes 1.5 seconds and the screen is read again after one, so that reading finds the
  // photo still on its way. `isUnderWay` keeps it from being sent a second time.
  await addWatched()
  await expect.poll(watchedCount).toBe('3')
  await vi.waitUntil(() => !screen.queryAllByRole('status').length)
  expect(attached(tenant)).toHaveLength(1)
  expect(document.querySelectorAll('.picture img')).toHaveLength(1)
})

// The upload fault has no `times`, so it holds for both sendings, after adding and before
// completing. That is why the driver puts the photo off twice.
test('a photo that was put off outlasts its duty', async () => {
  const { tenant, user, tick, photograph, addWatched } = await openDuty()
  await photograph(0)
  await photograph(1)
  await tick(0)
  tenant.answer('App_UploadFile', { fault: 'cut' })
  await addWatched()
  await user.click(await screen.findByText('Để sau'))
  await user.click(await screen.findByText('Hoàn tất lệnh trực'))
  await user.click(screen.getByText('Đồng ý'))
  await user.click(await screen.findByText('Để sau'))
  await screen.findByText('Hoàn tất lệnh trực !!!')
  // The one of a container that nobody has watched was for nothing.
  expect(waiting).toHaveLength(1)
})

// Photos are sent only once the action is accepted. The second try ticks and photographs nothing
// anew, so its success shows that both were kept.
test('a refused action loses neither ticks nor photos', async () => {
  const { tenant, user, tick, photograph, addWatched, watchedCount } = await openDuty()
  await photograph(0)
  await tick(0)
  tenant.answer('Manager_MasterContainerDuty_Action', { fault: 'refused', text: 'Container đang khóa', times: 1 })
  await addWatched()
  await screen.findByText('Container đang khóa')
  await user.click(screen.getByText('OK'))
  expect(attached(tenant)).toEqual([])
  await addWatched()
  await expect.poll(watchedCount).toBe('3')
  expect(attached(tenant)).toHaveLength(1)
})

// The photos are kept with the visit, not with the component. The wait for no `.picture` makes
// sure that the duty's screen is really gone before going back.
test('a photo outlasts a look at what the duty has cost', async () => {
  const { photograph } = await openDuty()
  await photograph(0)
  await expect.poll(() => document.querySelectorAll('.picture img').length).toBe(1)
  goState('container_station', { ID: 9130 })
  await expect.poll(() => document.querySelectorAll('.picture').length).toBe(0)
  history.back()
  await expect.poll(() => document.querySelectorAll('.picture img').length).toBe(1)
})

test('watched containers are photographed at once, noted on, and taken off the duty', async () => {
  const { tenant, user, watchedCount } = await openDuty()
  // The queries are bound to the dialog, because the rows of free containers behind it carry the
  // same labels.
  const open = async () => {
    await user.click(screen.getByLabelText(/^Danh sách container đã trực/))
    return within(await screen.findByRole('dialog'))
  }
  let list = await open()
  await user.click(list.getAllByLabelText(/^Chụp hình/)[0])
  await screen.findByText('Thao tác thành công !!!')
  expect(attached(tenant)).toMatchObject([{ OPSContainerID: 913000 }])

  await user.click(list.getAllByText('Nhấn để nhập ghi chú')[1])
  await user.type(screen.getByRole('textbox', { name: /^Nhập ghi chú:/ }), 'Móp cửa')
  await user.click(screen.getByText('Lưu'))
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull()
  // The photo sent before has its own address, so the note is the only action here.
  expect(posts(tenant)).toEqual([
    {
      Action: 'UpdateDutyNote',
      OPSContainerID: 913001,
      MasterDutyID: 59130,
      DutyNote: 'Móp cửa',
      VersionString: expect.any(String),
    },
  ])

  // Saving the note has closed every popup, so the list must be opened again. The first removal
  // has nothing ticked: it is denied, and the list stays open for the second.
  list = await open()
  await user.click(list.getByText('Xóa'))
  await user.click(await screen.findByText('OK'))
  await user.click(list.getAllByRole('checkbox')[1])
  await user.click(list.getByText('Xóa'))
  await expect.poll(watchedCount).toBe('1')
  expect(posts(tenant).at(-1)).toEqual({
    Action: 'DeleteDuty',
    MasterDutyID: 59130,
    DriverID: expect.any(Number),
    ListOPSContainerID: [913001],
  })
})

test('a completed duty leads to the completed ones', async () => {
  const { tenant, user } = await openDuty()
  await user.click(screen.getByText('Hoàn tất lệnh trực'))
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText('Hoàn tất lệnh trực !!!')
  // No photo waits, so completing goes straight to its post, without a question about sending
  // again.
  expect([top.value?.state, posts(tenant)]).toEqual([
    'container_duty_ran',
    [{ Action: 'CompleteDuty', MasterDutyID: 59130, DriverID: expect.any(Number), ListOPSContainerID: null }],
  ])
})

// The second duty has no containers in its reply and needs none: the trip's status is checked
// before they are asked for.
test.each([
  ['no duty', undefined, 'Chưa có chuyến nào đang trực !!!', 'container_duty_new'],
  [
    'a duty whose trip is complete',
    { Data: [{ ID: 1, MasterID: 2, MasterCode: 'TR' }], StatusOfCOTOMasterID: 112 },
    'Đã hoàn thành chuyến !!!',
    'container_accept',
  ],
])('with %s the driver is led on', async (_, reply, toast, state) => {
  await openApp('container_duty_run', {
    as: 'container',
    // Set before the app opens, because the screen asks for its duty as soon as it is created.
    prepare: (_, server) => server.answer('Manager_MasterContainerDuty_List', () => reply),
  })
  await screen.findByText(toast)
  expect(top.value?.state).toBe(state)
})
