import { RECEIPT_STATUS, fleetStatus, receiptType, type FleetRequestReceipt } from '../../src/records/receipts.ts'
import type { StoredPhoto } from '../../src/records/files.ts'
import type { EquipmentRequest } from '../../src/records/fleet-requests.ts'
import type { FuelReceipt } from '../../src/records/fuel.ts'
import type { Session, Tenant } from '../tenant.ts'
import { sampleAccounts, type Account } from './accounts.ts'
import { trailers, vehicles } from './company.ts'
import { officeFuel, sampleFuel } from './fuel.ts'
import { sampleLines } from './receipt-lines.ts'

/** A receipt stands in one state, which the driver, the office and the office's filter number each in a way of its own. */
export const receiptStates = {
  new: { name: 'Mới tạo', driver: fleetStatus.new, office: RECEIPT_STATUS.NEW, filter: 1 },
  requestApproved: {
    name: 'Đã duyệt yêu cầu',
    driver: fleetStatus.requestApproved,
    office: RECEIPT_STATUS.APPROVED_REQUEST,
    filter: 2,
  },
  requestCancelled: {
    name: 'Hủy duyệt yêu cầu',
    driver: fleetStatus.requestCancelled,
    office: RECEIPT_STATUS.UNAPPROVED_REQUEST,
    filter: 3,
  },
  approved: { name: 'Đã duyệt', driver: fleetStatus.approved, office: RECEIPT_STATUS.APPROVED, filter: 4 },
  toCorrect: { name: 'Yêu cầu sửa', driver: fleetStatus.toCorrect, office: RECEIPT_STATUS.RETURN, filter: 5 },
  /** For the office it is new again. */
  corrected: { name: 'Đã chỉnh sửa', driver: fleetStatus.corrected, office: RECEIPT_STATUS.NEW, filter: 1 },
  /** Fuel alone is filled before it is approved. */
  done: { name: 'Đã thực hiện', driver: 0, office: RECEIPT_STATUS.COMPLETE, filter: 6 },
}
export type ReceiptState = keyof typeof receiptStates

/** `view` is the number of the office's list that shows receipts of this kind; 0: none does. */
export const receiptKinds = {
  TypeOfReceiptRepairSmall: { name: 'Yêu cầu sửa chữa', mark: 'SC', view: 2, type: receiptType.returnable },
  TypeOfReceiptRegistry: { name: 'Yêu cầu đăng kiểm', mark: 'DK', view: 1, type: receiptType.registry },
  TypeOfReceiptInsurance: { name: 'Yêu cầu bảo hiểm', mark: 'BH', view: 1, type: receiptType.insurance },
  TypeOfReceiptTransferSuggest: { name: 'Đề nghị cấp thiết bị', mark: 'TB', view: 0, type: 0 },
  TypeOfReceiptRepairSmall_Custom: {
    name: 'Phiếu sửa chữa phát sinh',
    mark: 'PS',
    view: 2,
    type: receiptType.repairCustom,
  },
  fuel: { name: 'Phiếu nhiên liệu', mark: 'NL', view: 3, type: receiptType.plain },
}
export type ReceiptKind = keyof typeof receiptKinds

export interface Receipt {
  kind: ReceiptKind
  state: ReceiptState
  driver: Pick<Account, 'userName' | 'firstName' | 'lastName'>
  /** The fields of the form. */
  item: FleetRequestReceipt
  /** What the driver fills in for fuel. */
  fuel?: Partial<FuelReceipt>
  /** What the driver asks the stock for. */
  equipment?: Pick<EquipmentRequest, 'StockID' | 'ListDetail'>
  /** Why the office has decided so. */
  reason?: string
  photos?: (StoredPhoto & { ID: number })[]
}

const contents: Record<ReceiptKind, [content: string, note: string, amount: number][]> = {
  TypeOfReceiptRepairSmall: [
    ['Thay gương chiếu hậu bên phải', 'Gương vỡ khi vào bãi, cần cho chuyến sáng mai.', 850_000],
    ['Vá lốp sau bên trái', 'Cán đinh ở Quốc lộ 1.', 120_000],
    ['Thay bóng đèn pha', 'Đèn trái không sáng.', 260_000],
  ],
  TypeOfReceiptRegistry: [['', 'Hết hạn cuối tháng.', 560_000]],
  TypeOfReceiptInsurance: [
    ['', 'Bảo hiểm trách nhiệm dân sự, hết hạn tuần sau.', 1_026_300],
    ['', 'Bảo hiểm hàng hóa cho rơ moóc.', 2_450_000],
  ],
  TypeOfReceiptTransferSuggest: [['', 'Dây tăng đơ cũ đã giãn.', 0]],
  TypeOfReceiptRepairSmall_Custom: [['Thay bố thắng và láng đĩa', 'Thắng kêu khi đổ đèo.', 3_700_000]],
  fuel: [['', '', 0]],
}

