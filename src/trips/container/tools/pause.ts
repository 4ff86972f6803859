import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { goState } from '@/services/navigation'
import { actOnContainer } from '../actions'
import type { RunningBoard } from './running-board'

/** A trip that stands still is followed no longer. */
function letGo() {
  apiService.setIDCOTOMaster(-1)
  apiService.setComplete()
}

export async function allowToStop({ trip }: RunningBoard) {
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Bạn muốn tạm dừng chuyến này?' }))) return
  if (!(await actOnContainer(trip, 'allowtostop', {}, { accepted: letGo }))) return
  goState('container_accept')
  loading.show({ template: 'Đã tạm dừng chuyến !!!' })
}
