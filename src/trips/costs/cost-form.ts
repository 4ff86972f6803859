import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { GroupOfTrouble, OperatingLeg, PriceLevel, TroubleItem } from '@/records/costs'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asSeen, extraCosts, type CostEntries } from './as-seen'
import CostFormPopup from './cost-form.popup.vue'
import type { StagedPhotos } from '@/flows/photos/staged-photos'

/** The leg or the stop that a cost belongs to. Only some tenants ask for it. */
export type CostPlace = OperatingLeg

/** The driver's entries for a cost. The record itself changes only when the server has accepted them. */
export interface CostForm {
  place?: SelectOptions<CostPlace>
  /** A place that can't be changed. */
  fixedPlace?: string
  kind: SelectOptions<GroupOfTrouble>
  level: SelectOptions<PriceLevel>
  amount: number | null
  note: string
  /** The cost that is changed: a kind with fixed levels keeps its amount until another level is chosen. */
  before?: TroubleItem
  photos?: StagedPhotos & { isShown(): boolean; isRequired(): boolean }
  hints: { amount: string; note: string; required?: boolean }
}

interface FormFields extends Pick<CostForm, 'place' | 'fixedPlace' | 'photos' | 'hints'> {
  kinds: GroupOfTrouble[]
  /** Fills the form from the start. */
  cost?: TroubleItem
}

export function costForm({ kinds, cost, ...fields }: FormFields): CostForm {
  const form: CostForm = reactive({
    ...fields,
    kind: {
      ...selectOne('Chọn loại phí', 'Name', 'ID', kinds),
      isRequire: fields.hints.required,
      onSelect: () => (form.level.lstSelected = []),
    },
    level: {
      ...selectOne<PriceLevel>('Mức phí', 'Name', 'Name'),
      get data() {
        return kindOf(form)?.ListConfigPrice ?? []
      },
    },
    amount: null,
    note: '',
  })
  if (cost) showCostIn(form, cost)
  return form
}

/** Fills the form with a cost. A level stays chosen if it has the amount. */
function showCostIn(form: CostForm, cost: TroubleItem) {
  form.kind.lstSelected = form.kind.data.filter(({ ID }) => ID === cost.GroupOfTroubleID)
  form.level.lstSelected = form.level.lstSelected.filter(({ Price }) => Price === cost.Cost)
  Object.assign(form, { before: cost, amount: cost.Cost ?? null, note: cost.Description ?? '' })
}

export const kindOf = ({ kind }: CostForm): GroupOfTrouble | undefined => kind.lstSelected[0]

export function amountOf(form: CostForm): number | null {
  const kind = kindOf(form)
  if (!kind?.IsConfigPrice) return form.amount
  const kept = form.before?.GroupOfTroubleID === kind.ID ? form.before.Cost : null
  return form.level.lstSelected[0]?.Price ?? kept ?? null
}

const lacks = {
  place: ({ place }: CostForm) => place && !place.lstSelected.length,
  kind: (form: CostForm) => !kindOf(form),
  level: (form: CostForm) => kindOf(form)?.IsConfigPrice && amountOf(form) === null,
  amount: (form: CostForm) => amountOf(form) === null,
  photo: ({ photos }: CostForm) => photos?.isRequired() && !photos.list.length,
}

/** The message for each missing entry. The entries are tested in this order. */
type Demands = Partial<Record<keyof typeof lacks, string>>

interface AskCost {
  title: string
  close: string
  demands: Demands
  /** If it answers undefined, the form stays open with all that it holds. */
  save: () => Promise<object | undefined>
}

/** Opens the form. True: the cost has been saved. */
export async function askCost(form: CostForm, { title, close, demands, save }: AskCost): Promise<boolean> {
  async function submit() {
    const missing = (Object.keys(demands) as (keyof Demands)[]).find(name => lacks[name](form))
    return missing ? dialogService.deny(demands[missing]!, 'Bắt buộc') : !!(await save())
  }
  return !!(await dialogService.popup({
    title,
    body: CostFormPopup,
    popupdata: form,
    buttons: [{ text: close }, { text: 'Lưu', main: true, onTap: submit }],
  }).closed)
}

/** The fields of the cost, as the form has them. */
export const filledIn = (form: CostForm): CostEntries => {
  const { ID, Name } = kindOf(form)!
  return { GroupOfTroubleID: ID, GroupOfTroubleName: Name, Cost: amountOf(form), Description: form.note }
}

/** See `asSeen`: the body of a change to the cost with which the form was opened. */
export const costAsSeen = (form: CostForm, load: () => Promise<TroubleItem[]>) =>
  asSeen(extraCosts, [form.before!], load, { entered: () => filledIn(form), show: cost => showCostIn(form, cost) })
