import { scanCode } from '@/flows/scan-code'
import { dialogService } from '@/services/dialogs/dialog.service'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from './container-kind'

/** The code that hangs at the place proves that the driver is there. The server knows it. */
export async function scanQRCodeCome({ trip, stop }: AtContainerStop): Promise<boolean> {
  const InputString = await scanCode()
  if (
    !InputString ||
    !(await actOnContainer(trip, 'checkQRCodeLocation', { InputString }, { stop, codeRefuses: true }))
  )
    return false
  dialogService.closeAllPopup()
  return true
}
