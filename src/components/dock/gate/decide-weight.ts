/*
 * Offers the buttons for approving a vehicle's weight difference or taking the approval back, and
 * carries a tapped one through to the server. decide loads the settings and the reasons, builds a
 * form with makeForm and opens a popup on it. A tap on the save button lets `missing` check the
 * form before post stores the photos and sends the decision. Popup, check and post share the one
 * form object, so the values are read at the time of the tap. The history from approval-history.ts
 * serves to tell whether a decision has been made already.
 */
import { reactive, shallowReactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { Reason as ListedReason } from '@/flows/ask'
import { stagePhotos, type StagedPhotos } from '@/flows/photos/staged-photos'
import type { BarAction } from '@/look/ActionBar.vue'
import type { ApprovalEntry, DifferenceProduct, GateVehicle } from '@/records/dock'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { attempt, read, unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loginService } from '@/services/session/login.service'
import type { UserInfo } from '@/services/session/session'
import { distinct } from '@/services/values'
import { fromNow } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import { isApproval, levelOf, loadDecisions, photosOf } from './approval-history'
import { gatePhotos } from './document-photos'
import { fieldsOf, typesOf, type ProductType, type WeightDecision } from './weight-fields'
import WeightDecisionPopup from './weight-decision.popup.vue'

const { DOD } = apiService.url

type Reason = ListedReason & { IsDefault?: boolean }

interface Offer extends WeightDecision {
  caption: string
  right: keyof UserInfo
}
/**
 * The filter in decisionsAt keeps this order, so at each level the button that takes an approval
 * back stands before the one that approves.
 */
const offers: Offer[] = [
  {
    ActionType: 'UnApproved',
    Level: 1,
    caption: 'Hủy duyệt cấp 1',
    right: 'isViewVehicleGateOut_UnApprovedLevel1',
  },
  { ActionType: 'Approved', Level: 1, caption: 'Duyệt cấp 1', right: 'isViewVehicleGateOut_ApprovedLevel1' },
  {
    ActionType: 'UnApproved',
    Level: 2,
    caption: 'Hủy duyệt cấp 2',
    right: 'isViewVehicleGateOut_UnApprovedLevel2',
  },
  { ActionType: 'Approved', Level: 2, caption: 'Duyệt cấp 2', right: 'isViewVehicleGateOut_ApprovedLevel2' },
]

interface Host {
  /** The tenant's settings, which say what a decision demands. Rejects if they can't be loaded. */
  settings(): Promise<SysSetting>
  /** Loads the list again after a decision. */
  reload(): unknown
}

/**
 * The buttons for the decisions that the user may take at one level. Whether there is anything to decide, the server
 * checks.
 */
export const decisionsAt = (level: 1 | 2, vehicle: GateVehicle, host: Host): BarAction[] =>
  offers
    .filter(({ Level, right }) => Level === level && loginService.userInfo[right] === true)
    .map(offer => ({
      caption: offer.caption,
      takesAway: offer.ActionType === 'UnApproved',
      run: () => decide(vehicle, offer, host),
    }))

export interface DecisionForm {
  fields: ReturnType<typeof fieldsOf>
  reason: SelectOptions<Reason>
  products: SelectOptions<ProductType>
  /** The state of the list of products. */
  productList: 'loading' | 'failed' | 'there'
  loadProducts(): unknown
  ReasonNote: string
  photos: StagedPhotos
}

async function decide(vehicle: GateVehicle, { ActionType, Level }: WeightDecision, host: Host) {
  const settings = await attempt(host.settings(), undefined, { reads: true })
  if (!settings) return
  const isApproved = ActionType === 'Approved'
  const reasons = await read<Reason[]>(
    DOD[isApproved ? 'App_ReasonApprovedDifferenceWeight_List' : 'App_ReasonUnApprovedDifferenceWeight_List'],
    {},
  )
  // An undefined reply ends the step here, while null goes on with an empty list of reasons.
  if (reasons === undefined) return
  const fields = fieldsOf({ ActionType, Level }, settings.SettingInfoCensorToleranceGateOut)
  const form = makeForm(vehicle, fields, reasons ?? [])
  const post = makePost(vehicle, { ActionType, Level })
  async function save() {
    const lacks = missing(form)
    if (lacks) return dialogService.deny(lacks)
    // post gives undefined if the photos could not be stored, and `!!` turns that into a plain
    // false.
    return !!(await post(form))
  }
  const saved = await dialogService.popup({
    title: `Lý do ${isApproved ? '' : 'hủy '}duyệt % chênh lệch trọng lượng`,
    body: WeightDecisionPopup,
    popupdata: form,
    buttons: [{ text: 'Hủy bỏ' }, { text: 'Lưu', main: true, onTap: save }],
  }).closed
  if (saved) await host.reload()
}

function makeForm({ ID }: GateVehicle, fields: DecisionForm['fields'], reasons: Reason[]): DecisionForm {
  // The request that is running now. A second call of loadProducts joins it and sends no other.
  let underWay: Promise<void> | undefined
  // shallowReactive tracks just the form's own fields, such as productList and ReasonNote. The two
  // selects change inside, so each has a `reactive` of its own.
  const form: DecisionForm = shallowReactive({
    fields,
    reason: reactive<SelectOptions<Reason>>({
      ...selectOne(
        'Chọn lý do',
        'Name',
        'ID',
        reasons,
        reasons.find(({ IsDefault }) => IsDefault),
      ),
      placeholder: 'Nhập tên lý do',
      isRequire: fields.reason.required,
    }) as SelectOptions<Reason>,
    products: reactive<SelectOptions<ProductType>>({
      title: 'Ngành hàng gây chênh lệch',
      placeholder: 'Nhập tên ngành hàng',
      dataTextField: 'TypeOfProductName',
      dataValueField: 'TypeOfProductCode',
      data: [],
      lstSelected: [],
      isMultiSelect: true,
      isRequire: fields.products.required,
      refill: () => form.loadProducts(),
    }) as SelectOptions<ProductType>,
    productList: 'loading',
    // `finally` empties underWay when load is done, after a failure too, so a later call asks the
    // server anew. load catches its own errors, which is why callers may ignore the promise.
    loadProducts: () => (underWay ??= load().finally(() => (underWay = undefined))),
    ReasonNote: '',
    photos: stagePhotos(gatePhotos(80)),
  })
  async function load() {
    // Written through `form`, the reactive proxy, so that the popup can follow it. A retry goes
    // from 'failed' back to 'loading'.
    form.productList = 'loading'
    try {
      const url = DOD.DockVehicleManage_ListCUSProductDifference
      const products = await apiService.call<DifferenceProduct[]>({ url, data: { dockRegisterID: ID } })
      // This stands inside the `try`, so an error thrown while the reply is read ends in 'failed'
      // as well.
      form.products.data = typesOf(unrefused(products) ?? [])
      form.productList = 'there'
    } catch {
      form.productList = 'failed'
    }
  }
  if (fields.products.shown) void form.loadProducts()
  return form
}

/**
 * A chosen type stands for a list of product IDs, and two types may share some. Types with 1, 2
 * and 2, 3 give 1, 2, 3.
 */
const productsIn = ({ products }: DecisionForm) =>
  distinct(products.lstSelected.flatMap(({ CUSProductIDs }) => CUSProductIDs))

/**
 * Gives the message for the first thing that is lacking, or undefined if the form may be sent.
 */
function missing(form: DecisionForm): string | undefined {
  const { fields, reason, photos, productList } = form
  if (fields.reason.required && !reason.lstSelected.length) return 'Vui lòng chọn lý do trước.'
  // The chosen reason may itself demand a note, whatever `fields` says. A note of blanks counts as
  // none.
  if (reason.lstSelected[0]?.IsNoteRequired && !form.ReasonNote.trim()) return 'Vui lòng nhập ghi chú thêm.'
  if (fields.photos.required && !photos.list.length) return 'Vui lòng thêm hình ảnh.'
  if (!fields.products.required) return undefined
  // The state of the list is checked before the choice, since a list that has not come yet offers
  // nothing to choose.
  if (productList === 'loading') return 'Đang tải danh sách ngành hàng gây chênh lệch, vui lòng thử lại trong giây lát.'
  if (productList === 'failed')
    return 'Không thể tải danh sách ngành hàng gây chênh lệch. Vui lòng kiểm tra kết nối và thử lại.'
  return productsIn(form).length ? undefined : 'Vui lòng chọn ngành hàng gây chênh lệch.'
}

function makePost(vehicle: GateVehicle, { ActionType, Level }: WeightDecision) {
  const { ID } = vehicle
  return async function post(form: DecisionForm) {
    const files = await attempt(form.photos.store())
    if (!files) return undefined
    // The same trimmed note is sent and compared with the history, so blanks at its ends can't
    // spoil the match.
    const ReasonNote = form.ReasonNote.trim()
    const reason = form.reason.lstSelected[0]
    // Without a reason the ID is -1. An empty note leaves its field out, whereas the products go
    // along whenever their field is shown, even as an empty list.
    const decision = {
      ReasonID: reason?.ID ?? -1,
      ...(ReasonNote && { ReasonNote }),
      ...(form.fields.products.shown && { ListCUSProductDifferenceID: productsIn(form) }),
    }
    // Entries are matched by their content. For photos just the number has to agree, not the
    // addresses.
    const isThis = (entry: ApprovalEntry) =>
      levelOf(entry) === Level &&
      isApproval(entry) === (ActionType === 'Approved') &&
      (entry.ReasonName ?? '') === (reason?.Name ?? '') &&
      (entry.ReasonNote ?? '') === ReasonNote &&
      photosOf(entry).length === files.length
    /** How many decisions there are, and how many of them are like this one. */
    const count = (entries: ApprovalEntry[]) => [entries.length, entries.filter(isThis).length]
    const { fields, once } = fromNow({
      load: () => loadDecisions(vehicle),
      sent: { ...decision, photos: files.map(({ FilePath }) => FilePath) },
      fields: { action: { ActionType, ID, Level, ...decision }, ...(files.length && { files }) },
      find: before =>
        changedIn({
          load: () => loadDecisions(vehicle),
          part: count,
          before: count(before),
          // There must be exactly one entry more in all, and one more of this kind. From [3, 1], a
          // history of [4, 2] shows that the decision was made; [4, 1] holds a different one, and
          // [5, 2] does not count as made either.
          isMade: (now, [all, alike]) => now[0] === all + 1 && now[1] === alike + 1,
        }),
    })
    // The subject joins action, level and vehicle, as in 'Approved 2 17', so the two levels and
    // the two actions are kept apart.
    return write(DOD.DockVehicleManage_ActionCensor, fields, {
      done: 'Thao tác thành công!',
      once: { subject: `${ActionType} ${Level} ${ID}`, ...once },
    })
  }
}
