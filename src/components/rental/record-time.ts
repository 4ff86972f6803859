import type { ItemRental } from '@/records/rental'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { Shifts } from './use-shifts'

/** Asks whether to record a time of the day, and does it once. True if the shift has it, and the driver is still here. */
export async function recordTime(
  shifts: Shifts,
  field: 'ETDRequest' | 'ETARequest' | 'ETA',
  title: string,
  message: string,
): Promise<boolean> {
  // The screen may read its shift again while the question is open.
  const seen = shifts.shift!
  if (seen[field]) return true
  if (!(await dialogService.confirm({ title, message }))) return false
  const waits = (now: ItemRental) => !now[field] && now.StatusID === seen.StatusID
  const isTaken = await shifts.act(`edit${field}`, seen, { waits, isOnce: true })
  return !!isTaken && !!(await shifts.reload())
}
