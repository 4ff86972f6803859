/*
 * Drives the forwarder's screens as a user would, by buttons, options and text boxes, against a
 * test server whose data the tests also read and alter directly. A test opens a state with `open`
 * and then compares what the screen shows, which requests `tenant.calls` has recorded and what the
 * stored papers hold. Recorded calls add up during a test, so later steps look at the last call or
 * at a count taken just before. Steps build on the ones before them and can't be reordered freely.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import type { StateName } from '@/app/states'
import { dates } from '@/services/dates'
import { apiService } from '@/services/api/api.service'
import { goState } from '@/services/navigation'
import { papersOf, serviceTasks } from '../../../server/data/service-tasks'
import type { Tenant } from '../../../server/tenant'
import { openApp, type OpenOptions } from '../../../tests/open-app'

vi.stubGlobal('createImageBitmap', async () => ({}))
// The random part keeps the URLs of two pictures apart.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

async function open<Name extends StateName>(state: Name, options: Partial<OpenOptions<Name>> = {}) {
  // Filled in by `prepare` while the app opens. `papers` relies on that having happened before
  // `openApp` resolves.
  let site!: Tenant
  const { tenant, user } = await openApp(state, {
    as: 'forwarder',
    ...options,
    // Stands after `...options` and so replaces a test's own `prepare`, which is why it has to
    // call that one itself.
    prepare(own, server) {
      site = own
      options.prepare?.(own, server)
    },
  })
  const tap = async (...names: (string | RegExp)[]) => {
    // Waits until a button with the name exists, so a chain of names can lead through popups that
    // open one after another. Of several matches the last in the document is tapped.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const choose = async (name: string) => user.click(await screen.findByRole('option', { name }))
  const papers = () => papersOf(site)
  return { tenant, user, tap, choose, site, papers }
}

/** The task with one paper that is under way. */
const running = 5204
const openTask = (options?: Partial<OpenOptions<'fwd_orderServiceDocumentDetailTask'>>) =>
  open('fwd_orderServiceDocumentDetailTask', { params: { id: running, taskStatusValue: 2 }, ...options })

test('a paper goes into warning and back, gets a cost with its photo, and is completed', async () => {
  const { tenant, user, tap, choose, papers } = await open('fwd_orderServiceDocument')
  // The paper's ID is ten times that of its task: 5204 gives 52040. The lookup is repeated at each
  // call, so later checks see the present data.
  const paper = () => papers().find(({ ID }) => ID === running * 10)!
  await tap('DV-5204')
  await tap('Đang thực hiện')
  await choose('Cảnh báo')
  await tap('Đồng ý', 'Lưu')
  await screen.findByText('Cần phải nhập lí do cảnh báo')
  await tap('OK')
  await user.type(await screen.findByRole('textbox'), 'Thiếu dấu giáp lai')
  await tap('Lưu')
  await screen.findByText('Thiếu dấu giáp lai')
  // The whole list is compared, which also proves that the first 'Lưu', with an empty text box,
  // posted nothing.
  expect(tenant.calls('FWDOrderServiceDocument_Action')).toEqual([
    { action: { ActionType: 'changestatus', ID: paper().ID, statusID: 3, ReasonNote: 'Thiếu dấu giáp lai' } },
  ])

  await tap('Cảnh báo')
  // Completion can only be chosen from running, so a paper in warning has to go back there first.
  expect(screen.queryByRole('option', { name: 'Hoàn thành' })).toBeNull()
  await choose('Đang thực hiện')
  await tap('Đồng ý')
  await screen.findByRole('button', { name: 'Đang thực hiện' })
  expect(tenant.calls('FWDOrderServiceDocument_Action').at(-1)).toEqual({
    action: { ActionType: 'changestatus', ID: paper().ID, statusID: 2 },
  })

  await tap('CPPS', 'Thêm phí phát sinh', /^Loại phí/)
  await choose('Phí lưu kho')
  await tap('Lưu')
  // A kind was chosen but no amount entered: one without the other is not enough.
  await screen.findByText('Cần phải chọn loại phí và nhập phí !!!')
  await tap('OK')
  // The leading zero is typed on purpose; the stored amount below is 150,000.
  await user.type(screen.getByPlaceholderText('Nhấn vào để nhập'), '0150000')
  await tap('Lưu')
  await screen.findByText('Lưu ý: Cần chụp hình cho phí phát sinh !!!')
  await tap('Thêm hình ảnh', 'Chụp hình')
  await expect.poll(() => paper().costs).toMatchObject([{ GroupOfTroubleName: 'Phí lưu kho', Cost: 150_000 }])
  await expect.poll(() => paper().costs[0].photos).toHaveLength(1)
  // The photo is filed under the ID of the stored cost, so the cost has to be saved before its
  // picture can be sent.
  expect(tenant.calls('FWDOrderServiceDocument_ActionTroubleFile')).toMatchObject([
    { ActionType: 'add', TroubleID: paper().costs[0].ID, item: { FileName: 'img' } },
  ])

  await tap('Quay lại', 'Đang thực hiện')
  await choose('Hoàn thành')
  await tap('Đồng ý')
  expect((await screen.findByRole('button', { name: 'Hoàn thành' })).hasAttribute('disabled')).toBe(true)
  expect(paper().OrderServiceDocumentStatusID).toBe(4)
})

