import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { advanceStatus, stopKind, stopStatus, type DITOGroupProduct, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { tripID } from '../../../../../server/data/trips'
import { openApp } from '../../../../../tests/open-app'
import { meridoxStop, tripFacts } from './board-stop'

const line = (OrderID: number, more: Partial<DITOGroupProduct> = {}) => ({ OrderID, CATLocationToID: 1, Ton: 0.5, CBM: 1, Quantity: 2, ...more }) as DITOGroupProduct
const stop = (more: Partial<DITOLocation>) => ({ ID: 1, LocationID: 1, LocationName: 'A', LocationType: stopKind.delivery, DITOLocationStatusID: stopStatus.planned, ...more }) as DITOLocation
const trip = (more: Partial<DITOMaster>) => ({ ID: 7, Code: 'T', ListLocation: [], ListGroupProduct: [], ...more }) as unknown as DITOMaster

test('the cash of a trip follows its lines, or the order where nothing can be changed any more', () => {
  const lines = [line(1, { IsDisabledEdit: true, RoutePrice: 700, CODPlan: 1 }), line(1, { CODPlan: 20 }), line(1, { CODPlan: 3 })]
  expect(tripFacts({ trip: trip({ ListGroupProduct: lines }), settings: {} })).toContainEqual(['COD (VNĐ)', '723'])
  expect(Object.fromEntries(tripFacts({ trip: trip({}), settings: {} }))).not.toHaveProperty('COD (VNĐ)')
})

test.each<[string, Partial<DITOLocation>, string | undefined, string[]]>([
  ['a delivery', { OpsNote: 'Cửa sau' }, 'Giao hàng', ['Số đơn hàng: 2', 'Ghi chú: Cửa sau', 'Tấn / Khối / SL: 1.50 / 3.00 / 6']],
  ['goods that go back', { IsStockToReturn: true }, 'Giao hàng - trả về', ['Số đơn hàng: 2']],
  ['a yard', { LocationType: stopKind.stand }, 'Bãi kết thúc', ['Số đơn hàng: ']],
  ['a hub', { LocationType: stopKind.hub }, undefined, []],
  ['an advance', { LocationType: stopKind.pickUp, CODAdvanceStatusID: advanceStatus.approved, CODByOperator: 2_500_000 }, 'Nhận hàng', ['COD đã tạm ứng (VNĐ): 2,500,000']],
])('the row of %s', (_, more, kind, texts) => {
  const view = { trip: trip({ IsMobileOwner: true, ListGroupProduct: [line(1), line(1), line(2, { IsCancelDelivery: true })] }), settings: {}, tenant: {}, variant: 'distribution_run', weight: 0 } as const
  const row = meridoxStop(stop(more), view)
  expect(row.kind?.text).toBe(kind)
  expect(row.lines.map(({ text }) => text)).toEqual(expect.arrayContaining(texts))
})

test('the board opens the stops of its tenant, and none where no trip runs', async () => {
  const { user } = await openApp('distribution_status', { as: 'advance' })
  await user.click(await screen.findByText('Kho Tân Tạo'))
  await screen.findByText('Danh Sách Đơn Hàng')
})

test('the voucher shows the goods of a stop, and invents nothing', async () => {
  await openApp('distribution_meridox_showCCDCDetail', { as: 'advance', params: { ID: tripID('UNG-1') * 100 + 1 } })
  await screen.findByText('Phiếu Xuất Kho CCDC')
  expect(await screen.findAllByText(/Nước mắm Hòn/)).toHaveLength(2)
  expect(screen.getAllByText('-')).toHaveLength(4)
})
