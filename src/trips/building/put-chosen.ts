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

/** What is right goes on the trip at once, also beside a quantity that has still to be put right. Answers whether none has. */
export function putChosen(found: OrderLine[], { add, impossible, missing }: Gathering): boolean {
  const chosen = found.filter(({ IsCheckGroupProduct }) => IsCheckGroupProduct)
  if (!chosen.length && missing) return dialogService.deny(missing)
  add(chosen.filter(isPossible).map(line => ({ ...line })))
  const refusals = distinct(chosen.filter(line => !isPossible(line)).map(impossible))
  for (const refusal of refusals) dialogService.deny(refusal)
  return !refusals.length
}

/** The goods of a trip with more of them: each line once, as it was chosen last. */
export function withMore(lines: OrderLine[], more: OrderLine[]): OrderLine[] {
  const now = lines.map(line => more.find(({ ID }) => ID === line.ID) ?? line)
  return [...now, ...more.filter(line => !now.includes(line))]
}
