import type { ErrorReply } from '@/records/reply'

/**
 * What a failed request rejects with, and a file that can't be read: an error with the fields of the server's answer, or
 * of what the app says in its place. Of an answer that is a bare text, the text is the `message`.
 */
export class Failure extends Error implements ErrorReply {
  declare ErrorMessage?: string
  declare ErrorString?: string
  declare Reload?: boolean

  constructor(answer: string | ErrorReply = {}) {
    super(typeof answer === 'string' ? answer : '')
    if (typeof answer === 'object') Object.assign(this, answer)
  }
}
