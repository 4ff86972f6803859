import { apiService } from './api.service'
import { dialogService, told } from '../dialogs/dialog.service'
import { underOverlay } from '../dialogs/loading.service'
import { write } from './write'

/**
 * Has the server note that the user has read a message. False: it did not, and the user has been told. Quiet, since
 * the message is no part of what the screen holds.
 */
export async function readNotify(messageID?: number, failed = 'Không thể xem được thông báo, vui lòng thử lại.'): Promise<boolean> {
  try {
    return !!(await underOverlay(write(apiService.url.DOD.App_ReadNotify, { messageID }, { quiet: true, failure: 'caller' })))
  } catch (error) {
    if (error !== told) void dialogService.tell(failed)
    return false
  }
}
