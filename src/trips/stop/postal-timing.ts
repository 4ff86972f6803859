import type { DITOLocation } from '@/records/distribution'
import { toDate } from '@/services/dates'
import { loading } from '@/services/dialogs/toast'
import type { StopStep } from './stop-session'

const minute = 60_000
const tolerated = 30

/** Minutes after the estimate, below zero before it; nothing within half an hour, or without an estimate. */
function deviation(estimate?: string | null): number | undefined {
  const planned = toDate(estimate)
  if (!planned) return undefined
  const late = (Date.now() - planned.getTime()) / minute
  return Math.abs(late) > tolerated ? Math.trunc(late) : undefined
}

const warn = (template: string) => loading.show({ template, timehide: 5000, backgroundColor: 'background-orange' })

const timed: Partial<Record<StopStep, { does: string; estimate: 'DateComeEstimate' | 'DateLeaveEstimate' }>> = {
  locationcome: { does: 'đến', estimate: 'DateComeEstimate' },
  locationleave: { does: 'rời', estimate: 'DateLeaveEstimate' },
}

/** Postal trips: the driver learns how far a step was off its time, and what that does to the next stop. */
export function warnOfTiming(stops: DITOLocation[], stop: DITOLocation, step: StopStep) {
  if (!timed[step]) return
  const { does, estimate } = timed[step]
  const next = stops.find(({ SortOrder }) => SortOrder === (stop.SortOrderReal || stop.SortOrder) + 1)
  const here = deviation(stop[estimate])
  const there = deviation(next?.[estimate])
  if (here !== undefined) {
    const how = here < 0 ? 'sớm' : 'trễ'
    setTimeout(
      () =>
        warn(`Bạn đã ${does} bưu cục ${stop.LocationName} ${how} hơn dự kiến là ${Math.abs(here)} phút, đề nghị lưu ý`),
      500,
    )
  }
  if (there !== undefined && there > 0) {
    setTimeout(
      () =>
        warn(
          `Bạn sẽ ${does} bưu cục tiếp theo là ${next!.LocationName} trễ hơn dự kiến trên ${there} phút, đề nghị lưu ý`,
        ),
      6500,
    )
  }
}
