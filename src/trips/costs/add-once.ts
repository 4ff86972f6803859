import type { ErrorReply } from '@/records/reply'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'

/**
 * Money is asked for once: an addition whose answer was lost may have reached the server. When the driver sends it again,
 * what he has filled in then changes the row that is there. `fields` tell it from others.
 */
export function addOnce<Row extends { ID: number }>(rows: () => Row[], load: () => Promise<unknown>, fields: (keyof Row)[]) {
  const before = new Set(rows().map(({ ID }) => ID))
  let unanswered: Partial<Row> | undefined

  const textOf = (value: unknown) => String(value ?? '').trim()
  const isSent = (row: Row) => !before.has(row.ID) && fields.every(field => textOf(row[field]) === textOf(unanswered![field]))

  /** `post` is given the row, where there is one, and what to do when the request fails. */
  return async <Reply>(item: Partial<Row>, post: (row: Row | undefined, failed: (error: unknown) => unknown) => Promise<Reply | undefined>) => {
    if (unanswered && !(await attempt(load().then(() => true)))) return undefined
    return post(unanswered && rows().find(isSent), error => {
      if ((error as ErrorReply | undefined)?.Reload) unanswered = item
      return dialogService.alertErr(error, true)
    })
  }
}
