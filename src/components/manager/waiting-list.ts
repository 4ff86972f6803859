import { reactive } from 'vue'
import { VERSION_STRING } from '@/app/build'
import type { Operation } from '@/app/endpoints'
import { chosenOf, useFilters, type Filter, type ListFilters } from '@/flows/lists/filters'
import { useDateWindow, type DateWindow } from '@/flows/lists/use-date-window'
import { usePages, type Pages } from '@/flows/lists/use-pages'
import { apiService } from '@/services/api/api.service'
import { useVisit } from '@/services/navigation'
import { useRenewal } from '@/services/unsent'

/** A field that can be searched. `field` is its name on the server. */
interface SearchKind {
  ID: number
  Name: string
  placeholder: string
  field: string
}

export interface WaitingList<Row> {
  list: Pages<Row>
  period: DateWindow
  filters: ListFilters
  search: { kind: number; text: string }
  kinds: SearchKind[]
}

interface WaitingListOptions<Row, Rows extends object[]> {
  operation: Operation
  kinds: SearchKind[]
  /** The filters, with the request's field for the choice of each. */
  filterFields: { [Place in keyof Rows]: [name: string, filter: Omit<Filter<Rows[Place]>, 'apply'>] }
  key: (row: Row) => unknown
}

/** The server reads a condition as "field~contains~text", so a typed "~" would start another condition. */
const withoutTildes = (text: string) => text.replaceAll('~', '')

/** A list of what drivers wait for from the office, in a period, with a search and filters. */
export function useWaitingList<Row extends object, Rows extends object[]>({
  operation,
  kinds,
  filterFields,
  key,
}: WaitingListOptions<Row, Rows>): WaitingList<Row> {
  /** Kept, so that the user finds the list as he left it when he comes back from a row. */
  const search = (useVisit().kept.search ??= reactive({ kind: 0, text: '' })) as WaitingList<Row>['search']
  const conditions = filterFields as [string, Omit<Filter<object>, 'apply'>][]

  const list: Pages<Row> = usePages<Row, { filter: object; condition: string }>({
    filter: () => ({
      filter: {
        DateFrom: period.from,
        DateTo: period.to,
        ...Object.fromEntries(conditions.map(([name, { choice }]) => [name, chosenOf(choice)])),
        VersionString: VERSION_STRING,
      },
      condition: `${kinds[search.kind].field}~contains~${withoutTildes(search.text)}`,
    }),
    load: (page, pageSize, { filter, condition }) =>
      apiService.call({
        url: apiService.url.DOD[operation],
        data: { filter, request: { page, pageSize, filter: condition } },
      }),
    key,
  })
  const period = useDateWindow({ start: [-1, 1], changed: list.restart })
  useRenewal(list.renew)
  const filters = useFilters(...conditions.map(([, filter]) => ({ ...filter, apply: list.restart })))
  return { list, period, filters, search, kinds }
}
