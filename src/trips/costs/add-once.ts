import { attempt } from '@/services/api/read'
import { underOverlay } from '@/services/dialogs/loading.service'

/**
 * Money is asked for once. An addition whose answer was lost, or came when its form had been closed, may have reached the
 * server: when the driver sends it again, what he has filled in then changes the row that is there. `fields` tell it from others.
 */
export function addOnce<Row extends { ID: number }>(
  rows: () => Row[],
  load: () => Promise<unknown>,
  fields: (keyof Row)[],
) {
  let last: Promise<unknown> = Promise.resolve()
  let isAnswered = true

  const textOf = (value: unknown) => String(value ?? '').trim()

  /** For each form that is opened: the rows that stand behind it are other ones. */
  return () => {
    const before = new Set(rows().map(({ ID }) => ID))
    const sent: Partial<Row>[] = []
    const isSent = (row: Row) =>
      !before.has(row.ID) && sent.some(item => fields.every(field => textOf(row[field]) === textOf(item[field])))

    /** `post` is given the row, where there is one. */
    return async <Reply>(item: Partial<Row>, post: (row?: Row) => Promise<Reply | undefined>) => {
      await underOverlay(last)
      if (!isAnswered && !(await attempt(load().then(() => true)))) return undefined
      sent.push(item)
      const row = isAnswered ? undefined : rows().find(isSent)
      isAnswered = false
      const answer = (last = post(row))
      const reply = (await answer) as Reply | undefined
      isAnswered = !!reply
      return reply
    }
  }
}
