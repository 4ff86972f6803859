import type { StoredPhoto } from './files'
import type { ServerDate } from './reply'

/** Papers that a forwarder carries from office to office. */

/** How far a task is, `TypeOfTaskStatusID`, and a document of it, `OrderServiceDocumentStatusID`. */
export const serviceStatus = { planned: 1, running: 2, warning: 3, completed: 4, rejected: 5 } as const

export interface ServiceTask {
  ID: number
  Code: string
  TypeOfTaskStatusID: number
  TaskStatusValue?: string | number
  /** Several orders are separated by commas. */
  OrderName?: string | null
  CustomerName?: string
  ListService?: ServiceProgress[] | null
  RequestDate?: ServerDate
}

/** How many of a service's documents are done. */
interface ServiceProgress {
  ServiceName: string
  CountComplete: number
  Count: number
}

export interface ServiceTaskDetail {
  Code: string
  TypeOfTaskStatusID: number
  Note1?: string | null
  Note2?: string | null
  ListOrderServiceDocument?: ServiceDocument[] | null
}

export interface ServiceDocument {
  ID: number
  OrderServiceName: string
  ServiceName?: string
  OrderCode?: string
  CustomerName?: string
  /** The number of the customs declaration. */
  Note1?: string | null
  /** Why the document was given a warning last time. */
  ReasonNote?: string | null
  ListContainerNo?: string[] | null
  OrderServiceDocumentStatusID: number
  OrderServiceDocumentStatusName?: string
}

/** A picture of a document. */
export interface DocumentPhoto extends StoredPhoto {
  CreatedDate?: ServerDate
}
