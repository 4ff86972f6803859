import { reactive } from 'vue'
import type { SelectOptions } from '@/controls/select'
import type { GroupOfTrouble, OperatingLeg, PriceLevel, TroubleItem } from '@/records/costs'
import { dialogService } from '@/services/dialogs/dialog.service'
import CostFormPopup from './cost-form.popup.vue'
import type { StagedPhotos } from '@/flows/photos/staged-photos'

/** A leg or a stop of the trip, where the tenant has costs told apart by them. */
export type CostPlace = OperatingLeg

/** What the driver fills in about a cost. The record itself changes when the server has accepted. */
export interface CostForm {
  place?: SelectOptions<CostPlace>
  /** A place that can't be changed. */
  fixedPlace?: string
  kind: SelectOptions<GroupOfTrouble>
  level: SelectOptions<PriceLevel>
  amount: number | null
  note: string
  /** What the cost was before: a kind with fixed levels keeps its amount until another one is chosen. */
  before?: TroubleItem
  photos?: StagedPhotos & { isShown(): boolean; isRequired(): boolean }
  hints: { amount: string; note: string; required?: boolean }
}

export const select = <Row extends { Name: string }>(
  title: string,
  dataValueField: keyof Row,
  data: Row[],
  chosen?: Row,
): SelectOptions<Row> => ({
  title,
  placeholder: 'Nhập tìm kiếm',
  dataTextField: 'Name',
  dataValueField,
  data,
  lstSelected: chosen ? [chosen] : [],
  isCloseWhenSelected: true,
})

interface FormFields extends Pick<CostForm, 'place' | 'fixedPlace' | 'photos' | 'before' | 'hints'> {
  kinds: GroupOfTrouble[]
  /** What is filled in already. */
  cost?: TroubleItem
}

export function costForm({ kinds, cost, ...more }: FormFields): CostForm {
  const form: CostForm = reactive({
    ...more,
    kind: {
      ...select(
        'Chọn loại phí',
        'ID',
        kinds,
        kinds.find(({ ID }) => ID === cost?.GroupOfTroubleID),
      ),
      isRequire: more.hints.required,
      onSelect: () => (form.level.lstSelected = []),
    },
    level: {
      ...select<PriceLevel>('Mức phí', 'Name', []),
      get data() {
        return kindOf(form)?.ListConfigPrice ?? []
      },
    },
    amount: cost?.Cost ?? null,
    note: cost?.Description ?? '',
  })
  return form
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

/** Said when something is missing. They are tested in this order. */
export type Demands = Partial<Record<keyof typeof lacks, string>>

interface AskCost {
  title: string
  close: string
  demands: Demands
  /** Undefined keeps the form open with all that it holds. */
  save: () => Promise<object | undefined>
}

/** Answers whether the cost has been saved. */
export async function askCost(form: CostForm, { title, close, demands, save }: AskCost): Promise<boolean> {
  async function take() {
    const missing = (Object.keys(demands) as (keyof Demands)[]).find(name => lacks[name](form))
    return missing ? dialogService.deny(demands[missing]!, 'Bắt buộc') : !!(await save())
  }
  return !!(await dialogService.popup({
    title,
    body: CostFormPopup,
    popupdata: form,
    buttons: [{ text: close }, { text: 'Lưu', main: true, onTap: take }],
  }).closed)
}

/** What the form says of the cost. */
export const filledIn = (form: CostForm) => {
  const { ID, Name } = kindOf(form)!
  return { GroupOfTroubleID: ID, GroupOfTroubleName: Name, Cost: amountOf(form), Description: form.note }
}
