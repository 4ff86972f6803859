/*
 * Opens the customer's dashboard against a test tenant and checks what it draws, asks for, keeps
 * and opens. `open` supplies the tenant's settings and the counts, and the tests then drive the
 * page by its visible names. What is drawn is read with `tiles` and `bars`, requests with
 * `tenant.calls`, and stored choices from the cookie service. The last test also follows a tap
 * into the list of orders, whose stored filter the dashboard writes.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { VERSION_STRING } from '@/app/build'
import { apiService } from '@/services/api/api.service'
import { top } from '@/services/navigation'
import { cookiesService } from '@/services/storage/cookies.service'
import { openApp } from '../../../../tests/open-app'

const owner = 'dashboardCustomerComponent'
const orders = 'Manager_Customer_DashBoard'
const tiles = () => [...document.querySelectorAll('.tile small')].map(caption => caption.textContent)
/**
 * Throws while the table is missing, so `waitFor` tries again until it is drawn. The name is that
 * of the default unit, so this finds nothing once another unit is chosen.
 */
const bars = () =>
  within(screen.getByRole('table', { name: 'Đơn hàng' }))
    .getAllByRole('row')
    .map(row => row.textContent)

/** Opens the dashboard of a tenant that shows these steps to its customers. */
const open = (shown: number[] | undefined, settings: Promise<void> = Promise.resolve()) =>
  openApp('dashboard_customer_order', {
    as: 'customer',
    prepare(_, server) {
      // The reply hangs on `settings`, so a test can decide when the settings arrive. By default
      // they come at once.
      server.answer('App_SYSSettingSystem', () =>
        settings.then(() => ({ ListMobileCustomerConfigOrderStatusFilterID: shown })),
      )
      // Four figures for the steps and then their sum: 10 + 20 + 30 + 40 = 100.
      server.answer(orders, () => ({ ListData: [10, 20, 30, 40, 100].map(Value => ({ Value })) }))
    },
  })

// The total has a box only in the case with all four steps, and no bar there. Without a configured
// list no box is expected, but a bar for each of the five figures.
test.each([
  { shown: [1, 2, 3, 4], boxes: ['MỚI TẠO', 'KẾ HOẠCH', 'V.CHUYỂN', 'HOÀN TẤT', 'TỔNG ĐH'], columns: 4 },
  { shown: [2, 3], boxes: ['KẾ HOẠCH', 'V.CHUYỂN'], columns: 2 },
  { shown: undefined, boxes: [], columns: 5 },
])('a customer sees the steps that his tenant shows: $shown', async ({ shown, boxes, columns }) => {
  // The promise below runs its function at once, so `arrive` is already the real resolver when it
  // is called.
  let arrive = () => {}
  const { tenant } = await open(shown, new Promise(resolve => (arrive = resolve)))
  await vi.waitFor(() => expect(tenant.calls(orders)).toHaveLength(1))
  // The counts have been asked for but may not be drawn yet. Without this pause the next check
  // could pass merely because it looked too early.
  await new Promise(resolve => setTimeout(resolve, 50))
  // Before the settings are there nothing shows that they may hide.
  expect([tiles(), screen.queryByRole('table')]).toEqual([[], null])
  arrive()
  await waitFor(() => expect(bars()).toHaveLength(columns))
  expect(tiles()).toEqual(boxes)
})

