/*
 * Guards what must be in order around a stop and records the result on the trip. Each rule first
 * looks for a reason to refuse and changes the stop, its cages or its lines after that, so a
 * refusal leaves the trip as it was.
 */
import type { RollCage } from '../../src/records/distribution.ts'
import { atStop, isOpen, refuse, stopKind, type AtStop, type Rules } from './rules.ts'

type Codes = AtStop<{ InputString?: string; ListString1?: string[] }>

/**
 * A missing status counts as 0 and therefore as not released.
 */
const notReleased = (status = 0) => status < 1
let cages = 70_000

/** Checks before a stop is left: seals, roll cages, and the goods that the stock has released. */
export const checks: Rules = {
  /** The truck comes to its next delivery with this seal. */
  scanSealOut: atStop(({ stop, trip: { record }, action: { InputString } }: Codes) => {
    if (!InputString) return refuse('Vui lòng nhập số seal.')
    const next = record.ListLocation.find(
      ({ LocationType, SortOrder }) => LocationType === stopKind.delivery && SortOrder > stop.SortOrder,
    )
    // The next delivery is left out of the search, so scanning the same seal again for it is
    // accepted.
    const isUsed = record.ListLocation.some(other => other !== next && other.SealIn === InputString)
    if (isUsed) return refuse(`Số seal <b>${InputString}</b> đã được dùng trong chuyến này.`)
    // After the last delivery there is no stop to carry the seal: the scan succeeds and nothing is
    // stored.
    if (next) next.SealIn = InputString
  }),
  scanRollCage: atStop(({ stop, action: { ListID = [] } }) => {
    const cage = stop.ListRollCage?.find(({ ID }) => ListID.includes(ID!))
    if (!cage || !isOpen(stop)) return refuse('Roll cage không thuộc điểm giao này.')
    cage.StatusID = 22
  }),
  scanRollCageReturn: atStop(({ stop, action: { ListString1 = [] } }: Codes) => {
    const known = (Code: string) => stop.ListRollCageReturn?.find(cage => cage.Code === Code)
    // The posted codes replace the whole list: a code left out disappears, while a known one keeps
    // its cage and ID.
    stop.ListRollCageReturn = ListString1.map((Code): RollCage => known(Code) ?? { ID: ++cages, Code })
  }),
  deleteRollCageReturn: atStop(({ stop, action: { ListID = [] } }) => {
    const remaining = stop.ListRollCageReturn?.filter(({ ID }) => !ListID.includes(ID!)) ?? []
    // An equal length means that no ID matched.
    if (remaining.length === stop.ListRollCageReturn?.length) return refuse('Roll cage đã được xóa.')
    stop.ListRollCageReturn = remaining
  }),
  confirmCheckSO: atStop(({ stop, lines }) => {
    // Lines with keep-in-vehicle status 3 do not block the check, yet they get status 2 below like
    // the rest.
    if (
      lines.some(
        ({ ConfirmStatusID, StatusKeepInVehicleConfirmID }) =>
          StatusKeepInVehicleConfirmID !== 3 && notReleased(ConfirmStatusID),
      )
    ) {
      return refuse('Kho chưa bàn giao đủ hàng.')
    }
    stop.IsMobileTruckConstraintDriverCheckSO = false
    for (const line of lines) line.ConfirmStatusID = 2
  }),
}
