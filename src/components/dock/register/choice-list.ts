import { reactive } from 'vue'
import type { Operation } from '@/app/endpoints'
import type { SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'

/** A select field whose rows come from the server. */
export interface ChoiceList<Row extends object> extends SelectOptions<Row> {
  /** Loads the rows. The answer to an earlier load is then ignored. Rejects if it fails. */
  load(data?: object): Promise<void>
  /** Resolves once the rows are there or have failed to load. After a failure they are loaded again. */
  complete(): Promise<void>
  /** Why the last load failed. */
  failure?: unknown
  choose(row?: Row): void
  /** Takes away the rows and the choice. */
  empty(): void
}

interface ListSource<Row extends object> extends Pick<
  SelectOptions<Row>,
  'placeholder' | 'isMultiSelect' | 'onSelect'
> {
  title: string
  text: keyof Row
  id: keyof Row
  operation: Operation
  /** A tap on a row chooses it and closes the list. Otherwise a button confirms the choice. */
  closes?: boolean
  /** The row that is chosen once the list is loaded. By default that is its only row, if there is just one. */
  first?: (rows: Row[]) => Row | undefined
  /** Runs once the rows are loaded. */
  onLoad?: (rows: Row[]) => unknown
}

export const onlyOne = <Row>(rows: Row[]) => (rows.length === 1 ? rows[0] : undefined)

export function choiceList<Row extends object>(source: ListSource<Row>): ChoiceList<Row> {
  const { title, text, id, operation, closes = true, first = onlyOne, onLoad, ...how } = source
  let asked: object | undefined
  let answer = Promise.resolve()
  const whenLoaded = () => (list.failure ? list.load(asked) : answer)

  const list: ChoiceList<Row> = reactive({
    ...how,
    title,
    dataTextField: text,
    dataValueField: id,
    data: [],
    lstSelected: [],
    isCloseWhenSelected: closes,
    isRegularInputUI: true,
    // The field opens only once the rows are loaded: before, the list would look empty.
    mayOpen: async () =>
      !!(await attempt(
        whenLoaded().then(() => true),
        undefined,
        { reads: true },
      )),

    load(data: object = {}) {
      asked = data
      list.failure = undefined
      const isLate = () => asked !== data
      answer = apiService
        .call<Row[] | { Data?: Row[] | null } | null | undefined>({ url: apiService.url.DOD[operation], data })
        .then(reply => {
          if (isLate()) return
          const rows = unrefused(reply)
          list.data = (Array.isArray(rows) ? rows : rows?.Data) ?? []
          list.choose(first(list.data))
          onLoad?.(list.data)
        })
        .catch(error => {
          if (isLate()) return
          list.failure = error
          throw error
        })
      return answer
    },
    complete: () => whenLoaded().catch(() => {}),
    choose: (row?: Row) => void (list.lstSelected = row ? [row] : []),
    empty() {
      asked = undefined
      answer = Promise.resolve()
      Object.assign(list, { data: [], lstSelected: [], failure: undefined })
    },
  }) as ChoiceList<Row>
  return list
}
