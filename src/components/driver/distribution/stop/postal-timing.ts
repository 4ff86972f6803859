import type { DITOLocation } from '@/records/distribution'
import { toDate } from '@/services/dates'
import { loading } from '@/services/dialogs/toast'
import type { StopStep } from '../../trip/stop/stop-session'

const minute = 60_000
const tolerated = 30

/**
 * How many minutes after the estimate it is now; below 0 before it. Undefined: less than half an hour, or no estimate.
 */
function deviation(estimate?: string | null): number | undefined {
  const planned = toDate(estimate)
  if (!planned) return undefined
  const late = (Date.now() - planned.getTime()) / minute
  return Math.abs(late) > tolerated ? Math.trunc(late) : undefined
}

/** Shows a warning after the step's own toasts, such as the one that the trip is complete. */
const warn = (template: string) =>
  loading.show({ template, timehide: 5000, backgroundColor: 'background-orange', waits: true })

const timed: Partial<Record<StopStep, { does: string; estimate: 'DateComeEstimate' | 'DateLeaveEstimate' }>> = {
  locationcome: { does: 'đến', estimate: 'DateComeEstimate' },
  locationleave: { does: 'rời', estimate: 'DateLeaveEstimate' },
}

/** Postal trips: the driver learns how far a step was off its time, and what that does to the next stop. */
export function warnOfTiming(stops: DITOLocation[], stop: DITOLocation, step: StopStep) {
  if (!timed[step]) return
  const { does, estimate } = timed[step]
  const next = stops.find(({ SortOrder }) => SortOrder === (stop.SortOrderReal || stop.SortOrder) + 1)
  const lateHere = deviation(stop[estimate])
  const lateNext = deviation(next?.[estimate])
  if (lateHere !== undefined) {
    const how = lateHere < 0 ? 'sớm' : 'trễ'
    setTimeout(
      () =>
        warn(
          `Bạn đã ${does} bưu cục ${stop.LocationName} ${how} hơn dự kiến là ${Math.abs(lateHere)} phút, đề nghị lưu ý`,
        ),
      500,
    )
  }
  if (lateNext !== undefined && lateNext > 0) {
    setTimeout(
      () =>
        warn(
          `Bạn sẽ ${does} bưu cục tiếp theo là ${next!.LocationName} trễ hơn dự kiến trên ${lateNext} phút, đề nghị lưu ý`,
        ),
      6500,
    )
  }
}
