import { dialogService } from '@/services/dialogs/dialog.service'
import { managedTrips } from '../../managed-trips'
import { callEntry, noteEntry } from '../driver'
import { may, type SheetEntry } from '../sheet'
import type { TripPage } from '../use-managed-trip'

interface Steps<Page> {
  /** The entry that only this kind of trip has. */
  first: SheetEntry
  startText?: string
  /** The truck has left every stop. Completing the trip before that cancels the others. */
  isDriven: boolean
  start: (page: Page) => unknown
  complete: (page: Page) => unknown
  reopen: (page: Page) => unknown
}

/** What can be done with a whole trip. */
export function tripSheet<Page extends TripPage>(
  page: Page,
  { first, startText = 'Bắt đầu chuyến', isDriven, start, complete, reopen }: Steps<Page>,
): SheetEntry[] {
  const { planned } = managedTrips[page.kind]
  const isRunning = page.status === planned + 1 && !isCancelled(page)
  /** A step that `refusal` may forbid: now, or just before it goes out. */
  const unless = (refusal: (page: TripPage) => string | undefined, step: (page: Page) => unknown) => () => {
    const text = refusal(page)
    return text ? dialogService.deny(text) : step(page.only(now => !refusal(now)) as Page)
  }
  return [
    first,
    { text: 'Hủy hoàn thành', takesAway: true, disabled: !may('ActUnApproved'), run: () => reopen(page) },
    {
      text: startText,
      disabled: !may('ActStartSpecial'),
      leadsOn: page.status === planned && !isCancelled(page),
      run: unless(whyNotStarted, start),
    },
    {
      text: 'Hoàn thành',
      disabled: !may('ActApproved'),
      leadsOn: isRunning && isDriven,
      run: unless(whyNotCompleted, complete),
    },
    noteEntry(page),
    { ...callEntry(page), leadsOn: isRunning && !isDriven },
  ]
}

const isCancelled = ({ trip }: TripPage) => trip.StatusCanceledID === 1

function whyNotStarted(page: TripPage): string | undefined {
  if (isCancelled(page)) return 'Không thể bắt đầu chuyến đã hủy'
  return page.status > managedTrips[page.kind].planned ? 'Chỉ có thể bắt đầu chuyến ở trạng thái kế hoạch' : undefined
}

const whyNotCompleted = ({ kind, status }: TripPage) =>
  status > managedTrips[kind].planned + 1 ? 'Không thể hoàn thành chuyến này' : undefined
