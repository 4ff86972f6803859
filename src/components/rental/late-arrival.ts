import { computed, watch } from 'vue'
import type { ItemRental } from '@/records/rental'
import { refuse } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { layers } from '@/services/dialogs/layers'
import { session } from '@/services/session/session'
import { stored } from '@/services/storage/stored'
import type { Shifts } from './use-shifts'

/** A start that the user has confirmed without saying yet whether the driver was late. */
interface Confirmed {
  ID: number
  Note3: string
  /** The server has accepted the confirmation. Otherwise the shift's record tells. */
  isAccepted?: boolean
}

export const isConfirmed = ({ PHTGroupOfLocationID, Note3 }: ItemRental) => !!(PHTGroupOfLocationID || Note3)

/**
 * Asks whether the driver was late, once the start of his shift is confirmed. Nobody can say it at another time, so an
 * open question outlasts lost answers and the app. `confirming` answers what a confirmation has to tell.
 */
export function useLateArrival(shifts: Shifts) {
  const open = stored<Confirmed | null>('rentalSaleVehicleComponent', `late ${session.tenant} ${session.email}`, null)
  /** Closed without an answer: it is asked again when the screen is opened again. */
  let putOff: number | undefined

  const due = computed(() => {
    const asked = open.value
    const shown = shifts.isPast ? shifts.list.rows : [shifts.shift]
    const shift = asked && !layers.length && shown.find(other => other?.ID === asked.ID)
    if (!shift || shift.ID === putOff) return undefined
    return asked.isAccepted || (isConfirmed(shift) && (shift.Note3 ?? '') === asked.Note3) ? shift : undefined
  })
  watch(due, shift => shift && ask(shift))

  /** The popup stays open until the server has the answer. Only after a failure does "back" close it. */
  async function ask(shift: ItemRental) {
    let hasFailed = false
    const answer = (IsLate: boolean) => async () => {
      const reply = await shifts.act('confirmLate', shift, {
        entries: { IsLate },
        waits: () => true,
        accepted: () => (open.value = null),
      })
      hasFailed = !reply
      return reply ?? false
    }
    const answered = await dialogService.popup({
      title: 'Xác nhận',
      body: 'Bạn có muốn xác nhận tài xế đi trễ không?',
      fixed: () => !hasFailed,
      buttons: [
        { text: 'Có', onTap: answer(true) },
        { text: 'Không', onTap: answer(false) },
      ],
    }).closed
    if (answered) await shifts.reload()
    else putOff = shift.ID
  }

  return {
    confirming: ({ ID }: ItemRental, Note3: string) => ({
      begun: () => void (open.value = { ID, Note3 }),
      accepted: () => void (open.value = { ID, Note3, isAccepted: true }),
      refusal(error: string) {
        open.value = null
        return refuse(error, 'close')
      },
    }),
  }
}
