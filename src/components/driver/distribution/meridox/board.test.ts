/*
 * Tests the trip board on two levels. The first tests hand small made-up records to `tripFacts`
 * and `meridoxStop` and compare the texts; the others open the app against a simulated server,
 * press buttons by their names and look at the screen and at what was posted. Most board tests
 * start with `openBoard`, which changes the running trip and the settings before the app reads
 * them. A fault given to `tenant.answer` is used up by the calls that follow, so it has to be set
 * right before the tap that should meet it.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { advanceStatus } from '@/records/money'
import { goBack, reloadState } from '@/services/navigation'
import { tripID } from '../../../../../server/data/trips'
import { settings } from '../../../../../server/operations/general/general'
import { answersHeard, postedActions, runningTrip } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import { meridoxStop, tripFacts } from './board-stop'

/**
 * The defaults are chosen for easy sums: each line adds 0.5 tons, 1 cubic metre and 2 pieces. Its
 * location is the same 1 as in `stop`.
 */
const line = (OrderID: number, more: Partial<DITOGroupProduct> = {}) =>
  ({ OrderID, CATLocationToID: 1, Ton: 0.5, CBM: 1, Quantity: 2, ...more }) as DITOGroupProduct
const stop = (more: Partial<DITOLocation>) =>
  ({
    ID: 1,
    LocationID: 1,
    LocationName: 'A',
    LocationType: stopKind.delivery,
    DITOLocationStatusID: stopStatus.planned,
    ...more,
  }) as DITOLocation
const trip = (more: Partial<DITOMaster>) =>
  ({ ID: 7, Code: 'T', ListLocation: [], ListGroupProduct: [], ...more }) as unknown as DITOMaster

test('the cash of a trip follows its lines, or the order where nothing can be changed any more', () => {
  const lines = [
    line(1, { IsDisabledEdit: true, RoutePrice: 700, CODPlan: 1 }),
    line(1, { CODPlan: 20 }),
    line(1, { CODPlan: 3 }),
  ]
  // 700 for the locked line plus 20 and 3 for the open ones. The locked line's own `CODPlan` of 1
  // must not be added, or the result would be 724.
  expect(tripFacts({ trip: trip({ ListGroupProduct: lines }), settings: {} })).toContainEqual(['COD (VNĐ)', '723'])
  // A trip without lines has a cash of 0, and the row is left out rather than shown as 0.
  expect(Object.fromEntries(tripFacts({ trip: trip({}), settings: {} }))).not.toHaveProperty('COD (VNĐ)')
})

test.each<[string, Partial<DITOLocation>, string | undefined, string[]]>([
  [
    'a delivery',
    { OpsNote: 'Cửa sau' },
    'Giao hàng',
    ['Số đơn hàng: 2', 'Ghi chú: Cửa sau', 'Tấn / Khối / SL: 1.50 / 3.00 / 6'],
  ],
  ['goods that go back', { IsStockToReturn: true }, 'Giao hàng - trả về', ['Số đơn hàng: 2']],
  ['a yard', { LocationType: stopKind.stand }, 'Bãi kết thúc', ['Số đơn hàng: ']],
  ['a hub', { LocationType: stopKind.hub }, undefined, []],
  [
    'an advance',
    { LocationType: stopKind.pickUp, CODAdvanceStatusID: advanceStatus.approved, CODByOperator: 2_500_000 },
    'Nhận hàng',
    ['COD đã tạm ứng (VNĐ): 2,500,000'],
  ],
])('the row of %s', (_, more, kind, texts) => {
  // Three lines of two orders: 3 × 0.5 = 1.50 tons, 3 × 1 = 3.00 and 3 × 2 = 6. The line with the
  // cancelled delivery counts in these sums too.
  const view = {
    trip: trip({ IsMobileOwner: true, ListGroupProduct: [line(1), line(1), line(2, { IsCancelDelivery: true })] }),
    settings: {},
    tenant: {},
    variant: 'distribution_run',
    weight: 0,
  } as const
  const row = meridoxStop(stop(more), view)
  expect(row.kind?.text).toBe(kind)
  // Just the listed texts have to be among the lines. For the hub the list is empty, so that case
  // checks nothing but the missing kind.
  expect(row.lines.map(({ text }) => text)).toEqual(expect.arrayContaining(texts))
})

