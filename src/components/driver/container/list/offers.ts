import { askText } from '@/flows/ask'
import type { ContainerMasterRow } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { inLists } from '@/trips/made'
import { actOnContainer } from '../actions'

const title = 'Xác nhận'

export async function acceptTrip(trip: ContainerMasterRow) {
  if (
    !(await dialogService.confirm({ title, message: 'Bạn muốn nhận lệnh này ?' })) ||
    !(await actOnContainer(
      trip,
      'accept',
      {},
      { once: { find: inLists('Container_MasterList', trip, ['accepted', 'running']) } },
    ))
  )
    return
  if (trip.IsMobileContQuickStart) goState('container_detail', { masterID: trip.ID })
  else goState('container_accept')
}

/** Refuses a new trip, or gives an accepted one back. */
export async function refuseTrip(trip: ContainerMasterRow, reload: () => Promise<void>) {
  if (!(await dialogService.confirm({ title, message: 'Bạn muốn hủy lệnh này ?', takesAway: true }))) return
  const refused = await askText({
    title: 'Lý do không nhận lệnh',
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    takesAway: true,
    save: ReasonNote =>
      actOnContainer(
        trip,
        'reject',
        { ReasonNote },
        { once: { find: inLists('Container_MasterList', trip, ['new', 'accepted'], { gone: true }) } },
      ),
  })
  if (refused !== undefined) await reload()
}
