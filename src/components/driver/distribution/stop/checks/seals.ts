import { scanList, type ReadCode } from '@/flows/scan-list'
import { refuse } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import { stillHolds } from '../../../trip/stop/stop-now'
import type { AtStop, StopStep } from '../../../trip/stop/stop-session'

interface Seal {
  Code: string
}

/** The seal that the truck comes with has to be the one that the stop expects. */
const expected =
  (session: AtStop): ReadCode<Seal> =>
  async Code =>
    (await stillHolds(() => Code !== session.stop.SealIn)) ? 'Số seal không hợp lệ tại điểm giao này.' : [{ Code }]

/**
 * The seal for the next leg is posted; posting it twice changes nothing. If the server refuses it, the departure is
 * cancelled.
 */
const recorded =
  ({ trip, stop }: AtStop): ReadCode<Seal> =>
  async Code => {
    const reply = await act(trip, 'scanSealOut', { InputString: Code }, { stop, refusal: 'caller' })
    const refusal = reply?.Error || reply?.ErrorCode
    if (!refusal) return reply && [{ Code }]
    await refuse(refusal, 'ok')
    dialogService.closeAllPopup()
  }

/** Has the driver scan the seals of a step. True: the step may go on. */
export async function openPopupScanSeal(session: AtStop, step: StopStep): Promise<boolean> {
  const { SealIn } = session.stop
  const comes = step === 'locationcome'
  const check = (comes ? expected : recorded)(session)
  const read: ReadCode<Seal> = (Code, rows) => (Code ? check(Code, rows) : 'Vui lòng quét hoặc nhập tay số seal trước.')
  const seals = await scanList({
    title: comes ? 'Danh sách số seal' : 'Danh sách số seal cho điểm giao kế tiếp',
    column: 'SỐ SEAL',
    rows: comes && SealIn ? [{ Code: SealIn }] : [],
    scans: [{ caption: 'SCAN SỐ SEAL', read }],
    typed: { placeholder: 'Nhập tay số seal', read },
    first: true,
  })
  return !!seals
}
