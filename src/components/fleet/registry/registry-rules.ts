import { fleetStatus } from '@/records/receipts'
import type { RegistryCost, RegistryReceipt } from '@/records/fleet-requests'
import type { SysSetting } from '@/records/settings'
import { dates, toDate } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import { fieldRules, requiredField, type FieldTable } from '../receipts/field-rules'

/** The IDs of fees that have rules of their own. */
export const feeID = { other: 82, registration: 83 }

export const payments = [
  { ID: 1064, Code: 'TypeOfPaymentReceiptCash', ValueOfVar: 'Tiền mặt' },
  { ID: 1065, Code: 'TypeOfPaymentReceiptBankTransfer', ValueOfVar: 'Chuyển khoản' },
]
export const paymentOf = ({ TypeOfPaymentReceiptID }: RegistryReceipt) =>
  payments.find(({ ID }) => ID === TypeOfPaymentReceiptID)

const fields: FieldTable<'AdvanceAmount' | 'Amount' | 'EffectiveDate' | 'ExpireDate' | 'Note' | 'PaymentMethod'> = {
  name: 'Field',
  without: {
    AdvanceAmount: requiredField,
    Amount: requiredField,
    EffectiveDate: requiredField,
    ExpireDate: requiredField,
    Note: requiredField,
    PaymentMethod: requiredField,
  },
  isSilent: ({ IsConstraint, IsNonConstraint, IsHidden }) => !IsConstraint && !IsNonConstraint && !IsHidden,
}

/** What the form of an inspection shows and accepts, by its status, the server's settings and the tenant. */
export function registryRules(
  { ID, StatusID }: Pick<RegistryReceipt, 'ID' | 'StatusID'>,
  settings: SysSetting,
  { IsDrimbu, IsNolpa }: TenantSettings,
) {
  const isNew = !(ID > 0)
  const isApproved = !isNew && StatusID === fleetStatus.requestApproved
  const isClosed = isApproved || (!isNew && StatusID === fleetStatus.approved)
  const beginsWithCosts = !!settings.IsMobileNewReceiptRegistryAllowInputCost
  const endsWithCosts = !!settings.IsMobileReceiptRegistryAllowInputCost
  const tracksDue = !!IsDrimbu || !!IsNolpa
  return {
    isNew,
    tracksDue,
    isApproved,
    isClosed,
    fields: fieldRules(settings.ListSettingInfoFieldWhenCreateRegistrationRequest, fields),
    /** The request has a single fee in place of cost lines. */
    hasFee: !isNew || !beginsWithCosts,
    hasCosts: beginsWithCosts || (isClosed && endsWithCosts),
    editsCosts: isApproved || (isNew && beginsWithCosts),
    hasSpent: isClosed && !!IsDrimbu && !endsWithCosts,
    hasDue: isClosed && tracksDue && !endsWithCosts,
    /** The driver enters the real costs after the approval. */
    confirmsCosts: isApproved && endsWithCosts,
    savesPapers: isApproved && tracksDue,
    takesMore: isApproved && (endsWithCosts || tracksDue),
    hasInvoice: isClosed && !!settings.IsMobileShowVehicleOfficeInvoice_Registry && !endsWithCosts,
  }
}
type RegistryRules = ReturnType<typeof registryRules>

const isMissing = (amount: number | null | undefined) => amount === null || amount === undefined
const startOf = (day: RegistryReceipt['EffectiveTo']) => dates.getDate(toDate(day))

/** Whether an amount that the server has was taken out. One that was never entered holds up nothing. */
const isEmptied = (amount: number | null | undefined, stored: number | null | undefined) =>
  isMissing(amount) && !isMissing(stored)

/**
 * Why the request can't be saved as it is, its cost lines aside. Hidden fields are checked, too. `stored` is what the
 * server has.
 */
export function refusalOf(receipt: RegistryReceipt, rules: RegistryRules, stored: RegistryReceipt): string | undefined {
  const { Amount, Note, ListCost, EffectiveTo, DateReceipt } = receipt
  const { fields, isNew, hasFee, isApproved, hasDue, hasSpent } = rules
  if (fields.AdvanceAmount.required) {
    if (isMissing(Amount)) return 'Vui lòng nhập số tiền ứng'
    if (Amount! <= 0) return 'Vui lòng nhập số tiền ứng lớn hơn 0'
  }
  const fee = ListCost?.[0]
  const storedFee = stored.ListCost?.find(({ LocalID }) => LocalID === fee?.LocalID)
  if (hasFee && fields.Amount.required && isEmptied(fee?.Amount, storedFee?.Amount))
    return 'Vui lòng nhập phí đăng kiểm'
  if (isNew && hasFee) {
    if (fields.EffectiveDate.required && !fee?.EffectiveDate) return 'Vui lòng chọn ngày hiệu lực'
    if (fields.ExpireDate.required && !fee?.ExpiredDate) return 'Vui lòng chọn ngày hết hạn'
  }
  if (fields.Note.required && !Note?.trim()) return 'Vui lòng nhập ghi chú cụ thể'
  // In a closed request the office may have set a payment method that is not offered here.
  if (fields.PaymentMethod.required && !rules.isClosed && !paymentOf(receipt))
    return 'Vui lòng chọn hình thức thanh toán.'
  if (hasSpent && isEmptied(receipt.Price, stored.Price)) return 'Vui lòng nhập số tiền thực chi'
  if (isApproved && hasDue && Number(startOf(EffectiveTo)) < Number(startOf(DateReceipt)))
    return 'Vui lòng chọn Ngày đến hạn lớn hơn hoặc bằng Ngày lập phiếu'
}

/** The refusal for the first cost line without a date. */
export function refusalOfCosts(costs: RegistryCost[]): string | undefined {
  for (const { CostID, CostName, EffectiveDate, ExpiredDate } of costs) {
    if (!EffectiveDate) return `Vui lòng nhập thông tin ngày hiệu lực cho ${CostName}`
    if (!ExpiredDate && CostID !== feeID.other) return `Vui lòng nhập thông tin ngày hết hạn cho ${CostName}`
  }
}
