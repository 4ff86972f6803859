import { costStatus, type StationFee, type TroubleItem } from '@/records/costs'
import type { Making } from '@/services/api/write'
import { alreadyTold } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { ifOffered } from '../if-offered'
import { tellNews } from '../if-seen'
import { textOf } from '../made'

/** What the driver pays on the road, and others see and change as well. */
export interface PaidKind<Row> {
  name: string
  /** The fields that he fills in. */
  entries: (keyof Row)[]
  /** What the office has decided. A change by the driver takes it back. */
  decision: (row: Row) => unknown
  /** A row, as a message names it. */
  words: (row: Row) => (string | null | undefined)[]
}

export const extraCosts = {
  name: 'Chi phí',
  entries: ['GroupOfTroubleID', 'Cost', 'Description'],
  decision: ({ TroubleCostStatusID: status }) => (status === costStatus.waiting ? undefined : status),
  words: cost => [cost.GroupOfTroubleName, grouped(cost.Cost), cost.Description, cost.TroubleCostStatusName],
} satisfies PaidKind<TroubleItem>
export const tollFees = {
  name: 'Phí trạm',
  entries: ['LocationID', 'Price', 'Quantity', 'Note'],
  decision: ({ IsApproved }) => IsApproved || undefined,
  words: fee => [fee.LocationName, grouped(fee.Price), `${grouped(fee.Quantity)} vé`, fee.Note],
} satisfies PaidKind<StationFee>

/** What the forms fill in. A new field has to stand in `entries`, or what others have entered in it would be lost. */
export type CostEntries = Pick<TroubleItem, (typeof extraCosts.entries)[number] | 'GroupOfTroubleName'>
export type FeeEntries = Pick<StationFee, (typeof tollFees.entries)[number]>

const entriesOf = <Row>({ entries }: PaidKind<Row>, row: Row) => JSON.stringify(entries.map(name => textOf(row[name])))

/** All that others may change of a row. */
export const stateOf = <Row extends { ID: number }>(kind: PaidKind<Row>, row: Row) =>
  JSON.stringify([row.ID, entriesOf(kind, row), kind.decision(row)])

/**
 * The user's own changes, each from one state of a row to the next. On a slow line he may open a row again before he
 * sees what became of the last one.
 */
const sent = new Set<string>()
const changeOf = <Row extends { ID: number }>(kind: PaidKind<Row>, before: Row, entries: string) =>
  `${kind.name} ${stateOf(kind, before)} ${entries}`

/** The form in which the user changes the first of the rows. */
interface PaidForm<Row> {
  entered: () => Partial<Row>
  show: (row: Row) => unknown
}

/**
 * For posts about payments that others change, too. The function that this one answers makes their body from the rows
 * as they are now. If they are not as the user has seen them, nothing goes out: he is told, his form shows what others
 * have entered, beside what he has changed himself, and he may tap again. What he has sent himself is no news. `fields`
 * answers false if it has told him why the rows can't be changed any more.
 */
export function asSeen<Row extends { ID: number }>(
  kind: PaidKind<Row>,
  rows: Row[],
  load: () => Promise<Row[]>,
  form?: PaidForm<Row>,
) {
  let seen = rows
  /** With these entries an earlier try may have arrived. */
  const isOwn = (row: Row, i: number, wanted?: string) => {
    const state = entriesOf(kind, row)
    const isUndecided = [undefined, kind.decision(seen[i])].includes(kind.decision(row))
    return !i && (state === wanted || (isUndecided && sent.has(changeOf(kind, seen[i], state))))
  }
  return (fields: (now: Row[]) => object | false): Making =>
    ifOffered(async () => {
      const listed = await load()
      const now = seen.flatMap(row => listed.find(({ ID }) => ID === row.ID) ?? [])
      if (now.length < seen.length) return false
      const [before] = seen
      const entered: Partial<Row> = form?.entered() ?? {}
      const wanted = form && entriesOf(kind, { ...before, ...entered })
      const changed = now.filter((row, i) => stateOf(kind, row) !== stateOf(kind, seen[i]) && !isOwn(row, i, wanted))
      seen = now
      if (changed.length) {
        const own = kind.entries.filter(name => name in entered && textOf(entered[name]) !== textOf(before[name]))
        form?.show({ ...now[0], ...Object.fromEntries(own.map(name => [name, entered[name]])) })
        tellNews(kind.name, [changed.map(row => kind.words(row).filter(Boolean).join(' · ')).join('\n')])
      }
      const body = fields(now)
      if (!body) throw alreadyTold
      if (wanted) sent.add(changeOf(kind, now[0], wanted))
      return body
    }, kind.name.toLowerCase())
}
