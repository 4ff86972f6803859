/** How it is with a vehicle that was looked up. */
export interface Stand {
  text: string
  look?: string
  /** Shows more of it. */
  open?: () => void
}
