import type { ServerReply } from '@/records/reply'
import { settleDoubt, type Once } from '@/services/api/once'
import { joined, madeIn } from '../made'

interface Paid<Row> {
  /** What is paid, and on which trip. */
  of: () => string
  /** As the screen lists them, and how it reads them again. */
  rows: () => Row[]
  load: () => Promise<unknown>
  /** What tells them apart. */
  by: (keyof Row)[]
}

/** Money is asked for once: a cost or fee joins the list of its trip, and leaves it, whatever the line does. */
export function paidOnce<Row extends { ID: number }>({ of, rows, load, by }: Paid<Row>) {
  const listed = () => load().then(rows)
  return {
    /** `edit` takes what the driver has filled in since to the row that is there. */
    adds(item: Partial<Row>, edit: (row: Row) => Promise<ServerReply | undefined>): Once<ServerReply> {
      const before = rows()
      const rowIn = (now: Row[]) => joined([item], { before, now, by })?.[0]
      return {
        subject: of(),
        sent: item,
        find: madeIn(listed, rowIn, now => ({ Data: rowIn(now) })),
        amend: ({ Data }) => edit(Data as Row),
      }
    },
    removes: ({ ID }: { ID: number }): Once<ServerReply> => ({
      subject: `${of()}, ${ID} removed`,
      sent: {},
      find: madeIn(listed, now => !now.some(row => row.ID === ID)),
    }),
    /** Whoever gives up after a lost answer is told if it has arrived, and sees it in the list. */
    givenUp: () => settleDoubt(of()),
  }
}
