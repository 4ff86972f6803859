/*
 * Checks the functions that turn a trip's record into what the customer's page shows: stop cards,
 * map markers, the vehicle's track, totals and goods. They are called directly with small
 * hand-made records, so neither a server nor a mounted component takes part. Expected texts are
 * the Vietnamese wording, and a change of wording has to be made here as well.
 */
import { expect, test } from 'vitest'
import type { CustomerCOTOMaster, CustomerDITOMaster, CustomerGoodsLine } from '@/records/customer-trips'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import { byGroup, goodsCards } from './goods/goods-cards'
import { goodsTable } from './goods/goods-table'
import { mapVehicle } from './map-vehicle'
import { containerMapStops, containerStops } from './stops/container-stops'
import { deliveryMapStops, deliveryStops } from './stops/delivery-stops'
import { quantities } from './totals'
import { tripKinds, type TripView } from './trip-kinds'

/**
 * These times and those of the stops below all have different hours, so the hour in an expected
 * text tells which field was chosen.
 */
const [ETD, ATD, ATA] = ['2027-01-01T06:00', '2027-01-01T06:30', '2027-01-01T18:00']
const [come, start, leave, estimate] = ['07:00', '07:10', '08:00', '09:00'].map(hour => `2027-01-01T${hour}`)
/**
 * The cast lets a test give just the fields it needs. The compiler will not notice when a function
 * starts to read another one, so such a field is simply undefined here.
 */
const view = <Trip>(trip: object, tenant: TenantSettings = {}, settings: SysSetting = {}) =>
  ({ trip, tenant, settings }) as TripView<Trip>

const arrival = 'Tài xế đã xác nhận đến điểm'
const departure = 'Tài xế đã xác nhận rời điểm'

// Each row holds a stop, its trip, the tenant and the expected lines. The ATA of 18:00 in the
// first rows shows that the stop's own times win, even an estimate. The rows with status 221
// follow a cancelled delivery: silent by default, worded for the tenant that wants more, and
// silent again for the yard, whose type comes as the text '666'.
test.each<[object, object, TenantSettings, string[]]>([
  [{ DITOLocationStatusID: 226, DateLeave: leave, DateCome: come }, { ATA }, {}, [departure, '01/01/2027 08:00']],
  // The server has it leave, the status says that it is still there.
  [{ DITOLocationStatusID: 223, DateLeave: leave, DateCome: come }, { ATA }, {}, ['01/01/2027 08:00']],
  [{ DITOLocationStatusID: 223, LoadingStart: start }, { ATA }, {}, [arrival, '01/01/2027 07:10']],
  [{ DITOLocationStatusID: 224, LoadingStart: start }, { ATA }, {}, ['01/01/2027 07:10']],
  [{ DITOLocationStatusID: 222, DateComeEstimate: estimate }, { ATA }, {}, ['Dự kiến 01/01/2027 09:00']],
  [{ DITOLocationStatusID: 222 }, { ATA, ETD }, {}, ['01/01/2027 18:00']],
  [{ DITOLocationStatusID: 222 }, { ETD }, {}, ['Dự kiến 01/01/2027 06:00']],
  [{ DITOLocationStatusID: 221 }, {}, {}, []],
  [{ DITOLocationStatusID: 221 }, {}, { IsQuillbert: true }, ['Hủy giao hàng']],
  [{ DITOLocationStatusID: 221, IsReturn: true }, {}, { IsQuillbert: true }, ['Đã hẹn giao']],
  [
    { DITOLocationStatusID: 221, IsReturn: true, RedeliveryStatusID: -4 },
    {},
    { IsQuillbert: true },
    ['Giao hàng không thành công'],
  ],
  [{ DITOLocationStatusID: 221, TypeOfTOLocationID: '666' }, {}, { IsQuillbert: true }, []],
])('a delivery stop %j of a trip %j tells %j', (stop, trip, tenant, lines) =>
  expect(deliveryStops(view({ ...trip, ListLocation: [stop] }, tenant))[0].lines.map(({ text }) => text)).toEqual(
    lines,
  ),
)

