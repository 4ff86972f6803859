/** Status of a document, and of each place in it. */
export const signingStatus = { signed: 99 } as const

/** Who signs, as he gives it at the door. */
export interface Receiver {
  LocationToReceiveBy?: string | null
  LocationToCellphone?: string | null
  LocationToCardNumber?: string | null
}

/** A place in a document that somebody signs. */
export interface SigningPosition extends Receiver {
  ID: number
  /** Who signs at this place. */
  GroupName?: string | null
  /** See `signingStatus`. */
  StatusID?: number
  AllowSign?: boolean
  /** With whom it is signed: 0 the warehouse, 1 the driver, 2 the customer. */
  EventOfSignatureID?: number
  /** 1: the signature is drawn on the phone. */
  AttachSignatureToEpodTypeID?: number | string | null
  AllowEnterCustomerInfo?: boolean | null
  /** Places that are signed together with this one. */
  RelatedSigningPositions?: SigningPosition[] | null
}

/** An electronic proof of delivery, which the people at a stop sign. */
export interface EPOD {
  ID: number
  /** What kind of document it is. */
  TypeOfEPODName?: string
  ProductName?: string
  LocationToCode?: string
  /** From `signingStatus.signed` on all have signed. */
  StatusID?: number
  StatusName?: string
  AllowSign?: boolean
  ReasonNotAllowSign?: string | null
  /** 1: signatures are drawn on the phone. */
  AttachSignatureToEpodTypeID?: number | null
  AllowEnterCustomerInfo?: boolean | null
  Details?: SigningPosition[] | null
  /** The signed file's address. */
  FileSignature?: string | null
  /** The layout that the report service draws the unsigned document with. */
  LinkPreviewFile?: string | null
  FilePath?: string | null
}
