import { fold } from '../../src/services/fold.ts'

/** A request for a page of a list, with the filter for its rows: "DriverName~contains~Tâm". */
export interface Searched {
  page: number
  pageSize: number
  filter: string
}

export function isFound<Row extends object>(row: Row, { filter }: Searched) {
  const [field, , text] = filter.split('~')
  return fold(String(row[field as keyof Row] ?? '')).includes(fold(text.trim()))
}

export const pageOf = <Row>(rows: Row[], { page, pageSize }: Pick<Searched, 'page' | 'pageSize'>) =>
  rows.slice((page - 1) * pageSize, page * pageSize)

/** Whether a list shows the row with this id. Without a filter it shows all. */
export const isChosen = (ids: number[] | null | undefined, id: number | null | undefined) =>
  !ids?.length || ids.includes(id!)

/** Whether a text contains this part. Small and capital letters count as the same. */
export const holds = (text: string | null | undefined, part = '') =>
  (text ?? '').toLowerCase().includes(part.trim().toLowerCase())
