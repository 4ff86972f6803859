/**
 * The record of a select field: its offer and its choice. The host keeps it reactive, and may change `data`,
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
  /** The look of a plain input, for hosts with a label of their own. */
  isRegularInputUI?: boolean
  /** Asked before the list opens. A refusal has to tell the user why. */
  mayOpen?: () => boolean | Promise<boolean>
  /** Hears each choice, an empty one included, after `lstSelected` holds it. */
  onSelect?: (selection: Row[]) => void
}

/** One entry out of a list, chosen with a tap. */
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
