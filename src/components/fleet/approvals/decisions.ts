import { askText } from '@/flows/ask'
import type { BarAction } from '@/look/ActionBar.vue'
import type { RegistryReceipt } from '@/records/fleet-requests'
import { RECEIPT_ACTION_TYPES, RECEIPT_STATUS, receiptType, type ManagerReceipt } from '@/records/receipts'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goBack } from '@/services/navigation'
import { grouped } from '@/services/numbers'
import { loginService } from '@/services/session/login.service'
import type { UserInfo } from '@/services/session/session'
import { stepOn } from '@/trips/if-seen'
import { officeStatuses } from './office-receipt'

/** The three lists of receipts that a manager decides about. */
export const receiptView = { registryAndInsurance: 1, repair: 2, fuel: 3 } as const
export type ReceiptView = (typeof receiptView)[keyof typeof receiptView]

const { NEW, APPROVED_REQUEST, APPROVED, UNAPPROVED_REQUEST, COMPLETE, RETURN } = RECEIPT_STATUS
const types = RECEIPT_ACTION_TYPES

interface Decision {
  Action: number
  caption: string
  /** The question that confirms the decision; the receipt's code follows it. */
  question: string
  at: number[]
  /** The receipt's status after the decision, if that is always the same. */
  to?: number
  /** The right that the user needs, by view. */
  rights: Record<ReceiptView, keyof UserInfo>
  asksReason?: true
  /** The decision brings the receipt closer to its approval. */
  leadsOn?: true
  takesAway?: true
}

const decisions: Decision[] = [
  {
    Action: types.APPROVE_REQUEST,
    caption: 'Duyệt yêu cầu',
    question: 'Duyệt yêu cầu phiếu',
    at: [NEW, UNAPPROVED_REQUEST, RETURN, COMPLETE],
    to: APPROVED_REQUEST,
    rights: {
      1: 'isViewRegisAndInsurReceiptActApprovedRequest',
      2: 'isViewRepairReceiptActApprovedRequest',
      3: 'isViewFuelSupplyActApprovedRequest',
    },
    leadsOn: true,
  },
  {
    Action: types.APPROVE,
    caption: 'Duyệt',
    question: 'Duyệt phiếu',
    at: [NEW, APPROVED_REQUEST, COMPLETE],
    to: APPROVED,
    rights: {
      1: 'isViewRegisAndInsurReceiptActApproved',
      2: 'isViewRepairReceiptActApproved',
      3: 'isViewFuelSupplyActApproved',
    },
    leadsOn: true,
  },
  {
    Action: types.RETURN,
    caption: 'Yêu cầu sửa',
    question: 'Yêu cầu tài xế sửa phiếu',
    at: [NEW, APPROVED_REQUEST, UNAPPROVED_REQUEST],
    to: RETURN,
    rights: {
      1: 'isViewRegisAndInsurReceiptActReturn',
      2: 'isViewRepairReceiptViewSpecialTrip_Return',
      3: 'isViewFuelSupplyActReturn',
    },
    asksReason: true,
  },
  {
    Action: types.UNAPPROVE_REQUEST,
    caption: 'Từ chối',
    question: 'Từ chối yêu cầu phiếu',
    at: [NEW, APPROVED_REQUEST, RETURN],
    to: UNAPPROVED_REQUEST,
    rights: {
      1: 'isViewRegisAndInsurReceiptActUnApprovedRequest',
      2: 'isViewRepairReceiptActUnApprovedRequest',
      3: 'isViewFuelSupplyActUnApprovedRequest',
    },
    asksReason: true,
    takesAway: true,
  },
  {
    Action: types.UNAPPROVE,
    caption: 'Hủy duyệt',
    question: 'Hủy duyệt phiếu',
    at: [APPROVED],
    rights: {
      1: 'isViewRegisAndInsurReceiptActUnApproved',
      2: 'isViewRepairReceiptActUnApproved',
      3: 'isViewFuelSupplyActUnApproved',
    },
    takesAway: true,
  },
  {
    Action: types.REMOVE,
    caption: 'Xóa',
    question: 'Xóa phiếu',
    at: [NEW, APPROVED_REQUEST, UNAPPROVED_REQUEST, RETURN, COMPLETE],
    rights: {
      1: 'isViewRegisAndInsurReceiptActDel',
      2: 'isViewRepairReceiptActDel',
      3: 'isViewFuelSupplyActDel',
    },
    takesAway: true,
  },
]

