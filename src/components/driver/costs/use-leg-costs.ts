/*
 * Lists the extra costs of a trip with filters and lets the driver add, change and delete them.
 * The rows are computed from the trip that `useCostedTrip` holds, so it takes a reload after a
 * successful post to bring a change onto the screen. The three actions send their items through
 * `post`, which puts the trip and version around them. Adding and deleting also pass `once` from
 * `paidOnce`, while editing and deleting build on the cost as it is loaded again by `costsNow`.
 */
import { computed, reactive } from 'vue'
import { VERSION_STRING } from '@/app/build'
import { selectOne } from '@/controls/select'
import type { GroupOfTrouble, TroubleItem } from '@/records/costs'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { wrapped, type Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import type { ActStepOptions } from '@/trips/actions'
import { paidOnce } from '@/trips/costs/add-once'
import { asSeen, extraCosts } from '@/trips/costs/as-seen'
import { askCost, costAsSeen, costForm, filledIn, type CostForm, type CostPlace } from '@/trips/costs/cost-form'
import { showCost } from '@/trips/costs/show-cost'
import { listTroubleImage } from './cost-photos'
import { costedTrips } from './costed-trips'
import { useCostedTrip } from './use-costed-trip'
import CostDetailPopup from './cost-detail.popup.vue'
import { byKind, byLeg, useCostFilters } from './use-cost-filters'

const demands = { kind: 'Vui lòng chọn loại phí', level: 'Vui lòng chọn mức phí', amount: 'Vui lòng nhập phí' }
const hints = { amount: ' Nhập phí', note: ' Nhập ghi chú' }

/** The extra costs of a trip, with filters. With some settings a cost belongs to one of the trip's legs. */
export function useLegCosts(variant: 'DI' | 'CO') {
  const kind = costedTrips[variant]
  let kinds: GroupOfTrouble[] = []
  // The promise is made once and handed over as the further load: the trip isn't set before the
  // kinds have arrived, and a reload fetches the trip again but not the kinds.
  const costed = useCostedTrip(kind, loadKinds())
  const legs = () => costed.trip?.ListRoute ?? []

  async function loadKinds() {
    const rows = unrefused(
      await apiService.call<GroupOfTrouble[] | undefined>({ url: apiService.url.DOD.App_GroupTrouble_List, data: {} }),
    )
    // An empty or null reply brings a notice but no failure, so the costs already on the trip can
    // still be shown.
    kinds = (rows ?? []).filter(({ TypeOfGroupTroubleID }) => TypeOfGroupTroubleID === kind.costs)
    if (!kinds.length)
      loading.show({ template: 'Chưa có thiết lập loại phí phát sinh nào trên hệ thống.', timehide: 2000 })
  }

  /** The costs, with the names of trip and leg, which the server leaves out. */
  const costs = computed(() =>
    (costed.trip?.ListTrouble ?? []).map((cost): TroubleItem => {
      // A cost without a leg has RouteID null, 0 or -1. Then `leg` is false, the spread below adds
      // nothing, and the cost keeps the RouteName it came with.
      const leg = (cost.RouteID ?? 0) > 0 && legs().find(({ ID }) => ID === cost.RouteID)
      return { ...cost, MasterCode: costed.trip!.Code, ...(leg && { RouteName: leg.Name }) }
    }),
  )

  // The legs, the setting and the kinds are passed as functions because the trip and the kinds are
  // still loading at this point.
  const filters = useCostFilters(
    [byLeg(legs, () => costed.settings.IsMobileTroubleByRoute), byKind(() => kinds)],
    costed.reload,
  )

  const mayChange = () =>
    !costed.trip?.IsTroubleApproved ||
    dialogService.deny('Phí phát sinh đã được duyệt hoặc bị khóa, không thể thêm hoặc chỉnh sửa.')

  function post(
    ActionType: 'addtrouble' | 'edittrouble' | 'deletetrouble',
    item: object | Making,
    how?: ActStepOptions,
  ) {
    const ID = costed.trip!.ID
    const fieldsOf = (TroubleItem: object) => ({
      COTOMasterID: ID,
      DITOMasterID: ID,
      Version: VERSION_STRING,
      TroubleItem,
    })
    return kind.act({ ID }, ActionType, wrapped(item, fieldsOf), how)
  }

  const legField = (chosen?: number | null) =>
    reactive(
      selectOne<CostPlace>(
        'Chặng vận hành',
        'Name',
        'ID',
        legs(),
        legs().find(({ ID }) => ID === chosen),
      ),
    )
  const legOf = ({ place }: CostForm) => place?.lstSelected[0]

  // Returns the rows with their added names, the same shape as the rows on the screen that they
  // are compared with.
  const costsNow = () => costed.load().then(() => costs.value)
  const paid = paidOnce(extraCosts, { subject: () => `costs of ${costed.ID}`, load: costsNow })

  async function addTrouble() {
    if (!mayChange()) return
    const form = costForm({ kinds, hints, place: costed.settings.IsMobileTroubleByRoute ? legField() : undefined })
    function save() {
      const item = { ...filledIn(form), RouteID: legOf(form)?.ID ?? -1 }
      // A new cost goes out with ID -1. The third argument instead turns a given row into an edit,
      // with the driver's entries laid over it.
      const { body, once } = paid.adds(item, { ID: -1, ...item }, row => post('edittrouble', { ...row, ...item }))
      return post('addtrouble', body, { once })
    }
    if (
      !(await askCost(form, {
        title: 'Thêm phí phát sinh',
        close: 'Đóng',
        demands: { place: 'Vui lòng chọn chặng vận hành', ...demands },
        save,
      }))
    )
      return
    loading.show({ template: 'Lưu ý: Chụp hình cho phí phát sinh!', timehide: 2000 })
    await costed.reload()
  }

  async function showTroubleDetail(cost: TroubleItem) {
    const wish = await showCost(cost, { title: 'Xem phí phát sinh', body: CostDetailPopup, close: 'Quay lại' })
    if (!wish || !mayChange()) return
    await (wish === 'edit' ? editTrouble(cost) : deleteTrouble(cost))
  }

  async function deleteTrouble(cost: TroubleItem) {
    // What is posted is the cost as loaded now, not the row that was tapped, and the approval is
    // asked again at that moment.
    const item = asSeen(extraCosts, [cost], costsNow)(([now]) => mayChange() && now)
    if (await post('deletetrouble', item, { once: paid.removes(cost) })) await costed.reload()
  }

  async function editTrouble(cost: TroubleItem) {
    const byLeg = costed.settings.IsMobileTroubleByRoute
    // The leg can be chosen only when the trip is finished. Before that it is shown as fixed text,
    // and a cost with RouteID null or 0 shows none.
    const isFinished = kind.isFinished(costed.trip!)
    const form = costForm({
      kinds,
      cost,
      hints,
      place: byLeg && isFinished ? legField(cost.RouteID) : undefined,
      fixedPlace: byLeg && !isFinished && cost.RouteID ? (cost.RouteName ?? '') : undefined,
    })
    const ifSeen = costAsSeen(form, costsNow)
    let isMoved = false
    function save() {
      const leg = legOf(form)
      // Stays true over several tries. Say a cost of leg 5 is saved with leg 7, the reply is lost,
      // and the driver picks 5 again: 5 equals the old RouteID, but it must still be posted, or
      // the 7 in `now` would be kept.
      isMoved ||= !!leg && leg.ID !== cost.RouteID
      const place = isMoved && leg && { RouteID: leg.ID, RouteName: leg.Name }
      // A repeated post does no harm, so it needs no `once`.
      return post(
        'edittrouble',
        ifSeen(([now]) => mayChange() && { ...now, ...filledIn(form), ...place }),
      )
    }
    if (await askCost(form, { title: 'Sửa phí phát sinh', close: 'Hủy Bỏ', demands, save })) await costed.reload()
  }

  return reactive({
    costed,
    filters,
    addTrouble,
    showTroubleDetail,
    shown: computed(() => costs.value.filter(filters.shows)),
    listTroubleImage: (cost: TroubleItem) => listTroubleImage(kind, cost, costed.trip!.Code),
  })
}
