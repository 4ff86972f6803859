import { dates } from '@/services/dates'

/** Midnight to midnight around today: where lists and boards look for trips. */
export const tripWindow = (previous = 15, next = 5) => ({
  dtfrom: dates.getDate(dates.addDay(new Date(), -previous)),
  dtto: dates.getDate(dates.addDay(new Date(), next)),
})
