/** The state of a vehicle that was looked up. */
export interface Stand {
  text: string
  look?: string
  /** Opens a screen with more about the vehicle. */
  open?: () => void
}
