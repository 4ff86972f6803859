import type { ServerReply } from '@/records/reply'
import { apiService } from './api.service'
import { Failure } from './failure'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { warningToUpdateApp } from '../dialogs/update-notice'
import { refuse, type RefusalLook } from './refuse'

interface Waiting {
  /** Goes on without the screen. */
  anywhere?: boolean
  /** Without the overlay: the work asks the user something, or he does not wait for it. */
  quiet?: boolean
}

/**
 * Waits for work of any kind, under the overlay. Undefined: it failed and the user has been told, or has gone elsewhere
 * meanwhile. A flow ends there in either case. `failed` has words of its own for a failure.
 */
export async function attempt<Result>(
  work: Promise<Result>,
  failed: (error: unknown) => unknown = error => dialogService.alertErr(error, true),
  { anywhere = false, quiet = false }: Waiting = {},
): Promise<Result | undefined> {
  const { hasLeft } = asker()
  try {
    const result = await (quiet ? work : underOverlay(work))
    return hasLeft() && !anywhere ? undefined : result
  } catch (error) {
    if (error !== alreadyTold) await failed(error)
    return undefined
  }
}

/**
 * For a loader, or a part of a longer work: waits under the overlay, and rejects after a failure. The caller handles
 * the case that the user has left.
 */
export const whileLoading = underOverlay

export interface ReadOptions extends Waiting {
  /** The screen can't do without it: the OK of a failure or refusal starts it afresh. */
  loads?: boolean
  /** Replaces the usual message of a failure: by a text, or by a function. */
  failed?: string | ((error: unknown) => unknown)
  refusal?: RefusalLook
}

/** Asks the server for something. Null: it has nothing. Undefined: the flow ends here, see `attempt`. */
export async function read<Reply>(
  url: string,
  data?: object,
  { loads = false, failed, refusal, ...how }: ReadOptions = {},
): Promise<Reply | null | undefined> {
  const answer = apiService.call<(Reply & ServerReply) | undefined>({ url, data })
  const tellFailure =
    typeof failed === 'string'
      ? () => dialogService.tell(failed)
      : (failed ?? (error => dialogService.alertErr(error, !loads)))
  const reply = await attempt(
    (loads ? answer.then(unrefused) : answer).then(reply => reply ?? null),
    tellFailure,
    how,
  )
  if (reply?.ErrorCode === 'AppExpire') {
    warningToUpdateApp()
    return undefined
  }
  if (!reply?.Error) return reply
  await refuse(reply.Error, refusal)
  return undefined
}

/** The reply of a load that tells of every failure in its own way: a refusal rejects, as a failed request does. */
export function unrefused<Reply>(reply: Reply): Reply {
  const { Error, ErrorCode } = (reply ?? {}) as ServerReply
  if (ErrorCode === 'AppExpire') {
    warningToUpdateApp()
    throw alreadyTold
  }
  if (Error) throw new Failure({ ErrorMessage: Error })
  return reply
}
