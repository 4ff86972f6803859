import { scanCode } from '@/flows/scan-code'
import { dialogService } from '@/services/dialogs/dialog.service'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from './container-kind'

/** Scans the code that hangs at the place, which proves that the driver is there. The server checks it. */
export async function scanQRCodeCome({ trip, stop }: AtContainerStop): Promise<boolean> {
  const InputString = await scanCode()
  if (
    !InputString ||
    !(await actOnContainer(trip, 'checkQRCodeLocation', { InputString }, { stop, codeRefuses: true, reads: true }))
  )
    return false
  dialogService.closeAllPopup()
  return true
}
