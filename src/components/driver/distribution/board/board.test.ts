import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { stopStatus, tripStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { pause } from '@/services/unsent'
import type { Tenant } from '../../../../../server/tenant'
import { answersHeard, postedActions, runningTrip } from '../../../../../tests/delivery'
import { openApp, tapper } from '../../../../../tests/open-app'

test('the board finds the running trip, takes it up and filters its stops by name and state', async () => {
  const { user } = await openApp('distribution_status', { as: 'driver' })
  await screen.findByText('Cửa hàng Thanh Hà')
  expect(apiService.getIDDITOMaster()).toBe(101001)
  expect(session.trip).toMatchObject({ running: true, gpscodemobile: expect.stringContaining('M51C') })

  await user.type(screen.getByPlaceholderText('Nhập tên điểm nhận, điểm giao'), 'thanh ha')
  await waitFor(() => expect(screen.queryByText('Đại lý Minh Phát')).toBeNull())
  await user.clear(screen.getByPlaceholderText('Nhập tên điểm nhận, điểm giao'))

  await user.click(screen.getByText('BỘ LỌC'))
  await user.click(await screen.findByText('Trạng thái điểm (0)'))
  await user.click(await screen.findByText('Rời điểm / Đã giao'))
  await user.click(screen.getByText('Áp dụng'))
  await waitFor(() => expect(screen.queryByText('Cửa hàng Thanh Hà')).toBeNull())
  expect(screen.getByText('Kho Tân Tạo')).toBeTruthy()

  // It outlasts the visit, and says so.
  goState('distribution_status')
  await screen.findByRole('button', { name: 'BỘ LỌC1' })
  await screen.findByText(/^Bộ lọc đang ẩn \d điểm\.$/)
  await user.click(screen.getByRole('button', { name: 'Bỏ lọc' }))
  await screen.findByText('Cửa hàng Thanh Hà')
  expect(screen.queryByText(/^Bộ lọc đang ẩn/)).toBeNull()
})

test.each([
  [
    'no running trip',
    (tenant: Tenant) => void (runningTrip(tenant).state = 'accepted'),
    'Chưa có chuyến đang chạy !!!',
  ],
  [
    'a trip that has ended meanwhile',
    (tenant: Tenant) => void (runningTrip(tenant).record.StatusOfDITOMasterID = tripStatus.completed),
    'Hiện tại chưa có chuyến đang chạy',
  ],
  [
    'a trip that the office has taken back to the plan',
    (tenant: Tenant) => void (runningTrip(tenant).record.StatusOfDITOMasterID = tripStatus.planned),
    'Hiện tại chưa có chuyến đang chạy',
  ],
])('with %s the board gives way to the accepted trips', async (_, prepare, toast) => {
  await openApp('distribution_status', { as: 'driver', prepare })
  await screen.findByText(toast)
  await screen.findByText('Đã nhận lệnh')
  expect(session.trip.running).toBe(false)
})

test('a delivery trip that the office has ended does not end the container trip that the phone follows', async () => {
  let end = () => {}
  await openApp('distribution_status', {
    as: 'everyone',
    prepare: tenant =>
      void (end = () => (runningTrip(tenant, 'everyone').record.StatusOfDITOMasterID = tripStatus.completed)),
  })
  await waitFor(() => expect(session.trip).toMatchObject({ running: true, container: false }))
  goState('container_status')
  await waitFor(() => expect(session.trip).toMatchObject({ running: true, container: true }))
  end()
  goState('distribution_status')
  await screen.findByText('Hiện tại chưa có chuyến đang chạy')
  expect(session.trip).toMatchObject({ running: true, container: true })
})

test('whoever has left the board is not led away by what it finds', async () => {
  let answer: ((rows: object[]) => void) | undefined
  await openApp('distribution_status', {
    as: 'driver',
    prepare: (_, server) =>
      server.answer('Distribution_MasterList', () => new Promise<object[]>(resolve => (answer = resolve))),
  })
  await waitFor(() => expect(answer).toBeTruthy())
  goState('driverMessage')
  await waitFor(() => expect(screen.queryByText('Chuyến đang chạy')).toBeNull())
  answer?.([])
  await answersHeard()
  expect(top.value?.state).toBe('driverMessage')
})

test('the board opens with the trip as it was loaded last, unless that has ended', async () => {
  const { tenant } = await openApp('distribution_status', { as: 'driver' })
  await screen.findByText('Cửa hàng Thanh Hà')
  const reopen = async () => {
    goState('driverMessage')
    await waitFor(() => expect(screen.queryByText('Cửa hàng Thanh Hà')).toBeNull())
    goState('distribution_status')
  }
  tenant.answer('Distribution_Item', () => new Promise(() => {}))
  await reopen()
  await screen.findByText('Cửa hàng Thanh Hà')
  apiService.setComplete()
  await reopen()
  await answersHeard()
  expect(screen.queryByText('Cửa hàng Thanh Hà')).toBeNull()
})

// The second one's site also counts his trips in the footer.
test.each(['driver', 'parcels'])('what %s has loaded on the board shows at its stops at once, and back', async as => {
  const { tenant, user } = await openApp('distribution_status', { as })
  const stop = await screen.findByText('Siêu thị Bình An Quận 8')
  await vi.waitUntil(() => !screen.queryByRole('status'))
  tenant.answer('all', () => new Promise(() => {}))
  await user.click(stop)
  await screen.findByRole('button', { name: 'VÀO' })
  expect(screen.queryByRole('status')).toBeNull()
  await user.click(screen.getByRole('button', { name: 'Quay lại' }))
  await screen.findByText('Đại lý Minh Phát')
  expect(screen.queryByRole('status')).toBeNull()
})

test.each([
  ['he has left a stop', () => write(apiService.url.DOD.App_ReadNotify, {})],
  ['another trip runs', () => apiService.setIDDITOMaster(1)],
])('the board shows nothing until the server has answered if %s since', async (_, happens) => {
  const { tenant } = await openApp('distribution_status', { as: 'driver' })
  await screen.findByText('Cửa hàng Thanh Hà')
  goState('driverMessage')
  await happens()
  tenant.answer('Distribution_Item', () => new Promise(() => {}))
  goState('distribution_status')
  await screen.findByRole('status')
  expect(screen.queryByText('Cửa hàng Thanh Hà')).toBeNull()
})

test('what a stop has read before a step does not come back on the board', async () => {
  const { tenant, user } = await openApp('distribution_status', { as: 'driver' })
  const tap = tapper(user)
  const stop = await screen.findByText('Đại lý Minh Phát')
  await vi.waitUntil(() => !screen.queryByRole('status'))
  tenant.answer('Distribution_Item', { fault: 'late', seconds: 0.3, times: 1 })
  tenant.answer('Distribution_Action', () => new Promise(() => {}))
  await user.click(stop)
  await tap('VÀO', 'Đồng ý')
  await waitFor(() => expect(postedActions(tenant)).toHaveLength(1))
  await pause(350)
  tenant.answer('Distribution_Item', () => new Promise(() => {}))
  await tap('Quay lại')
  await screen.findByText('LỘ TRÌNH')
  await answersHeard()
  expect(screen.queryByText('Đại lý Minh Phát')).toBeNull()
})

test('lists that the server leaves out are empty', async () => {
  const { user } = await openApp('distribution_status', {
    as: 'driver',
    prepare(tenant) {
      const { record } = runningTrip(tenant)
      Object.assign(record, { ListGroupProduct: null })
      Object.assign(record.ListLocation[0], { ListPhone: null })
    },
  })
  await user.click((await screen.findAllByText('Gọi'))[0])
  await screen.findByText('Liên hệ số điện thoại người gửi')
})

test('a paused trip is let go of: no position goes out for it any more', async () => {
  const { tenant, user } = await openApp('distribution_status', { as: 'driver' })
  await user.click(await screen.findByLabelText('Công cụ của chuyến'))
  await user.click(await screen.findByText('Tạm dừng chuyến'))
  await user.click(await screen.findByText('Xác nhận'))
  await screen.findByText('Chuyến đã được tạm dừng')
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'pauseTrip', OPSLocationID: expect.any(Number) }])
  expect([apiService.getIDDITOMaster(), session.trip.running]).toEqual([-1, false])
})

