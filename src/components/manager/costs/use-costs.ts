/*
 * Keeps the extra costs of one trip together with the manager's ticks, and carries out his
 * decisions. A decision is checked against the costs as shown, confirmed or filled in by the
 * manager, and checked once more against freshly loaded costs before it is written. After a
 * success the ticks are cleared and the costs loaded again; after a refusal or a cancelled dialog
 * the ticks stay. The kind of trip chooses the requests and the name of the field for the trip's
 * ID.
 */
import { reactive, shallowReactive } from 'vue'
import { chooseRow } from '@/flows/ask'
import { costStatus, type TroubleItem } from '@/records/costs'
import type { StoredPhoto } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { read, unrefused, whileLoading } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { getParams } from '@/services/navigation'
import { useRenewal, useUnsent } from '@/services/unsent'
import { asSeen, extraCosts, stateOf } from '@/trips/costs/as-seen'
import { changedIn } from '@/trips/made'
import { reasonsOf } from '@/trips/reasons'
import { managedTrips, type ManagedKind } from '../managed-trips'
import CostDetailPopup from './cost-detail.popup.vue'
import type { Decision } from './decisions'
import EditCostPopup from './edit-cost.popup.vue'

const { DOD } = apiService.url
/** Posts a decision, with more than the costs if it needs that. */
type Post = (more?: object, once?: Once) => Promise<object | undefined>

