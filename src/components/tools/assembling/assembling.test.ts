/*
 * Drives the order search screen as a forwarder and checks both what the page shows and what was
 * posted for the order. Each test starts with open(), which starts the app and hands out helpers
 * for tapping, searching and reading the posted actions. Work steps, added photos and deletions go
 * through the same operation, Assembling_Action, so posts() gives them in the order they were
 * sent. The camera functions are mocks that are given their results again before each test.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos, takePhoto } from '@/device/camera'
import { top } from '@/services/navigation'
import { openApp } from '../../../../tests/open-app'

/**
 * The name doubles as the content, so picture('a') is a file a.jpg holding the single letter a.
 */
const picture = (name: string) => new File([name], `${name}.jpg`)
// vi.mocked changes the type and nothing else, so both functions must already be mocks here. The
// reset also drops the calls that an earlier test left on takePhoto.
beforeEach(() => {
  vi.mocked(takePhoto).mockReset().mockResolvedValue(picture('shot'))
  vi.mocked(pickPhotos).mockResolvedValue(['a', 'b'].map(picture))
})

async function open(settings = {}) {
  const { tenant, user } = await openApp('assembling_order_searching', {
    as: 'forwarder',
    prepare: (_, server) => server.answer('App_SYSSettingSystem', () => settings),
  })
  // Each name is awaited before its click, so a button that appears as a result of the previous
  // tap can stand in the same call.
  const tap = async (...names: string[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  async function find(code: string) {
    const field = await screen.findByPlaceholderText('Nhập mã đơn hàng')
    await user.clear(field)
    await user.type(field, code)
    await tap('Tìm kiếm')
  }
  // Takes the action out of its envelope, so that the tests compare the bare fields.
  const posts = () => tenant.calls('Assembling_Action').map(post => (post as { action: object }).action)
  return { tenant, tap, find, posts }
}

test('an unknown code leads back to the search, where it can be corrected', async () => {
  const { tap, find } = await open()
  await tap('Tìm kiếm')
  await screen.findByText('Vui lòng nhập mã đơn hàng vào thanh tìm kiếm để tiếp tục.')
  await tap('OK')
  await find('LD9')
  await screen.findByText(/Không tìm thấy đơn hàng LD9/)
  expect(top.value!.state).toBe('assembling_order_searching')
  await tap('OK')
  expect(await screen.findByDisplayValue('LD9')).toBeTruthy()
})

test.each([
  ['LD100', 'lắp đặt'],
  ['LD101', 'tháo dỡ'],
])('the work on %s goes through its steps, each of them once', async (code, work) => {
  const { tenant, tap, find, posts } = await open()
  await find(code)
  // A step counts as reached when its list item has any class at all; the name of the class does
  // not matter.
  const steps = () => screen.getAllByRole('listitem').map(({ textContent, className }) => [textContent, !!className])
  await screen.findByText(`Thời gian kết thúc ${work}:`)
  expect(steps()).toEqual([
    [`Chưa ${work}`, true],
    [`Đang ${work}`, false],
    ['Hoàn tất', false],
  ])
  // The server has begun the work, and the phone does not hear of it.
  tenant.answer('Assembling_Action', { fault: 'lost', times: 1 })
  await tap(`Bắt đầu ${work}`, 'OK')
  await tap(`Hoàn tất ${work}`)
  await screen.findByText('Thao tác thành công !!!')
  await waitFor(() => expect(steps().map(([, done]) => done)).toEqual([true, true, true]))
  expect(screen.queryByRole('button', { name: /^(Bắt đầu|Hoàn tất)/ })).toBeNull()
  // Matching an array also compares its length, so a second start after the lost answer would fail
  // here.
  expect(posts()).toMatchObject([{ ActionType: 'start' }, { ActionType: 'completed' }])
})

test('photos join the order, several at once or one by one, and can be taken away', async () => {
  const { tap, find, posts } = await open()
  await find('LD100')
  await tap('Tải ảnh', 'Xác nhận')
  await screen.findByText('Upload hình ảnh thành công')
  await tap('Chụp ảnh', 'Chụp hình chứng từ')
  await waitFor(() => expect(posts()).toHaveLength(2))
  // The names of the files are left open; their number per post is what counts: two from the
  // library in one post, then one from the camera.
  const ListFile = (count: number) =>
    Array.from({ length: count }, () => expect.objectContaining({ FileName: expect.any(String) }))
  const carried = { OrderID: 7100, Version: '20260831', VersionString: '20260831' }
  expect(posts()).toEqual([
    { ActionType: 'addFiles', ...carried, ListFile: ListFile(2) },
    { ActionType: 'addFiles', ...carried, ListFile: ListFile(1) },
  ])
  await tap('Xem ảnh')
  await screen.findByText('Danh sách hình chứng từ')
  await screen.getAllByRole('button', { name: 'Xem hình' })[0].click()
  await screen.findByText('Bạn có chắc muốn xóa chứng từ này khỏi danh sách?')
  await tap('Xác nhận')
  // Two picked and one shot make three; one removed leaves two.
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Xem hình' })).toHaveLength(2))
  expect(posts().at(-1)).toEqual({ ActionType: 'deleteFile', ...carried, ID: expect.any(Number) })
})

test('where photos come from the camera alone, it opens at once', async () => {
  // With this setting a single tap leads to the post, while the test above had to choose the
  // camera as the source first.
  const { tap, find, posts } = await open({ IsMobileImageConstraintCamera: true })
  await find('LD100')
  await tap('Chụp ảnh')
  await waitFor(() => expect(posts()).toHaveLength(1))
  expect(screen.queryByRole('button', { name: 'Tải ảnh' })).toBeNull()
})
