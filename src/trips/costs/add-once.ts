import type { ServerReply } from '@/records/reply'
import type { Once } from '@/services/api/once'
import { joined, madeIn } from '../made'

interface Paid<Row> {
  /** Names the kind of payment and its trip. */
  subject: () => string
  /** The rows that the screen lists, and how it loads them again. */
  rows: () => Row[]
  load: () => Promise<unknown>
  /** The fields that tell rows apart. */
  by: (keyof Row)[]
}

/**
 * Keeps costs and fees from being added or removed twice. After a lost answer the trip's list tells whether the post
 * has arrived.
 */
export function paidOnce<Row extends { ID: number }>({ subject, rows, load, by }: Paid<Row>) {
  const listed = () => load().then(rows)
  return {
    /** `edit` sends the driver's later changes to the row that has arrived. */
    adds(item: Partial<Row>, edit: (row: Row) => Promise<ServerReply | undefined>): Once<ServerReply> {
      const before = rows()
      const rowIn = (now: Row[]) => joined([item], { before, now, by })?.[0]
      return {
        subject: subject(),
        sent: item,
        find: madeIn(listed, rowIn, now => ({ Data: rowIn(now) })),
        amend: ({ Data }) => edit(Data as Row),
      }
    },
    removes: ({ ID }: { ID: number }): Once<ServerReply> => ({
      subject: `${subject()}, ${ID} removed`,
      sent: {},
      find: madeIn(listed, now => !now.some(row => row.ID === ID)),
    }),
  }
}
