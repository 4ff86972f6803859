import { scanCode } from '@/flows/scan-code'
import { dialogService } from '@/services/dialogs/dialog.service'
import { offerScan } from '@/trips/gates/scan-again'
import type { AtStop, StopStep } from '../../../trip/stop/stop-session'
import { takeStep } from '../../../trip/stop/take-step'

/** On a scheduled run the driver scans the code of the place, in place of the step's usual question. */
export async function scanQRLocation(
  session: AtStop,
  step: StopStep = 'locationcome',
  last?: string,
): Promise<unknown> {
  const { LocationCode, LocationName } = session.stop
  const code = await scanCode({ last })
  if (!code) return
  if (code.trim() !== LocationCode)
    return offerScan(session, 'Mã QR không đúng', () => scanQRLocation(session, step, code))
  const message = `${step === 'locationcome' ? 'Xác nhận vào điểm' : 'Xác nhận rời điểm'} ${LocationName}`
  if (await dialogService.confirm({ title: 'Thông báo', message })) await takeStep(session, step, { asks: false })
}
