/*
 * Handles the driver's answer to a trip, accepting or refusing it. Both ways confirm first, then
 * post through actOnContainer with fields from the list's ifListed; acceptance moves to another
 * page, while a refusal also asks for a reason and reloads the list.
 */
import { askText } from '@/flows/ask'
import type { ContainerMasterRow } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { takenFrom } from '@/trips/made'
import { actOnContainer } from '../actions'
import type { useContainerList } from './use-container-list'

const title = 'Xác nhận'

type List = ReturnType<typeof useContainerList>

export async function acceptTrip(trip: ContainerMasterRow, { ifListed }: List) {
  if (!(await dialogService.confirm({ title, message: 'Bạn muốn nhận lệnh này ?' }))) return
  // StartStatusID 1 gives false instead of fields, since the previous trip isn't finished; other
  // values give an empty object, as acceptance adds no data.
  const fields = ifListed(trip, ({ StartStatusID }) => StartStatusID !== 1 && {})
  if (!(await actOnContainer(trip, 'accept', fields, { once: {} }))) return
  if (trip.IsMobileContQuickStart) goState('container_detail', { masterID: trip.ID })
  else goState('container_accept')
}

/** Refuses a new trip, or gives an accepted one back. */
export async function refuseTrip(trip: ContainerMasterRow, { ifListed, loadData }: List) {
  if (!(await dialogService.confirm({ title, message: 'Bạn muốn hủy lệnh này ?', takesAway: true }))) return
  const refused = await askText({
    title: 'Lý do không nhận lệnh',
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    takesAway: true,
    // Saving runs inside the question, so after an error it stays open with the typed reason.
    save: ReasonNote =>
      actOnContainer(
        trip,
        'reject',
        ifListed(trip, () => ({ ReasonNote })),
        { once: { sent: ReasonNote, find: takenFrom('Container_MasterList', trip, ['new', 'accepted']) } },
      ),
  })
  if (refused !== undefined) await loadData()
}
