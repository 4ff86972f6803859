import type { ServerReply } from '@/records/reply'
import type { Step } from '@/services/api/once'
import { fromNow } from '../if-offered'
import { addedTo } from '../made'
import type { PaidKind } from './as-seen'

interface Paid<Row> {
  /** Names the kind of payment and its trip. */
  subject: () => string
  /** Loads the rows again. */
  load: () => Promise<Row[]>
}

/**
 * Keeps costs and fees from being added or removed twice. After a lost answer the trip's list tells whether the post
 * has arrived.
 */
export function paidOnce<Row extends { ID: number }>({ entries: by }: PaidKind<Row>, { subject, load }: Paid<Row>) {
  return {
    /**
     * The body of the post and its `once`. `fields`: see `fromNow`. `edit` sends the driver's later changes to the row that
     * has arrived.
     */
    adds(
      item: Partial<Row>,
      fields: object | (() => object | false),
      edit: (row: Row) => Promise<ServerReply | undefined>,
    ) {
      const reply = ([Data]: Row[]) => ({ Data })
      const { fields: body, once } = fromNow({
        load,
        sent: item,
        fields,
        find: before => addedTo<Row, Partial<Row>>({ load, before, sent: [item], by, reply }),
      })
      return { body, once: { subject: subject(), ...once, amend: ({ Data }: ServerReply) => edit(Data as Row) } }
    },
    removes: ({ ID }: { ID: number }): Step => ({ subject: `${subject()}, ${ID} removed` }),
  }
}
