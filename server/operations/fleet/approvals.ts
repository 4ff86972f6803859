/*
 * Shows the office the receipts that drivers have filed and applies its decisions to them. The
 * list and the detail both read the tenant's receipts and share officeView for the fields they
 * have in common. A decision looks up the allowed starting states in one table, then either moves
 * the receipt to its next state or takes it out of the list. Drivers' operations read the same
 * receipts, so a decision shows up there as a changed state and reason.
 */
import { RECEIPT_ACTION_TYPES, type ManagerReceipt } from '../../../src/records/receipts.ts'
import { fullName } from '../../data/accounts.ts'
import { receiptKinds, receiptsOf, receiptStates, type Receipt, type ReceiptState } from '../../data/receipts.ts'
import { holds, isChosen } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'
import { isWithin, plateOf } from './fleet-requests.ts'

/**
 * Type and status are translated here from the internal kind and state into the office's own
 * numbers, which differ from the driver's status used in the detail.
 */
const officeView = ({ kind, state, item }: Receipt): ManagerReceipt => ({
  ReceiptID: item.ID,
  ReceiptTypeID: receiptKinds[kind].type,
  ReceiptStatusID: receiptStates[state].office,
  ReceiptCode: item.ReceiptCode ?? '',
  IsRepairCustom: kind === 'TypeOfReceiptRepairSmall_Custom',
})

const rowOf = (receipt: Receipt): ManagerReceipt => ({
  ...officeView(receipt),
  TypeOfReceiptName: receiptKinds[receipt.kind].name,
  VehicleNo: plateOf(receipt.item),
  DriverName: fullName(receipt.driver),
  DateReceipt: receipt.item.DateReceipt,
  Amount: receipt.item.Amount,
  Note: [receipt.item.Note1, receipt.item.Note].filter(Boolean).join('. '),
})

interface ListRequest {
  DateFrom: string
  DateTo: string
  ViewType: number
  PageIndex: number
  PageSize: number
  Filter: { ReceiptCode: string; VehicleNo: string; DriverName: string; ReceiptStatusIds: number[] }
}

const { APPROVE_REQUEST, APPROVE, UNAPPROVE_REQUEST, UNAPPROVE, RETURN, REMOVE } = RECEIPT_ACTION_TYPES
/**
 * Each action names the states it may start from and the one it leads to. APPROVE, for example,
 * takes a receipt from new to approved, but refuses one in toCorrect. An entry without a target
 * state means that the receipt is removed.
 */
const decisions: Record<number, { from: ReceiptState[]; to?: ReceiptState }> = {
  [APPROVE_REQUEST]: { from: ['new', 'corrected', 'requestCancelled', 'toCorrect', 'done'], to: 'requestApproved' },
  [APPROVE]: { from: ['new', 'corrected', 'requestApproved', 'done'], to: 'approved' },
  [UNAPPROVE_REQUEST]: { from: ['new', 'corrected', 'requestApproved', 'toCorrect'], to: 'requestCancelled' },
  [UNAPPROVE]: { from: ['approved'], to: 'requestApproved' },
  [RETURN]: { from: ['new', 'corrected', 'requestApproved', 'requestCancelled'], to: 'toCorrect' },
  [REMOVE]: { from: ['new', 'corrected', 'requestApproved', 'requestCancelled', 'toCorrect', 'done'] },
}

/** The office decides about what drivers have filed. */
export const approvals: Operations = {
  // ViewType is the position counted from 1, and the list compares it with the view of a receipt's
  // kind, so changing the order of these names would change what each choice selects.
  Mobile_ManagerReceipt_TypeOfReceipt_Get: () =>
    ['Đăng kiểm và bảo hiểm', 'Sửa chữa', 'Nhiên liệu'].map((Name, i) => ({ ViewType: i + 1, Name })),

  Mobile_ManagerReceipt_List({ body: { request }, tenant }: Request<{ request: ListRequest }>) {
    const { ViewType, PageIndex, PageSize, Filter } = request
    const { ReceiptCode, VehicleNo, DriverName, ReceiptStatusIds } = Filter
    // Rows are reversed before they are cut into pages, so the receipts added last come on page 1.
    // Pages count from 1: PageIndex 2 with PageSize 20 takes rows 20 to 39 of the filtered list.
    return receiptsOf(tenant)
      .filter(({ kind, state }) => {
        const { filter } = receiptStates[state]
        return receiptKinds[kind].view === ViewType && isChosen(ReceiptStatusIds, filter)
      })
      .filter(receipt => isWithin(receipt.item.DateReceipt, request))
      .filter(receipt => holds(plateOf(receipt.item), VehicleNo) && holds(fullName(receipt.driver), DriverName))
      .map(rowOf)
      .filter(row => holds(row.ReceiptCode, ReceiptCode))
      .reverse()
      .slice((PageIndex - 1) * PageSize, PageIndex * PageSize)
  },

  Mobile_ManagerReceipt_Detail({ body, tenant }: Request<{ receiptID: number | string }>) {
    const receipt = receiptsOf(tenant).find(({ item }) => item.ID === Number(body.receiptID))
    if (!receipt) return { Error: 'Phiếu không còn tồn tại.' }
    // The order of the spreads matters: the office's fields replace those of the item. ID is set
    // to 0 here, so the receipt's real number is found in ReceiptID.
    return { ...receipt.item, ...officeView(receipt), ID: 0, StatusID: receiptStates[receipt.state].driver }
  },

  Mobile_ManagerReceipt_Action({
    body: { request },
    tenant,
  }: Request<{ request: { ReceiptID: number; Action: number; RejectReason?: string } }>) {
    // Removal splices this array, so it has to be the tenant's own list and not a filtered copy.
    const all = receiptsOf(tenant)
    const receipt = all.find(({ item }) => item.ID === request.ReceiptID)
    const { from, to } = decisions[request.Action]
    if (!receipt) return { Error: 'Phiếu không còn tồn tại.' }
    if (!from.includes(receipt.state))
      return { Error: `Phiếu đang ở trạng thái "${receiptStates[receipt.state].name}".` }
    // The reason is written anew with each change of state, so a decision without RejectReason
    // clears the one given before.
    if (to) Object.assign(receipt, { state: to, reason: request.RejectReason ?? '' })
    else all.splice(all.indexOf(receipt), 1)
    return {}
  },
}
