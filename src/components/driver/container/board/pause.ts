/*
 * Asks the driver to confirm, posts the pause and goes to `container_accept` only if the post
 * succeeds. Otherwise he stays on the screen where he is.
 */
import { stopRunBackground } from '@/device/background-tracking'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { goState } from '@/services/navigation'
import { ifOffered } from '@/trips/if-offered'
import { actOnContainer } from '../actions'
import { runningContainerNow } from '../running-trip'
import { changesRun, type RunningBoard } from './running-board'

export async function allowToStop({ trip }: RunningBoard) {
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Bạn muốn tạm dừng chuyến này?' }))) return
  // Tracking stops in the `accepted` callback, so a refused pause leaves it running.
  const how = changesRun(({ IsMobileBackgroundGPS }) => IsMobileBackgroundGPS && stopRunBackground())
  // The empty object adds no fields but is truthy; a missing running trip passes on a falsy value
  // instead.
  const fields = ifOffered(async () => (await runningContainerNow(trip)) && {})
  if (!(await actOnContainer(trip, 'allowtostop', fields, { ...how, once: {} }))) return
  goState('container_accept')
  loading.show({ template: 'Đã tạm dừng chuyến !!!' })
}
