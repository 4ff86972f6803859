/*
 * Checks what can still be looked up or put right of a completed trip. The tests of corrections,
 * cash and signed documents work the popups in the opened app; the others call `editableLines`,
 * `refusalOf` and `withFigures` directly with bare lines. What the app has sent is read back from
 * the tenant in the order of posting, so an index into `posted()` counts refused attempts too.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { driversTrips, postedActions } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import type { DITOMasterRow } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { editableLines, refusalOf, withFigures } from './editable-lines'

/** Opens the buttons of a driver's only completed trip. */
async function openTrip(as: string, change?: (trip: DITOMasterRow) => unknown) {
  const { user, tenant } = await openApp('list_ran_di', {
    as,
    // Lets a test change the trip's record before it starts to work with the app.
    prepare: site => change?.(driversTrips(site, as)[0].record),
  })
  const tap = async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  const choose = async (name: string | RegExp) => user.click((await screen.findAllByRole('option', { name }))[0])
  async function fill(label: string, text: string) {
    const field = (await screen.findAllByLabelText<HTMLInputElement>(label))[0]
    // Typing adds to what the field holds, so it is emptied first.
    await user.clear(field)
    await user.type(field, text)
    return field
  }
  await tap('Xem thêm')
  return { user, tenant, tap, choose, fill, posted: () => postedActions(tenant) }
}

test('an order is put right until that is used up, then the dispatcher is asked', async () => {
  const { tap, choose, fill, posted, tenant } = await openTrip('corrects')
  const open = async () => {
    await tap('Chỉnh sửa thông tin')
    await choose(/^SO/)
  }
  await open()
  // A tenant's rule leaves three figures.
  expect(screen.queryByLabelText('VCF nhận:')).toBeNull()
  const field = await fill('Thực giao:', '12.5')
  // Only the next action is refused. The figure that was typed must survive that, so that the
  // driver can simply save again.
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1 })
  await tap('Lưu')
  await tap('OK')
  expect(field.value).toBe('12.5')
  // Saves successfully twice. Each round ends with the form open again, and the first one fills in
  // the document number that the second save sends.
  for (const times of [1, 2]) {
    await tap('Lưu')
    await screen.findByText('Nhập sản lượng thành công')
    await tap('Xem thêm')
    await open()
    if (times === 1) await fill('Số chứng từ:', 'HD-7')
  }
  // Index 0 is the refused attempt, 1 the first correction and 2 the second. The last still has
  // the 12.5 from the first, although only the document number was typed since.
  expect(posted()[2]).toEqual({
    ActionType: 'editQuantityTripCompleted',
    DITOMasterID: expect.any(Number),
    Version: '20260831',
    VersionString: '20260831',
    ListGroup: expect.arrayContaining([
      expect.objectContaining({ QuantityBBGN: 12.5, InvoiceNote: 'HD-7', LocationToID: expect.any(Number) }),
    ]),
  })

  // The form is still open from the loop. Two corrections are used up, so this tap leads to a
  // request to the dispatcher instead of a third save.
  await tap('Lưu')
  await screen.findByText(/^Bạn đã chỉnh sửa 2 lần cho chuyến/)
  await tap('Gửi đề nghị')
  await screen.findByText('Vui lòng chọn lý do chỉnh sửa')
  await tap('OK')
  await choose('Kẹt xe, cấm tải')
  await tap('Gửi đề nghị')
  await screen.findByText('Gửi đề nghị thành công')
  const { ActionType, ActionRequest } = posted().at(-1)!
  expect([ActionType, ActionRequest]).toMatchObject([
    'actionRequestExceededTripEdited',
    { ReasonID: '101', TypeOfRequestID: 78, ListGroupProduct: [{ QuantityBBGN: 12.5 }, {}, {}] },
  ])
  // A request that is waiting is announced as soon as the form is opened again.
  await tap('Xem thêm')
  await open()
  await screen.findByText('Chuyến có đề nghị cập nhật sản lượng đang chờ xử lý.')
})

test('one product of several orders is put right as one, with the factor of the first', async () => {
  const { tap, choose, fill, posted } = await openTrip('correctsfuel')
  await tap('Chỉnh sửa thông tin')
  await choose('Đại lý Minh Phát')
  // The orders differ in this factor, 0.6 for the first and 0.5 for the second, and the form shows
  // the first.
  expect((await screen.findByLabelText<HTMLInputElement>('VCF nhận:')).value).toBe('0.6')
  await fill('VCF giao:', '1')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập VCF giao lớn hơn 0 và bé hơn 1')
  await tap('OK')
  await fill('VCF giao:', '0.55')
  await fill('Thực nhận:', '99')
  await tap('Lưu')
  await waitFor(() => expect(posted()).toHaveLength(1))
  // The 99 that was typed for both orders goes to the first line and 0 to the other, so that their
  // sum stays 99. `QuantityBBGN` was not touched and remains 130 on each.
  const [first, ...behind] = posted()[0].ListGroup as Partial<DITOGroupProduct>[]
  expect(first).toMatchObject({ QuantityTranfer: 99, QuantityBBGN: 130, VCFTransfer: 0.6, VCFBBGN: 0.55 })
  // The other order keeps what nobody has changed.
  expect(behind).toMatchObject([{ QuantityTranfer: 0, QuantityBBGN: 130, VCFTransfer: 0.5, QuantityConfigBBGN: 1000 }])
})

