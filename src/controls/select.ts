/**
 * The entries of a select field, and the chosen ones. The screen makes this record reactive, and may change `data`,
 * `lstSelected` and the switches at any time.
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
  /** Shows no title, for a screen that has a label of its own. */
  isRegularInputUI?: boolean
  /** Asked before the list opens. A refusal has to tell the user why. */
  mayOpen?: () => boolean | Promise<boolean>
  /** Loads the entries if the list opens without any. It tells of a failure itself. */
  refill?: () => unknown
  /** Called after each change of `lstSelected` by the user, also when nothing is chosen any more. */
  onSelect?: (selection: Row[]) => void
}

/** The record for a field with one entry, which a single tap chooses. */
export const selectOne = <Row extends object>(
  title: string,
  dataTextField: keyof Row,
  dataValueField: keyof Row,
  data: Row[] = [],
  chosen?: Row,
): SelectOptions<Row> => ({
  title,
  dataTextField,
  dataValueField,
  data,
  lstSelected: chosen ? [chosen] : [],
  isCloseWhenSelected: true,
})
