import { stopRunBackground } from '@/device/background-tracking'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { goState } from '@/services/navigation'
import { inLists } from '@/trips/made'
import { actOnContainer } from '../actions'
import { changesRun, type RunningBoard } from './running-board'

export async function allowToStop({ trip }: RunningBoard) {
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Bạn muốn tạm dừng chuyến này?' }))) return
  const how = changesRun(({ IsMobileBackgroundGPS }) => IsMobileBackgroundGPS && stopRunBackground())
  const once = { find: inLists('Container_MasterList', trip, ['running'], { gone: true }) }
  if (!(await actOnContainer(trip, 'allowtostop', {}, { ...how, once }))) return
  goState('container_accept')
  loading.show({ template: 'Đã tạm dừng chuyến !!!' })
}
