/*
 * Trades a scanned code for a trip ID in one server request and passes only that ID on, since the
 * reorder screen loads the trip itself.
 */
import { versions } from '@/app/build'
import { scanCode } from '@/flows/scan-code'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'

/** Scans a trip's code, and opens the screen that sorts its stops and starts it. */
export async function scanBarcodeMaster() {
  // A scan without a result and a blank one both end here, before any request.
  const tripCode = (await scanCode())?.trim().slice(0, 10)
  if (!tripCode) return
  const data = { tripCode, ...versions }
  const found = await write<ServerReply & { ID?: number }>(apiService.url.DOD.Distribution_ScanTripByApiCode, data, {
    codeRefuses: true,
  })
  if (!found) return
  if (!found.ID) return dialogService.tell('Không tìm thấy chuyến!')
  dialogService.closeAllPopup()
  // `useReorder` takes this false flag as the sign of a scanned start.
  goState('distribution_reorder_location', { masterID: found.ID, isFromAcceptView: false })
}
