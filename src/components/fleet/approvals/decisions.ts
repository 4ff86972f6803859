import { askText } from '@/flows/ask'
import type { BarAction } from '@/look/ActionBar.vue'
import { RECEIPT_ACTION_TYPES, RECEIPT_STATUS, receiptType, type ManagerReceipt } from '@/records/receipts'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goBack } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import type { UserInfo } from '@/services/session/session'
import { ifOffered } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'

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

/** The buttons for the decisions that the user may take about a receipt now. */
export function decisionsOn(receipt: ManagerReceipt, host: Host): BarAction[] {
  const { view, removes } = host
  const offered = decisions.filter(({ Action, at, rights }) => {
    if (!at.includes(receipt.ReceiptStatusID) || loginService.userInfo[rights[view]] !== true) return false
    if (Action === types.REMOVE) return !!removes || view === receiptView.fuel
    return Action !== types.RETURN || view !== receiptView.repair || receipt.ReceiptTypeID === receiptType.returnable
  })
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

/** What the user decides about, as he has seen it. */
const contentOf = ({ ReceiptStatusID, Amount, Note }: ManagerReceipt) =>
  JSON.stringify([ReceiptStatusID, Amount || 0, Note || ''])

async function decide(receipt: ManagerReceipt, decision: Decision, host: Host) {
  const { Action, question, to, asksReason, takesAway } = decision
  const { ReceiptID, ReceiptTypeID, ReceiptStatusID, ReceiptCode } = receipt
  const message = `${question} ${ReceiptCode}?`
  let isGone = false
  let seen = receipt
  const post = (reason?: { RejectReason: string }) =>
    write(
      apiService.url.DOD.Mobile_ManagerReceipt_Action,
      ifOffered(async () => {
        const now = await host.now(receipt)
        isGone = !now
        const isAsSeen = !!now && contentOf(now) === contentOf(seen)
        // He is told once of another amount or note, and may go on with the reason that he has typed.
        if (now?.ReceiptStatusID === ReceiptStatusID) seen = now
        return isAsSeen && { request: { ReceiptID, ReceiptTypeID, ...reason, Action } }
      }, 'phiếu'),
      {
        done: 'Thao tác thành công!',
        once: {
          subject: `decision ${Action} on receipt ${ReceiptID}`,
          sent: reason,
          find:
            reason &&
            changedIn({
              load: async () => ({ status: (await host.now(receipt))?.ReceiptStatusID }),
              part: ({ status }) => status,
              before: ReceiptStatusID,
              isMade: status => status === to,
            }),
        },
      },
    )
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
