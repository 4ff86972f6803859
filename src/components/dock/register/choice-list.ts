import { reactive } from 'vue'
import type { Operation } from '@/app/endpoints'
import type { SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'

/** A list from the server to choose from, with the choice. */
export interface ChoiceList<Row extends object> extends SelectOptions<Row> {
  /** An answer to an earlier question counts no more. Rejects when there is none. */
  load(data?: object): Promise<void>
  /** Settles as soon as the list is there, or has failed. One that did not come is asked for again. */
  complete(): Promise<void>
  /** Why it did not come. */
  failure?: unknown
  choose(row?: Row): void
  /** Nothing to choose from, and nothing chosen. */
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
  /** A tap on a row is the choice; else a button takes it. */
  closes?: boolean
  /** What is chosen when the list has come: its only row, if nothing else is said. */
  first?: (rows: Row[]) => Row | undefined
  /** Told that it has come. */
  came?: (rows: Row[]) => unknown
}

const onlyOne = <Row>(rows: Row[]) => (rows.length === 1 ? rows[0] : undefined)

export function choiceList<Row extends object>(source: ListSource<Row>): ChoiceList<Row> {
  const { title, text, id, operation, closes = true, first = onlyOne, came, ...how } = source
  let asked: object | undefined
  let answer = Promise.resolve()
  const there = () => (list.failure ? list.load(asked) : answer)

  const list: ChoiceList<Row> = reactive({
    ...how,
    title,
    dataTextField: text,
    dataValueField: id,
    data: [],
    lstSelected: [],
    isCloseWhenSelected: closes,
    isRegularInputUI: true,
    // Before it is there it would look empty.
    mayOpen: async () => !!(await attempt(there().then(() => true))),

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
          came?.(list.data)
        })
        .catch(error => {
          if (isLate()) return
          list.failure = error
          throw error
        })
      return answer
    },
    complete: () => there().catch(() => {}),
    choose: (row?: Row) => void (list.lstSelected = row ? [row] : []),
    empty() {
      asked = undefined
      answer = Promise.resolve()
      Object.assign(list, { data: [], lstSelected: [], failure: undefined })
    },
  }) as ChoiceList<Row>
  return list
}
