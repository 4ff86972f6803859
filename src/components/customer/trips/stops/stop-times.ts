import { text } from '@/app/texts'
import type { ServerDate } from '@/records/reply'
import { dates } from '@/services/dates'
import { shownTime } from '@/trips/cards/times'

/** A time that is still to come says so. */
export const expected = (field: string | undefined, time: string) =>
  field === 'DateComeEstimate' || field === 'ETD' ? `${text('DetailMasterExpected')} ${time}` : time

/** What the map says of a stop: when the vehicle came, else when it left, else when it is expected. */
export const come = (stop: { DateCome?: ServerDate; DateLeave?: ServerDate; DateComeEstimate?: ServerDate }) =>
  dates.toDMYAtHM(shownTime([stop, 'DateCome', 'DateLeave', 'DateComeEstimate']).date)
