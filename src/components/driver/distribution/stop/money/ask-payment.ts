import { reactive } from 'vue'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { paidIn } from '@/records/cod'
import type { StoredPhoto } from '@/records/files'
import type { BankAccount } from '@/records/money'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asPaid, type CODEntry, type CODItem } from './cod-item'
import PaymentFormPopup from './payment-form.popup.vue'

export interface PaymentForm {
  item: CODEntry
  /** Where a customer transfers the money to. */
  account?: BankAccount | null
  /** Photos that prove a transfer, where the tenant wants it proved. */
  proof?: PhotoOwner
}

interface AskPayment extends PaymentForm {
  item: CODItem
  /** Posts the payment. The form stays open until that has succeeded. */
  save: (item: CODItem) => Promise<object | boolean | undefined>
}

/** Asks how an order was paid, and how much. Undefined: nothing was confirmed. */
export async function askPayment({ item, account, proof, save }: AskPayment): Promise<CODItem | undefined> {
  const form: PaymentForm = { item: reactive({ ...item }), account, proof }
  async function submit() {
    const { Price, paymentTypeID } = form.item
    if (Price === null && item.Price > 0 && paymentTypeID !== paidIn.nothing)
      return dialogService.deny('Vui lòng nhập số tiền đã thu.')
    if (proof && paymentTypeID === paidIn.transfer && !(await isProved(proof))) return false
    const confirmed = asPaid(form.item)
    return (await save(confirmed)) ? confirmed : false
  }
  const buttons = [{ text: 'Hủy bỏ' }, { text: 'Lưu', main: true, onTap: submit }]
  return (await dialogService.popup({ title: 'Xác nhận đã thu tiền', body: PaymentFormPopup, popupdata: form, buttons })
    .closed) as CODItem | undefined
}

async function isProved(proof: PhotoOwner): Promise<boolean> {
  const { url, data } = proof.list()
  const photos = await read<StoredPhoto[]>(url, data ?? undefined)
  if (photos === undefined) return false
  return !!photos?.length || dialogService.deny('Bạn chưa upload hình chuyển khoản!')
}
