/*
 * Checks which message, if any, stops a fuel receipt, and which rules its form follows at each
 * stage. `entry` builds a request that passes as it stands, and each case spoils or changes one or
 * two things in it, so the message can only come from that change. Status 1 leads to the checks of
 * a request, status 2 to those of a fill.
 */
import { expect, test } from 'vitest'
import type { FuelFieldSetting, FuelReceipt } from '@/records/fuel'
import type { SysSetting } from '@/records/settings'
import { refusalOf, type FuelEntry } from './fuel-checks'
import { fuelForm } from './fuel-fields'

/**
 * Empty objects will do for the chosen rows, because the checks only ask whether a row is there.
 */
const chosen = { station: { ID: 5, Name: '' }, fuel: {}, vehicle: {}, place: {}, photos: 1 }
/**
 * Later spreads win: `receipt` overrides the defaults, and `more` replaces the tenant, the station
 * or a chosen row as a whole. ID -1 makes the receipt a new one.
 */
const entry = (receipt: Partial<FuelReceipt>, settings: SysSetting = {}, more: Partial<FuelEntry> = {}): FuelEntry => ({
  receipt: { ID: -1, StatusID: 1, SupplierID: 5, QuantityRequest: 50, ...receipt },
  settings,
  tenant: {},
  ...chosen,
  ...more,
})
/**
 * The fields are demanded and hidden at once, which shows that hiding one doesn't lift the demand.
 * Both stages get the same list, so the helper serves requests and fills alike.
 */
const demanding = (...Codes: string[]): SysSetting => {
  const list: FuelFieldSetting[] = Codes.map(Code => ({ Code, IsConstraint: true, IsHide: true }))
  return { ListFuelSettingsRequestCreate: list, ListFuelSettingsRequestApproved: list }
}
const wembrix = { tenant: { IsWembrix: true } }
const byAmount = { IsMobileInputFuelByAmount: true }
const fleet = { station: { ID: 5, Name: '', IsFleet: true } }
const quantity = 'Cần phải nhập số lượng yêu cầu!!!'

test('a request lacks what its kind, the settings or the tenant ask for, hidden or not', () => {
  // Each pair holds an entry and its expected refusal. For a receipt by amount that has no amount,
  // the Wembrix tenant and the fleet's own station must come together to let it pass; the station
  // alone is not enough. ID 7 stands for a stored receipt: its wording differs, and it isn't asked
  // for a place.
  const cases: [FuelEntry, string | undefined][] = [
    [entry({}), undefined],
    [entry({ QuantityRequest: 0 }), quantity],
    [entry({ QuantityRequest: null, ...byAmount, Amount: 9 }), undefined],
    [entry({ QuantityRequest: null, ...byAmount, Amount: 9 }, {}, wembrix), quantity],
    [
      entry(
        { QuantityRequest: null, ...byAmount, Amount: 9 },
        { IsMobileReceiptAllowInputActualPriceAndActualQuantityBeforeApproveRequest: true },
      ),
      quantity,
    ],
    [entry(byAmount), 'Cần phải nhập số tiền yêu cầu!!!'],
    [entry(byAmount, {}, { ...wembrix, ...fleet }), undefined],
    [entry(byAmount, {}, fleet), 'Cần phải nhập số tiền yêu cầu!!!'],
    [entry({}, demanding('Amount')), 'Cần phải nhập số tiền yêu cầu!!!'],
    [entry({ ID: 7 }, demanding('Amount')), 'Vui lòng nhập số tiền yêu cầu!!!'],
    [entry({}, demanding('Fuel'), { fuel: undefined }), 'Vui lòng chọn nhiên liệu!!!'],
    [entry({}, demanding('Image'), { photos: 0 }), 'Cần phải chụp hình chứng từ!!!'],
    [entry({}, demanding('Location'), { place: undefined }), 'Vui lòng nhập địa điểm!!!'],
    [entry({ ID: 7 }, demanding('Location'), { place: undefined }), undefined],
  ]
  expect(cases.map(([given]) => refusalOf(given))).toEqual(cases.map(([, refusal]) => refusal))
})

test('what was filled needs the code of the station and its figures', () => {
  // The actual quantity equals the 50 that `entry` requests, so a plain fill passes even under
  // `limit`.
  const fill = (receipt: Partial<FuelReceipt>, settings: SysSetting = {}, more = {}) =>
    refusalOf(entry({ ID: 7, StatusID: 2, Quantity: 50, ...receipt }, settings, more))
  const code = demanding('ConfirmCode')
  const limit = { IsMobileReceiptMaterialConstraintQuantityLessThanOrEqualQuantityRequest: true }
  const tooMuch = 'Vui lòng nhập số lượng thực tế nhỏ hơn hoặc bằng số lượng yêu cầu được duyệt !!!'
  // Without a stored code that message comes first, whatever was typed. ' dAU7 ' matches 'Dau7'
  // because blanks and case don't count. Under the limit 50.5 is refused against 50, while exactly
  // 50 passes.
  expect([
    fill({ confirmPassword: 'x' }, code),
    fill({ confirmPassword: 'x', ConfirmCode: null }, code),
    fill({ ConfirmCode: 'Dau7', confirmPassword: '' }, code),
    fill({ ConfirmCode: 'Dau7', confirmPassword: ' dAU7 ' }, code),
    fill({}, code, { tenant: { IsNotUsingConfirmCode: true } }),
    fill({}, demanding('CurrentKM')),
    fill({ Quantity: null, ...byAmount, Amount: 5 }),
    fill({ ...byAmount }),
    fill({ Quantity: 0 }),
    fill({ Quantity: 50.5 }, limit),
    fill({}, limit),
  ]).toEqual([
    'Chưa thiết lập mã xác nhận !!!',
    'Chưa thiết lập mã xác nhận !!!',
    'Mã xác nhận không đúng!!!',
    undefined,
    undefined,
    'Vui lòng nhập số KM hiện tại !!!',
    undefined,
    'Vui lòng nhập số tiền thực tế !!!',
    'Vui lòng nhập số lượng thực tế !!!',
    tooMuch,
    undefined,
  ])
})

test('the number of an invoice belongs to the stations that give one; the lists follow the status', () => {
  const settings: SysSetting = {
    ListFuelSettingsRequestCreate: [{ Code: 'InvoiceNumber', IsConstraint: true, SupplierIds: [5, 9] }],
    ListFuelSettings: [{ Code: 'CurrentKM' }],
  }
  const at = (SupplierID: number) => entry({ SupplierID }, settings)
  // Station 5 is among the `SupplierIds` and 6 is not, so the same demand binds the first and
  // spares the second.
  expect([5, 6].map(id => fuelForm(at(id)).shown.invoice.shown)).toEqual([true, false])
  expect([5, 6].map(id => refusalOf(at(id)))).toEqual(['Cần phải nhập số hóa đơn!!!', undefined])
  // Status 1 reads the list of the request, which doesn't name `CurrentKM`. Status 2 has no list
  // of its own here and takes the shared one, which does.
  const kms = [1, 2].map(StatusID => fuelForm(entry({ StatusID }, settings)).rules.CurrentKM.shown)
  expect(kms).toEqual([false, true])
  const { ListFuelSettingsRequestCreate } = settings
  // An empty shared list counts as none, so the fill falls back to the list of the request.
  const fill = entry({ StatusID: 2 }, { ListFuelSettingsRequestCreate, ListFuelSettings: [] })
  expect(fuelForm(fill).rules.InvoiceNumber.required).toBe(true)
})
