/*
 * Drives the page that adds orders to a trip through its buttons and fields, against the tenant
 * that `openApp` hands back. Results are read on two sides: `saved` gives what the page has sent,
 * `loaded` what the driver's trip then holds. The tests with a fault need this difference, because
 * a request can be stored without its answer coming back, or be sent without being stored. `tap`
 * and `find` wait for what they need, so their order in a test is the order of the user's steps.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { tripID } from '../../../../server/data/trips'
import { driversTrips } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import type { OrderLine } from '@/records/warehouse'
import { goState, top } from '@/services/navigation'

const masterID = tripID('KHO-RONG-1')

/**
 * `prepare` goes on to `openApp`, so that a test can set answers that already hold for the first
 * load of the trip.
 */
async function open(prepare?: Parameters<typeof openApp>[1]['prepare']) {
  const at = await openApp('stock_add_order_into_master', { as: 'warehouse', params: { masterID }, prepare })
  const { user, tenant } = at
  // Clicks one after the other, waiting until a button of that name is there. If several have the
  // name, the last in the document is taken.
  const tap = async (...names: string[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  return {
    ...at,
    tap,
    // Needs the search dialog to be open. Waiting for the cell of a code keeps the next code from
    // being typed before the first is found.
    async find(...codes: string[]) {
      for (const code of codes) {
        await user.type(await screen.findByPlaceholderText('Nhập mã đơn hàng'), `${code}{Enter}`)
        await screen.findByRole('cell', { name: code })
      }
    },
    // The operation also carries searches, so its calls are narrowed to `saveMaster`. A request
    // counts here even if its answer was lost.
    saved: () =>
      tenant
        .calls('StockAddOrderIntoMaster_Action')
        .map(call => (call as { action: { ActionType: string; MasterItem: { ListDetails: OrderLine[] } } }).action)
        .filter(({ ActionType }) => ActionType === 'saveMaster')
        .map(({ MasterItem }) => MasterItem.ListDetails),
    /** What its driver finds on it. */
    loaded: () =>
      driversTrips(
        tenant.tenants.find(({ id }) => id === 'mekong')!,
        'loading',
      )
        .find(({ record }) => record.ID === masterID)!
        .record.ListGroupProduct.map(({ OrderCode, QuantityPlan }) => [OrderCode, QuantityPlan]),
  }
}

test('orders are found by their codes, and each line goes along as it was chosen last', async () => {
  const { user, tap, find, saved, loaded } = await open()
  await tap('Lưu')
  await screen.findByText('Vui lòng thêm đơn trước')
  await tap('OK', 'Thêm đơn')
  await find('DH-100', 'DH-101')
  // DH-100 is in the dialog already: a second search brings a message, not a second row.
  await user.type(screen.getByPlaceholderText('Nhập mã đơn hàng'), 'DH-100{Enter}')
  await screen.findByText('Đơn hàng DH-100đã tồn tại!')
  await tap('OK')
  const [quantity] = screen.getAllByLabelText<HTMLInputElement>('Số lượng')
  // The field starts with the largest quantity that may be taken, so one more must be refused
  // while 5 is accepted.
  const most = Number(quantity.value)
  await user.clear(quantity)
  await user.type(quantity, String(most + 1))
  await tap('Đồng ý')
  await screen.findByText('Sản lượng nhận không hợp lý!')
  await tap('OK')
  await user.clear(quantity)
  await user.type(quantity, '5')
  await tap('Đồng ý', 'Thêm đơn')
  // The lines of DH-101 were all taken in the first round, so the search has nothing left to
  // offer.
  await user.type(await screen.findByPlaceholderText('Nhập mã đơn hàng'), 'DH-101{Enter}')
  await screen.findByText('Đơn hàng DH-101 đã thêm hết các chi tiết vào chuyến trước đó!')
  await tap('OK', 'Hủy Bỏ', 'Lưu')
  await screen.findByText('Bạn có muốn thêm đơn vào chuyến KHO-RONG-1?')
  await tap('Đồng ý')
  await screen.findByText('Thêm đơn vào chuyến thành công.')
  expect(top.value?.state).toBe('stock_list_master')
  // The first tap on 'Lưu', with no goods gathered, must not have sent anything.
  expect(saved()).toHaveLength(1)
  expect(loaded()).toContainEqual(['DH-100', 5])
  expect(new Set(loaded().map(([code]) => code))).toEqual(new Set(['DH-100', 'DH-101']))
})

test('goods that are found under a second code of an order join its row', async () => {
  const { tenant, user, tap, find, saved } = await open()
  await tap('Thêm đơn')
  await find('DH-100')
  // A line has one checkbox, so this count also tells further down how many lines must be sent.
  const lines = screen.getAllByRole('checkbox').length
  const more = { ID: 9, OrderCode: 'DH-100', ProductName: 'Bánh quy', QuantityPlan: 2, QuantityPlanEdit: 2 }
  // This answer stands in for the whole operation, saving included. It therefore has to be cleared
  // before the goods are saved.
  tenant.answer('StockAddOrderIntoMaster_Action', () => ({ ListOPSGroupProduct: [more] }))
  await user.type(await screen.findByPlaceholderText('Nhập mã đơn hàng'), 'KH-7{Enter}')
  await screen.findByText('Bánh quy')
  expect(screen.getAllByRole('cell', { name: 'DH-100' })).toHaveLength(1)
  expect(screen.getAllByRole('checkbox')).toHaveLength(lines + 1)
  tenant.instead.clear()
  await tap('Đồng ý', 'Lưu', 'Đồng ý')
  await waitFor(() => expect(saved()[0]).toHaveLength(lines + 1))
})

test('after a lost answer no goods are lost, and none go twice beside those that have joined them', async () => {
  const { tenant, tap, find, saved, loaded } = await open()
  await tap('Thêm đơn')
  await find('DH-102')
  // With 'lost' the goods are stored but the page gets no answer, so DH-102 is on the trip while
  // the page still holds it.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Đồng ý', 'Lưu', 'Đồng ý')
  await screen.findByText(/Mất kết nối/)
  await tap('OK', 'Thêm đơn')
  await find('DH-103')
  // This attempt finds DH-102 stored and sends nothing. It takes DH-102 off the gathered goods and
  // tells the user, and DH-103 goes with the next 'Lưu'.
  await tap('Đồng ý', 'Lưu', 'Đồng ý')
  await screen.findByText(/^Nội dung gửi lần trước đã được lưu/)
  await tap('OK', 'Lưu', 'Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('stock_list_master'))
  expect(saved().map(lines => new Set(lines.map(({ OrderCode }) => OrderCode)))).toEqual([
    new Set(['DH-102']),
    new Set(['DH-103']),
  ])
  expect(new Set(loaded().map(([code]) => code))).toEqual(new Set(['DH-102', 'DH-103']))
})

test('more of goods that the trip has already goes out again if its request was cut', async () => {
  const { tenant, user, tap, find, loaded } = await open()
  const put = async (quantity: string) => {
    await tap('Thêm đơn')
    await find('DH-104')
    // Unticks all lines but the first, so that a single quantity decides the result.
    for (const box of screen.getAllByRole('checkbox').slice(1)) await user.click(box)
    const [field] = screen.getAllByLabelText('Số lượng')
    await user.clear(field)
    await user.type(field, quantity)
    await tap('Đồng ý', 'Lưu', 'Đồng ý')
  }
  await put('5')
  // The 5 must be stored before the page is opened again, or the second round would start from a
  // trip without them.
  await waitFor(() => expect(loaded()).toEqual([['DH-104', 5]]))
  goState('stock_add_order_into_master', { masterID })
  // With 'cut' the request never takes effect: the trip stays at 5. As 5 - 5 is not 3, the goods
  // count as not stored and go again, which gives 8. Merely finding the line on the trip would
  // prove nothing here.
  tenant.answer('writes', { fault: 'cut', times: 1 })
  await put('3')
  await screen.findByText(/Mất kết nối/)
  await tap('OK', 'Lưu', 'Đồng ý')
  await waitFor(() => expect(loaded()).toEqual([['DH-104', 8]]))
})

test('a trip that is refused can be asked for again, and takes nothing before it is there', async () => {
  const { tenant, tap } = await open((_, server) =>
    server.answer('StockAddOrderIntoMaster_Action', () => ({ ErrorMessage: 'Chuyến đang khóa.' })),
  )
  await screen.findByText('Chuyến đang khóa.')
  await tap('Đóng')
  expect(screen.queryByRole('button', { name: 'Lưu' })).toBeNull()
  // Cleared before the retry, which would otherwise get the same refusal.
  tenant.instead.clear()
  await tap('Tải lại')
  await screen.findByText('KHO-RONG-1')
  await screen.findByRole('button', { name: 'Lưu' })
})
