/*
 * Keeps the extra costs of one opened paper and runs the dialogs on them. The list is read as soon
 * as the composable is set up. Adding, editing and deleting all post to the same address, told
 * apart by ActionType, and a successful post is followed by a new read, so the list shown comes
 * from the server and is not patched here. Showing a cost is the way into the other two: the
 * popup's answer leads on to editing or deleting.
 */
import { reactive, shallowRef } from 'vue'
import { addPhotos } from '@/flows/photos/add-photos'
import { showPhotos } from '@/flows/photos/use-photos'
import type { GroupOfTrouble, TroubleItem } from '@/records/costs'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { read, unrefused, whileLoading } from '@/services/api/read'
import { wrapped, write, type Making, type StepOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { useRenewal } from '@/services/unsent'
import { paidOnce } from '@/trips/costs/add-once'
import { asSeen, extraCosts } from '@/trips/costs/as-seen'
import { askCost, costAsSeen, costForm, filledIn } from '@/trips/costs/cost-form'
import { showCost } from '@/trips/costs/show-cost'
import CostPopup from './cost.popup.vue'
import { documentCostPhotos } from './document-photos'
import type { OpenedDocument } from './service-document'

const { DOD } = apiService.url
const missing = 'Cần phải chọn loại phí và nhập phí !!!'
const demands = { kind: missing, amount: missing }
const hints = { amount: ' Nhấn vào để nhập', note: ' *Ghi chú', required: true }
const done = 'Thao tác thành công !!!'

/** Lists the extra costs of a paper, and adds, changes and deletes them. */
export function useDocumentCosts(document: OpenedDocument) {
  const { id, taskID } = document
  // Shallow: the view follows when the whole array is replaced, as `load` does, not when an item
  // is changed in place.
  const costs = shallowRef<TroubleItem[]>()

  const url = DOD.FWDOrderServiceDocument_Action
  // The callback puts the fields beside the action's name: { ID: 7 } for 'deletetrouble' becomes {
  // action: { ActionType: 'deletetrouble', ID: 7 } }.
  const post = (ActionType: string, fields: object | Making, how: StepOptions) =>
    write(
      url,
      wrapped(fields, own => ({ action: { ActionType, ...own } })),
      how,
    )

  const load = useRenewal(async () => {
    const data = { action: { ActionType: 'getlisttrouble', ID: id, TaskID: taskID } }
    const answer = apiService.call<({ ListTrouble?: TroubleItem[] | null } & ServerReply) | undefined>({ url, data })
    // A reply without a list counts as no costs, so `costs` is undefined only until the first
    // successful read.
    return (costs.value = unrefused(await whileLoading(answer))?.ListTrouble ?? [])
  })
  // Ends a failure in an alert, so callers can await it without a catch. The helpers below get
  // `load` itself and see its errors.
  const reload = () => load().catch(error => void dialogService.alertErr(error))
  void reload()

  const paid = paidOnce(extraCosts, { subject: () => `costs of paper ${id}`, load })

  /** The form of a cost, empty for a new one. */
  async function formOf(cost?: TroubleItem) {
    const kinds = await read<GroupOfTrouble[]>(DOD.FWDORDServiceDocument_TroubleData, {})
    // Undefined ends the matter without a form; null merely gives a form with no kinds to choose
    // from.
    if (kinds === undefined) return undefined
    const form = costForm({ kinds: kinds ?? [], cost, hints })
    form.kind.title = 'Loại phí'
    return form
  }

  async function add() {
    const form = await formOf()
    if (!form) return
    function save() {
      // The check above does not reach into a hoisted function, hence the `!`.
      const item = filledIn(form!)
      // A new cost goes out with ID -1; `amend` sends the same item under the ID of the cost it is
      // handed.
      const fields = { ID: id, TaskID: taskID, TroubleItem: { ID: -1, ...item } }
      const amend = ({ ID }: TroubleItem) => post('edittrouble', { TroubleItem: { ID, ...item } }, {})
      const { body, once } = paid.adds(item, fields, amend)
      return post('addtrouble', body, { once })
    }
    if (!(await askCost(form, { title: 'Phí phát sinh', close: 'Hủy Bỏ', demands, save }))) return
    loading.show({ template: 'Lưu ý: Cần chụp hình cho phí phát sinh !!!', timehide: 2000 })
    await reload()
  }

  async function show(cost: TroubleItem) {
    const wish = await showCost(cost, { title: 'Xem Phí Phát Sinh', body: CostPopup, close: 'Hủy Bỏ' })
    // Whatever answer is not 'edit' leads to deletion, which still asks for confirmation.
    if (wish) await (wish === 'edit' ? edit(cost) : remove(cost))
  }

  async function edit(cost: TroubleItem) {
    const form = await formOf(cost)
    if (!form) return
    const ifSeen = costAsSeen(form, load)
    // A repeated post does no harm, so it needs no `once`.
    const save = () =>
      post(
        'edittrouble',
        ifSeen(() => ({ TroubleItem: { ID: cost.ID, ...filledIn(form) } })),
        { done },
      )
    if (await askCost(form, { title: 'Sửa Phí Phát Sinh', close: 'Hủy Bỏ', demands, save })) await reload()
  }

  async function remove(cost: TroubleItem) {
    const message = 'Bạn muốn xóa phí phát sinh này ?'
    if (!(await dialogService.confirm({ title: 'Xác nhận', message, takesAway: true }))) return
    const fields = asSeen(extraCosts, [cost], load)(([{ ID }]) => ({ ID }))
    if (await post('deletetrouble', fields, { done, once: paid.removes(cost) })) await reload()
  }

  // `reactive` unwraps the ref, so users read `costs` without `.value`.
  return reactive({
    costs,
    add,
    show,
    showImages: ({ ID }: TroubleItem) =>
      showPhotos(documentCostPhotos(document, ID), {
        title: 'Danh sách hình phát sinh',
        empty: 'Không có hình ảnh nào',
      }),
    addImage: ({ ID }: TroubleItem) => addPhotos(documentCostPhotos(document, ID)),
  })
}
