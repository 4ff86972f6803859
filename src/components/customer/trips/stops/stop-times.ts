import { text } from '@/app/texts'
import type { ServerDate } from '@/records/reply'
import { dates } from '@/services/dates'
import { shownTime } from '@/trips/cards/times'

/** Marks an estimated time as expected. */
export const expected = (field: string | undefined, time: string) =>
  field === 'DateComeEstimate' || field === 'ETD' ? `${text('DetailMasterExpected')} ${time}` : time

/** The time of a stop on the map: when the vehicle came, or else left, or else is expected. */
export const mapTime = (stop: { DateCome?: ServerDate; DateLeave?: ServerDate; DateComeEstimate?: ServerDate }) =>
  dates.toDMYAtHM(shownTime([stop, 'DateCome', 'DateLeave', 'DateComeEstimate']).date)