// The trip is the same for all rows. `LoadingEnd` at 07:10 beats `DateCome` at 07:00 and so drops
// the arrival line. The last two stops have no time of their own: the yard, with `isCheck` as a
// text, skips the ATD of 06:30 and takes the ATA.
test.each<[object, string[]]>([
  [{ isCheck: 2, COTOLocationStatusID: 295, LoadingEnd: start, DateCome: come }, ['01/01/2027 lúc 07:10']],
  [{ isCheck: 2, COTOLocationStatusID: 295, DateCome: come }, [arrival, '01/01/2027 lúc 07:00']],
  [{ isCheck: 2, COTOLocationStatusID: 298, DateLeave: leave }, [departure, '01/01/2027 lúc 08:00']],
  [{ isCheck: 2, COTOLocationStatusID: 294 }, ['01/01/2027 lúc 06:30']],
  [{ isCheck: '3', COTOLocationStatusID: 294 }, ['01/01/2027 lúc 18:00']],
])('a container stop %j tells %j', (stop, lines) =>
  expect(
    containerStops(view<CustomerCOTOMaster>({ ETD, ATD, ATA, ListLocation: [stop] }))[0].lines.map(({ text }) => text),
  ).toEqual(lines),
)

test('stops have colours by how far they are, and icons by their kind', () => {
  // One stop at a warehouse and one at a customer have the same status, to show that stock alone
  // turns yellow into brown. The other two are a cancelled stop and one not yet reached.
  const stops = [
    { IsStock: true, DITOLocationStatusID: 224 },
    { DITOLocationStatusID: 224 },
    { DITOLocationStatusID: 221 },
    { DITOLocationStatusID: 222 },
  ]
  const look = ({ icon, color }: { icon?: string; color?: string }) => `${icon} ${color}`
  expect(deliveryMapStops({ ListLocation: stops } as CustomerDITOMaster).map(look)).toEqual([
    'NewGet brown',
    'NewDelivery yellow',
    'NewDelivery deepblue',
    'NewDelivery orange',
  ])
  // One `TypeID` is a text within the list of icons, the other a number beyond it, which must give
  // the fallback icon.
  const containers = [
    { TypeID: '14', COTOLocationStatusID: 298 },
    { TypeID: 99, COTOLocationStatusID: 294 },
  ]
  expect(containerMapStops({ ListLocation: containers } as unknown as CustomerCOTOMaster).map(look)).toEqual([
    'NewEmptyInspection deepblue',
    'NewGet orange',
  ])
})

// A trip without an ATA has no track yet. The mobile code is used just when `VehicleGPSCode` is
// missing, and `isMobile` must tell which of the two was taken.
test.each([
  [{ ATD, VehicleGPSCode: 'X' }, undefined],
  [
    { ATD, ATA, VehicleGPSCode: 'X', VehicleGPSCodeMobile: 'M' },
    { vehiclecode: 'X', isMobile: false },
  ],
  [
    { ATD, ATA, VehicleGPSCodeMobile: 'M' },
    { vehiclecode: 'M', isMobile: true },
  ],
])('the track of %j is %j', (trip, track) => {
  const vehicle = mapVehicle(view({ ...trip, TypeOfVehicleID: 950 }), tripKinds.customer_cont_master_detail!)
  // `toMatchObject` ignores fields that are not named, so the plate, the colour and `hide` are not
  // checked here.
  if (track) expect(vehicle).toMatchObject({ icon: 'NewTractor', track: { ...track, dtfrom: ATD, dtto: ATA } })
  else expect(vehicle).toBeUndefined()
})

test('the totals stand in the order that the tenant has given them', () => {
  // The entries get the places 3, 1 and 2, so sorting must move 'BBGN' from the front to the end.
  const TripQuantitySetting = ['BBGN', 'Order', 'Transfer'].map((Code, i) => ({ Code, STT: [3, 1, 2][i] }))
  // The received quantities and some of the carried ones are left out on purpose, and must appear
  // as 0.
  const trip = { TonTotal: 1234.5678, CBMTotal: 2, QuantityTotal: 3, TonTransferTotal: 4, TotalBox: 8 }
  expect(quantities(view(trip, {}, { TripQuantitySetting })).map(([[name, value]]) => `${name}: ${value}`)).toEqual([
    'Kế hoạch: 1,234.568 (Tấn) - 2 (Khối) - 3 (Số lượng)',
    'Thực chở: 4 (Tấn) - 0 (Khối) - 0 (Số lượng)',
    'Thực nhận: 0 (Tấn) - 0 (Khối) - 0 (Số lượng)',
  ])
  // Takes the value of the first line, which after sorting is that of 'Order'. The flags swap the
  // 3 pieces for 8 boxes and the cubic metres for litres.
  const [[[, boxes]]] = quantities(
    view(trip, { IsCorvanta: true }, { TripQuantitySetting, IsMobileTruckShowLitre: true }),
  )
  expect(boxes).toBe('1,234.568 (Tấn) - 2 (Lít) - 8 (Số thùng)')
})

