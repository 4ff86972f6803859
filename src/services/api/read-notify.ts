import { apiService } from './api.service'
import { dialogService } from '../dialogs/dialog.service'
import { underOverlay } from '../dialogs/loading.service'
import { write } from './write'

/**
 * Tells the server that the user has read a message. False: the server did not accept it, and the user has been told.
 * The answer counts also when he has opened another screen.
 */
export async function readNotify(
  messageID?: number,
  failed = 'Không thể xem được thông báo, vui lòng thử lại.',
): Promise<boolean> {
  const how = { quiet: true, anywhere: true, failed: () => void dialogService.tell(failed) }
  return !!(await underOverlay(write(apiService.url.DOD.App_ReadNotify, { messageID }, how)))
}
