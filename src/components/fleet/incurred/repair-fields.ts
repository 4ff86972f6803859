/*
 * Decides which fields of an incurred repair are shown and demanded, and names the first one that
 * is missing. repairFields combines the tenant's settings with the defaults of the table into
 * rules by field number, and refusalOf holds these rules against what has been filled in.
 */
import type { IncurredRepair } from '@/records/fleet-requests'
import type { SysSetting } from '@/records/settings'
import { fieldRules, hiddenField, optionalField, type FieldTable } from '../receipts/field-rules'

/** The fields of an incurred repair, with their IDs in the server's settings. */
export const repairField = {
  requestDate: 1,
  reason: 2,
  content: 3,
  supplier: 4,
  location: 5,
  invoiceNo: 6,
  costs: 7,
  invoiceOffice: 8,
  photos: 9,
  actualDate: 10,
} as const
type Field = (typeof repairField)[keyof typeof repairField]

const table: FieldTable<Field> = {
  name: 'ID',
  without: {
    1: hiddenField,
    2: optionalField,
    3: optionalField,
    4: optionalField,
    5: optionalField,
    6: hiddenField,
    7: optionalField,
    8: optionalField,
    9: optionalField,
    10: hiddenField,
  },
  // Only an entry with neither flag is silent. A false is an answer: { IsHide: false } is not
  // silent.
  isSilent: ({ IsConstraint, IsHide }) => (IsConstraint ?? IsHide ?? null) === null,
  freesHidden: true,
}

/** The fields that the form shows and demands. The costs may be limited to some suppliers. */
export function repairFields(settings: SysSetting, supplierID?: number | null) {
  const { CustomReceiptRepair_ListMobileSetupFieldsApply: own, CustomReceiptRepair_ListMobileSetupFields: usual } =
    settings
  // An empty string or list has length 0 and gives way to the usual setting.
  const rules = fieldRules(own?.length ? own : usual, table)
  const suppliers = rules[repairField.costs].entry?.ListSupplierID
  // With the list [9], supplier 5 gets no costs field, and neither does a receipt without a
  // supplier. Being hidden, the field is no longer demanded either.
  if (suppliers?.length && !suppliers.includes(supplierID!)) rules[repairField.costs] = hiddenField
  return rules
}
type RepairFields = ReturnType<typeof repairFields>

interface Filled {
  receipt: IncurredRepair
  isNew: boolean
  /** True if a reason is chosen in the form. */
  hasReason: boolean
  hasSupplier: boolean
  hasPhotos: boolean
}

/** The refusal for the first field that is demanded but empty. */
export function refusalOf(fields: RepairFields, filled: Filled): string | undefined {
  const { receipt, isNew, hasReason, hasSupplier, hasPhotos } = filled
  const { requestDate, reason, content, supplier, location, invoiceNo, costs, photos, actualDate } = repairField
  // The order decides which message comes first. Photos appear twice: a new receipt passes the
  // first entry and is caught by the last, while a stored one without photos already stops at the
  // first.
  const demands: [field: Field, isThere: unknown, missing: string][] = [
    [content, receipt.Note1?.trim(), 'Vui lòng nhập nội dung sửa chữa'],
    [reason, hasReason, 'Vui lòng chọn lý do sửa chữa.'],
    [supplier, hasSupplier, 'Vui lòng chọn nhà cung cấp.'],
    [location, receipt.Note?.trim(), 'Vui lòng nhập địa điểm sửa chữa!'],
    [costs, receipt.ListCost?.length, 'Vui lòng thêm chi phí!'],
    [photos, isNew || hasPhotos, 'Vui lòng cập nhật hình ảnh chứng từ!'],
    [requestDate, receipt.RequestDate, 'Vui lòng chọn ngày sửa chữa!'],
    [invoiceNo, receipt.InvoiceNo?.trim(), 'Vui lòng nhập số hóa đơn!'],
    [actualDate, receipt.ActualDate, 'Vui lòng chọn ngày sửa chữa thực tế!'],
    [photos, hasPhotos, 'Vui lòng chụp ảnh cho phiếu sửa chữa phát sinh!'],
  ]
  // Any falsy value counts as missing, including a list of length 0 and a text of blanks, which
  // trim empties.
  return demands.find(([field, isThere]) => fields[field].required && !isThere)?.[2]
}
