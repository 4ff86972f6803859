import { shallowReactive } from 'vue'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { takeStep } from '../../trip/stop/take-step'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'
import RealQuantityPopup from './real-quantity.popup.vue'

const { DOD } = apiService.url

/**
 * The tons of one group of goods. `Note` has the numbers of the weighing tickets. Further fields are sent back as they
 * came.
 */
export interface GroupTons {
  GroupProductID: number
  GroupProductCode?: string
  Note?: string | null
  TonTransfer?: number | null
}

interface Quantities {
  /** How many trips it took. */
  Quantity?: number | null
  ListGroupProduct?: GroupTons[] | null
}

export interface RealQuantity {
  trips: number | null
  rows: GroupTons[]
  /** The server has counted with this number of trips. */
  isCounted: boolean
  recount(): unknown
}

/** Some trips count all their deliveries together, others each stop by itself. */
function countsOf({ trip, stop }: AtContainerStop) {
  const COTOMasterID = trip.ID
  const action = { COTOMasterID, OPSLocationID: stop.ID }
  return trip.IsMobileContTotalJoinMultipleStock
    ? {
        list: DOD.Container_MasterGroupStockList,
        asked: { action },
        change: DOD.Container_MasterGroupChangeLocation,
        owner: action,
        save: 'updatemastergroupmultiple' as const,
      }
    : {
        list: DOD.Container_MasterGroupList,
        asked: { masterID: COTOMasterID },
        change: DOD.Container_MasterGroupChange,
        owner: { COTOMasterID },
        save: 'updatemastergroup' as const,
      }
}

/**
 * Asks for the quantities that were really delivered, or the answer that there were none. If the departure had asked
 * for them, it goes on afterwards.
 */
export async function inputQuantityMaster_Click(session: AtContainerStop, byHand = false) {
  const { trip, stop, tenant } = session
  const counts = countsOf(session)
  const found = await read<Quantities>(counts.list, counts.asked)
  if (found === undefined) return
  const form: RealQuantity = shallowReactive({ trips: 0, rows: [], isCounted: false, recount })
  fill(found ?? {})

  function fill({ Quantity, ListGroupProduct }: Quantities) {
    form.trips = Quantity ?? 0
    form.rows = (ListGroupProduct ?? []).map(row => shallowReactive({ ...row }))
  }
  async function recount() {
    const { trips: Quantity, rows: ListGroupProduct } = form
    if (!(Number.isInteger(Quantity) && Quantity! > 0))
      return dialogService.tell('Vui lòng nhập vào tổng số chuyến hợp lệ.')
    const counted = await read<Quantities>(counts.change, { action: { ...counts.owner, Quantity, ListGroupProduct } })
    if (counted === undefined) return
    if (counted) fill(counted)
    form.isCounted = true
  }
  async function save(mark: 'isDelivery' | 'isNotDelivery') {
    const [refusal, rows] = checkedTons(form.rows, {
      end: mark === 'isNotDelivery' && trip.IsMobileContTotalJoinMultipleStock ? '.' : ' !!!',
      checksTickets: tenant.IsBeltrova,
    })
    if (refusal) {
      loading.show({ template: refusal })
      return false
    }
    // Sets the weighed quantities: a second try does no harm.
    return !!(await actOnContainer(
      trip,
      counts.save,
      { ListGroupProduct: rows, Quantity: form.trips },
      // His last answer counts: he may have taken the wrong button before.
      { stop, accepted: () => Object.assign(session, { isDelivery: false, isNotDelivery: false, [mark]: true }) },
    ))
  }

  const buttons = [
    { text: 'Hủy Bỏ' },
    { text: 'Không giao được hàng', takesAway: true, onTap: () => save('isNotDelivery') },
    { text: 'Đã giao hàng', main: true, disabled: () => !form.isCounted, onTap: () => save('isDelivery') },
  ]
  const saved = await dialogService.popup({
    title: 'Nhập sản lượng thực',
    body: RealQuantityPopup,
    popupdata: form,
    buttons,
    cssClass: 'full-screen',
  }).closed
  if (saved) await (byHand ? session.reload() : takeStep(session, 'locationleave'))
}

interface TonRules {
  /** How some of the messages end. */
  end: string
  checksTickets?: boolean
}

/**
 * Checks the tons. Answers why they can't be saved, or the rows to save. With several groups of goods some may stay
 * empty.
 */
export function checkedTons(
  rows: GroupTons[],
  { end, checksTickets }: TonRules,
): [refusal?: string, rows?: GroupTons[]] {
  const areSeveral = rows.some(({ GroupProductID }) => GroupProductID !== rows[0].GroupProductID)
  const hasTons = ({ TonTransfer }: GroupTons) => (TonTransfer ?? 0) > 0
  const isComplete = (row: GroupTons) => hasTons(row) && !!row.Note
  if (!(areSeveral ? rows.some(hasTons) : rows.length && rows.every(isComplete)))
    return [`Vui lòng nhập đầy đủ thông tin trước khi lưu${end}`]
  if (rows.some(row => hasTons(row) && !row.Note)) return [`Vui lòng nhập số phiếu tương ứng với số tấn${end}`]
  if (checksTickets && rows.some(({ Note }) => !/^[\d,-]*$/.test(Note ?? '')))
    return ['Số phiếu chỉ được nhập chữ số từ 0 ~ 9, dấu phẩy “ , “ và dấu gạch ngang “ - ”']
  if (rows.some(row => row.Note && !hasTons(row))) return [`Vui lòng nhập số tấn tương ứng với số phiếu${end}`]
  return [
    undefined,
    areSeveral ? rows.map(row => ({ ...row, TonTransfer: row.TonTransfer || 0, Note: row.Note || '' })) : rows,
  ]
}