interface Host {
  view: ReceiptView
  /** Whether receipts may be deleted on this screen. Those for fuel always may. */
  removes?: boolean
  /** Loads the screen's records again after a decision. */
  reload(): unknown
  /** Asks the server for the receipt's present state. Undefined: it is gone. */
  now(receipt: ManagerReceipt): Promise<ManagerReceipt | undefined>
}

function isOffered({ Action, at, rights }: Decision, receipt: ManagerReceipt, { view, removes }: Host): boolean {
  if (!at.includes(receipt.ReceiptStatusID) || loginService.userInfo[rights[view]] !== true) return false
  if (Action === types.REMOVE) return !!removes || view === receiptView.fuel
  return Action !== types.RETURN || view !== receiptView.repair || receipt.ReceiptTypeID === receiptType.returnable
}

/** The buttons for the decisions that the user may take about a receipt now. */
export function decisionsOn(receipt: ManagerReceipt, host: Host): BarAction[] {
  const { view } = host
  const offered = decisions.filter(decision => isOffered(decision, receipt, host))
  // The final approval of fuel ends the request: it is no step on the way before the fuel is filled.
  const endsEarly = ({ Action }: Decision) =>
    Action === types.APPROVE && view === receiptView.fuel && receipt.ReceiptStatusID !== COMPLETE
  // If both approvals are on offer, the final one is the main button: it comes later in the table.
  const main = offered.findLast(decision => decision.leadsOn && !endsEarly(decision))
  return offered.map(decision => ({
    caption: decision.caption,
    main: decision === main,
    takesAway: decision.takesAway,
    run: () => decide(receipt, decision, host),
  }))
}

/** Only the receipt's own screen shows all of it. */
type Content = ManagerReceipt & Pick<RegistryReceipt, 'AssetID' | 'Note1' | 'Note5' | 'ListCost'>

/** What the user decides about. */
const partOf = (receipt: Content) => [
  receipt.ReceiptStatusID,
  receipt.VehicleNo || receipt.AssetID || 0,
  receipt.Amount || 0,
  [receipt.Note, receipt.Note1, receipt.Note5].map(text => text || ''),
  (receipt.ListCost ?? []).map(({ CostID, Amount, Price }) => [CostID, Amount || 0, Price || 0]),
]
const wordsOf = ({ ReceiptStatusID, VehicleNo, Amount, Note1, Note, ListCost }: Content) => [
  officeStatuses[ReceiptStatusID]?.name,
  VehicleNo,
  grouped(Amount),
  Note1,
  Note,
  ...(ListCost ?? []).map(({ CostName, Amount, Price }) =>
    [CostName, grouped(Price || Amount)].filter(Boolean).join(': '),
  ),
]

async function decide(receipt: ManagerReceipt, decision: Decision, host: Host) {
  const { Action, question, to, asksReason, takesAway } = decision
  const { ReceiptID, ReceiptTypeID, ReceiptCode } = receipt
  const message = `${question} ${ReceiptCode}?`
  let isGone = false
  const step = stepOn({
    seen: receipt,
    async load() {
      const now = await host.now(receipt)
      isGone = !now
      return now
    },
    part: partOf,
    offered: now => isOffered(decision, now, host),
    what: 'phiếu',
    words: wordsOf,
  })
  const post = (reason?: { RejectReason: string }) => {
    const subject = `decision ${Action} on receipt ${ReceiptID}`
    const find = step.find(
      ({ ReceiptStatusID }) => ReceiptStatusID,
      status => status === to,
    )
    return write(
      apiService.url.DOD.Mobile_ManagerReceipt_Action,
      step.body({ request: { ReceiptID, ReceiptTypeID, ...reason, Action } }),
      { done: 'Thao tác thành công!', once: reason ? { subject, sent: reason, find } : { subject } },
    )
  }
  const buttons = { title: 'Xác nhận', takesAway }
  const done = asksReason
    ? await askText({
        ...buttons,
        label: `${message} Vui lòng nhập lý do:`,
        agree: 'Xác nhận',
        close: 'Quay lại',
        save: RejectReason => post({ RejectReason }),
      })
    : (await dialogService.confirm({ ...buttons, message, okText: 'Xác nhận', cancelText: 'Quay lại' })) &&
      (await post())
  if (Action === types.REMOVE && (done || isGone)) return goBack()
  // The reason may be an empty text.
  if (done !== undefined && done !== false) await host.reload()
}
