/*
 * Drives the page of one order in the running app, against a tenant whose records and answers each
 * test can change. A test opens the order, types and taps as a driver would, then compares the
 * fields, the buttons and the posted actions. The record that openOrder hands out belongs to the
 * tenant, so it shows what the server has taken, and a change to it reaches the page with the next
 * loading.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { goState, top } from '@/services/navigation'
import { renewScreen } from '@/services/unsent'
import { tripID } from '../../../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'

const trip = tripID('NHAN-1')

interface Given {
  trip?: Partial<DITOMaster>
  stop?: Partial<DITOLocation>
  lines?: Partial<DITOGroupProduct>
  /** The second order brings something back. */
  place?: 1 | 2
  OrderID?: number
}

/**
 * Opens the order at the trip's first stop. The changes are made in prepare, before the page
 * loads. Without an OrderID it is derived from the place: 1 gives trip * 10,000, 2 gives one more.
 */
async function openOrder({
  trip: more = {},
  stop = {},
  lines = {},
  place = 1,
  OrderID = trip * 10_000 + place - 1,
}: Given = {}) {
  let record!: DITOMaster
  const { tenant, user } = await openApp('distribution_meridox_showOrderDetail', {
    as: 'receives',
    params: { ID: trip * 100 + 1, OrderID },
    prepare(tenant) {
      record = driversTrips(tenant, 'receives')[0].record
      Object.assign(record, more)
      Object.assign(record.ListLocation[0], { IsMobileTruckConstraintDriverCheckSO: false, ...stop })
      // The case's own fields come last and win over the 60 planned and 60 received. They go to
      // all lines of the trip, not just to those of the opened order.
      record.ListGroupProduct.forEach(line => Object.assign(line, { QuantityPlan: 60, QuantityTranfer: 60 }, lines))
    },
  })
  const see = (text: string | RegExp) => screen.findByText(text)
  // Either text ends the wait, so that the tests for an order that can't be found get through here
  // as well.
  await see(/Xác Nhận Thực Nhận|Không tìm thấy/)
  const quantity = () => screen.getAllByLabelText<HTMLInputElement>(/^Thực nhận/)[0]
  const weight = () => screen.getByLabelText<HTMLInputElement>(/Tổng Kg/)
  const note = () => screen.getByLabelText<HTMLTextAreaElement>(/Tài xế ghi chú/)
  return {
    tenant,
    user,
    record,
    see,
    quantity,
    weight,
    note,
    // Tabbing out belongs to the entry: "Lưu" is disabled as long as a figure has the focus.
    async type(field: HTMLElement, text: string) {
      await user.clear(field)
      await user.type(field, text)
      await user.tab()
    },
    async tap(...names: (string | RegExp)[]) {
      // Of several buttons with this name the last one is tapped. A question's "Lưu" can thus be
      // reached while the page has one too.
      for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    },
    openTab: async (name: RegExp) => user.click(await screen.findByRole('tab', { name })),
    offers: (name: string) => !!screen.queryByRole('button', { name }),
    posted: () => postedActions(tenant),
    lines: () => record.ListGroupProduct.filter(line => line.OrderID === OrderID),
  }
}

// Only a weighed vehicle, such as kind 6, shows the field for the total weight and sends
// NumberData. The lines that the driver left alone go out too, with their loaded 60.
test.each([
  [6, { NumberData: 1250.5 }],
  [1, {}],
])('what was taken on board is saved for the whole order, by a vehicle of kind %i', async (TypeOfVehicleID, weight) => {
  const at = await openOrder({ trip: { TypeOfVehicleID } })
  await at.type(at.quantity(), '55')
  if (TypeOfVehicleID === 6) await at.type(at.weight(), '1250.5')
  else expect(screen.queryByLabelText(/Tổng Kg/)).toBeNull()
  await at.tap('Lưu')
  // "Đóng lại" takes the place of "Lưu" once there are no unsaved figures, so waiting for it means
  // waiting for the save to be through.
  await screen.findByRole('button', { name: 'Đóng lại' })
  const [first, ...others] = at.lines()
  expect(at.posted()).toEqual([
    {
      ActionType: 'editgroupstock',
      DITOMasterID: trip,
      OPSLocationID: trip * 100 + 1,
      CATLocationID: at.record.ListLocation[0].LocationID,
      Version: expect.any(String),
      VersionString: expect.any(String),
      IsStock: true,
      OrderID: trip * 10_000,
      ListGroup: [{ ID: first.ID, QuantityTranfer: 55 }, ...others.map(({ ID }) => ({ ID, QuantityTranfer: 60 }))],
      ...weight,
    },
  ])
  expect(at.quantity().value).toBe('55')
})

