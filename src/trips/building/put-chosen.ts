import { shallowRef, triggerRef } from 'vue'
import type { OrderLine } from '@/records/warehouse'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct } from '@/services/values'

/** How chosen goods go on the trip that is being put together. */
export interface Gathering {
  /** Puts more on it. A line that is there already gives way. */
  add: (lines: OrderLine[]) => void
  /** Said of a quantity that can't be. */
  impossible: (line: OrderLine) => string
  /** Said when nothing is chosen; without it that is an answer too. */
  missing?: string
}

/** More than nothing, and no more than the order has left. */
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
  // It may be the same again.
  triggerRef(refusedLine)
  return false
}

/** The goods of a trip with more of them: each line once, as it was chosen last. */
export function withMore(lines: OrderLine[], more: OrderLine[]): OrderLine[] {
  const now = lines.map(line => more.find(({ ID }) => ID === line.ID) ?? line)
  return [...now, ...more.filter(line => !now.includes(line))]
}
