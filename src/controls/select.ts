/**
 * What a select field offers and holds: a reactive record of its host, which writes `data`, `lstSelected` and the
 * switches as it likes.
 */
export interface SelectOptions<Row extends object> {
  title?: string
  /** The hint of the search field. */
  placeholder?: string
  dataTextField: keyof Row
  subDataTextField?: keyof Row
  /** Tells entries apart; 5 and "5" are the same. */
  dataValueField: keyof Row
  data: Row[]
  lstSelected: Row[]
  isMultiSelect?: boolean
  /** A tap on an entry chooses it and closes the list. */
  isCloseWhenSelected?: boolean
  isDisabled?: boolean
  isRequire?: boolean
  /** The look of a plain input, for hosts with a label of their own. */
  isRegularInputUI?: boolean
  /** Asked before the list opens; whoever refuses says why. */
  mayOpen?: () => boolean
  /** Hears each choice, an empty one included, after `lstSelected` holds it. */
  onSelect?: (selection: Row[]) => void
}
