/** A trip's own words for one step at a stop: its button, and the status that follows. */
export interface LocationActionConfig {
  ActionType?: string
  ButtonName?: string
  /** The stop status as a negative number: -223 for 223. */
  DITOLocationStatusID?: number
  StatusName?: string
}
