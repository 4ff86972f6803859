/*
 * Taps through the popup that stands between RA and leaving a stop whose goods were not scanned,
 * and checks what is posted to the server and in which order. The tests open a stop that has been
 * reached, find the buttons by their captions and read the outcome from the tenant's posted
 * actions. A fault is set on the tenant right before the tap that is to meet it, so those lines
 * cannot be moved.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus } from '@/records/distribution'
import { postedActions } from '../../../../../../tests/delivery'
import { openStop } from '../../../../../../tests/open-stop'

type User = Awaited<ReturnType<typeof openStop>>['user']
const tap = async (user: User, name: string) => user.click(await screen.findByRole('button', { name }))

const stock = 1
const delivery = 2
const atWork = { stop: { DITOLocationStatusID: stopStatus.arrived } }

test.each([
  ['on board', stock, 'Nhận nhanh', 'barcodescan', { IsStock: true, MobileTruckBarcodeRule: 3 }],
  ['back to the dispatcher', stock, 'Trả điều phối', 'deletegroup', { IsStock: true, MobileTruckBarcodeRule: 2 }],
  ['handed over', delivery, 'Giao nhanh', 'barcodescan', { IsStock: false, MobileTruckBarcodeRule: 3 }],
  ['taken back', delivery, 'Trả về nhanh', 'cancelgroup', { IsStock: false, MobileTruckBarcodeRule: 2 }],
])('goods without a scan are %s in one go, and the driver has left', async (_, place, way, ActionType, fields) => {
  // The trip's own rule is 2, so the rows tell apart where the rule comes from: giving back passes
  // on the trip's 2, while confirming sends a fixed 3.
  const { tenant, user } = await openStop('DIEM-3', place, { ...atWork, trip: { MobileTruckBarcodeRule: 2 } })
  await tap(user, 'RA')
  await tap(user, way)
  await tap(user, 'Đồng ý')
  await screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao')
  const [settled, left, ...more] = postedActions(tenant)
  expect(settled).toMatchObject({
    ActionType,
    ...fields,
    Barcode: '',
    DITOGroupProductID: -1,
    CATLocationID: expect.any(Number),
    OPSLocationDate: expect.any(String),
  })
  expect((settled.ListID as number[]).length).toBeGreaterThan(0)
  expect(left).toMatchObject({ ActionType: 'locationleave', Lat: null })
  expect(Object.keys(left)).not.toContain('StandID')
  expect(more).toEqual([])
})

test('goods that are refused keep the driver there; a departure that is refused does not ask for them again', async () => {
  const { tenant, user } = await openStop('DIEM-3', stock, atWork)
  await tap(user, 'RA')
  // With one refusal the popup stays open, which is why the second attempt starts at its button
  // and not at RA.
  tenant.answer('writes', { fault: 'refused', text: 'Kho đang kiểm kê', times: 1 })
  await tap(user, 'Nhận nhanh')
  await tap(user, 'Đồng ý')
  await screen.findByText('Kho đang kiểm kê')
  await tap(user, 'OK')

  // Every second write is refused: the goods go through and the departure after them fails.
  tenant.answer('writes', { fault: 'refused', text: 'Cổng đang đóng', every: 2 })
  await tap(user, 'Nhận nhanh')
  await tap(user, 'Đồng ý')
  await screen.findByText('Cổng đang đóng')
  await tap(user, 'OK')
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual([
    'barcodescan',
    'barcodescan',
    'locationleave',
  ])
  // The page fetches the stop again after the failed departure. A tap on RA before that could
  // still meet the old, open lines.
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(2))
  await tap(user, 'RA')
  await screen.findByText('Xác nhận rời điểm?')
})

test('who thinks better of it after a lost answer learns that the server has taken the goods as delivered', async () => {
  const { tenant, user } = await openStop('DIEM-3', delivery, atWork)
  await tap(user, 'RA')
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  for (const name of ['Giao nhanh', 'Đồng ý', 'OK']) await tap(user, name)
  // The page knows by now that nothing waits any more.
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(1))
  // The other answer finds no open line left, so it ends in a message and posts nothing.
  for (const name of ['Trả về nhanh', 'Đồng ý']) await tap(user, name)
  await screen.findByText(/^Hàng hóa đã được xác nhận trước đó/)
  await tap(user, 'OK')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual(['barcodescan'])
})

test('codes of a fixed length are scanned, not taken for granted', async () => {
  // A length above 0 turns the confirming button into a way to the scanner page, without a
  // question.
  const { tenant, user } = await openStop('DIEM-3', stock, { ...atWork, settings: { ValidationBarcodeLength: 12 } })
  await tap(user, 'RA')
  await tap(user, 'Nhận nhanh')
  await screen.findByText('Mã Barcode', { selector: 'header h1' })
  expect(postedActions(tenant)).toEqual([])
})
