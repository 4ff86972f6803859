import type { ServerDate } from './reply'

/** A place where the vehicle stood outside its planned stops, as the server has noticed it. */
export interface DITOLocationTemp {
  ID: number
  DateCome?: ServerDate
  /** Empty while the vehicle is still there. */
  DateLeave?: ServerDate
  /** Minutes. */
  MinusStop?: number
  LocationAddress?: string | null
  ReasonID?: number | null
  ReasonName?: string | null
  Note?: string | null
}
