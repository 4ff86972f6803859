import type { CoLoadLine } from './costs'
import type { ReturnLine } from './return-line'

/** What a write to the tenant server answers. A non-empty `Error` refuses it, whatever the status says. */
export interface ServerReply {
  Error?: string
  ErrorMessage?: string
  /** Why a container trip takes no more containers. */
  OfferNoteError?: string | null
  /** "AppExpire" forces the update notice; other codes steer a flow. */
  ErrorCode?: string
  /** What the user is told of an accepted change. */
  Success?: string | null
  Data?: unknown
  OutputString1?: string
  OutputInt1?: number
  /** The numbers of the records that have been made. */
  ListID?: number[] | null
  /** Goods lines that a code has confirmed. */
  ListUpdated?: number[] | null
  /** After a pause: the trip had been followed in the background. */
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

/** Why a request has failed, as the server tells it, or else the app itself. */
export interface ErrorReply {
  ErrorMessage?: string
  ErrorString?: string
  /** The connection was lost: loading again may help. */
  Reload?: boolean
}

/** A date as the server sends it: ISO 8601 text. */
export type ServerDate = string | null
