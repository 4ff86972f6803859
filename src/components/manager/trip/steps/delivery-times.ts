import type { ManagerDITOGroupProduct } from '@/records/managed-trips'
import { dates, toDate, type DateValue } from '@/services/dates'
import type { TenantSettings } from '@/services/session/setting.service'
import type { TripTimes } from '../page-times'

type Lines = Pick<ManagerDITOGroupProduct, 'DateFromCome' | 'DateToLeave'>[]
type Flags = Pick<TenantSettings, 'IsStartEndNow' | 'IsEndNow'>
interface Driven {
  ATD: Date
  ATA: Date
}

/** The times of a trip by its goods lines, from the first pick-up to the last delivery, or else by its plan. */
function drivenTimes({ ETD, ETA }: TripTimes, lines: Lines, now: Date): Driven {
  const sorted = (values: DateValue[]) =>
    values
      .map(toDate)
      .filter(date => date !== undefined)
      .sort((one, other) => Number(one) - Number(other))
  return {
    ATD: sorted(lines.map(line => line.DateFromCome))[0] ?? ETD ?? now,
    ATA: sorted(lines.map(line => line.DateToLeave)).at(-1) ?? ETA ?? now,
  }
}

/** If the arrival would lie before the departure, it becomes the following midnight. */
const inOrder = ({ ATD, ATA }: Driven): Driven => ({
  ATD,
  ATA: ATA < ATD ? new Date(ATD.getFullYear(), ATD.getMonth(), ATD.getDate() + 1) : ATA,
})

/** The times that are sent when a manager starts a trip. */
export function startTimes(planned: TripTimes, lines: Lines, { IsStartEndNow, IsEndNow }: Flags, now = new Date()) {
  const { ATD, ATA } = drivenTimes(planned, lines, now)
  return inOrder({ ATD: IsStartEndNow ? now : ATD, ATA: IsEndNow ? now : ATA })
}

/** The times that are sent when a manager completes a trip. They never lie in the future. */
export function completionTimes(
  planned: TripTimes,
  lines: Lines,
  { IsStartEndNow, IsEndNow }: Flags,
  now = new Date(),
) {
  const { ATD, ATA } = drivenTimes(planned, lines, now)
  const driven = inOrder({
    ATD: IsEndNow ? dates.getDate(dates.addMinute(now, -30)) : ATD,
    ATA: IsStartEndNow || IsEndNow ? now : ATA,
  })
  const arrival = driven.ATA > now ? now : driven.ATA
  return { ATD: driven.ATD > arrival ? arrival : driven.ATD, ATA: arrival }
}
