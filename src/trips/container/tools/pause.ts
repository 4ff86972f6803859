/*
 * Pauses the running container trip once the driver has agreed and the server has accepted, then
 * returns to the list of trips.
 */
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { goState } from '@/services/navigation'
import { actOnContainer } from '../actions'
import { changesRun, type RunningBoard } from './running-board'

export async function allowToStop({ trip }: RunningBoard) {
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Bạn muốn tạm dừng chuyến này?' }))) return
  // A trip that stands still is followed no longer.
  if (!(await actOnContainer(trip, 'allowtostop', {}, changesRun(apiService.setComplete)))) return
  // Reached only after acceptance; a refusal or a declined question leaves the driver on the
  // board.
  goState('container_accept')
  loading.show({ template: 'Đã tạm dừng chuyến !!!' })
}
