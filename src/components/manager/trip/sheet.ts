import { chooseAction } from '@/flows/choose-action'
import { apiService } from '@/services/api/api.service'

/** What may be done with a trip, or with a line of it. */
export interface SheetEntry {
  text: string
  /** Without the right to it, or with nothing to do, it is listed all the same. */
  disabled?: boolean
  /** It refuses, deletes or cancels something. */
  takesAway?: boolean
  /** The usual next step: it also stands on the page. */
  leadsOn?: boolean
  run: () => unknown
}

export async function openSheet(entries: SheetEntry[]) {
  const entry = await chooseAction(entries)
  await entry?.run()
}

/** Whether the user may do this, in the role that he has entered. */
export const may = (right: string) => !!apiService.getAction(right)
