import type { QuantityAction } from '@/flows/quantities/enter-quantities'
import { askReasonOf, type ReasonList } from '@/trips/reasons'
import type { Line } from '../../../trip/goods/columns'

interface CancelAll {
  text: string
  reasons: ReasonList
  title: string
  missing: string
  /** The fields of a line whose goods were not moved, with the reason for it. */
  fields: (reason: { ReasonID: number; ReasonNote: string }) => Partial<Line>
}

/** A button that sets all quantities to 0, for one reason. The driver checks them before he saves. */
export const cancelAll = ({ text, reasons, title, missing, fields }: CancelAll): QuantityAction<Line> => ({
  text,
  async run(lines) {
    const reason = await askReasonOf(reasons, { title, agree: 'Lưu', missing })
    if (reason) lines.forEach(line => Object.assign(line, fields(reason)))
    return false
  },
})
