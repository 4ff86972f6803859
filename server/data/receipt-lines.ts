import type {
  EquipmentRequest,
  IncurredRepair,
  RegistryCost,
  RegistryReceipt,
} from '../../src/records/fleet-requests.ts'
import type { FleetRequestReceipt } from '../../src/records/receipts.ts'
import { sum } from '../../src/services/values.ts'

/** What the receipts of some kinds list, and what drivers choose from for it. */

export const registryFees = ['Phí đường bộ', 'Phí khác', 'Phí đăng kiểm'].map((CostName, i) => ({
  ID: 81 + i,
  CostName,
}))

/** Every garage and shop has prices of its own. */
export const supplierCosts = (supplier = 0) =>
  ['Công sửa chữa', 'Phụ tùng thay thế', 'Cứu hộ', 'Vật tư phụ'].map((Text, i) => ({
    ValueInt: 900 + i,
    Text,
    ValueDecimal: i === 2 ? null : (i + 1) * 250_000 + (supplier % 5) * 10_000,
  }))

let lineIDs = 60_000
const office = { InvoiceOfficeName: 'Chi nhánh Cần Thơ', TaxCode: '1800123456', Address: 'KCN Trà Nóc 1, Cần Thơ' }
const day = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString()

type Detailed = FleetRequestReceipt & Pick<RegistryReceipt | IncurredRepair, 'ListCost'>

/**
 * Numbers the lines of a receipt that was filed, and adds up what a repair has cost. Lines of a registration also get the
 * office for their invoice.
 */
export function withLines<Item extends Detailed>(item: Item): Item {
  const lines = item.ListCost as RegistryCost[] | undefined
  if (!lines) return item
  return {
    ...item,
    ...('IsCustom' in item && { Amount: sum(lines, 'Amount') }),
    ListCost: lines.map(line => ({
      ...('EffectiveDate' in line && office),
      ...line,
      ID: line.ID! > 0 ? line.ID : ++lineIDs,
    })),
  }
}

/** Further fields of sample receipts, by their kind. */
export const sampleLines: Record<string, ((amount: number) => object) | undefined> = {
  TypeOfReceiptRegistry: (Amount): Partial<RegistryReceipt> => ({
    TypeOfPaymentReceiptID: 1064,
    ListCost: [
      {
        ID: ++lineIDs,
        CostID: 83,
        CostName: 'Phí đăng kiểm',
        Amount,
        Price: 0,
        EffectiveDate: day(3),
        ExpiredDate: day(186),
        Note: '',
        ...office,
      },
    ],
  }),
  TypeOfReceiptRepairSmall_Custom: (Amount): Partial<IncurredRepair> => ({
    IsCustom: true,
    ReasonID: 1,
    SupplierID: 703,
    RequestDate: day(-1),
    ActualDate: day(-1),
    InvoiceNo: '0004512',
    ListCost: [{ CostID: 900, CostName: 'Công sửa chữa', Amount, Note: 'Có bảo hành 3 tháng' }],
  }),
}

export const sampleEquipment: Pick<EquipmentRequest, 'StockID' | 'ListDetail'> = {
  StockID: 1,
  ListDetail: [
    {
      EquipmentTypeID: 3,
      EquipmentTypeName: 'Dây tăng đơ 5 m',
      GroupOfEquipmentID: 2,
      GroupOfEquipmentName: 'Dụng cụ chằng buộc',
      EquipmentStatusID: 3,
      EquipmentStatusName: 'Cần thay',
      SerialNumber: 'TD-0192',
      Position: 'Thùng bên phải',
      BaseValue: 120_450,
      CurrentValue: 184_300,
    },
  ],
}
