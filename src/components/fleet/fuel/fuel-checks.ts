/*
 * Decides whether a fuel receipt may be sent, and gives the driver the reason if not. `refusalOf`
 * picks the table for the stage the receipt is in, and the first row whose condition holds
 * supplies the message, so the order of the rows is the order in which faults are reported. Both
 * tables take their rules from `fuelForm`, which also decides what the form shows.
 */
import { fuelForm, isFill, type FuelFacts, type FuelField } from './fuel-fields'

/** A receipt in its form, with the chosen entries. */
export interface FuelEntry extends FuelFacts {
  /**
   * The rows chosen for fuel, vehicle and place. They are checked instead of the receipt's IDs, which may belong to
   * rows that are no longer offered.
   */
  fuel?: object
  vehicle?: object
  place?: object
  /**
   * Only counted: zero fails where the `Image` field is demanded.
   */
  photos: number
}

/**
 * `fails` may be any value; a truthy one refuses the receipt.
 */
type Check = [fails: unknown, message: string]

/** Why a receipt can't be created, saved or completed as it is: the first reason counts. */
export function refusalOf(entry: FuelEntry): string | undefined {
  // The whole table is worked out before the search. A row therefore can't rely on an earlier one
  // having caught a null, and each condition has to bear absent values itself.
  const checks = isFill(entry.receipt) ? checksOfFill(entry) : checksOfRequest(entry)
  return checks.find(([fails]) => fails)?.[1]
}

/**
 * Null, undefined, zero, negative numbers and NaN all count as not entered.
 */
const lacks = (number?: number | null) => !((number ?? 0) > 0)

function checksOfRequest(entry: FuelEntry): Check[] {
  const { receipt, tenant, station, fuel, vehicle, place, photos } = entry
  const { rules, byAmount, bothBefore, isPaid, isInvoiced } = fuelForm(entry)
  // Receipts not stored yet have -1 or no ID at all; both give true here.
  const isNew = !(receipt.ID > 0)
  const demands = (field: FuelField, isMissing: boolean) => rules[field].required && isMissing
  const asks = isNew ? 'Cần phải nhập' : 'Vui lòng nhập'
  const noQuantity = lacks(receipt.QuantityRequest)
  const noAmount = lacks(receipt.Amount)
  // Quantity and amount appear twice. The upper rows follow from the kind of receipt and the
  // tenant, the lower ones from the field settings. A request by amount without a quantity can
  // pass the first row and still be refused by the `Quantity` setting.
  return [
    [noQuantity && (!byAmount || tenant.IsWembrix || (isNew && bothBefore)), 'Cần phải nhập số lượng yêu cầu!!!'],
    [noAmount && isPaid, 'Cần phải nhập số tiền yêu cầu!!!'],
    [isInvoiced && demands('InvoiceNumber', !receipt.InvoiceNo), 'Cần phải nhập số hóa đơn!!!'],
    [demands('DriverNote', !receipt.DriverNote), 'Cần phải nhập ghi chú của tài xế!!!'],
    [demands('FuelStation', !station), 'Vui lòng chọn cây xăng!!!'],
    [demands('Fuel', !fuel), 'Vui lòng chọn nhiên liệu!!!'],
    [demands('VehicleNo', !vehicle), 'Vui lòng chọn số xe!!!'],
    [demands('Quantity', noQuantity), `${asks} số lượng yêu cầu!!!`],
    [demands('Amount', noAmount), `${asks} số tiền yêu cầu!!!`],
    [demands('ReceiptCode', !receipt.ReceiptCode), `${asks} mã phiếu!!!`],
    [demands('InvoiceNote', !receipt.InvoiceNote), `${asks} ghi chú hóa đơn!!!`],
    [demands('Image', !photos), 'Cần phải chụp hình chứng từ!!!'],
    [isNew && demands('Location', !place), 'Vui lòng nhập địa điểm!!!'],
  ]
}

/**
 * Lets the driver type the code with stray blanks or in another case: ' dAU7 ' becomes 'dau7'.
 * Null becomes an empty text.
 */
const codeIn = (text?: string | null) => `${text ?? ''}`.trim().toLowerCase()

function checksOfFill(entry: FuelEntry): Check[] {
  const { receipt, settings, photos } = entry
  const { rules, byAmount, both, asksCode } = fuelForm(entry)
  const demands = (field: FuelField, isMissing: boolean) => rules[field].required && isMissing
  // A receipt by amount needs no quantity, unless the settings ask for both figures or demand the
  // field. The limit below applies only where a quantity is asked for.
  const asksQuantity = !byAmount || both || rules.Quantity.required
  const isLimited = settings.IsMobileReceiptMaterialConstraintQuantityLessThanOrEqualQuantityRequest
  // The row for an unset code is needed beside the comparison: an unset code and an empty entry
  // both become '' and would pass as equal. In the limit row an absent request counts as 0, so any
  // positive quantity exceeds it.
  return [
    [asksCode && !receipt.ConfirmCode, 'Chưa thiết lập mã xác nhận !!!'],
    [asksCode && codeIn(receipt.confirmPassword) !== codeIn(receipt.ConfirmCode), 'Mã xác nhận không đúng!!!'],
    [demands('CurrentKM', lacks(receipt.KMEnd)), 'Vui lòng nhập số KM hiện tại !!!'],
    [demands('CurrentMileage', lacks(receipt.MileEnd)), 'Vui lòng nhập số dặm hiện tại !!!'],
    [(byAmount || both || rules.Amount.required) && lacks(receipt.Amount), 'Vui lòng nhập số tiền thực tế !!!'],
    [asksQuantity && lacks(receipt.Quantity), 'Vui lòng nhập số lượng thực tế !!!'],
    [
      asksQuantity && isLimited && (receipt.Quantity ?? 0) > (receipt.QuantityRequest ?? 0),
      'Vui lòng nhập số lượng thực tế nhỏ hơn hoặc bằng số lượng yêu cầu được duyệt !!!',
    ],
    [demands('DriverNote', !receipt.DriverNote), 'Cần phải nhập ghi chú của tài xế!!!'],
    [demands('InvoiceNote', !receipt.InvoiceNote), 'Cần phải nhập ghi chú hóa đơn!!!'],
    [demands('ReceiptCode', !receipt.ReceiptCode), 'Cần phải nhập mã phiếu!!!'],
    [demands('Image', !photos), 'Cần phải chụp hình chứng từ!!!'],
  ]
}