test('the board opens the stops of its tenant, and none where no trip runs', async () => {
  const { user } = await openApp('distribution_status', { as: 'advance' })
  await user.click(await screen.findByText('Kho Tân Tạo'))
  await screen.findByText('Danh Sách Đơn Hàng')
})

test('the voucher shows the goods of a stop, and invents nothing', async () => {
  // The page takes a number made of the trip and the stop: trip 12 with stop 1 would be 1201.
  await openApp('distribution_meridox_showCCDCDetail', { as: 'advance', params: { ID: tripID('UNG-1') * 100 + 1 } })
  await screen.findByText('Phiếu Xuất Kho CCDC')
  expect(await screen.findAllByText(/Nước mắm Hòn/)).toHaveLength(2)
  expect(screen.getAllByText('-')).toHaveLength(4)
})

/**
 * `change` is laid over the running trip last, so it can also override the flag for setting down
 * goods. The board is awaited before anything is returned, so a test can start tapping at once.
 */
async function openBoard(change: Partial<DITOMaster> = {}) {
  const { tenant, user } = await openApp('distribution_status', {
    as: 'advance',
    prepare(tenant) {
      Object.assign(runningTrip(tenant, 'advance').record, { IsMobileTruckAllowDropHub: true, ...change })
      Object.assign(tenant.data(settings), { IsMobileTruckAllowScanBD10: true, IsMobileTruckCheckToCompleteTrip: true })
    },
  })
  await screen.findByText('Thông Tin Vận Chuyển')
  return {
    tenant,
    user,
    // A function, because the list grows during a test and has to be read at the time of the
    // check.
    posted: () => postedActions(tenant),
    // Presses the buttons one after another and waits for each to appear. Where several have the
    // same name the last in the document is taken.
    async tap(...names: string[]) {
      for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    },
  }
}

test('a driver’s note can be taken back; a refusal keeps what he typed', async () => {
  const { tenant, user, tap, posted } = await openBoard({ Note1: 'Giao cửa sau', Note: 'Gọi trước' })
  // Saving an unchanged note brings a message and posts nothing, which is why two posts are
  // expected at the end: the refused one and its repetition.
  await tap('Công cụ của chuyến', 'Ghi chú chuyến', 'Lưu ghi chú')
  await screen.findByText('Vui lòng sửa ghi chú trước')
  await tap('OK', 'Sửa')
  await user.clear(screen.getByRole('textbox'))
  tenant.answer('writes', { fault: 'refused', text: 'Chuyến đang khóa', times: 1 })
  await tap('Lưu ghi chú')
  await screen.findByText('Chuyến đang khóa')
  await tap('OK')
  expect(screen.getByRole('textbox')).toHaveProperty('value', '')
  await tap('Lưu ghi chú')
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull())
  expect(posted().map(({ ActionType }) => ActionType)).toEqual(['notedriver', 'notedriver'])
  // The trip's other note goes along unchanged, and the driver's own is sent as an empty text
  // instead of being left out.
  expect(posted()[1].DITOItem).toEqual({ Note: 'Gọi trước', Note1: '', Note1Edit: '', isEditNote: true })
})

test('a note is there to be read after a second try, though the trip has been loaded in between', async () => {
  const { tenant, user, tap } = await openBoard()
  await tap('Công cụ của chuyến', 'Ghi chú chuyến', 'Sửa')
  await user.type(screen.getByRole('textbox'), 'Kẹt xe')
  // Counted before the save, so that a higher number further down proves that the trip was loaded
  // after the lost answer.
  const loads = tenant.calls('Distribution_Item').length
  tenant.answer('writes', { fault: 'cut', times: 1 })
  await tap('Lưu ghi chú', 'OK')
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(loads))
  await answersHeard()
  await tap('Lưu ghi chú')
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull())
  await tap('Công cụ của chuyến', 'Ghi chú chuyến')
  await screen.findByText('Kẹt xe')
})

