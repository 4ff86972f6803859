import type { ServerReply } from '@/records/reply'
import type { Once } from '@/services/api/once'
import { addedTo } from '../made'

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
      const reply = ([Data]: Row[]) => ({ Data })
      return {
        subject: subject(),
        sent: item,
        find: addedTo<Row, Partial<Row>>({ load: listed, before: rows(), sent: [item], by, reply }),
        amend: ({ Data }) => edit(Data as Row),
      }
    },
    removes: ({ ID }: { ID: number }): Once<ServerReply> => ({ subject: `${subject()}, ${ID} removed` }),
  }
}