test('a lost answer loses no reason and completes no paper twice; the next warning begins with the last reason', async () => {
  const { tenant, user, tap, choose, papers } = await openTask()
  await tap('Đang thực hiện')
  await choose('Cảnh báo')
  await tap('Đồng ý')
  await user.type(await screen.findByRole('textbox'), 'Sai mã hàng')
  // Refuses one post only. The paper stays as it was, and the typed reason must still be in the
  // box afterwards.
  tenant.answer('FWDOrderServiceDocument_Action', { fault: 'refused', times: 1, text: 'Đã khóa sổ.' })
  await tap('Lưu')
  await screen.findByText('Đã khóa sổ.')
  await tap('OK')
  expect((screen.getByRole('textbox') as HTMLTextAreaElement).value).toBe('Sai mã hàng')
  await tap('Hủy Bỏ', 'Đang thực hiện')
  await choose('Cảnh báo')
  await tap('Đồng ý')
  // The dialog was closed and opened anew, so this text comes from `reason` in `useStatusChange`,
  // which `left` has filled.
  expect((await screen.findByRole<HTMLTextAreaElement>('textbox')).value).toBe('Sai mã hàng')
  await tap('Hủy Bỏ', 'Đang thực hiện')

  await choose('Hoàn thành')
  // Counted here because the attempts above also went to this address; only the posts of the
  // completion matter below.
  const before = tenant.calls('FWDOrderServiceDocument_Action').length
  tenant.answer('FWDOrderServiceDocument_Action', { fault: 'lost', times: 1 })
  // The first 'Đồng ý' completes the paper on the server but its answer is lost, and 'OK' closes
  // the message. The second finds the paper completed already and must not post again, so the
  // count grows by one, not two.
  await tap('Đồng ý', 'OK', 'Đồng ý')
  await screen.findByRole('button', { name: 'Hoàn thành' })
  expect(tenant.calls('FWDOrderServiceDocument_Action')).toHaveLength(before + 1)
  expect(papers().find(({ ID }) => ID === running * 10)!.OrderServiceDocumentStatusID).toBe(4)
})

test('a colleague’s amount and status stay, and show before anything is saved; a kind that is gone is chosen anew', async () => {
  const id = running * 10
  const cost = { ID: 7, GroupOfTroubleID: 99, GroupOfTroubleName: 'Phí cũ', Cost: 5000, Description: '', photos: [] }
  const { tenant, user, tap, choose, papers } = await open('fwd_orderServiceDocumentDetailTaskTrouble', {
    params: { id, taskID: running, orderServiceDocumentStatusID: 2 },
    prepare: tenant => void (papersOf(tenant).find(({ ID }) => ID === id)!.costs = [cost]),
  })
  const paper = () => papers().find(({ ID }) => ID === id)!
  // The cost has an amount of 5,000, so the message that follows is about its kind: group 99 is no
  // longer on offer.
  await tap('Xem chi tiết', 'Sửa', 'Lưu')
  await screen.findByText('Cần phải chọn loại phí và nhập phí !!!')
  await tap('OK', /^Loại phí/)
  await choose('Phí nâng hạ')
  await user.type(screen.getByPlaceholderText('*Ghi chú'), 'cẩu')
  // Plays the colleague: the stored amount changes from 5,000 to 95,000 while the form is open.
  paper().costs[0].Cost = 95_000
  await tap('Lưu')
  await screen.findByText(/Phí cũ · 95,000/)
  // The first 'Lưu' only showed the colleague's version; this second one saves.
  await tap('OK', 'Lưu')
  await screen.findByText('Thao tác thành công !!!')
  // The user never touched the amount, so the colleague's 95,000 stays beside the user's own kind
  // and note.
  expect(paper().costs).toMatchObject([{ GroupOfTroubleName: 'Phí nâng hạ', Cost: 95_000, Description: 'cẩu' }])

  goState('fwd_orderServiceDocumentDetailTask', { id: running, taskStatusValue: 2 })
  await tap('Đang thực hiện')
  await choose('Hoàn thành')
  // The paper goes into warning after completion was picked from the choices of a running paper.
  // Completion can't follow a warning, so 'Đồng ý' has to show the new state and post nothing.
  Object.assign(paper(), { OrderServiceDocumentStatusID: 3, ReasonNote: 'Thiếu dấu' })
  const count = tenant.calls('FWDOrderServiceDocument_Action').length
  await tap('Đồng ý')
  await screen.findByText('Trạng thái chứng từ vừa được thay đổi, vui lòng kiểm tra lại.')
  await screen.findByText('Thiếu dấu')
  expect(tenant.calls('FWDOrderServiceDocument_Action')).toHaveLength(count)
})

