/** A control as the page draws it. */
export interface ShownControl<Row = unknown> {
  text: string
  icon?: string
  value?: string
  enabled: boolean
  done: boolean
  takesAway?: boolean
  run: (row?: Row) => unknown
}