/** The extra costs of a trip, and the manager's decisions about those that he ticks. */
export function useCosts(kind: ManagedKind) {
  const { item, action, id, costPhotos } = managedTrips[kind]
  const tripID = getParams().id
  const screen = shallowReactive({
    costs: undefined as TroubleItem[] | undefined,
    /** The IDs of the ticked costs. */
    ticked: [] as number[],
    // Follows the order of the costs, not of the ticks, so the first chosen cost is the topmost
    // one in the list.
    get chosen(): TroubleItem[] {
      return (screen.costs ?? []).filter(({ ID }) => screen.ticked.includes(ID))
    },
    decide,
    show,
  })

  const loadCosts = async () =>
    unrefused(
      await apiService.call<{ ListTrouble?: TroubleItem[] | null } | undefined>({
        url: DOD[item],
        data: { id: tripID },
      }),
    )?.ListTrouble ?? []
  /** A tick stays on a cost that nobody has changed: the others are new to the manager. */
  async function load() {
    // The ticks are read after the wait, so those set during loading count, but before the new
    // costs replace the old ones. A cost ticked at 100,000 that comes back with 900,000 has
    // another state and loses its tick.
    const costs = await whileLoading(loadCosts())
    const ticked = new Set(screen.chosen.map(cost => stateOf(extraCosts, cost)))
    const isTicked = (cost: TroubleItem) => ticked.has(stateOf(extraCosts, cost))
    Object.assign(screen, { costs, ticked: costs.filter(isTicked).map(({ ID }) => ID) })
  }
  // Reports a failure in a dialog, so that callers need not catch it.
  const reload = () => load().catch(error => void dialogService.alertErr(error))
  useRenewal(load)
  useUnsent(() => screen.chosen.length)
  // Asks for the reasons ahead of time; reject asks for the same list when it needs it.
  void reasonsOf('App_GroupTroubleRejectReason_List', { loads: true })
  void reload()

  async function decide({ ActionType, refusals = [], question, takesAway }: Decision) {
    // Fixed at the start: ticks that change while a dialog is open do not alter what is being
    // decided.
    const costs = screen.chosen
    // Runs on the costs as shown and again in post on those just loaded, since a status can change
    // while the manager answers. The first refusal in the list that fits any cost is the one
    // shown.
    function mayDecide(about: TroubleItem[]) {
      const refusal = refusals.find(([status]) => about.some(cost => cost.TroubleCostStatusID === status))
      return !refusal || dialogService.deny(refusal[1])
    }
    if (!mayDecide(costs)) return
    if (question && !(await dialogService.confirm({ title: 'Thông báo', message: question, takesAway }))) return
    const [first] = costs
    const edits = ActionType === 'edit'
    const form = reactive({ Cost: null as number | null, Description: '' })
    const show = ({ Cost, Description }: TroubleItem) =>
      Object.assign(form, { Cost: Cost ?? null, Description: Description ?? '' })
    // The form starts with the first chosen cost; a missing amount stays null, which edit refuses
    // to save.
    show(first)
    // If an amount has changed, nothing is decided unseen.
    const ifSeen = asSeen(extraCosts, costs, loadCosts, edits ? { entered: () => form, show } : undefined)
    const post: Post = (more, once) => {
      // The server expects the mark `isTroubleActive` on each ticked cost.
      const rowOf = (cost: TroubleItem, i: number) => ({ ...cost, ...(edits && !i && form), isTroubleActive: true })
      // When editing, only the row at index 0 takes the form's values, and the others go along as
      // loaded. With 180,000 typed for a first cost of 150,000, a second cost of 100,000 is still
      // sent as 100,000.
      const body = ifSeen(
        now => mayDecide(now) && { action: { ActionType, [id]: tripID, ListTrouble: now.map(rowOf), ...more } },
      )
      return write(DOD[action], body, { once })
    }
    const done = edits
      ? edit(first.GroupOfTroubleName, form, post)
      : ActionType === 'rejecttrouble'
        ? reject(costs, post)
        : post()
    // Without a result the decision was cancelled or has failed, and the ticks stay for another
    // try.
    if (!(await done)) return
    // Must come before the reload, because load carries over the ticks of costs whose state is
    // unchanged.
    screen.ticked = []
    await reload()
  }

  async function reject(costs: TroubleItem[], post: Post) {
    const rows = await reasonsOf('App_GroupTroubleRejectReason_List')
    if (!rows) return undefined
    // Lists the statuses in the order of the chosen costs. A cost that is no longer there gives
    // undefined, which does not count as rejected.
    const statusesIn = (listed: TroubleItem[]) =>
      costs.map(({ ID }) => listed.find(cost => cost.ID === ID)?.TroubleCostStatusID)
    // Lets a repeated save find out from the costs whether the refusal has already been made: it
    // has if all chosen costs are rejected.
    const find = changedIn({
      load: loadCosts,
      part: statusesIn,
      before: statusesIn(costs),
      isMade: statuses => statuses.every(status => status === costStatus.rejected),
    })
    return chooseRow({
      title: 'Thông báo',
      heading: 'Lý do từ chối',
      rows,
      lines: ({ Name }) => [Name],
      agree: 'Lưu',
      close: 'Hủy bỏ',
      takesAway: true,
      none: 'Vui lòng chọn lý do từ chối trước.',
      save: ({ ID: ReasonID }) =>
        post({ ReasonID }, { subject: `refused costs of ${kind} ${tripID}`, sent: ReasonID, find }),
    })
  }

  async function edit(title: string, form: { Cost: number | null; Description: string }, post: Post) {
    // Only an empty amount is stopped here; 0 passes. A failed post gives false, which leaves the
    // form open with what was typed.
    const save = async () => (form.Cost === null ? dialogService.deny('Vui lòng nhập phí') : !!(await post()))
    return dialogService.popup({
      title,
      body: EditCostPopup,
      popupdata: form,
      buttons: [{ text: 'Huỷ' }, { text: 'Lưu', main: true, onTap: save }],
    }).closed
  }

  function show(cost: TroubleItem) {
    // The popup gets the function and not the photos, so it can ask again after a failure.
    const load = () => read<StoredPhoto[]>(DOD[costPhotos], { troubleid: cost.ID }, { quiet: true })
    dialogService.popup({
      title: 'Chi Tiết Sự Cố',
      body: CostDetailPopup,
      popupdata: { cost, load },
      buttons: [{ text: 'Đồng ý', main: true }],
    })
  }

  return screen
}
