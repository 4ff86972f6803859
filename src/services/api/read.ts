import type { ServerReply } from '@/records/reply'
import { apiService } from './api.service'
import { Failure } from './failure'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { asker } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { warningToUpdateApp } from '../dialogs/update-notice'
import { refuse, type RefusalLook } from './refuse'

interface Waiting {
  /** The flow goes on even if the user has left the screen. */
  anywhere?: boolean
  /** No overlay: the work asks the user something, or he does not wait for it. */
  quiet?: boolean
  /** The work only reads: if it fails after the user has left the screen, he is not told. */
  reads?: boolean
}

/**
 * Waits for work of any kind, under the overlay. Undefined: the work failed and the user has been told, or he has
 * opened another screen meanwhile. In either case the caller's flow ends. `failed` replaces the usual message of a
 * failure.
 */
export async function attempt<Result>(
  work: Promise<Result>,
  // Nobody waits until he has read it: he may go on with the message open.
  failed: (error: unknown) => unknown = error => void dialogService.alertErr(error, true),
  { anywhere = false, quiet = false, reads = false }: Waiting = {},
): Promise<Result | undefined> {
  const { hasLeft } = asker()
  try {
    const result = await (quiet ? work : underOverlay(work))
    return hasLeft() && !anywhere ? undefined : result
  } catch (error) {
    if (error !== alreadyTold && !(reads && !anywhere && hasLeft())) await failed(error)
    return undefined
  }
}

/**
 * For a loader, or a part of a longer work: waits under the overlay, and rejects after a failure. The caller handles
 * the case that the user has left.
 */
export const whileLoading = underOverlay

export interface ReadOptions extends Omit<Waiting, 'reads'> {
  /** The screen is useless without the answer: the OK of a failure or refusal restarts it. */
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
    { ...how, reads: true },
  )
  if (reply?.ErrorCode === 'AppExpire') {
    warningToUpdateApp()
    return undefined
  }
  if (!reply?.Error) return reply
  await refuse(reply.Error, refusal)
  return undefined
}

/** Answers the reply, or throws if it is a refusal: so the caller handles refusals and failed requests in one place. */
export function unrefused<Reply>(reply: Reply): Reply {
  const { Error, ErrorCode } = (reply ?? {}) as ServerReply
  if (ErrorCode === 'AppExpire') {
    warningToUpdateApp()
    throw alreadyTold
  }
  if (Error) throw new Failure({ ErrorMessage: Error })
  return reply
}
