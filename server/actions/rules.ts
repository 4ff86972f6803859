/**
 * What the actions on a delivery trip are made of. Every file beside this one exports those of its subject, under its own name.
 * `seals.ts`:
 *
 *     export const seals: Rules = {
 *       sealCome: atStop(({ stop, action }: AtStop<{ SealIn?: string }>) => {
 *         if (!action.SealIn) return refuse('Vui lòng nhập số seal.')
 *         stop.SealIn = action.SealIn
 *       }),
 *     }
 *
 * A rule changes the records that the next `Distribution_Item` answers, or refuses and changes nothing.
 * What it answers is the reply to the app; a rule that answers nothing has an empty reply sent.
 */
import { stopKind, stopStatus, tripStatus, type DITOLocation } from '../../src/records/distribution.ts'
import { lineStatus, type DITOGroupProduct } from '../../src/records/goods-lines.ts'
import type { ServerReply } from '../../src/records/reply.ts'
import type { Trip } from '../data/distribution.ts'
import { whyWaits } from '../data/on-the-road.ts'
import { complete, isOpen } from '../data/trip-course.ts'
import { linesAt } from '../data/trip-load.ts'
import type { Request } from '../tenant.ts'

export { complete, isOpen, linesAt, lineStatus, stopKind, stopStatus, tripStatus }

/** What every action may carry. A rule names the further fields that it reads. */
export interface TripAction {
  ActionType: string
  DITOMasterID: number
  OPSLocationID?: number
  /** Goods lines, one or several. */
  DITOGroupProductID?: number
  ListID?: number[]
}

export type Asked<Fields = unknown> = Omit<Request, 'body'> & {
  action: TripAction & Fields
  trip: Trip
  /** All trips of the driver. */
  trips: Trip[]
}
/** An action at a stop. `lines` are the goods that are loaded or delivered there. */
export type AtStop<Fields = unknown> = Asked<Fields> & { stop: DITOLocation; lines: DITOGroupProduct[] }
/** An action on the goods lines that it names. */
export type OnLines<Fields = unknown> = Asked<Fields> & { lines: DITOGroupProduct[] }

export type Outcome = ServerReply | void
/** The type of a method, which TypeScript checks less strictly: only so may a rule read fields that not every action has. */
type RuleFor<Given> = { rule(asked: Given): Outcome }['rule']
export type Rule = RuleFor<Asked>
export type Rules = Record<string, Rule>

export const refuse = (Error: string, ErrorCode?: string): ServerReply => ({ Error, ErrorCode })
export const now = () => new Date().toISOString()

/** Sends a trip on the road, unless its driver or its truck is there with another one. */
export function run({ tenant, trip, trips }: Pick<Asked, 'tenant' | 'trip' | 'trips'>): Outcome {
  const fault = whyWaits(tenant, trip, trips)
  if (fault) return refuse(fault)
  trip.state = 'running'
  trip.record.StatusOfDITOMasterID = tripStatus.running
}

export const atStop =
  (rule: RuleFor<AtStop>): Rule =>
  asked => {
    const stop = asked.trip.record.ListLocation.find(({ ID }) => ID === asked.action.OPSLocationID)
    return stop ? rule({ ...asked, stop, lines: linesAt(asked.trip, stop) }) : refuse('Điểm không thuộc chuyến này.')
  }

export const onLines =
  (rule: RuleFor<OnLines>): Rule =>
  asked => {
    const { DITOGroupProductID, ListID = [] } = asked.action
    const lines = asked.trip.record.ListGroupProduct.filter(
      ({ ID }) => ID === DITOGroupProductID || ListID.includes(ID),
    )
    return lines.length ? rule({ ...asked, lines }) : refuse('Hàng không thuộc chuyến này.')
  }
