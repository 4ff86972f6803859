/** A row of a trip's own words for the steps at a stop. */
export interface LocationActionConfig {
  ActionType?: string
  ButtonName?: string
  /** Held as a negative number: -223 for the stops' 223. */
  DITOLocationStatusID?: number
  StatusName?: string
}