/**
 * The cast allows lines with just the fields that a test needs.
 */
const line = (more: Partial<DITOGroupProduct>) => ({ ID: 1, ServiceOfOrderID: 1, ...more }) as DITOGroupProduct

test.each([
  [
    'all, where the tenant has no rules',
    null,
    [{ ID: 1 }, { ID: 2, IsCancelDelivery: true }, { ID: 3, ServiceOfOrderID: 2 }],
  ],
  ['what one rule says', [{ ServiceOfOrderID: 1, FieldApplyIds: [1] }], [{ ID: 1, FieldApplyIds: [1] }]],
  [
    'what several rules say, each line once',
    [
      { ServiceOfOrderID: 1, FieldApplyIds: [1] },
      { ServiceOfOrderID: 1, FieldApplyIds: [4] },
    ],
    [{ ID: 1, FieldApplyIds: [1, 4] }],
  ],
])('lines can be put right: %s', (_, rules, expected) => {
  const ListGroupProduct = [line({}), line({ ID: 2, IsCancelDelivery: true }), line({ ID: 3, ServiceOfOrderID: 2 })]
  expect(
    editableLines({ ID: 1, Code: '', ListLocation: [], ListGroupProduct, ListConfigEditTripInfoByService: rules }),
  ).toMatchObject(expected)
})

// A factor may be absent or run from 0 up to, but not including, 1.
test.each([
  [0, false],
  [0.9999, false],
  [undefined, false],
  [1, true],
  [-0.1, true],
])('a factor of %s is refused: %s', (VCFTransfer, isRefused) => {
  expect(!!refusalOf(line({ VCFTransfer }), line({}))).toBe(isRefused)
  // The second line decides whether the factor is checked at all: with only field 6 in
  // `FieldApplyIds`, even 1 and -0.1 pass.
  expect(refusalOf(line({ VCFTransfer }), line({ FieldApplyIds: [6] }))).toBeUndefined()
})

test('cash on delivery shows for each way to pay, and as a whole again', async () => {
  const { tap, choose, tenant } = await openTrip('corrects', trip => (trip.TripCODPriceTotal = 5))
  await tap('Thu COD')
  const popup = await screen.findByRole('dialog')
  // Keeps only the digits of each row, so that captions, separators and currency signs do not
  // matter.
  const figures = () =>
    within(popup)
      .getAllByRole('row')
      .map(row => row.textContent!.replace(/\D/g, ''))
  const whole = figures()
  expect(whole[0]).toBe('5')
  await tap(/Tất cả/)
  await choose('Chuyển khoản')
  await waitFor(() => expect(popup.querySelectorAll('section')).toHaveLength(1))
  expect(figures()).not.toEqual(whole)
  await tap(/Chuyển khoản/)
  await choose('Tất cả')
  await waitFor(() => expect(figures()).toEqual(whole))
  // The ways to pay are read once, before the popup opens; changing the filter does not ask for
  // them again.
  expect(tenant.calls('Distribution_AllTypeOfContractPayment')).toHaveLength(1)
})

test('the documents that all have signed can be looked up', async () => {
  const { tap, tenant } = await openTrip('corrects')
  await tap('Chứng từ điện tử đã ký')
  await screen.findAllByText('Phiếu giao hàng')
  // `queryByText` gives null for a missing text, where `getByText` would throw.
  expect(screen.queryByText('Biên bản bàn giao')).toBeNull()
  await tap('Đóng')
  tenant.answer('DistributionEPODDI_List', () => [])
  await tap('Chứng từ điện tử đã ký')
  await screen.findByText('Không có thông tin ký điện tử')
})

test('figures are read again before a correction, but only the list says what may still be corrected', () => {
  const listed = { ID: 1, QuantityBBGN: 5, IsEditExceedLimitByOrder: true, FieldApplyIds: [4] }
  const line = (fields: object) => fields as DITOGroupProduct
  const now = [line({ ID: 1, QuantityBBGN: 7, InvoiceNote: 'HD-1' })]
  expect(withFigures([line(listed), line({ ID: 2 })], now)).toEqual([
    expect.objectContaining({ ...listed, QuantityBBGN: 7, InvoiceNote: 'HD-1' }),
  ])
})
