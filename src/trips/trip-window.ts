import { dates } from '@/services/dates'

/**
 * The period in which lists and boards look for trips: so many days before and after today, from midnight to midnight.
 */
export const tripWindow = (previous?: number | null, next?: number | null) => ({
  dtfrom: dates.getDate(dates.addDay(new Date(), -(previous ?? 15))),
  dtto: dates.getDate(dates.addDay(new Date(), next ?? 5)),
})
