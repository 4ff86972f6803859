import type { CoLoadLine } from './costs'
import type { ReturnLine } from './return-line'

/** What a write to the tenant server answers. A non-empty `Error` refuses it, whatever the status says. */
export interface ServerReply {
  Error?: string
  ErrorMessage?: string
  /** Why a container trip takes no more. */
  OfferNoteError?: string | null
  /** "AppExpire" forces the update notice; other codes steer a flow. */
  ErrorCode?: string
  /** What the user is told of an accepted change. */
  Success?: string | null
  Data?: unknown
  OutputString1?: string
  OutputInt1?: number
  /** What has been made. */
  ListID?: number[] | null
  /** Goods lines that a code has confirmed. */
  ListUpdated?: number[] | null
  /** The trip that stands still was followed in the background. */
  IsMobileBackgroundGPS?: boolean
  /** The trailer is taken: another one is to be chosen. */
  IsChangeMooc?: boolean
  /** Lines made for the driver to fill in. */
  ListReturn?: ReturnLine[] | null
  /** Goods that may change vehicles. */
  ListNew?: CoLoadLine[] | null
  /** The stop of the trip that the driver goes on with. */
  NewLocationID?: number | null
}

/** What the answer to a failed request tells, or the app in its place. */
export interface ErrorReply {
  ErrorMessage?: string
  ErrorString?: string
  /** The connection was lost: loading again may help. */
  Reload?: boolean
}

/** A date as the server sends it: ISO 8601 text. */
export type ServerDate = string | null