test('figures and note live side by side until the server has taken each of them', async () => {
  const at = await openOrder()
  await at.type(at.quantity(), '55')
  await at.type(at.weight(), '300')
  await at.openTab(/Đơn Hàng/)
  await at.type(at.note(), 'Thiếu 5 bao')
  at.tenant.answer('Distribution_Action', { fault: 'refused', text: 'Đơn đang được <b>xử lý</b>.', times: 1 })
  await at.tap('Lưu Ghi Chú')
  await at.see('xử lý')
  await at.tap('Đóng')
  expect(at.note().value).toBe('Thiếu 5 bao')

  await at.tap('Lưu Ghi Chú')
  await waitFor(() => expect(at.lines()[0].CustomOrderNote).toBe('Thiếu 5 bao'))
  expect(at.posted().at(-1)).toEqual({
    ActionType: 'orderNote',
    DITOMasterID: trip,
    OPSLocationID: trip * 100 + 1,
    CATLocationID: at.record.ListLocation[0].LocationID,
    Version: expect.any(String),
    VersionString: expect.any(String),
    OrderID: trip * 10_000,
    Note: 'Thiếu 5 bao',
  })
  // This second note stays unsaved while the figures go out below. Saving either kind of entry
  // loads the trip again, which must not wipe the other.
  await at.type(at.note(), 'Thiếu 5 bao, kho hẹn mai')
  await at.openTab(/Hàng hoá/)
  expect([at.quantity().value, at.weight().value]).toEqual(['55', '300'])

  // The answer is lost, though the server has it all.
  at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  // The "OK" closes the message about the lost answer. The figures count as saved as soon as the
  // loaded trip shows 55 and 300 itself, even if nothing has marked them.
  await at.tap('Lưu', 'OK')
  await screen.findByRole('button', { name: 'Đóng lại' })
  expect([at.quantity().value, at.weight().value]).toEqual(['55', '300'])
  await at.openTab(/Đơn Hàng/)
  expect(at.note().value).toBe('Thiếu 5 bao, kho hẹn mai')
})

// While the trip still shows 250.5, the accepted 1250.5 is laid over it, so saving just a quantity
// sends 1250.5 again. Once the trip shows something other than 250.5, that counts: the office's
// 1200 appears and goes out with the last save.
test('a saved weight stays until the trip shows another one, which then goes out', async () => {
  const at = await openOrder()
  let shown = 250.5
  // The server shows an accepted weight late. At first only the order's first line has one.
  at.lines().forEach((line, i) => {
    const get = () => (i && shown === 250.5 ? null : shown)
    // The empty setter swallows what the server writes, so the test alone decides what is shown.
    // Without a setter the assignment would throw in a module.
    Object.defineProperty(line, 'CustomOrderKg', { get, set() {}, enumerable: true })
  })
  async function save(field: HTMLElement, text: string) {
    await at.type(field, text)
    await at.tap('Lưu')
    await screen.findByRole('button', { name: 'Đóng lại' })
  }
  await save(at.weight(), '1250.5')
  await save(at.quantity(), '55')
  shown = 1250.5
  await save(at.quantity(), '57')
  // The office corrects it.
  shown = 1200
  await renewScreen()
  await waitFor(() => expect(at.weight().value).toBe('1,200'))
  await save(at.quantity(), '56')
  expect(at.posted().map(({ NumberData }) => NumberData)).toEqual([1250.5, 1250.5, 1250.5, 1200])
})

// The last two values are the weight shown at the end and whether "Lưu" is still offered. An order
// that comes back keeps it because its figures have been opened; the late weight keeps it because
// 1250.5 still differs from the shown 250.5.
test.each([
  ['an order', 1, '1,200', false],
  ['one that comes back, which the driver saves once more', 2, '1,200', true],
  ['one whose weight the server shows late', 1, '1,250.5', true],
] as const)(
  'what arrived although the answer was lost does not hide the office’s corrections: %s',
  async (_, place, weight, isOpen) => {
    const at = await openOrder({ place })
    const [line] = at.lines()
    if (weight === '1,250.5')
      Object.defineProperty(line, 'CustomOrderKg', { get: () => 250.5, set() {}, enumerable: true })
    await at.type(at.quantity(), '55')
    await at.type(at.weight(), '1250.5')
    at.tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
    await at.tap('Lưu', 'OK')
    // The trip has to be loaded with the 55 before the office changes it. A typed entry is dropped
    // only when the trip shows the same value; if 57 came first, 55 would remain as unsaved.
    await renewScreen()
    Object.assign(line, { QuantityTranfer: 57, CustomOrderKg: 1200 })
    await renewScreen()
    await waitFor(() => expect([at.quantity().value, at.weight().value]).toEqual(['57', weight]))
    expect(at.offers('Lưu')).toBe(isOpen)
  },
)

