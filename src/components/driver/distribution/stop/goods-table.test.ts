/*
 * Checks what a driver sees of the goods at a stop, by building small sessions and comparing the
 * resulting tables, cards and merged lines with literal text. One line factory and one session
 * factory supply defaults, and each case overrides just the flags or fields it is about. The
 * tables are flattened to strings first, so that captions, totals, column order and cell texts are
 * compared together.
 */
import { expect, test } from 'vitest'
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import type { AtStop } from '../../trip/stop/stop-session'
import { deliveryPlaces, goodsTable, groupedProducts } from './goods-table'
import { orderCards, orderList, orderLines, orderTables } from './order-list'
import { mergedLines } from './trip-goods'

/**
 * Taken, delivered and returned differ on purpose (9, 8 and 1), so a column that reads the wrong
 * field shows up in the expected text. Planned is 10 in both of its fields.
 */
const line = (more: Partial<DITOGroupProduct> = {}): DITOGroupProduct => ({
  ID: 1,
  OrderID: 7,
  OrderCode: 'SO7',
  CATLocationFromID: 1,
  CATLocationToID: 2,
  DITOGroupProductStatusID: lineStatus.picked,
  ProductCode: 'SUA',
  ProductName: 'Sữa tươi',
  GroupOfProductName: 'Sữa',
  GroupOfProductCode: 'S',
  Unit: 'Thùng',
  QuantityPlan: 10,
  QuantityProduct: 10,
  QuantityTranfer: 9,
  QuantityBBGN: 8,
  QuantityReturn: 1,
  ...more,
})

interface Given {
  kind?: number
  lines?: DITOGroupProduct[]
  trip?: Partial<DITOMaster>
  settings?: SysSetting
  tenant?: TenantSettings
}

/**
 * The double cast lets a session consist of a few fields only; code under test that reads another
 * field gets undefined. The trip's overrides are spread last, so a case can replace even the empty
 * list of stops. The same array serves as the lines of the stop and of the trip.
 */
const at = ({ kind = stopKind.delivery, lines = [line()], trip = {}, settings = {}, tenant = {} }: Given = {}) =>
  ({
    variant: 'distribution_running_detail',
    trip: { ListLocation: [], ListGroupProduct: lines, ...trip } as unknown as DITOMaster,
    lines,
    settings,
    tenant,
    stop: { ID: 1, LocationID: 2, LocationType: kind, DITOLocationStatusID: stopStatus.arrived } as DITOLocation,
  }) as unknown as AtStop

/** The table as text: captions with their totals, then a row for each line. */
function drawn(given: Given) {
  const table = goodsTable(at(given))
  if (!table) return undefined
  // A column without a total is shown by its caption alone. Totals are strings, so a total of "0"
  // would still be printed.
  const head = table.columns.map(({ caption, total }) => (total ? `${caption} ${total}` : caption))
  return [head, ...table.rows.map(row => table.columns.map(({ text }) => text(row)))].map(cells => cells.join(' | '))
}

/**
 * The entries are out of order to prove the sort by STT. Quantity expands into two columns,
 * delivered and returned, and Product takes its caption from the trip's flags because it has no
 * Describe. The last entry has a code that is no field of the line, and its Value names the field
 * to show, here Ton with 1.5.
 */
const columns = [
  { STT: 3, Code: 'Note3', Describe: 'GHI CHÚ' },
  { STT: 1, Code: 'Product' },
  { STT: 2, Code: 'Quantity' },
  { STT: 4, Code: 'SOcode', Describe: 'SỐ SO' },
  { STT: 5, Code: 'Note100', Describe: 'KHÁC' },
  { STT: 6, Code: 'X', Describe: 'SỐ TẤN', Value: 'Ton' },
]
/**
 * This line is itself a return: with a column for returns, its 3 moves there from the delivered
 * quantity. Together with the default line the totals become 8 + 0 = 8 delivered and 1 + 3 = 4
 * returned.
 */
const takenBack = line({ ID: 2, QuantityBBGN: 3, QuantityReturn: 0, IsGroupReturn: true })

