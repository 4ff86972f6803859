import type { ServerReply } from '@/records/reply'
import { apiService } from './api.service'
import { dialogService } from '../dialogs/dialog.service'
import { markup, openLayer } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import { loading } from '../dialogs/toast'
import { screenSent } from '../unsent'
import { warningToUpdateApp } from '../dialogs/update-notice'

export interface WriteOptions {
  /** The toast of a success. */
  done?: string
  /**
   * How the server's refusal looks: titled with "Đóng", untitled with "OK", an alert, or two buttons that only close.
   * "caller" hands the reply back, for a check whose refusal is a question.
   */
  refusal?: 'close' | 'ok' | 'alert' | 'question' | 'caller'
  /** "caller" rejects with a failed request, for words of the caller's own. */
  failure?: 'caller'
  /** Codes that steer the caller's flow: their replies are handed back, refusal or not. */
  codes?: string[]
  /** Without the overlay. */
  quiet?: boolean
  isAccessTemp?: boolean
}

/**
 * The one road for writes. Undefined: refused or failed, the user has been told, and nothing that was typed is
 * lost. An empty answer is {}.
 */
export async function write<Reply extends ServerReply>(url: string, data: object, how: WriteOptions = {}): Promise<Reply | undefined> {
  let reply: Reply
  try {
    const answer = apiService.call<Reply>({ url, data, isAccessTemp: how.isAccessTemp })
    reply = (await (how.quiet ? answer : underOverlay(answer))) || ({} as Reply)
  } catch (error) {
    if (how.failure === 'caller') throw error
    void dialogService.alertErr(error, true)
    return undefined
  }
  if (accepted(reply, how)) {
    if (!how.quiet) screenSent()
    if (how.done) loading.show({ template: how.done })
    return reply
  }
  return undefined
}

function accepted(reply: ServerReply, { codes = [], refusal = 'alert' }: WriteOptions): boolean {
  if (reply.ErrorCode && codes.includes(reply.ErrorCode)) return true
  if (reply.ErrorCode === 'AppExpire') {
    warningToUpdateApp()
    return false
  }
  if (refusal === 'caller') return true
  if (reply.Error) void refuse(reply.Error, refusal)
  return !reply.Error
}

/** Shows why the server refused; it writes markup. Settles when the user has read it. */
export function refuse(error: string, look: Exclude<WriteOptions['refusal'], 'caller' | undefined> = 'alert') {
  const message = markup(error)
  const looks: Record<typeof look, () => Promise<unknown>> = {
    alert: () => dialogService.tell(message),
    ok: () => dialogService.alert({ message }),
    close: () => openLayer('popup', { title: 'Thông báo', body: message, buttons: [{ text: 'Đóng', main: true }] }).closed,
    question: () => dialogService.confirm({ title: 'Thông báo', message }),
  }
  return looks[look]()
}