test('unit and date are chosen, kept, and sent with the days', async () => {
  const { user, tenant } = await open([1, 2, 3, 4])
  const tap = async (role: 'button' | 'option', name: string) => user.click(await screen.findByRole(role, { name }))
  await screen.findByRole('table', { name: 'Đơn hàng' })
  // `load` writes its period to the time filter before it asks, so the same days can be read back
  // from there.
  expect(tenant.calls(orders)).toEqual([
    {
      typeDashBoard: 0,
      TypeOfDateID: 0,
      dtfrom: apiService.getTimeFilter().startTime!.toISOString(),
      dtto: apiService.getTimeFilter().endTime!.toISOString(),
      Version: VERSION_STRING,
      VersionString: VERSION_STRING,
    },
  ])
  // The first round picks a unit and leaves with 'Đóng', which must discard it. The second picks
  // another and saves it.
  await tap('button', 'BỘ LỌC')
  await tap('button', 'Theo đơn vị tính')
  await tap('option', 'Khối')
  await tap('button', 'Đóng')
  await tap('button', 'BỘ LỌC')
  await tap('button', 'Theo đơn vị tính')
  await tap('option', 'Tấn')
  await tap('button', 'Lưu')
  await screen.findByRole('table', { name: 'Tấn' })
  await tap('button', 'BỘ LỌC')
  await tap('button', 'Theo loại ngày')
  await tap('option', 'ATD-Ngày thực tế bắt đầu vận chuyển')
  // Three requests: on opening, after 'Lưu', and after the date, which applies without a button. A
  // fourth would mean that the discarded unit was sent too.
  await vi.waitFor(() => expect(tenant.calls(orders)).toHaveLength(3))
  expect(tenant.calls(orders).at(-1)).toMatchObject({ typeDashBoard: 1, TypeOfDateID: 1 })
  expect(cookiesService.get(owner, 'popupdataChartUnitType')).toMatchObject({ listChartUnitTypeID: [1] })
  expect(cookiesService.get(owner, 'popupdataTypeOfDate')).toContainEqual({
    ID: 1,
    Name: 'ATD-Ngày thực tế bắt đầu vận chuyển',
    isCheck: true,
  })
})

test('figures never stand below the name of another unit', async () => {
  const { user, tenant } = await open([1, 2, 3, 4])
  await screen.findByRole('table', { name: 'Đơn hàng' })
  // From here on the counts can't be loaded. `load` drops the old figures before it asks, so no
  // table may remain after the failure.
  tenant.answer(orders, { fault: 'lost' })
  for (const name of ['BỘ LỌC', 'Theo đơn vị tính']) await user.click(await screen.findByRole('button', { name }))
  await user.click(await screen.findByRole('option', { name: 'Tấn' }))
  await user.click(screen.getByRole('button', { name: 'Lưu' }))
  await screen.findByText(/Mất kết nối/)
  expect(screen.queryByRole('table')).toBeNull()
})

test('a box opens the list of orders with its step, and the moving ones can be looked at closer', async () => {
  const { user, tenant } = await open([1, 2, 3, 4])
  tenant.answer('Manager_Customer_DashBoard_Tranfer', () => ({
    ValueGetting: 1,
    ValueTaking: 2,
    ValueDelivering: 3,
    ValueDelivery: 4,
  }))
  await user.click(await screen.findByRole('button', { name: '(i) Chi tiết' }))
  const dialog = await screen.findByRole('dialog', { name: 'Tình hình vận chuyển chi tiết' })
  // Caption and figure are read as one text, so 'Số đơn đi lấy1' is the caption followed by
  // ValueGetting, 1.
  expect([...dialog.querySelectorAll('dl > div')].map(fact => fact.textContent)).toEqual([
    'Số đơn đi lấy1',
    'Số đơn đang lấy2',
    'Số đơn đi giao3',
    'Số đơn đang giao4',
  ])
  const chosen = () => cookiesService.get('orderListCustomerComponent', 'ListStatusID')
  expect(chosen()).toBeNull()
  await user.click(within(dialog).getByRole('button', { name: 'Đóng' }))
  await user.click(screen.getByRole('button', { name: /^V\.CHUYỂN/ }))
  await waitFor(() => expect(top.value?.state).toBe('customer_order_list'))
  // One flag for each step, at the place ID - 1: the moving step has ID 3, so the third flag is
  // set.
  expect(chosen()).toEqual([false, false, true, false])
})