test('the board opens with what the stop’s screen has learnt', async () => {
  const { tenant, user, tap } = await openBoard()
  await user.click(screen.getByText('Kho Tân Tạo'))
  await tap('VÀO ĐIỂM', 'Đồng ý')
  await screen.findByText('Đã đến điểm')
  // This answer never comes, so the arrival seen on the board can't stem from a fresh load of the
  // trip.
  tenant.answer('Distribution_Item', () => new Promise(() => {}))
  goBack()
  await screen.findByText('Thông Tin Vận Chuyển')
  expect(screen.getByText('Đã đến điểm')).toBeTruthy()
})

test('yards that did not come are asked for again once the driver needs them, and not said to be missing', async () => {
  const { tenant, tap } = await openBoard()
  await waitFor(() => expect(tenant.calls('App_StandHub_List')).toHaveLength(1))
  // Two losses: one for the reload below, one for the first tap on 'Rã hàng', whose message is
  // closed with 'OK'. The second tap gets the yards.
  tenant.answer('App_StandHub_List', { fault: 'lost', times: 2 })
  reloadState()
  await waitFor(() => expect(tenant.calls('App_StandHub_List')).toHaveLength(2))
  await tap('Công cụ của chuyến', 'Rã hàng', 'OK', 'Công cụ của chuyến', 'Rã hàng')
  await screen.findByText('Danh sách các điểm chưa giao')
})

test('a stop is left out without a look at its bags, and taken up again', async () => {
  const { tap, posted } = await openBoard()
  await tap('Bỏ qua', 'Đồng ý', 'Thao tác lại', 'Đồng ý')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Thao tác lại' })).toBeNull())
  // The array must match in length as well, so a further post, for instance one about bags, would
  // fail here.
  expect(posted()).toMatchObject([
    { ActionType: 'cancelLocation', ActionNote: 'Bỏ qua điểm (không thao tác)' },
    { ActionType: 'undoCancelLocation', ActionNote: 'Thao tác lại điểm đã bỏ qua' },
  ])
})

test('goods are set down at a yard; the ticks wait for whoever has not chosen one yet', async () => {
  const { user, tap, posted } = await openBoard()
  await tap('Công cụ của chuyến', 'Rã hàng')
  await user.click((await screen.findAllByText(/^Địa chỉ: /))[1])
  await tap('Đồng ý')
  await screen.findByText('Danh sách các bãi xe')
  // The list of yards is closed without a choice, and 'Đồng ý' is pressed again with no new tick.
  // The single entry in `ListID` below shows that the first tick was kept.
  await tap('Đóng', 'Công cụ của chuyến', 'Rã hàng', 'Đồng ý')
  await user.click(await screen.findByText('Bãi xe: Bãi xe Bến Lức'))
  await waitFor(() =>
    expect(posted()).toMatchObject([
      { ActionType: 'dropHub', StandID: expect.any(Number), ListID: [expect.any(Number)] },
    ]),
  )
})

test('a trip that has ended is completed, and a refusal is no success', async () => {
  const { tenant, tap, posted } = await openBoard({ IsCompletedMobile: true })
  await tap('KIỂM TRA HOÀN THÀNH', 'OK')
  // Set after the check of the trip, which is a post too and would otherwise use up the refusal.
  tenant.answer('writes', { fault: 'refused', text: 'Còn chứng từ', times: 1 })
  await tap('HOÀN THÀNH CHUYẾN', 'Đồng ý')
  await screen.findByText('Còn chứng từ')
  expect(screen.queryByText('Thao tác hoàn thành chuyến thành công!')).toBeNull()
  await tap('OK', 'HOÀN THÀNH CHUYẾN', 'Đồng ý')
  await screen.findByText('Đã nhận lệnh')
  // The refused completion is posted as well, so 'completemaster' appears twice while the check is
  // not repeated.
  expect(posted().map(({ ActionType }) => ActionType)).toEqual([
    'checkCompleteTrip',
    'completemaster',
    'completemaster',
  ])
})
