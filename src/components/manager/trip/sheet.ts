import { chooseAction } from '@/flows/choose-action'
import { apiService } from '@/services/api/api.service'

/** An entry in the list of what can be done with a trip, or with one of its lines. */
export interface SheetEntry {
  text: string
  /** The entry is listed but can't be chosen: the right is missing, or there is nothing to do. */
  disabled?: boolean
  /** The entry refuses, deletes or cancels something. */
  takesAway?: boolean
  /** The usual next step, which also has a button on the page. */
  leadsOn?: boolean
  run: () => unknown
}

export async function openSheet(entries: SheetEntry[]) {
  const entry = await chooseAction(entries)
  await entry?.run()
}

/** Whether the user has a right, in his present role. */
export const may = (right: string) => !!apiService.getAction(right)