test('a rejected paper is only looked at', async () => {
  // `openedDocument` takes the rejection from the status in these parameters, not from the stored
  // paper.
  const params = { id: 52070, taskID: 5207, orderServiceDocumentStatusID: 5 }
  const photo = { ID: 1, AttachmentFile: '/dev/files/sample/to-khai.jpg', CreatedDate: '2027-01-02T03:04:00' }
  const cost = { ID: 7, GroupOfTroubleID: 1, GroupOfTroubleName: 'Phí lưu kho', Cost: 5000, photos: [photo] }
  const { user, tap, tenant } = await open('fwd_orderServiceDocumentDetailTaskTrouble', {
    params,
    prepare(tenant) {
      const paper = papersOf(tenant).find(({ ID }) => ID === params.id)!
      Object.assign(paper, { photos: [photo], costs: [cost] })
    },
  })
  const isDisabled = async (name: string) => (await screen.findByRole('button', { name })).hasAttribute('disabled')
  expect(await isDisabled('Xem chi tiết')).toBe(true)
  expect(await isDisabled('Thêm hình ảnh')).toBe(true)
  expect(screen.queryByRole('button', { name: 'Thêm phí phát sinh' })).toBeNull()
  await tap('Danh sách hình phát sinh')
  const popup = await screen.findByRole('dialog')
  await user.click(within(popup).getByRole('button', { name: 'Xem hình' }))
  // Tapping the picture opens no second dialog on top of the list.
  expect(screen.getAllByRole('dialog')).toHaveLength(1)
  expect(tenant.calls('FWDOrderServiceDocument_ActionTroubleFile')).toEqual([])
})

test('pictures of a paper: what the server lists after an addition is shown, a cancelled camera says so', async () => {
  const params = { id: running * 10, taskID: running, orderServiceDocumentStatusID: 2 }
  const { tenant, tap } = await open('fwd_orderServiceDocumentDetailTaskImage', { params })
  await tap('Thêm hình ảnh', 'Chụp hình')
  await screen.findByText('Chụp hình thành công !!!')
  await screen.findByRole('button', { name: 'Xem hình' })
  expect(tenant.calls('Forwarder_OrderServiceDocument_FileAction')).toMatchObject([
    { action: { ActionType: 'add', OrderServiceDocumentID: params.id, TaskID: running, ListFile: [{}] } },
  ])
  // One request, from opening the screen: the answer to the addition is itself the new list, as
  // `answersList` says.
  expect(tenant.calls('Forwarder_OrderServiceDocument_FileList')).toHaveLength(1)
  // No photo comes back this once, as when the user cancels the camera. The picture added before
  // must survive that, since it is the one removed below.
  vi.mocked(takePhoto).mockResolvedValueOnce(undefined)
  await tap('Thêm hình ảnh', 'Chụp hình')
  await screen.findByText('Chụp hình không thành công')
  await tap('OK', 'Xóa hình', 'Đồng ý')
  await expect.poll(() => screen.queryByRole('button', { name: 'Xem hình' })).toBeNull()
})

test('the list asks for the chosen groups, of which one stays on, and takes a task without a date or a service', async () => {
  const from = dates.addDay(dates.getDate(new Date()), -1)
  const { tenant, tap } = await open('fwd_orderServiceDocument', {
    prepare(tenant) {
      // Only a start is set. The request then ends two days after it: starting yesterday, it runs
      // to tomorrow.
      apiService.setTimeFilter(from, undefined)
      const [task] = tenant.data(serviceTasks)
      // A comma within the code and a customer without a name must not keep the list from showing.
      Object.assign(task.documents[0], { OrderCode: 'A,B', CustomerName: null })
    },
  })
  const asked = () => (tenant.calls('FWDOrderServiceDocument_GetTaskList').at(-1) as { filter: object }).filter
  await screen.findByRole('button', { name: 'DV-5200' })
  expect(asked()).toEqual({
    DateFrom: from.toISOString(),
    DateTo: dates.addDay(from, 2).toISOString(),
    ListTaskStatusID: [1, 2, 3],
  })
  await tap('L.MỚI', 'H.THÀNH')
  // All three groups were on; switching off two leaves only status 2.
  await expect.poll(asked).toMatchObject({ ListTaskStatusID: [2] })
  const count = tenant.calls('FWDOrderServiceDocument_GetTaskList').length
  await tap('T.HIỆN')
  // The last group can't be switched off: the tap sends no request and the button stays pressed.
  expect(tenant.calls('FWDOrderServiceDocument_GetTaskList')).toHaveLength(count)
  expect(screen.getByRole('button', { name: 'T.HIỆN' }).getAttribute('aria-pressed')).toBe('true')

  tenant.answer('FWDOrderServiceDocument_GetTaskList', () => [
    { ID: 1, Code: 'DV-1', TypeOfTaskStatusID: 1, TaskStatusValue: 1, ListService: null, RequestDate: null },
  ])
  await tap('L.MỚI')
  await screen.findByRole('button', { name: 'DV-1' })
  // Matches an element whose entire text is 'lúc', so nothing is printed in place of the lacking
  // date. `getByText` throws if there is none.
  screen.getByText('lúc')
})
