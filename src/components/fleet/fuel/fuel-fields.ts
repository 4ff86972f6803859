import { fuelStatus, type FuelReceipt, type FuelStation } from '@/records/fuel'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import { fieldRules, hiddenField, type FieldRule } from '../receipts/field-rules'

/** The rule for the main fields if the server sends none: shown with a star, but not demanded. */
const usual: FieldRule = { shown: true, starred: true, required: false }

const fields = {
  Location: hiddenField,
  CurrentKM: hiddenField,
  ConfirmCode: hiddenField,
  CurrentMileage: hiddenField,
  InvoiceNumber: hiddenField,
  DriverNote: hiddenField,
  DateMaterial: hiddenField,
  IsFullFuel: hiddenField,
  InvoiceNote: hiddenField,
  ReceiptCode: hiddenField,
  Image: usual,
  FuelStation: usual,
  Fuel: usual,
  VehicleNo: usual,
  Quantity: usual,
  Amount: usual,
}
export type FuelField = keyof typeof fields

/** Everything that decides how the form of a fuel receipt looks. */
export interface FuelFacts {
  receipt: FuelReceipt
  settings: SysSetting
  tenant: TenantSettings
  station?: FuelStation
}

/** True once the request is approved: the form then asks for the fuel that was actually filled. */
export const isFill = ({ StatusID }: Pick<FuelReceipt, 'StatusID'>) => StatusID === fuelStatus.requestApproved

function listOfFields({ receipt, settings }: Pick<FuelFacts, 'receipt' | 'settings'>) {
  const { ListFuelSettingsRequestApproved: ofFill, ListFuelSettingsRequestCreate: ofRequest } = settings
  // The list for this stage comes first, then the one for both stages, then the one for the request.
  const lists = [isFill(receipt) ? ofFill : ofRequest, settings.ListFuelSettings, ofRequest]
  return lists.find(list => list?.length) ?? []
}

/** The fields that the form shows, stars and demands. A demanded field can block the save even if it is hidden. */
export function fuelForm(facts: FuelFacts) {
  const { receipt, settings, tenant, station } = facts
  const list = listOfFields(facts)
  const rules: Record<FuelField, FieldRule> = fieldRules(list, { name: 'Code', without: fields })
  const fills = isFill(receipt)
  const byAmount = !!receipt.IsMobileInputFuelByAmount
  const both = !!settings.IsMobileReceiptAllowInputActualPriceAndActualQuantity
  const bothBefore = !!settings.IsMobileReceiptAllowInputActualPriceAndActualQuantityBeforeApproveRequest
  const asksCode = !tenant.IsNotUsingConfirmCode

  const invoiced = list.find(({ Code }) => Code === 'InvoiceNumber')?.SupplierIds
  /** True if receipts of this station need an invoice number. */
  const isInvoiced = !invoiced?.length || invoiced.includes(receipt.SupplierID ?? 0)
  const only = (rule: FieldRule, shown: boolean): FieldRule => ({ ...rule, shown: rule.shown && shown })
  /** Fuel from the fleet's own station costs nothing. */
  const isPaid = byAmount && !(tenant.IsWembrix && station?.IsFleet)

  return {
    rules,
    byAmount,
    both,
    bothBefore,
    isInvoiced,
    isPaid,
    asksCode: asksCode && rules.ConfirmCode.required,
    shown: {
      quantityRequest: {
        ...only(rules.Quantity, !fills && (!byAmount || !!tenant.IsWembrix || bothBefore)),
        starred: rules.Quantity.starred || byAmount || bothBefore,
      },
      total: only(rules.Amount, !fills && isPaid && !!tenant.IsWembrix),
      amountRequest: only(rules.Amount, !fills && ((byAmount && !tenant.IsWembrix) || bothBefore)),
      invoice: only(rules.InvoiceNumber, !fills && isInvoiced),
      quantity: only(rules.Quantity, fills && (!byAmount || both)),
      amount: only(rules.Amount, fills && (byAmount || both)),
      code: only(rules.ConfirmCode, fills && asksCode),
      receiptCode: receipt.IsConstraintInputMaterialReceiptCode ? { shown: true, starred: true } : rules.ReceiptCode,
    },
  }
}
export type FuelForm = ReturnType<typeof fuelForm>
