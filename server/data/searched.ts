import { fold } from '../../src/services/fold.ts'

/** A page of a list, and what its rows are searched by: "DriverName~contains~Tâm". */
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
