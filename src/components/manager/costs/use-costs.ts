import { reactive, shallowReactive } from 'vue'
import { chooseRow, type Reason } from '@/flows/ask'
import { costStatus, type TroubleItem } from '@/records/costs'
import type { StoredPhoto } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { read, unrefused, whileLoading } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { getParams } from '@/services/navigation'
import { useRenewal, useUnsent } from '@/services/unsent'
import { asSeen, changesTo, stateOf } from '@/trips/costs/as-seen'
import { changedIn } from '@/trips/made'
import { managedTrips, type ManagedKind } from '../managed-trips'
import CostDetailPopup from './cost-detail.popup.vue'
import type { Decision } from './decisions'
import EditCostPopup from './edit-cost.popup.vue'

const { DOD } = apiService.url
type Now = ReturnType<typeof asSeen>

/** The extra costs of a trip, and the manager's decisions about those that he ticks. */
export function useCosts(kind: ManagedKind) {
  const { item, action, id, costPhotos } = managedTrips[kind]
  const tripID = getParams().id
  const screen = shallowReactive({
    costs: undefined as TroubleItem[] | undefined,
    /** The IDs of the ticked costs. */
    ticked: [] as number[],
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
    const costs = await whileLoading(loadCosts())
    const ticked = new Set(screen.chosen.map(stateOf))
    Object.assign(screen, { costs, ticked: costs.filter(cost => ticked.has(stateOf(cost))).map(({ ID }) => ID) })
  }
  const reload = () => load().catch(error => void dialogService.alertErr(error))
  useRenewal(load)
  useUnsent(() => screen.chosen.length)
  const readReasons = (loads = false) => read<Reason[]>(DOD.App_GroupTroubleRejectReason_List, {}, { loads })
  let reasons = readReasons(true)
  void reload()

  interface Details {
    /** What the manager has changed of the first cost. The others are sent unchanged. */
    entered?: Partial<TroubleItem>
    ReasonID?: number
    once?: Once
  }
  /** Posts a decision. `now` reads the costs again: if an amount has changed, nothing is decided unseen. */
  function post(ActionType: Decision['ActionType'], now: Now, { entered, once, ...more }: Details = {}) {
    async function body() {
      const costs = await now(entered)
      // The server expects the mark `isTroubleActive` on each ticked cost.
      const ListTrouble = costs?.map((cost, i) => ({ ...cost, ...(!i && entered), isTroubleActive: true }))
      return ListTrouble && { action: { ActionType, [id]: tripID, ListTrouble, ...more } }
    }
    return write(DOD[action], body, { once })
  }

  async function decide({ ActionType, refusals = [], question, takesAway }: Decision) {
    const costs = screen.chosen
    function mayDecide(about: TroubleItem[]) {
      const refusal = refusals.find(([status]) => about.some(cost => cost.TroubleCostStatusID === status))
      return !refusal || dialogService.deny(refusal[1])
    }
    if (!mayDecide(costs)) return
    if (question && !(await dialogService.confirm({ title: 'Thông báo', message: question, takesAway }))) return
    const asked = asSeen(costs, loadCosts)
    const now: Now = async wanted => {
      const about = await asked(wanted)
      return about && mayDecide(about) ? about : undefined
    }
    const done =
      ActionType === 'edit'
        ? edit(costs[0], now)
        : ActionType === 'rejecttrouble'
          ? reject(costs, now)
          : post(ActionType, now)
    if (!(await done)) return
    screen.ticked = []
    await reload()
  }

  async function reject(costs: TroubleItem[], now: Now) {
    if ((await reasons) === undefined) reasons = readReasons()
    const rows = await reasons
    if (rows === undefined) return undefined
    const statusesIn = (listed: TroubleItem[]) =>
      costs.map(({ ID }) => listed.find(cost => cost.ID === ID)?.TroubleCostStatusID)
    const find = changedIn({
      load: loadCosts,
      part: statusesIn,
      before: statusesIn(costs),
      isMade: statuses => statuses.every(status => status === costStatus.rejected),
    })
    return chooseRow({
      title: 'Thông báo',
      heading: 'Lý do từ chối',
      rows: rows ?? [],
      lines: ({ Name }) => [Name],
      agree: 'Lưu',
      close: 'Hủy bỏ',
      takesAway: true,
      none: 'Vui lòng chọn lý do từ chối trước.',
      save: ({ ID: ReasonID }) =>
        post('rejecttrouble', now, {
          ReasonID,
          once: { subject: `refused costs of ${kind} ${tripID}`, sent: ReasonID, find },
        }),
    })
  }

  async function edit(first: TroubleItem, now: Now) {
    const form = reactive({ Cost: first.Cost ?? null, Description: first.Description ?? '' })
    const save = async () =>
      form.Cost === null
        ? dialogService.deny('Vui lòng nhập phí')
        : !!(await post('edit', now, { entered: changesTo(first, form) }))
    return dialogService.popup({
      title: first.GroupOfTroubleName,
      body: EditCostPopup,
      popupdata: form,
      buttons: [{ text: 'Huỷ' }, { text: 'Lưu', main: true, onTap: save }],
    }).closed
  }

  function show(cost: TroubleItem) {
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