// Typing 50 over the loaded 60 makes the order unsaved, and typing 60 again undoes that, since the
// entries are compared with the trip.
test('an order counts as changed by what is typed, not by a look at it', async () => {
  const at = await openOrder()
  await at.user.click(at.weight())
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Đóng lại' }).disabled).toBe(true)
  await at.user.tab()
  expect(at.offers('Lưu')).toBe(false)
  await at.type(at.quantity(), '50')
  expect(at.offers('Đóng lại')).toBe(false)
  await at.type(at.quantity(), '60')
  expect(at.offers('Đóng lại')).toBe(true)
  expect(at.offers('Đặt lại số lượng')).toBe(false)
})

// After the save, merely opening a figure starts a new count that is seen but not saved. For an
// order that comes back this is enough to offer "Lưu", though no number has changed.
test('the figures of an order that comes back can be set to nothing, once; a look at them is to be saved', async () => {
  const at = await openOrder({ place: 2 })
  await at.tap('Đặt lại số lượng')
  expect(at.quantity().value).toBe('0')
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Đặt lại số lượng' }).disabled).toBe(true)
  await at.tap('Lưu')
  await screen.findByRole('button', { name: 'Đóng lại' })
  await at.user.click(at.quantity())
  await at.user.tab()
  expect(at.offers('Lưu')).toBe(true)
  expect(screen.getByRole('button', { name: 'Quay lại' })).toBeTruthy()
})

// The cases pin the limit: with 60 planned, 180 is questioned and 179 is not, and with nothing
// planned even 1 is. Turning the question down must post nothing.
test.each([
  [60, '180', true],
  [60, '179', false],
  [0, '1', true],
])('%i are planned and %s received: asks %s', async (QuantityPlan, typed, asks) => {
  const at = await openOrder({ lines: { QuantityPlan, QuantityTranfer: QuantityPlan } })
  await at.type(at.quantity(), typed)
  await at.tap('Lưu')
  if (asks) {
    await at.see(/^Sản lượng thực nhận chênh lệch nhiều so với kế hoạch/)
    await at.tap('Hủy')
    expect(at.posted()).toEqual([])
    await at.tap('Lưu', 'Lưu')
  }
  await waitFor(() => expect(at.posted()).toHaveLength(1))
})

// Confirming the goods leads on to the departure, which the guard refuses because of the unsaved
// 55. After "Lưu" the driver taps nothing more, yet locationleave follows, and the order of the
// posted actions proves that the figures went first.
test('the stop is left by itself once the driver has checked his goods, and has saved what he typed', async () => {
  const at = await openOrder({ stop: { IsMobileTruckConstraintDriverCheckSO: true } })
  await at.type(at.quantity(), '55')
  await at.openTab(/Đơn Hàng/)
  await at.tap('Kiểm tra nhận hàng', 'Xác nhận nhận hàng', 'Đồng ý')
  await at.see('Vui lòng lưu sản lượng thực nhận trước khi rời điểm.')
  await at.tap('OK', 'Lưu')
  await at.see('Thông Tin Vận Chuyển')
  expect(at.posted().map(({ ActionType }) => ActionType)).toEqual(['confirmCheckSO', 'editgroupstock', 'locationleave'])
  expect(at.lines()[0].QuantityTranfer).toBe(55)
})

test('a late answer leads nobody away', async () => {
  const at = await openOrder()
  await at.type(at.quantity(), '55')
  at.tenant.answer('Distribution_Action', { fault: 'late', seconds: 0.5, times: 1 })
  await at.tap('Lưu')
  goState('notification')
  await waitFor(() => expect(at.lines()[0].QuantityTranfer).toBe(55))
  // Waits longer than the half second of delay, so the answer has surely come before the state is
  // checked.
  await new Promise(done => setTimeout(done, 700))
  expect(top.value?.state).toBe('notification')
  expect(at.posted()).toHaveLength(1)
})

// The first case asks for an ID that no line has. The second cancels every line, and the page
// leaves out cancelled orders.
test.each<[string, Given]>([
  ['nobody knows', { OrderID: 1 }],
  ['has been cancelled since', { lines: { IsCancelDelivery: true } }],
])('an order that %s is missed in plain words', async (_, given) => {
  const at = await openOrder(given)
  await at.see('Không tìm thấy đơn hàng này tại điểm nhận hàng.')
  expect(at.offers('Lưu Ghi Chú')).toBe(false)
})

// The first case changes only the stop's status, the second only the order's lines. Each has to
// lock both fields by itself.
test.each<[string, Given]>([
  ['before the arrival', { stop: { DITOLocationStatusID: stopStatus.planned } }],
  ['while the dispatcher looks at the order', { lines: { StatusActionRequestID: 1 } }],
])('nothing is filled in %s', async (_, given) => {
  const at = await openOrder(given)
  expect([at.quantity().disabled, at.weight().disabled]).toEqual([true, true])
})
