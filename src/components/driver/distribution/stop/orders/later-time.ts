import type { ActionRequest } from '@/records/action-request'
import { dates, toDate } from '@/services/dates'
import type { AtStop } from '../../../trip/stop/stop-session'
import type { LaterTime, LaterWay, OrderCard } from '../../../trip/orders/order-work'
import type { StopOrder } from '../../../trip/orders/stop-orders'

/** The time at which an order that was put off will be delivered. */

const atHour = (day: Date, from: number, to: number) => ({
  day,
  from: dates.setHour(day, from),
  to: dates.setHour(day, to),
})

/** The time with which a card opens. A request brings its own day; without one the driver still has to choose. */
export function firstTime(request?: ActionRequest): LaterTime {
  const now = new Date()
  if (!request) return { day: now, from: now, to: dates.addHour(now, 1) }
  return { way: 'true', timed: 'true', ...atHour(dates.getDate(toDate(request.ETAFrom) ?? now), 8, 22) }
}

/** The time that belongs to the driver's choice. `now` comes from the server's clock. */
export const timeOf = (way: LaterWay, now: Date) =>
  way === 'true'
    ? atHour(dates.addDay(now, 1), 8, 22)
    : { day: now, from: dates.addMinute(now, 30), to: dates.setHour(now, 22) }

/** The agreed time as it is posted: day and hour in one. */
export const agreed = ({ day, from, to }: LaterTime) => ({
  from: dates.getDateFrom2Date(day, from),
  to: dates.getDateFrom2Date(day, to),
})

const isAnotherDay = ({ way }: LaterTime) => way === 'true'

/** Why an order can't be delivered at the chosen time. */
export function timeRefusal(later: LaterTime): string | undefined {
  const now = new Date()
  const { from, to } = agreed(later)
  if (from < now) return 'Vui lòng chọn khoảng thời gian hẹn giao sau thời điểm hiện tại.'
  if (from >= to) return 'Không thể thực hiện hẹn giao do quá thời gian quy định. Vui lòng thực hiện các xác nhận khác.'
  if (isAnotherDay(later) && from < dates.getDate(dates.addDay(now, 1))) return 'Vui lòng hẹn giao khác ngày.'
}

/** The last moment at which the order may be delivered, where the agreed time lies beyond it. */
export function lastMoment({ DateRescheduleMax }: StopOrder, later: LaterTime): Date | undefined {
  const last = dates.getDateHM(toDate(DateRescheduleMax))
  return isAnotherDay(later) && last && agreed(later).to > last ? last : undefined
}

/** Whether an order has been put off as often as is allowed. Without a limit it never has. */
export const isPutOffTooOften = ({ RescheduleCount }: Pick<StopOrder, 'RescheduleCount'>, most?: number | null) =>
  (most ?? 0) > 0 && (RescheduleCount ?? 0) >= most!

/**
 * The dispatcher says whether the goods go back to the stock or stay on the vehicle, when they are delivered again
 * soon.
 */
export function asksWhereTo({ settings, trip, stop }: AtStop, order: StopOrder, { later }: OrderCard): boolean {
  if (!later || !isAnotherDay(later)) return false
  const isDecided = order.lines.some(({ StatusKeepInVehicleConfirmID }) => (StatusKeepInVehicleConfirmID ?? 0) > 0)
  const mayStay =
    settings.IsMobileTruckAllowRedeliveryKeepInVehicle && !isDecided && !order.LocationFromIsHub && !stop.IsLocationHub
  // Where the number of delays is limited, the dispatcher is asked even so.
  if (!mayStay && !((settings.MobileMaximumRedelivery ?? 0) > 0)) return false
  return (
    dates.getDate(later.day) <= dates.addDay(dates.getDate(new Date()), Math.max(1, trip.NumDayRedeliveryToStock ?? 1))
  )
}