test('completing a trip names the deliveries that it cancels, and leads on', async () => {
  const { tenant, user } = await openApp('distribution_status', {
    as: 'driver',
    prepare: tenant => void Object.assign(runningTrip(tenant).record, { IsCompletedMobile: true, TypeOfTripID: 1 }),
  })
  await user.click(await screen.findByText('HOÀN THÀNH CHUYẾN'))
  expect((await screen.findByText('3 điểm')).parentElement?.textContent).toBe(
    'Có 3 điểm: Đại lý Minh Phát,Siêu thị Bình An Quận 8,Cửa hàng Thanh Hà sẽ tự động cập nhật Hủy giao hàng. Bạn có muốn tiếp tục?',
  )
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText('Đã nhận lệnh')
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'completemaster', TypeOfTripID: 1 }])
})

test('a yard is added after a stop, once though the answer is lost, and goes again', async () => {
  const { tenant, user } = await openApp('distribution_status', { as: 'driver' })
  await user.click((await screen.findAllByText('Thêm bãi'))[0])
  await user.click(await screen.findByText('Bãi xe: Bãi xe Bến Lức'))
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await user.click(screen.getByText('Đồng ý'))
  await user.click(await screen.findByText('OK'))
  await user.click(screen.getByText('Đồng ý'))
  await waitFor(() => expect(screen.queryByText('Đồng ý')).toBeNull())
  expect(postedActions(tenant)).toHaveLength(1)
  await user.click(await screen.findByText('Xóa bãi'))
  await user.click(await screen.findByText('Đồng ý'))
  await waitFor(() => expect(screen.queryByText('Xóa bãi')).toBeNull())
})

