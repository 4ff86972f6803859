import { reactive } from 'vue'
import { versions } from '@/app/build'
import type { BarAction } from '@/look/ActionBar.vue'
import type { DockRegisterTurn } from '@/records/dock'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loginService } from '@/services/session/login.service'
import { when } from '@/services/values'
import { scanQRDockLoading } from '@/trips/gates/docks'
import { ifOffered } from '@/trips/if-offered'
import CallingSlotPopup from './calling-slot.popup.vue'
import { mayCancel } from './turn-card'

const { DOD } = apiService.url

interface Host {
  /** Asks the server for all turns of the period, whatever the list's filters are. */
  turns(): Promise<DockRegisterTurn[] | null | undefined>
  reload(): Promise<void>
  isInSight(): boolean
}

/** Whether the driver has a right, by his own function for docks if he has one, otherwise by his present role. */
function may(code: string) {
  const { isMobileDriverDock, mobileDriverDockActionCodes } = loginService.userInfo
  return !!apiService.getAction(code, isMobileDriverDock ? mobileDriverDockActionCodes : undefined)
}

export const actionsOn = (turn: DockRegisterTurn, host: Host): BarAction[] => [
  ...when(may('ActViewGateCallingSlot'), { caption: 'Xem lượt đang vào cổng', run: () => showCallingSlot(turn) }),
  ...when(may('ActDockCancel') && mayCancel(turn), {
    caption: 'Hủy đăng tài',
    takesAway: true,
    run: () => cancel(turn, host),
  }),
]

/**
 * Enters the dock by a scan of the code that hangs there. Without tenant flags the scan never registers the vehicle,
 * which has its turn already.
 */
export const enterDock = ({ DITOMasterID, OPSLocationID, CATLocationID }: DockRegisterTurn, host: Host) =>
  scanQRDockLoading({
    trip: { ID: DITOMasterID },
    stop: { ID: OPSLocationID, LocationID: CATLocationID },
    tenant: {},
    settings: {},
    reload: host.reload,
    isInSight: host.isInSight,
  })

interface CallingSlot {
  SortCode?: string
  PriorityCode?: string
}

async function showCallingSlot({ DockSchedulingFlowID, CATLocationID }: DockRegisterTurn) {
  const ask = () =>
    read<CallingSlot>(
      DOD.Distribution_DockRegisterStock_GetInfoGateCallingSlot,
      { filter: { DockSchedulingFlowID: DockSchedulingFlowID ?? 0, CATLocationID: CATLocationID ?? 0, ...versions } },
      { refusal: 'close' },
    )
  const slot = await ask()
  if (slot === undefined) return
  const popupdata = reactive<CallingSlot>({ ...slot })
  async function renew() {
    const now = await ask()
    if (now === undefined) return true
    Object.assign(popupdata, { SortCode: now?.SortCode, PriorityCode: now?.PriorityCode })
    return false
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Làm mới', main: true, onTap: renew }]
  dialogService.popup({ title: 'Lượt đang vào cổng', body: CallingSlotPopup, popupdata, buttons })
}

async function cancel({ ID }: DockRegisterTurn, { turns, reload }: Host) {
  const message =
    'Khi hủy đăng tài sẽ hủy đăng tài cho tất cả các dòng đăng tài kết hợp và đăng tài thêm lượt liên quan đến lượt đăng tài này. Bạn chắc chắn muốn hủy?'
  if (!(await dialogService.confirm({ title: 'Thông báo', message, takesAway: true }))) return
  /** The guard may have let him in meanwhile. */
  const stillWaits = ifOffered(async () => {
    const now = unrefused(await turns())?.find(turn => turn.ID === ID)
    return now && mayCancel(now) && { dockRegisterID: ID }
  }, 'lượt đăng tài')
  const done = await write(DOD.Distribution_DockRegisterStock_ActionCancelByDriver, stillWaits, {
    done: 'Đã hủy đăng tài !!!',
    once: { subject: `turn ${ID} cancelled` },
  })
  if (done) await reload()
}
