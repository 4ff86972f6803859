import { unrefused } from '@/services/api/read'

/**
 * Looks for rows in a list that the server sends page by page. Those that are gone are missing in the answer. The server
 * may send fewer rows at once than it is asked for, so only a page that brings nothing new ends the search.
 */
export async function findRows<Row extends { ID: number }>(
  load: (page: number, pageSize: number) => Promise<Row[] | null | undefined>,
  ids: number[],
): Promise<Row[]> {
  const rows = new Map<number, Row>()
  for (let page = 1, size = 1000, before = -1; rows.size > before && !ids.every(id => rows.has(id)); page++) {
    before = rows.size
    const reply = unrefused(await load(page, size))
    // Some servers leave an empty list out of their answer.
    const answer = Array.isArray(reply) ? reply : []
    for (const row of answer) rows.set(row.ID, row)
    // All further pages have one size. If the first one is very short, the server may leave rows out of its pages of 10.
    if (page === 1) size = Math.max(10, answer.length)
  }
  return ids.flatMap(id => rows.get(id) ?? [])
}