test('a driver’s note is saved once it has changed', async () => {
  const { tenant, user } = await openApp('distribution_status', { as: 'driver' })
  await user.click(await screen.findByLabelText('Công cụ của chuyến'))
  await user.click(await screen.findByText('Ghi chú chuyến'))
  await user.click(await screen.findByText('Lưu ghi chú'))
  await screen.findByText('Vui lòng sửa ghi chú trước')
  await user.click(screen.getByText('OK'))
  await user.click(screen.getByText('Sửa'))
  await user.type(document.querySelector('textarea')!, 'Giao cửa sau')
  await user.click(screen.getByText('Lưu ghi chú'))
  await waitFor(() =>
    expect(postedActions(tenant).at(-1)).toMatchObject({
      ActionType: 'notedriver',
      DITOItem: { Note1: 'Giao cửa sau' },
    }),
  )
})

test('the menu tells of a dispatcher’s note until it has been read', async () => {
  const { user } = await openApp('distribution_status', { as: 'Kho Tây Đô driver' })
  const menu = await screen.findByLabelText('Công cụ của chuyến')
  await waitFor(() => expect(menu.className).toContain('marked'))
  await user.click(menu)
  await user.click(await screen.findByText('Ghi chú chuyến'))
  await waitFor(() => expect(menu.className).not.toContain('marked'))
})

test('a trip whose check is refused by a code alone is not completed', async () => {
  const { tenant, user } = await openApp('distribution_status', {
    as: 'Kho Tây Đô driver',
    prepare(tenant, { answer }) {
      for (const stop of runningTrip(tenant).record.ListLocation) stop.DITOLocationStatusID = stopStatus.left
      answer('Distribution_Action', () => ({ ErrorCode: 'OpenLocation' }))
    },
  })
  await user.click(await screen.findByText('KIỂM TRA HOÀN THÀNH'))
  await user.click(await screen.findByText('OK'))
  expect(screen.queryByText('Bạn có chắc muốn hoàn thành chuyến này?')).toBeNull()
  expect(postedActions(tenant)).toHaveLength(1)
})

test('a cancelled delivery shows what became of it', async () => {
  await openApp('distribution_status', {
    as: 'driver',
    prepare(tenant) {
      const deliveries = runningTrip(tenant).record.ListLocation.slice(2)
      deliveries.forEach((stop, i) =>
        Object.assign(stop, { DITOLocationStatusID: stopStatus.cancelled, IsReturn: i > 0 }),
      )
    },
  })
  await screen.findByText('Hủy giao hàng')
  await waitFor(() => expect(screen.getAllByText('Đã hẹn giao')).toHaveLength(2))
})

test.each([
  ['lost', 1],
  ['cut', 2],
] as const)('goods are set down in a yard once, though the post was %s', async (fault, posts) => {
  const { tenant, user } = await openApp('distribution_status', {
    as: 'driver',
    prepare: site => void (runningTrip(site).record.IsMobileTruckAllowDropHub = true),
  })
  await user.click(await screen.findByLabelText('Công cụ của chuyến'))
  await user.click(await screen.findByText('Rã hàng'))
  await user.click((await screen.findAllByRole('option'))[0])
  await user.click(screen.getByText('Đồng ý'))
  const yard = async () => user.click(await screen.findByRole('option', { name: /Bến Lức/ }))
  tenant.answer('Distribution_Action', { fault, times: 1 })
  await yard()
  await user.click(await screen.findByText('OK'))
  await yard()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await screen.findByText('Bãi xe Bến Lức')
  expect(screen.queryByText('Đại lý Minh Phát')).toBeNull()
  expect(postedActions(tenant)).toHaveLength(posts)
})
