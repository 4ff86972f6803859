import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { askReason, type AskReason, type Reason } from '@/flows/ask'
import type { Operation } from '@/app/endpoints'
import { apiService } from '@/services/api/api.service'
import { read, type ReadOptions } from '@/services/api/read'
import { top } from '@/services/navigation'

/** The catalogues of reasons that the tenant keeps. */
export type ReasonList = Extract<
  Operation,
  | 'App_GroupReason_List'
  | 'App_GroupGetReason_List'
  | 'App_GroupDeliveryReason_List'
  | 'App_GroupReDeliveryReason_List'
  | 'App_GroupReturnDifference_List'
  | 'App_GroupTroubleRejectReason_List'
  | 'App_ReasonCODEdited_List'
  | 'App_ReasonConfirmPicked_List'
  | 'App_ReasonDeliveryFailed_List'
  | 'App_ReasonDeliveryLate_List'
  | 'App_ReasonProductReturn_List'
  | 'App_ReasonRatingTrip_List'
  | 'Manager_Distribution_GroupOfProductReturn_ReasonData'
  | 'CAT_Reason_TypeOfReasonGroupProductDelivery'
>

type ReasonRow = Reason & { ReasonName?: string }

/** Catalogues that are loaded anew for every question. */
const neverKept: ReasonList[] = [
  'App_GroupReason_List',
  'CAT_Reason_TypeOfReasonGroupProductDelivery',
  'App_ReasonProductReturn_List',
]

/**
 * The rows of a catalogue. Each screen loads most of them only once. Undefined: they did not load, and the flow ends
 * here.
 */
export async function reasonsOf(list: ReasonList, how?: ReadOptions, data?: object): Promise<Reason[] | undefined> {
  const { kept } = top.value!
  if (kept[list]) return kept[list] as Reason[]
  const rows = await read<ReasonRow[]>(apiService.url.DOD[list], data, how)
  if (rows === undefined) return undefined
  const reasons = (rows ?? []).map(row => ({ ...row, Name: row.Name ?? row.ReasonName ?? '' }))
  if (!neverKept.includes(list)) kept[list] = reasons
  return reasons
}

export const needsNote = (reason?: Reason) => reason?.Name === 'Lý do khác' || !!reason?.IsNoteRequired

/** Asks for a reason of a catalogue. Undefined: the driver gave none. */
export async function askReasonOf(list: ReasonList, how: Omit<AskReason, 'reasons'>) {
  const reasons = await reasonsOf(list)
  return reasons && askReason({ ...how, reasons })
}

/** A field for a reason, in a form with other fields. */
export function reasonField(list: ReasonList, title: string): SelectOptions<Reason> {
  const options: SelectOptions<Reason> = reactive({
    ...selectOne<Reason>(title, 'Name', 'ID'),
    isRequire: true,
    refill: () => load(),
  })
  const load = async (failed?: () => void) =>
    void (options.data = (await reasonsOf(list, { failed, quiet: true })) ?? [])
  // The form opens even if the reasons don't load: `refill` asks for them again.
  void load(() => {})
  return options
}
