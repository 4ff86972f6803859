/*
 * Checks the customer's list of orders, from its filters and search to the trips of a single
 * order. `openList` sets up stored statuses, tenant flags and the steps that the tenant shows, and
 * `asked` reads the bodies of the requests that follow. Filter tests compare those bodies with
 * what was chosen, and search tests follow the paging. The last test opens an order directly and
 * compares the texts of its cards.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import type { OrderTrip } from '@/records/customer-orders'
import type { SysSetting } from '@/records/settings'
import { top } from '@/services/navigation'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { cookiesService } from '@/services/storage/cookies.service'

const owner = 'orderListCustomerComponent'
const page = 'Customer_List_Order'
/**
 * The plain list and the search use different operations; without a second argument the requests
 * of the plain list are returned.
 */
const asked = (tenant: TestTenant, operation: typeof page | 'Customer_List_Order_Change' = page) =>
  tenant.calls(operation) as Record<string, unknown>[]

interface Open {
  shown?: number[]
  chosen?: boolean[]
  flags?: TenantSettings
}
const openList = ({ shown, chosen, flags }: Open = {}) =>
  openApp('customer_order_list', {
    as: 'customer',
    prepare(_, server) {
      if (chosen) cookiesService.put(owner, 'ListStatusID', chosen)
      // `useOrderFilters` reads the flags once, when it is set up, so they must be in place before
      // the list opens.
      Object.assign(settingService.data, flags)
      server.answer('App_SYSSettingSystem', () => ({ ListMobileCustomerConfigOrderStatusFilterID: shown }))
    },
  })

// The stored flags are cut down to the steps shown. With [true, false, false, false] and steps 2
// and 4 shown, flags 2 and 4 are both false, so the request carries an empty ListStatusID and not
// all steps.
test.each<[Open, object]>([
  [{}, { ListStatusID: [1, 2, 3, 4], DateTypeID: 1, pageIndex: 1, ListCUSPartnerID: [] }],
  [{ chosen: [false, false, true, false], shown: [1, 2, 3, 4] }, { ListStatusID: [3] }],
  [{ chosen: [true, true, true, true], shown: [2, 4] }, { ListStatusID: [2, 4] }],
  [{ chosen: [true, false, false, false], shown: [2, 4] }, { ListStatusID: [] }],
  [{ flags: { IsPransk: true } }, { DateTypeID: 3 }],
])('with %j the list asks for %j', async (how, body) => {
  const { tenant } = await openList(how)
  await vi.waitFor(() => expect(asked(tenant)[0]).toMatchObject(body))
  // The fields stand directly in the body and are not wrapped in a `filter` object.
  expect(asked(tenant)[0]).not.toHaveProperty('filter')
})

test('a choice that shows nothing any more can be made anew, and one step is always chosen', async () => {
  const { user, tenant } = await openList({ chosen: [true, false, false, false], shown: [2, 4] })
  // Several buttons can have the same name; the last one in the document is tapped.
  const tap = async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  await tap(/BỘ LỌC/)
  await tap('Theo trạng thái')
  const dialog = within(await screen.findByRole('dialog', { name: 'Chọn trạng thái' }))
  expect(dialog.getAllByRole('option').map(({ textContent }) => textContent)).toEqual(['Kế hoạch', 'Hoàn tất'])
  // Neither of the two steps offered is marked, and this filter demands at least one, so it can't
  // be confirmed yet.
  expect(dialog.getByRole<HTMLButtonElement>('button', { name: 'Đồng ý' }).disabled).toBe(true)
  await user.click(dialog.getByRole('option', { name: 'Hoàn tất' }))
  await tap('Đồng ý')
  await vi.waitFor(() => expect(asked(tenant).at(-1)).toMatchObject({ ListStatusID: [4] }))
  // Choosing writes all four flags anew, so the old mark on step 1, which the tenant doesn't show,
  // is gone as well.
  expect(cookiesService.get(owner, 'ListStatusID')).toEqual([false, false, false, true])
})

test('a row for all places does not hide the orders', async () => {
  const { user, tenant } = await openList()
  tenant.answer('App_CUSLocation_List', () => [{ ID: -1, LocationName: 'Tất cả' }])
  for (const name of [/BỘ LỌC/, 'Theo điểm lấy hàng']) await user.click(await screen.findByRole('button', { name }))
  await user.click(await screen.findByRole('option', { name: 'Tất cả' }))
  // The first request has an empty ListCUSLocationID too. Only a request beyond this count proves
  // that the chosen row with ID -1 was left out.
  const before = asked(tenant).length
  await user.click(screen.getByRole('button', { name: 'Áp dụng' }))
  await vi.waitFor(() => expect(asked(tenant).length).toBeGreaterThan(before))
  expect(asked(tenant).at(-1)).toMatchObject({ ListCUSLocationID: [] })
})

