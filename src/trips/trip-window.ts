import { dates } from '@/services/dates'

/** Midnight to midnight around today: where lists and boards look for trips. */
export const tripWindow = (previous?: number | null, next?: number | null) => ({
  dtfrom: dates.getDate(dates.addDay(new Date(), -(previous ?? 15))),
  dtto: dates.getDate(dates.addDay(new Date(), next ?? 5)),
})
