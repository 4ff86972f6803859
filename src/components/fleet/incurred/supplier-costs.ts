import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { chooseRows } from '@/flows/ask'
import type { SupplierCost } from '@/records/fleet-requests'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PopupButton } from '@/services/dialogs/layers'
import { tellChanged } from '../receipts/fleet-requests'
import { followLine, takeOver } from '../receipts/take-over'
import SupplierCostsPopup from './supplier-costs.popup.vue'

/** A kind of cost that a supplier can charge, with his usual price. */
interface Offer {
  ValueInt: number
  Text: string
  ValueDecimal?: number | null
}

/** The entries of the popup: copies of cost lines. The receipt's own lines change only when the popup is saved. */
export interface CostsForm {
  costs: SupplierCost[]
  /** The field that changes the kind of cost. Only a single, existing line has it. */
  offers?: SelectOptions<Offer>
  isReadOnly?: boolean
}

const offersOf = async (supplierID?: number | null) => {
  const filter = { TypeCode: 'FLM_SupplierCost', TypeID: supplierID }
  const reply = await read<{ Data?: Offer[] | null }>(apiService.url.DOD.App_Combobox_List, { filter })
  return reply === undefined ? undefined : (reply?.Data ?? [])
}

/**
 * Adds several costs at once. For a kind of cost that is already listed, the existing line is edited. Answers all
 * lines; undefined: none was added.
 */
export async function addCosts(
  costs: () => SupplierCost[],
  supplierID?: number | null,
): Promise<SupplierCost[] | undefined> {
  const offers = await offersOf(supplierID)
  if (!offers) return undefined
  const chosen = await chooseRows({
    title: 'Chọn phí',
    rows: offers,
    key: ({ ValueInt }) => ValueInt,
    text: ({ Text }) => Text,
    search: 'Nhập tên phí',
    agree: 'Tiếp tục',
    missing: 'Vui lòng chọn ít nhất 1 phí!',
  })
  if (!chosen) return undefined
  const before = costs().map(cost => ({ ...cost }))
  /** Of several lines of one kind the first one counts. */
  const known = (kind: number) => before.find(({ CostID }) => CostID === kind)
  const form: CostsForm = reactive({
    costs: chosen.map(({ ValueInt: CostID, Text: CostName, ValueDecimal }) => {
      const { Amount, Note = '' } = known(CostID) ?? { Amount: ValueDecimal ?? 0 }
      return { CostID, CostName, Amount, Note }
    }),
  })
  const save = () =>
    form.costs.every(({ Amount }) => Amount! > 0) || dialogService.deny('Vui lòng nhập số tiền cho tất cả chi phí!')
  const buttons = [{ text: 'Đóng' }, { text: 'Lưu', main: true, onTap: save }]
  if (
    !(await dialogService.popup({ title: 'Thêm chi phí', body: SupplierCostsPopup, popupdata: form, buttons }).closed)
  )
    return undefined
  const all = [...costs()]
  for (const cost of form.costs.map(cost => ({ ...cost }))) {
    const place = all.findIndex(({ CostID }) => CostID === cost.CostID)
    if (place >= 0) takeOver(cost, known(cost.CostID) ?? {}, all[place])
    all[place < 0 ? all.length : place] = cost
  }
  return all
}

interface OpenCost {
  supplierID?: number | null
  isReadOnly: boolean
}

/** Opens one cost, to be changed or deleted. Answers all lines as they are then; undefined: nothing has changed. */
export async function openCost(
  costs: () => SupplierCost[],
  cost: SupplierCost,
  { supplierID, isReadOnly }: OpenCost,
): Promise<SupplierCost[] | undefined> {
  const linesWith = followLine(cost, costs, 'CostID')
  const data = isReadOnly ? [] : await offersOf(supplierID)
  if (!data) return undefined
  const form: CostsForm & { offers: SelectOptions<Offer> } = reactive({
    costs: [{ ...cost }],
    isReadOnly,
    offers: {
      ...selectOne<Offer>('Chọn phí', 'Text', 'ValueInt', data, { ValueInt: cost.CostID, Text: cost.CostName }),
      isRequire: true,
      isDisabled: isReadOnly,
      onSelect([offer]: Offer[]) {
        const { ValueInt: CostID, Text: CostName, ValueDecimal: Amount } = offer
        Object.assign(form.costs[0], { CostID, CostName, Amount: Amount ?? 0 })
      },
    },
  })

  function save() {
    const [changed] = form.costs
    if (changed.Amount === null || changed.Amount === undefined) return dialogService.deny('Bạn chưa nhập số tiền!')
    return linesWith({ ...changed }) ?? tellChanged()
  }
  async function remove() {
    const message = 'Bạn muốn xóa chi phí này?'
    return (await dialogService.confirm({ title: 'Xác nhận', message, takesAway: true })) && linesWith()
  }

  const buttons: PopupButton[] = [{ text: 'Đóng' }]
  if (!isReadOnly)
    buttons.push({ text: 'Xóa', takesAway: true, onTap: remove }, { text: 'Lưu', main: true, onTap: save })
  const popup = dialogService.popup({ title: 'Chi tiết chi phí', body: SupplierCostsPopup, popupdata: form, buttons })
  return (await popup.closed) as SupplierCost[] | undefined
}