// Undefined as the expected value means that no table is drawn at all. Among the rest, two equal
// products merge into 8 + 8 = 16 delivered and 1 + 1 = 2 returned, and a weight of 0.25 is
// multiplied by 1000 to show 250. The quantity beside the weights has no total in its caption,
// since it is built without the rows.
test.each<[string, Given, string[] | undefined]>([
  ['a pick-up', { kind: stopKind.pickUp }, ['NHÓM HÀNG | ĐƠN VỊ | K.H 10 | T.NHẬN 9', 'Sữa | Thùng | 10 | 9']],
  [
    'a delivery by product',
    { trip: { IsMobileOwner: true } },
    ['HÀNG HÓA | ĐƠN VỊ | G.H 8 | TRẢ VỀ 1', 'SUA | Thùng | 8 | 1'],
  ],
  [
    'products with their names',
    {
      trip: { IsMobileOwner: true, IsMobileTruckHideReturnProduct: true },
      settings: {
        IsMobileTruckShowProductName: true,
        ListMobileTruckShowProductName: [{ ViewCode: 'RunningTrip_Location' }],
      },
    },
    ['HÀNG HÓA | ĐƠN VỊ | G.H 8', 'Sữa tươi | Thùng | 8'],
  ],
  [
    'goods taken back apart',
    { lines: [line(), takenBack], trip: { IsMobileShowColumnQuantityReturn: true } },
    ['NHÓM HÀNG | ĐƠN VỊ | G.H 8 | HÀNG TRẢ VỀ 4', 'Sữa | Thùng | 8 | 1', 'Sữa | Thùng | 0 | 3'],
  ],
  [
    'one row for a product',
    { lines: [line(), line({ ID: 2 })], trip: { IsMobileShowProduct: true } },
    ['HÀNG HÓA | ĐƠN VỊ | G.H 16 | TRẢ VỀ 2', 'SUA | Thùng | 16 | 2'],
  ],
  [
    'columns of the tenant’s own',
    {
      lines: [line({ DitoGopNote3: 'Dễ vỡ', SOCode: 'A1', Ton: 1.5, Note100: 'K' } as object)],
      trip: { DitoGopInforToSetting: columns },
    },
    ['NHÓM HÀNG | G.H 8 | TRẢ VỀ 1 | GHI CHÚ | SỐ SO | KHÁC | SỐ TẤN', 'Sữa | 8 | 1 | Dễ vỡ | A1 | K | 1.5'],
  ],
  [
    'weights',
    { tenant: { IsZHQ: true }, lines: [line({ Ton: 0.25, CBM: 2 })] },
    ['NHÓM HÀNG | ĐƠN VỊ | SỐ LƯỢNG | SỐ KG | SỐ KHỐI', 'Sữa | Thùng | 8 | 250 | 2'],
  ],
  ['orders in its place', { settings: { IsMobileTruckShowOrderGroup: true } }, undefined],
  [
    'customers in its place',
    { kind: stopKind.pickUp, trip: { IsMobileTruckStockGetByProductDelivery: true } },
    undefined,
  ],
  ['a yard', { kind: stopKind.stand }, undefined],
])('the goods of a stop: %s', (_, given, rows) => {
  expect(drawn(given)).toEqual(rows)
})

test('cancelled lines stay by themselves, and texts of a group are joined', () => {
  // Both cancelled lines are alike in every field, so only the cancellation can keep them from
  // becoming one row of 20.
  const cancelled = { IsCancelDelivery: true, SOCode: 'C' }
  const groups = groupedProducts([
    line({ SOCode: 'A' }),
    line(cancelled),
    line({ SOCode: 'B' }),
    line(cancelled),
    line({ Unit: 'Lon' }),
  ])
  // A and B merge although a cancelled line stands between them. The line with another unit stays
  // apart, and its missing code becomes an empty string, not undefined.
  expect(groups.map(({ SOCode, QuantityProduct }) => [SOCode, QuantityProduct])).toEqual([
    ['A, B', 20],
    ['C', 10],
    ['C', 10],
    ['', 10],
  ])
})

test('the customers of a pick-up stand in the order of the trip', () => {
  const ListLocation = [
    { LocationID: 5, SortOrder: 2 },
    { LocationID: 6, SortOrder: 3 },
  ] as DITOLocation[]
  // Both destination fields get the same place, because the sort accepts a match on either of
  // them.
  const to = (place: number) => line({ ORDLocationToID: place, CATLocationToID: place })
  const session = at({
    kind: stopKind.pickUp,
    lines: [to(9), to(6), to(5), to(6)],
    trip: { IsMobileTruckStockGetByDelivery: true, ListLocation },
  })
  // The second line for 6 is dropped as a duplicate. Place 9 is not among the stops of the trip,
  // so it sorts with the largest number and comes last.
  expect(deliveryPlaces(session).map(({ ORDLocationToID }) => ORDLocationToID)).toEqual([5, 6, 9])
})