// The same search field fills OrderCode for one tenant and OrderNote for the other; the field not
// used is sent as ''.
test.each([
  [{}, 'SO', { OrderCode: 'SO', OrderNote: '' }],
  [{ IsCorvanta: true }, 'gọi trước', { OrderCode: '', OrderNote: 'gọi trước' }],
])('a search of tenant %j goes on page after page', async (flags, text, found) => {
  const { user, tenant } = await openList({ flags })
  await screen.findAllByText('CHI TIẾT')
  await user.type(screen.getByPlaceholderText('Nhập mã đơn hàng'), `${text}{Enter}`)
  await vi.waitFor(() =>
    expect(asked(tenant, 'Customer_List_Order_Change').slice(0, 2)).toMatchObject([
      { ...found, PageIndex: 1, PageSize: 10, ListStatusID: [1, 2, 3, 4] },
      { ...found, PageIndex: 2 },
    ]),
  )
})

// One row is less than a page of 10, while ten rows fill it and leave open whether more follow. As
// the answer is the same for each page, repeated orders must neither be added nor keep the search
// going.
test.each([1, 10])('a search ends, though the server sends its first page again: %s found', async rows => {
  const { user, tenant } = await openList()
  await screen.findAllByText('CHI TIẾT')
  const found = Array.from({ length: rows }, (_, i) => ({ ID: i + 1, Code: `SO-${i}`, TypeStatusID: 1 }))
  // The first 29 requests get the rows; from the 30th on the promise stays pending.
  let answers = 0
  // An endless search would hold up the other tests.
  tenant.answer('Customer_List_Order_Change', () => (++answers < 30 ? found : new Promise(() => {})))
  await user.type(screen.getByPlaceholderText('Nhập mã đơn hàng'), 'SO{Enter}')
  await screen.findByText('SO-0')
  await waitFor(() => expect(document.querySelector('.end')).toBeNull())
  // Counted after the search has ended, so that orders added twice by a later page would show.
  expect(screen.getAllByText('CHI TIẾT')).toHaveLength(rows)
})

test('an order that was tapped shows its trips, and they open in their own kind', async () => {
  const { user, tenant } = await openList({ chosen: [false, false, true, false] })
  await user.click((await screen.findAllByText('CHI TIẾT'))[0])
  await waitFor(() => expect(top.value?.state).toBe('customer_order_detail'))
  const { id, TypeStatus } = top.value!.params
  // The status arrives as text, although the step's ID is the number 3.
  expect(TypeStatus).toBe('3')
  await vi.waitFor(() => expect(tenant.calls('Customer_List_Order_Master')).toEqual([{ orderID: id }]))
  await user.click(await screen.findByRole('button', { name: 'CHI TIẾT' }))
  // The sample order may have a trip of either kind, so both detail screens are accepted.
  await waitFor(() => expect(top.value?.state).toMatch(/^customer_(cont|truck)_master_detail$/))
  expect(top.value!.params.orderID).toBe(id)
})

const trip = {
  OrderID: 7,
  TOMasterID: 70,
  TOMasterCode: 'D70',
  VehicleCode: '51C',
  RomoocRegNo: '51R',
  DriverName: 'Tư',
}
const row = (TypeOfCheckStatus: number, more: Partial<OrderTrip> = {}): OrderTrip => ({
  ...trip,
  TypeOfCheckStatus,
  ...more,
})

// Expected texts are those of whole cards, run together. In the first case the rows with -1 and 0
// give a single card, with 1250 written as 1,250. In the second, the trip with an OPSContainerID
// also names its RomoocRegNo: '51C - 51R'.
test.each<[string, SysSetting, OrderTrip[], string[]]>([
  [
    'nothing is planned',
    { IsMobileShowOrderDetailNotTrip: true, IsMobileCustomerRate: true },
    [row(-1), row(0, { ProductName: 'Gạo', Quantity: 1250 })],
    ['ĐÃ GỬI Đ.P NHƯNG CHƯA LẬP CHUYẾNGạoSố lượng: 1,250Đơn vị: Ghi chú: '],
  ],
  [
    'one trip is',
    { IsMobileShowOrderDetailNotTrip: true },
    [row(0), row(1), row(2, { OPSContainerID: 5, TOMasterCode: 'C70' })],
    ['ĐÃ GỬI Đ.P NHƯNG CHƯA LẬP CHUYẾN', 'KẾ HOẠCH51CD70TưCHI TIẾT', 'ĐANG VẬN CHUYỂN51C - 51RC70TưCHI TIẾT'],
  ],
  ['goods are not asked for', {}, [row(-1)], ['ĐƠN CHƯA GỬI ĐIỀU PHỐI']],
])('an order of which %s', async (_, settings, rows, texts) => {
  await openApp('customer_order_detail', {
    as: 'customer',
    params: { id: 7, OrderCode: 'SO7', TypeStatus: 2 },
    prepare(_, server) {
      server.answer('App_SYSSettingSystem', () => settings)
      server.answer('Customer_List_Order_Master', () => rows)
    },
  })
  // Compares the complete list of cards in order, so a surplus card fails as well.
  await waitFor(() => expect([...document.querySelectorAll('.card')].map(card => card.textContent)).toEqual(texts))
})
