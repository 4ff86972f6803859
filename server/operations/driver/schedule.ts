/*
 * Makes up a timesheet by rule instead of reading stored records: the operation walks through the
 * days of the period asked for, and codesOf turns each into one or two coded entries.
 */
import { toDate, dates } from '../../../src/services/dates.ts'
import type { Operations, Request } from '../../tenant.ts'

const kinds = {
  X: 'Ngày công',
  CT: 'Chạy tuyến xa, qua đêm',
  P: 'Nghỉ phép năm',
  OFF: 'Nghỉ tuần',
  TC: 'Tăng ca sau 20 giờ',
}

function codesOf(day: Date): (keyof typeof kinds)[] {
  if (!day.getDay()) return ['OFF']
  if (day.getDate() === 12) return ['P']
  // The 9th, 18th and 27th get a second entry, so the 18th gives X and TC while the 20th gives CT
  // alone.
  return [day.getDate() % 5 ? 'X' : 'CT', ...(day.getDate() % 9 ? [] : ['TC' as const])]
}

/** The timesheet of the signed-in driver, up to today. */
export const schedule: Operations = {
  Schedule_Detail_Driver({ body }: Request<{ dtfrom: string; dtto: string }>) {
    // The loop below takes days that begin before this moment, so a dtto at midnight leaves its
    // own day out.
    const end = Math.min(Date.now(), toDate(body.dtto)!.getTime())
    const days: Date[] = []
    for (
      let day = toDate(body.dtfrom)!;
      day.getTime() < end;
      day = new Date(day.getFullYear(), day.getMonth(), day.getDate() + 1)
    )
      days.push(day)
    return {
      ListDetail: days.flatMap(day =>
        codesOf(day).map(Code => ({ Code, Date: `${dates.toYYMMDD(day)}T00:00:00`, TypeName: kinds[Code] })),
      ),
    }
  },
}
