import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { RegistryCost } from '@/records/fleet-requests'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dates, toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PopupButton } from '@/services/dialogs/layers'
import { knownOf, takeOver } from '../receipts/take-over'
import RegistryCostPopup from './registry-cost.popup.vue'
import { feeID } from './registry-rules'

const { DOD } = apiService.url

interface Fee {
  ID: number
  CostName: string
}

type Entries = Pick<RegistryCost, 'Price' | 'EffectiveDate' | 'ExpiredDate'>
const entriesOf = ({ Price, EffectiveDate, ExpiredDate }: Entries): Entries => ({ Price, EffectiveDate, ExpiredDate })

/** The entries of the popup: a copy of a line, which changes only when the popup is saved. */
export interface CostForm extends Entries {
  fee: SelectOptions<Fee>
  isReadOnly: boolean
}

/** Keeps the cost lines. If `keep` or `remove` answers false, the popup stays open. */
export interface CostKeeper {
  costs(): RegistryCost[]
  edits(): boolean
  /** `line` answers the line as it is in the popup by then. `cost`: the one that it replaces. */
  keep(line: () => RegistryCost, cost?: RegistryCost): Promise<boolean> | boolean
  remove(cost: RegistryCost): Promise<boolean> | boolean
}

const digits = () => Math.random().toString(36).slice(2, 12).padStart(12, '0')
export const localID = () => Date.now().toString(36) + digits()

export const needsExpiry = ({ fee }: CostForm) => fee.lstSelected[0]?.ID !== feeID.other

function refusalOf(form: CostForm, others: RegistryCost[]): string | undefined {
  const [fee] = form.fee.lstSelected
  if (!fee) return 'Bạn chưa chọn phí!'
  if (others.some(({ CostID }) => CostID === fee.ID)) return `${fee.CostName} đã có trong danh sách!`
  if (form.Price === null || form.Price === undefined) return 'Bạn chưa nhập số tiền!'
  const [from, to] = [form.EffectiveDate, form.ExpiredDate].map(day => dates.getDate(toDate(day)))
  if (!from) return 'Bạn chưa chọn ngày hiệu lực!'
  if (!to) return needsExpiry(form) ? 'Bạn chưa chọn ngày hết hạn!' : undefined
  return from > to ? 'Ngày hết hạn không được bé hơn ngày hiệu lực!' : undefined
}

/** Opens one fee, with the period that it covers. Without `cost` a new one is added. */
export async function openCost(keeper: CostKeeper, cost?: RegistryCost) {
  const isReadOnly = !keeper.edits()
  const fees = isReadOnly ? [] : await read<Fee[]>(DOD.Mobile_Driver_ReceiptRegistryTypeOfCost_AllList)
  if (fees === undefined) return
  const form: CostForm = reactive({
    fee: {
      ...selectOne<Fee>('Chọn phí', 'CostName', 'ID', fees ?? [], cost && { ID: cost.CostID, CostName: cost.CostName }),
      isRequire: true,
      isDisabled: isReadOnly,
    },
    ...entriesOf(cost ?? { Price: 0, EffectiveDate: new Date() }),
    isReadOnly,
  })
  const LocalID = cost?.LocalID ?? localID()
  /** The line as it is by now: the page may have read its lines again. */
  const present = () => keeper.costs().find(({ ID }) => ID! > 0 && ID === cost?.ID) ?? cost
  const own = present()
  // As they are now: after a lost answer the list may already have the new line.
  const others = keeper.costs().filter(other => other !== own)

  /** The line as the popup knows it, and what the user has tried to save. */
  let seen: Entries = { ...form }
  let sent: Entries | undefined
  /** Shows what the office has changed in the line, but for what the user has entered. */
  function follow() {
    const line = present()
    if (!line) return
    const now = entriesOf(line)
    takeOver(form, knownOf(seen, sent, now), now)
    seen = now
  }

  async function save() {
    const refusal = refusalOf(form, others)
    if (refusal) return dialogService.deny(refusal)
    const isKept = await keeper.keep(() => {
      follow()
      const [{ ID: CostID, CostName }] = form.fee.lstSelected
      sent = entriesOf(form)
      return { ID: -1, ...present(), LocalID, CostID, CostName, ...sent }
    }, cost)
    if (!isKept) follow()
    return isKept
  }

  async function remove() {
    if (form.fee.lstSelected[0]?.ID === feeID.registration) return dialogService.deny('Không thể xóa Phí đăng kiểm.')
    const message = 'Bạn muốn xóa chi phí này?'
    return (await dialogService.confirm({ title: 'Xác nhận', message, takesAway: true })) && keeper.remove(cost!)
  }

  const buttons: PopupButton[] = [{ text: 'Đóng' }]
  if (cost && !isReadOnly) buttons.push({ text: 'Xóa', takesAway: true, onTap: remove })
  if (!isReadOnly) buttons.push({ text: 'Lưu', main: true, onTap: save })
  dialogService.popup({ title: 'Chi tiết chi phí', body: RegistryCostPopup, popupdata: form, buttons })
}
