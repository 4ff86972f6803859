import type { ErrorReply } from '@/records/reply'

/** The server's reason as a text: it may also send a record. Empty: it gave none. */
export function reasonOf(reply?: ErrorReply | null): string {
  const reason: unknown = reply?.ErrorMessage || reply?.ErrorString || ''
  return typeof reason === 'string' ? reason : JSON.stringify(reason)
}

/**
 * The error of a failed request, or of a file that can't be read. It has the fields of the server's answer, or the
 * app's own text in their place.
 */
export class Failure extends Error implements ErrorReply {
  declare ErrorMessage?: string
  declare ErrorString?: string
  declare Reload?: boolean

  constructor(answer: string | ErrorReply = {}) {
    super(typeof answer === 'string' ? answer : reasonOf(answer))
    if (typeof answer === 'object') Object.assign(this, answer)
  }

  /** The server's answer, if it was a plain text and no record; else "". */
  get bareText(): string {
    return this.ErrorMessage || this.ErrorString ? '' : this.message
  }

  /** Makes the log show the answer as it came. */
  toJSON(): unknown {
    return this.bareText || { ...this }
  }
}
