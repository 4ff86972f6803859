import { reactive } from 'vue'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { paidIn } from '@/records/cod'
import type { StoredPhoto } from '@/records/files'
import type { BankAccount } from '@/records/money'
import { attempt, read } from '@/services/api/read'
import type { Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { renewScreen } from '@/services/unsent'
import { sum } from '@/services/values'
import { inOrder, stopNow } from '../../../trip/stop/stop-now'
import type { AtStop } from '../../../trip/stop/stop-session'
import { asPaid, type CODEntry, type CODItem } from './cod-item'
import PaymentFormPopup from './payment-form.popup.vue'
import type { Due } from './payments'

export interface PaymentForm {
  item: CODEntry
  /** Where a customer transfers the money to. */
  account?: BankAccount | null
  /** Photos that prove a transfer, where the tenant wants it proved. */
  proof?: PhotoOwner
}

/** Makes the body of a payment from the newest record. It only goes out if the driver has seen what is owed. */
export type IfOwed = (fields: (now: AtStop) => object) => Making

interface AskPayment extends Pick<PaymentForm, 'proof'> {
  item: CODItem
  /** What the paid orders owe, by the record of the stop. */
  owed: (now: AtStop) => Due[]
  /** Posts the payment. The form stays open until that has succeeded. */
  save: (item: CODItem, ifOwed: IfOwed) => Promise<object | boolean | undefined>
}

/** Asks how an order was paid, and how much. Undefined: nothing was confirmed. */
export async function askPayment(
  session: AtStop,
  { item, owed, proof, save }: AskPayment,
): Promise<CODItem | undefined> {
  const form: PaymentForm = { item: reactive({ ...item }), account: session.trip.PaymentConfig, proof }
  let seen = owed(inOrder(session))
  const ifOwed: IfOwed = fields => async () => {
    // What he has confirmed goes out, even if he closes the form meanwhile.
    const found = await attempt(
      stopNow(session, now => ({ now, due: owed(inOrder(now)) }))().then(found => ({ ...found })),
      undefined,
      { anywhere: true },
    )
    if (!found) return undefined
    const { now, due = [] } = found
    if (now && JSON.stringify(due) === JSON.stringify(seen)) return fields(now)
    // An amount that the driver has typed himself stays.
    if (form.item.Price === sum(seen, 'RoutePrice')) form.item.Price = sum(due, 'RoutePrice')
    if (due.length) seen = due
    void renewScreen()
    return void dialogService.deny('Các đơn hàng cần thu tiền vừa được thay đổi, vui lòng kiểm tra và xác nhận lại.')
  }
  async function submit() {
    const { Price, paymentTypeID } = form.item
    if (Price === null && item.Price > 0 && paymentTypeID !== paidIn.nothing)
      return dialogService.deny('Vui lòng nhập số tiền đã thu.')
    if (proof && paymentTypeID === paidIn.transfer && !(await isProved(proof))) return false
    const confirmed = asPaid(form.item)
    return (await save(confirmed, ifOwed)) ? confirmed : false
  }
  const buttons = [{ text: 'Hủy bỏ' }, { text: 'Lưu', main: true, onTap: submit }]
  return (await dialogService.popup({ title: 'Xác nhận đã thu tiền', body: PaymentFormPopup, popupdata: form, buttons })
    .closed) as CODItem | undefined
}

async function isProved(proof: PhotoOwner): Promise<boolean> {
  const { url, data } = proof.list()
  const photos = await read<StoredPhoto[]>(url, data ?? undefined, { anywhere: true })
  if (photos === undefined) return false
  return !!photos?.length || dialogService.deny('Bạn chưa upload hình chuyển khoản!')
}
