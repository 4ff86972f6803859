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

/** When a trip was driven, as far as its plan and its goods lines tell: from the first pick-up to the last delivery. */
function known({ ETD, ETA }: TripTimes, lines: Lines, now: Date): Driven {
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

/** Nothing arrives before it has left: then it does so at the following midnight. */
const inOrder = ({ ATD, ATA }: Driven): Driven => ({
  ATD,
  ATA: ATA < ATD ? new Date(ATD.getFullYear(), ATD.getMonth(), ATD.getDate() + 1) : ATA,
})

/** What a manager who starts a trip says of its times. */
export function startTimes(planned: TripTimes, lines: Lines, { IsStartEndNow, IsEndNow }: Flags, now = new Date()) {
  const { ATD, ATA } = known(planned, lines, now)
  return inOrder({ ATD: IsStartEndNow ? now : ATD, ATA: IsEndNow ? now : ATA })
}

/** The same of a trip that he completes: it is over by now. */
export function completionTimes(
  planned: TripTimes,
  lines: Lines,
  { IsStartEndNow, IsEndNow }: Flags,
  now = new Date(),
) {
  const { ATD, ATA } = known(planned, lines, now)
  const driven = inOrder({
    ATD: IsEndNow ? dates.getDate(dates.addMinute(now, -30)) : ATD,
    ATA: IsStartEndNow || IsEndNow ? now : ATA,
  })
  const arrival = driven.ATA > now ? now : driven.ATA
  return { ATD: driven.ATD > arrival ? arrival : driven.ATD, ATA: arrival }
}
