import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { siteTrips } from '../../../../../server/data/distribution'
import { closed, freeDriver, openManaged } from '../../../../../tests/managed-trip'
import { stopStatus } from '@/records/distribution'
import type { ManagerCOTOMaster, ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { renewScreen } from '@/services/unsent'
import { containerStops, trailerTaken } from './container-stops'
import { deliveryStops, prepareDeliveryTrip } from './delivery-stops'

const at = (hour: number) => `2027-03-01T${String(hour).padStart(2, '0')}:00:00`

test.each([
  [{ DateLeave: at(9), LoadingEnd: at(8) }, 'Đã rời điểm · 01/03/2027 lúc 09:00', false],
  [{ LoadingEnd: at(8), LoadingStart: at(7) }, 'Xong hàng, chưa rời điểm · 01/03/2027 lúc 08:00', true],
  [{ DateCome: at(6), DateComeEstimate: at(5) }, 'Đã đến điểm · 01/03/2027 lúc 06:00', false],
  [{ DateComeEstimate: at(5) }, 'Chưa đến · Xe đi 01/03/2027 lúc 04:00', false],
])('a container stop with %j', (stop, text, warning) => {
  const ListLocation = [{ ...stop, TypeOfLocationName: 'Lấy romooc' }]
  const trip = { ATD: at(4), ATA: at(11), ListLocation } as unknown as ManagerCOTOMaster
  expect(containerStops(trip)[0]).toMatchObject({ address: 'Lấy romooc', lines: [{ text, warning }] })
})

test('the trailer was taken half-way between the arrival and the departure of the trip', () => {
  const trip = (ATD?: string) =>
    ({ ATD, ETD: at(5), ListLocation: [{ SortOrderReal: 1, DateCome: at(8) }, {}] }) as unknown as ManagerCOTOMaster
  expect(trailerTaken(trip(at(10)))).toBe('01/03/2027 lúc 09:00')
  expect(trailerTaken(trip())).toBe('01/03/2027 lúc 08:00')
})

test('a delivery stop shows its last time, and knows its own goods lines', () => {
  const trip = prepareDeliveryTrip({
    ATA: at(20),
    ETD: at(3),
    ListLocation: [
      { ID: 1, LocationID: 7, LoadingEnd: at(8), DITOLocationStatusID: 225 },
      { ID: 2, LocationID: 7, DateComeEstimate: at(9), TypeOfTOLocationID: 666 },
      { ID: 3, LocationID: 8 },
    ],
    ListGroupProduct: [
      { CATLocationToID: 7, OPSLocationID: 1, IsHub: true, UserDefine5: 'TypeOfTBLC1TP' },
      { CATLocationToID: 7, OPSLocationID: 2, IsHub: false },
    ],
    ListGroupProductReturn: null,
  } as unknown as ManagerDITOMaster)
  const marks = { isCheckCome: false, isCheckLeave: false, isHasUserDefine5: false, isNotHub: true }
  expect(trip.ListLocation).toMatchObject([
    { ...marks, DateLocation: at(8), isCheckCome: true, isHasUserDefine5: true, isNotHub: false, IsStand: false },
    { ...marks, DateLocation: at(9), IsStand: true },
    { ...marks, DateLocation: at(20) },
  ])
  const texts = deliveryStops(trip).map(({ lines }) => lines[0].text)
  expect(texts[0]).toBe('Xong hàng, chưa rời điểm · 01/03/2027 lúc 08:00')
  expect(texts.map(text => text.slice(-5))).toEqual(['08:00', '09:00', '20:00'])
})

test('the manager takes his driver’s steps at a stop, and the driver sees them', async () => {
  const { id, tap, last, driver } = await openManaged('DI')
  const stop = () => (driver() as ManagerDITOMaster).ListLocation[2]
  await screen.findAllByRole('button', { name: 'Vào điểm' })
  const inStop = () => within(screen.getByText(stop().LocationName, { selector: 'li b' }).closest('li')!)
  const step = async (name: string, done: string) => {
    inStop().getByRole('button', { name }).click()
    await tap('Đồng ý')
    await screen.findByText(done)
  }
  await step('Vào điểm', 'Vào điểm thành công')
  expect(last('Manager_Distribution_LocationAction')).toEqual({
    data: { ActionType: 'locationCome', MasterID: id, ListID: [stop().ID] },
  })
  expect(stop()).toMatchObject({ DITOLocationStatusID: 223 })
  await waitFor(() => inStop().getByRole('button', { name: 'Ra điểm' }))
  await step('Ra điểm', 'Ra điểm thành công')
  expect(stop()).toMatchObject({ DITOLocationStatusID: 226 })

  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Hủy điểm' })).toHaveLength(2))
  screen.getAllByRole('button', { name: 'Hủy điểm' })[0].click()
  await tap('Đồng ý')
  await screen.findByText('Hủy điểm thành công')
  expect(last('Manager_Distribution_Action')).toMatchObject({
    action: {
      ActionType: 'cancelLocation',
      DITOMasterID: id,
      // As the page holds it.
      DistributionItem: { ListLocation: [{ LocationID: expect.any(Number), isCheckCome: false, isNotHub: true }] },
    },
  })
})

test('whoever comes too late to a stop sees how far the driver is', async () => {
  const { tap, driver } = await openManaged('DI')
  const stop = (driver() as ManagerDITOMaster).ListLocation[2]
  stop.DITOLocationStatusID = 223
  screen.getAllByRole('button', { name: 'Vào điểm' })[0].click()
  await tap('Đồng ý')
  await screen.findByText('Trạng thái điểm vừa được thay đổi, vui lòng kiểm tra lại.')
  await tap('OK')
  await screen.findByRole('button', { name: 'Ra điểm' })
})

/** The first pick-up of a trip that has just been started. */
async function openPickUp() {
  const opened = await openManaged('DI', { state: 'planned', prepare: freeDriver })
  const { tap, user } = opened
  await tap('Bắt đầu chuyến (xe rời kho)', 'Đồng ý')
  await user.click((await screen.findAllByRole('button', { name: 'Vào điểm' }))[0])
  await tap('Đồng ý', 'Xác nhận nhận hàng')
  const dialog = await screen.findByRole('dialog', { name: 'Xác nhận sản lượng nhận' })
  const fields = within(dialog).getAllByRole<HTMLInputElement>('textbox', { name: /^SL nhận/ })
  async function receive(place: number, count: string) {
    await user.clear(fields[place])
    await user.type(fields[place], count)
  }
  return { ...opened, fields, receive, stop: () => (opened.driver() as ManagerDITOMaster).ListLocation[0] }
}

test.each([
  ['confirms them again', 'Xác nhận nhận hàng', []],
  ['lets the truck go himself', 'Ra điểm', ['Đồng ý']],
])('whoever closes the quantities before their answer comes and %s reads no message', async (_, next, then) => {
  const { tap, tenant, stop } = await openPickUp()
  tenant.answer('Manager_Distribution_DeliveryProduct_Update', { fault: 'late', seconds: 0.5, times: 1 })
  await tap('Lưu', 'Đóng', next)
  await waitFor(() => expect(stop().DITOLocationStatusID).toBe(226))
  await tap(...then)
  await waitFor(() => expect(screen.queryByRole('button', { name: next })).toBeNull())
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a short pick-up needs a reason, whatever was touched after it; then the truck leaves', async () => {
  const { id, tap, user, tenant, last, fields, receive, driver, stop } = await openPickUp()
  const [short, full] = fields.map(({ value }) => Number(value))
  await receive(0, '8')
  await receive(1, String(full))
  await tap('Lưu')
  await user.click(await screen.findByRole('option', { name: 'Hàng hư hỏng, móp méo' }))
  tenant.answer('Manager_Distribution_DeliveryProduct_Update', { fault: 500, times: 1 })
  await tap('Lưu')
  await tap('OK')
  expect(fields[0].value).toBe('8')
  await tap('Lưu')
  await closed()
  // Both can be read, one after the other.
  await screen.findByText(/^Xác nhận nhận hàng thành công/)
  await screen.findByText(/^Kiểm tra lại mạng hoặc GPS/)
  const { products } = last('Manager_Distribution_DeliveryProduct_Update') as { products: object[] }
  expect(products[0]).toMatchObject({
    Volume: short,
    VolumeBBGN: 8,
    isNotDeliveryEnough: true,
    ReasonDeliveryID: expect.any(Number),
  })
  expect(products[1]).not.toHaveProperty('ReasonDeliveryID')
  await waitFor(() => expect(stop().DITOLocationStatusID).toBe(226))
  expect(last('Distribution_Action')).toMatchObject({
    action: {
      ActionType: 'locationleave',
      DITOMasterID: id,
      OPSLocationID: stop().ID,
      StandID: 0,
      TypeOfStandID: 2,
      Lat: null,
      Lng: null,
    },
  })
  expect((driver() as ManagerDITOMaster).ListGroupProduct[0].QuantityTranfer).toBe(8)
  expect(apiService.getGPS()).toBeUndefined()
})

test('what is short without a reason keeps the truck at its stop', async () => {
  const { tap, user, tenant, receive } = await openPickUp()
  await receive(0, '0')
  await tap('Lưu', 'Lưu')
  await screen.findByText('Vui lòng chọn lý do nhận hàng không đủ trước.')
  await tap('OK')
  await user.click(await screen.findByRole('option', { name: 'Lý do khác' }))
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập ghi chú thêm.')
  expect(tenant.calls('Manager_Distribution_DeliveryProduct_Update')).toEqual([])
})

test('photos that fail to come behind a popup do not take away what was typed there', async () => {
  const { tap, tenant, fields, receive } = await openPickUp()
  await receive(0, '8')
  tenant.answer('Distribution_MasterFileList', { fault: 'lost', times: 1 })
  await renewScreen()
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  await waitFor(() => expect(screen.getAllByRole('dialog')).toHaveLength(1))
  expect([fields[0].isConnected, fields[0].value]).toEqual([true, '8'])
})

test('a pick-up without goods is confirmed as well', async () => {
  const { tap, tenant } = await openManaged('DI', {
    prepare(site) {
      const { record } = siteTrips(site).find(({ record }) => record.ID === 101_001)!
      const [stop] = record.ListLocation
      Object.assign(stop, { DITOLocationStatusID: stopStatus.arrived, IsStock: true })
      record.ListGroupProduct = record.ListGroupProduct.filter(line => line.CATLocationFromID !== stop.LocationID)
    },
  })
  await tap('Xác nhận nhận hàng', 'Lưu')
  await closed()
  expect(tenant.calls('Manager_Distribution_DeliveryProduct_Update')).toMatchObject([{ products: [] }])
})
