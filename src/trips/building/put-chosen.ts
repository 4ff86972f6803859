import { shallowRef, triggerRef } from 'vue'
import type { OrderLine } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct } from '@/services/values'

/** How chosen goods go on the trip that is being put together. */
export interface Gathering {
  /** Puts lines on the trip. A line that is already there is replaced. */
  add: (lines: OrderLine[]) => void
  /** The message for a quantity that is not possible. */
  impossible: (line: OrderLine) => string
  /** The message when nothing is chosen. Without it the user may choose nothing. */
  missing?: string
}

/** The quantity is above 0, and no more than the order has left. */
export const isPossible = ({ QuantityPlan, QuantityPlanEdit }: OrderLine) =>
  QuantityPlan > 0 && QuantityPlan <= QuantityPlanEdit

/** The line whose quantity was refused last: the popup that shows it scrolls there. */
export const refusedLine = shallowRef<OrderLine>()

/** Valid lines go on the trip at once, even if others have to be corrected. Answers whether all were valid. */
export function putChosen(found: OrderLine[], { add, impossible, missing }: Gathering): boolean {
  const chosen = found.filter(({ IsCheckGroupProduct }) => IsCheckGroupProduct)
  if (!chosen.length && missing) return dialogService.deny(missing)
  add(chosen.filter(isPossible).map(line => ({ ...line })))
  const refused = chosen.filter(line => !isPossible(line))
  if (!refused.length) return true
  for (const refusal of distinct(refused.map(impossible))) dialogService.deny(refusal)
  refusedLine.value = refused[0]
  // The same line may be refused again, and has to scroll into sight again.
  triggerRef(refusedLine)
  return false
}

/** The goods of a trip with those that have just been chosen. A line that is in both stands as it was chosen last. */
export function withMore(lines: OrderLine[], chosen: OrderLine[]): OrderLine[] {
  const updated = lines.map(line => chosen.find(({ ID }) => ID === line.ID) ?? line)
  return [...updated, ...chosen.filter(line => !updated.includes(line))]
}