const reasons: Partial<Record<ReceiptState, string>> = {
  requestApproved: 'Đúng định mức',
  approved: 'Đủ chứng từ',
  requestCancelled: 'Xe sắp vào xưởng bảo dưỡng',
  toCorrect: 'Thiếu báo giá của gara',
}

const hours = 3_600_000

/** One of each kind in each state, the oldest first, over the last days. */
function samplesOf(driver: Account, from: number): Receipt[] {
  const all = (Object.keys(receiptStates) as ReceiptState[]).flatMap(state =>
    (Object.keys(receiptKinds) as ReceiptKind[])
      .filter(kind => state !== 'done' || kind === 'fuel')
      .map(kind => ({ kind, state })),
  )
  return all.map(({ kind, state }, i) => {
    const [Note1, Note, amount] = contents[kind][i % contents[kind].length]
    const asset = i % 5 === 4 ? trailers[i % trailers.length] : vehicles[(driver.userID + i) % vehicles.length]
    const fuel = kind === 'fuel' ? sampleFuel(state, from + i, vehicles[i % 2].id) : undefined
    return {
      kind,
      state,
      driver,
      fuel,
      reason: reasons[state],
      item: {
        ...blank(),
        ID: from + i,
        ReceiptCode: codeOf(kind, from + i),
        DateReceipt: new Date(Date.now() - (all.length - i) * 2.5 * hours).toISOString(),
        AssetID: asset.id,
        Note1,
        Note,
        Amount: amount,
        Note5: String(amount),
        ...(fuel && officeFuel(fuel)),
        ...sampleLines[kind]?.(amount),
      },
    }
  })
}

/** Extremes for lists and forms: very many and very long entries, or next to none. */
const much = (driver: Account) =>
  Array.from({ length: 8 }, (_, round) => samplesOf(driver, 8000 + round * 100))
    .flat()
    .map(receipt => ({
      ...receipt,
      reason: receipt.reason && `${receipt.reason}. `.repeat(12),
      fuel: receipt.fuel && { ...receipt.fuel, DriverNote: `${receipt.fuel.DriverNote} `.repeat(20) },
      item: { ...receipt.item, Note1: `${receipt.item.Note1} `.repeat(20), Note: `${receipt.item.Note} `.repeat(20) },
    }))
const little = (driver: Account) =>
  samplesOf(driver, 9000).map(receipt => ({
    ...receipt,
    reason: undefined,
    fuel: receipt.fuel && {},
    item: { ...receipt.item, DateReceipt: null, AssetID: undefined, Note1: undefined, Note: undefined, Amount: null },
  }))

const samples: Record<string, (driver: Account) => Receipt[]> = {
  driver: driver => samplesOf(driver, 7000),
  drimbu: driver => samplesOf(driver, 7300),
  yelvo: driver => samplesOf(driver, 7400),
  container: driver => samplesOf(driver, 7100),
  everyone: driver => samplesOf(driver, 7200),
  much,
  little,
}

/** All receipts of the tenant's drivers, the oldest first: what a driver files, the office sees. */
export const receiptsOf = (tenant: Tenant): Receipt[] => tenant.data(makeReceipts)

/** What the office has approved of the driver's requests of this kind, if there is any. */
export const approvedRequest = ({ tenant, account }: Pick<Session, 'tenant' | 'account'>, kind: ReceiptKind) =>
  receiptsOf(tenant).find(
    ({ driver, state, ...receipt }) =>
      driver.userName === account.userName && state === 'requestApproved' && receipt.kind === kind,
  )?.item

const makeReceipts = ({ id }: Tenant) =>
  sampleAccounts()
    .filter(({ userName, tenants }) => samples[userName] && tenants.includes(id))
    .flatMap(driver => samples[driver.userName](driver))

/** What a form starts from. */
export const blank = (): FleetRequestReceipt => ({
  ID: -1,
  ReceiptCode: '',
  StatusID: fleetStatus.new,
  DateReceipt: new Date().toISOString(),
  AssetID: 0,
  Amount: null,
  Note: '',
  Note1: '',
  Note5: '',
})

export const codeOf = (kind: ReceiptKind, id: number) => `${receiptKinds[kind].mark}-${id}`
