import { reactive, watch } from 'vue'
import type { ListFilters } from '@/flows/lists/filters'
import { useDateWindow, type DateWindow } from '@/flows/lists/use-date-window'
import { usePages, type Pages, type PagesOptions } from '@/flows/lists/use-pages'
import type { ListStatus, TripListRow, TripListStop } from '@/records/trip-list'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { top, useVisit } from '@/services/navigation'
import { renewScreen, useRenewal } from '@/services/unsent'
import { rateTrip } from '@/trips/cards/rate-trip'
import { changedIn } from '@/trips/made'
import { managedTrips, type ManagedKind } from '../managed-trips'

export interface SearchKind {
  ID: number
  Name: string
  placeholder: string
}

/** What the card of a row shows. */
interface ManagedCard {
  card: {
    status?: Pick<ListStatus, 'Name' | 'Color'>
    code: string
    plate: string
    date: string
    lines: (string | null | undefined)[]
    stops?: TripListStop[]
    canExpand?: boolean
    expanded?: boolean
  }
  /** The status of the extra costs. `opens`: there are costs to decide about. */
  costs: Pick<ListStatus, 'Name' | 'Color'> & { opens: boolean }
  expand?: () => void
}

export interface ManagedTripList<Row> {
  kind: ManagedKind
  /** The status of a trip that can be rated. */
  delivered: number
  list: Pages<Row>
  period: DateWindow
  filters: ListFilters
  search: { kind: number; text: string }
  kinds: SearchKind[]
  keepsText?: boolean
  find(): unknown
  rate(row: Row): unknown
  cardOf(row: Row): ManagedCard
}

/** The conditions for the rows of a page. */
interface Asked<Choice> {
  from: Date
  to: Date
  search: { kind: number; text: string }
  choice: Choice
}

interface ManagedListOptions<Row, Choice> extends Pick<PagesOptions<Row, Choice>, 'prepare' | 'reloads'> {
  kind: ManagedKind
  /** The search with which the list starts. */
  search?: { kind: number; text: string }
  /** The choices in the filters. */
  choice: () => Choice
  load(page: number, size: number, asked: Asked<Choice>): Promise<Row[]>
  rateAction?: string
}

/**
 * Renews the rows in the background when the user comes back to the list, because drivers and managers may have changed
 * the trips meanwhile. The list starts again from its first page only if he has changed filters on another screen that
 * shares them.
 */
function useReloadOnReturn({ restart }: Pages<object>, choice: () => unknown) {
  const visit = useVisit()
  const chosen = () => JSON.stringify(choice())
  let left: string | undefined
  watch(top, (here, before) => {
    if (before === visit) left = chosen()
    else if (here !== visit || left === undefined) return
    else if (left !== chosen()) void restart()
    else void renewScreen()
  })
}

/** What both kinds of lists have in common: period, search, pages, and the rating of trips. */
export function useManagedList<Row extends TripListRow, Choice>(options: ManagedListOptions<Row, Choice>) {
  const { kind, choice, load, prepare, reloads, rateAction = 'rateMasterTrip' } = options
  const { action, id, record } = managedTrips[kind]
  const search = reactive({ kind: 0, text: '', ...options.search })
  const asked = () => ({
    from: period.from,
    to: period.to,
    search: { kind: search.kind, text: search.text.trim() },
    choice: choice(),
  })

  const list: Pages<Row> = usePages({ filter: asked, load, prepare, reloads, key: ({ ID }) => ID })
  const period = useDateWindow({ start: [-1, 1], changed: list.restart })
  useRenewal(list.renew)
  useReloadOnReturn(list, choice)

  /** Rates a trip, once. After a lost answer the list tells whether the rating has arrived. */
  const rate = (row: Row) =>
    rateTrip(row, rated => {
      const { ID, Code, NumStar, RateNote } = rated
      const findTrip = async () =>
        (await load(1, 50, { ...asked(), search: { kind: 0, text: Code } })).find(other => other.ID === ID) ?? null
      return write(
        apiService.url.DOD[action],
        { action: { ActionType: rateAction, [id]: ID, [record]: rated } },
        {
          accepted: (_, isAsSent) =>
            isAsSent ? list.change(row, { NumStar, RateNote } as Partial<Row>) : void list.restart(),
          once: {
            subject: `rating of ${record} ${ID}`,
            sent: { NumStar, RateNote },
            find: changedIn({
              load: findTrip,
              part: now => [now.NumStar || 0, now.RateNote || ''],
              before: [0, row.RateNote || ''],
              isMade: ([stars, note]) => stars === NumStar && note === RateNote,
            }),
          },
        },
      )
    })

  return { kind, list, period, search, rate }
}
