/** The entries of a card in any trip list. Each list fills in those that it has. */
export interface TripCard {
  /** A mark that is seen before all others: "Cont có thể nhận". */
  alert?: string
  /** Marks before the code: "Chuyến tạm dừng". */
  badges: string[]
  code: string
  plate: string
  lines: string[]
  links: CardButton[]
  routeTitle: string
  /** Whether the trip can start. */
  routeState?: CardLine
  /** Shows the route on a map. */
  routeMap?: CardButton
  stops: CardStop[]
  facts: Fact[]
  tables: CardTable[]
  /** Buttons among the texts. Those of the card's footer are not in this list. */
  buttons: CardButton[]
}

export type Fact = [label: string, value: string | number, more?: Pick<CardButton, 'text' | 'run'>]

export interface CardLine {
  text: string
  /** Drawn in red, so that the driver notices the line. */
  warning?: boolean
  /** For a deadline: how near it is, from 0 to 3. */
  level?: number
}

export interface CardButton {
  text: string
  /** Facts below the text, such as amounts. */
  lines?: CardLine[]
  run: () => unknown
}

export interface CardStop {
  key: number
  kind?: 'stock' | 'delivery' | 'inspection'
  /**
   * Tells what is done at the stop, on trips with more kinds of stops than `kind` has. Replaces the mark for `kind`.
   */
  icon?: string
  /** The vehicle has left the stop. */
  done?: boolean
  name: string
  address?: string
  lines: CardLine[]
}

export interface CardTable {
  head: string[]
  rows: (string | number)[][]
  /** Stands in a cell that has no value. */
  empty?: string
}