test('an order sums its lines; its state and its packages are those of one line', () => {
  // The first and third lines belong to one order but differ in status, and the delivered one
  // decides the text. Their quantities add up to 20, while the packages stay 5 and do not become
  // 10. The order without a package value gets 0.
  const orders = orderList([
    line({ UserDefine2: '5', DITOGroupProductStatusID: lineStatus.delivered }),
    line({ OrderID: 8, IsCancelDelivery: true, IsRedelivery: true }),
    line({ UserDefine2: '5' }),
  ])
  expect(orders).toMatchObject([
    { OrderID: 7, Quantity: 20, UserDefine2: 5, OrderStatus: 'Đã giao' },
    { OrderID: 8, Quantity: 10, UserDefine2: 0, OrderStatus: 'Hẹn giao' },
  ])
})

const listed = { IsMobileTruckShowListOrder: true }
/**
 * Each order has its own price, so the first row must read 1,000 and not the sum of all four.
 */
const four = Array.from({ length: 4 }, (_, i) =>
  line({ OrderID: i, SOCode: `A${i}`, PartnerCode: 'NPP', RoutePrice: 1000 }),
)

// The last element is optional: where it is missing, only the headings are compared.
test.each<[string, Given, string[], (string[] | undefined)?]>([
  ['every tenant', { settings: listed }, ['Mã đơn hàng', 'Khách hàng', 'Sản lượng'], ['1. SO7', '', '10']],
  ['packages', { settings: listed, tenant: { IsZHQ: true } }, ['Mã đơn hàng', 'Khách hàng', 'Số kiện']],
  [
    'how each order stands',
    { settings: listed, tenant: { IsEKT: true } },
    ['Mã đơn hàng', 'Khách hàng', 'Sản lượng', 'Trạng thái đơn'],
  ],
  [
    'invoices at a pick-up',
    { settings: listed, tenant: { IsGwendora: true }, kind: stopKind.pickUp, lines: four },
    ['Số hóa đơn', 'Mã nhà phân phối', 'Số tiền COD'],
    ['1. A0', 'NPP', '1,000'],
  ],
  ['invoices at a delivery', { settings: listed, tenant: { IsGwendora: true } }, ['Số hóa đơn', 'Số tiền COD']],
])('the orders of a stop: %s', (_, given, head, first) => {
  const session = at(given)
  const [table] = orderTables(session, orderList(session.lines))
  expect(table.head).toEqual(head)
  if (first) expect(table.rows[0]).toEqual(first)
})

test('grouped orders name whom to call, and what of them has been taken and delivered', () => {
  // Two sources for the person to call. The second has a name but an empty phone, which must stay
  // empty and not be filled with the number of the first.
  const contact = {
    Contact: { ContactName: 'Chị Hoa', ContactTelNo: '0903' },
    LocationToContact: 'Anh Tư',
    LocationToPhone: '',
  }
  const settings = {
    ...listed,
    IsMobileTruckShowOrderGroup: true,
    IsMobileTruckShowOrderGroupContact: true,
    IsMobileTruckShowOrderGroupQuantity: true,
  }
  // A case's settings replace the defaults as a whole, which is why the receiver case below
  // spreads them in again.
  const cells = (given: Given) => {
    const session = at({ lines: [line({ ...contact, OpsQuantity: 24, OpsQuantityBBGN: 20 })], settings, ...given })
    const [card] = orderCards(session, orderList(session.lines))
    const [{ line: row, label, cells }] = orderLines(session, card.order)
    return [
      card.contact?.name,
      card.contact?.phone,
      label,
      ...cells.map(({ caption, text }) => `${caption} ${text(row)}`),
    ]
  }
  expect(cells({})).toEqual(['Chị Hoa', '0903', 'S', 'Kế hoạch 10', 'Đơn vị Thùng', 'Số lượng 24'])
  const receiver = {
    settings: { ...settings, IsMobileShowLocationToInfomation: true },
    trip: { IsMobileTruckAllowChangeQuantity: true, IsMobileTruckShowProduct: true },
  }
  // Planned 10 gives way to 9 taken and 8 delivered, the label changes from the group's code to
  // the product's, and the last quantity shows both numbers, 24 / 20.
  expect(cells(receiver)).toEqual(['Anh Tư', '', 'SUA', 'T.Nhận 9', 'T.Giao 8', 'Đơn vị Thùng', 'Số lượng 24 / 20'])
})

test('an order becomes one line only on the way of its first line', () => {
  const way = (LocationToID: number) => line({ LocationFromID: 1, LocationToID, Quantity: 2 })
  // Lines one and three share the first line's way and add up to 4. The two lines on the other way
  // stay separate, even though they also match each other.
  expect(mergedLines([way(2), way(3), way(2), way(3)]).map(({ Quantity }) => Quantity)).toEqual([4, 2, 2])
})