/**
 * `more` is spread last, so a test can replace the default quantities.
 */
const line = (GroupOfProductCode: string | undefined, more: object = {}) =>
  ({ GroupOfProductCode, ProductCode: 'P', QuantityProduct: 0.1, QuantityBBGN: 0.2, ...more }) as CustomerGoodsLine

test('lines of one group count as one', () => {
  // The three 'B' lines differ in packing and in the form of the quantity, and one of them stands
  // apart from the others. Merging must work regardless of position.
  const lines = [
    line('20', { ProductPackingName: 'Thùng' }),
    line('B', { ProductPackingName: 'Thùng' }),
    line('3'),
    line('B', { ProductPackingName: 'Thùng', QuantityProduct: '0.2 tấn' }),
    line('B', { ProductPackingName: 'Bao' }),
    line(undefined),
  ]
  // Codes made of digits sort as numbers, since '3' would follow '20' as text, and the line
  // without a code comes last. For 'B', 0.1 + 0.2 + 0.1 gives 0.4, with the number taken from '0.2
  // tấn', and the repeated packing name is listed once.
  expect(byGroup(lines).map(own => [own.GroupOfProductCode, own.QuantityProduct, own.ProductPackingName])).toEqual([
    ['3', 0.1, ''],
    ['20', 0.1, 'Thùng'],
    ['B', 0.4, 'Thùng, Bao'],
    [undefined, 0.1, ''],
  ])
})

// Twelve twelfths are shared out and rounded down: 5 abreast gives 12 / 5 = 2.4, so 2. Values
// outside 1 to 12, or none at all, give a width of 4.
test.each([
  [5, 2],
  [12, 1],
  [1, 12],
  [0, 4],
  [13, 4],
  [undefined, 4],
])('of %s fields abreast each is %i twelfths wide', (abreast, width) => {
  // The fields are given in reverse to show that `STT` orders them. One has an empty `Describe`
  // and must take its caption from `Name`; the other has both, and `Describe` wins.
  const settings: SysSetting = {
    TripSettingShowInfor: [
      { Code: 'QuantityOrder', Name: 'KH', Describe: '', STT: 2 },
      { Code: 'Own', Field: 'DNCode', Name: 'x', Describe: 'Số PO', STT: 1 },
    ],
    MobileTruckCustomerShowProductInfoNumberColumnDisplay: abreast,
  }
  const trip = { ListGroupProduct: [line('A', { DNCode: 'PO1', QuantityProduct: 1200.5 })] }
  // The quantity stays '1200.5', without the grouping that the totals have.
  expect(goodsCards(view(trip, {}, settings))?.cards).toEqual({
    width,
    fields: [
      [
        ['Số PO', 'PO1'],
        ['KH', '1200.5'],
      ],
    ],
  })
})

test('goods name the place that they go to, and one tenant sees each product once', () => {
  // The line names its place as the text '7' while the stop has the number 7, so the lookup must
  // match across types.
  const trip = {
    ListLocation: [{ LocationID: 7, LocationCode: 'D07', LocationName: 'Chợ Lớn' }],
    ListGroupProduct: [line('A', { OPSLocationToID: '7' }), line('A')],
  }
  expect(goodsTable(view(trip, { IsQuillbert: true })).wide!.lines[0]).toMatchObject({ LocationToCode: 'D07' })
  // Both lines have the same product, so their quantities add up: 0.1 + 0.1 and 0.2 + 0.2.
  // `toMatchObject` also compares the length of an array, which proves that a single line is left.
  expect(goodsTable(view(trip, { IsCorvanta: true })).table!.lines).toMatchObject([
    { QuantityProduct: 0.2, QuantityBBGN: 0.4 },
  ])
})
