import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import type { Text } from '@/services/dialogs/layers'
import type { TenantSettings } from '@/services/session/setting.service'
import type { Reading } from '@/trips/trip-record'
import type { OrderWork } from '../orders/order-work'
import type { Stand } from '../stands'
import type { FleetTrip } from '../trip-notices'
import type { Board } from '../use-trip-reading'
import type { ControlPlace } from './controls'
import type { DeliveryPlace, StopTasks } from './delivery-tasks'

/** The types of one kind of stop screen. Each kind names its own; the sessions of deliveries are the default. */
export interface StopKind {
  trip: FleetTrip & { ID: number }
  stop: { ID: number }
  /** What the screen shows: a stop that runs, a trip that is over, … */
  variant: string
  step: string
  /** The places of its page where controls stand. */
  place: string
  /** The driver's tasks there, by name. */
  tasks: object
  /** Further fields of its session. */
  besides: object
}

export interface Delivery {
  trip: DITOMaster
  stop: DITOLocation
  variant: StopVariant
  step: StopStep
  place: DeliveryPlace
  tasks: StopTasks
  besides: DeliveryMore
}

/** A trip before its start, the stop that the driver works at, or a stop of a trip that is over. */
export type StopVariant = 'distribution_accept_detail' | 'distribution_running_detail' | 'distribution_ran_detail'
export type StopStep =
  'locationcome' | 'locationComeUndo' | 'locationloadingstart' | 'locationloadingend' | 'locationleave'

export interface DeliveryMore {
  /** The goods lines of the stop. */
  lines: DITOGroupProduct[]
  requests: StopRequests
  /** The ways to pay, as the server names them. */
  paymentTypes: PaymentType[]
  /** There are photos of the place's QR codes. */
  hasQrCodeImages: boolean
  /** The orders whose papers the driver photographs. Empty where papers belong to the stop. */
  photoOrders: number[]
  /** Where goods of the stop can go back to, as the server lists it. Only where the driver says so order by order. */
  returnStocks: ReturnStock[]
  /** The driver's entries, where orders are closed one by one. */
  work: OrderWork
}

/** Requests to the dispatcher about this stop. */
export interface StopRequests {
  any: boolean
  /** At least one of them is still open. */
  open: boolean
  /** Orders with an open request to take goods back. */
  orderIDs: number[]
}

/** A warehouse that takes goods back; −1 stands for nothing that comes back. */
export interface ReturnStock {
  ID: number
  Name: string
}

export interface PaymentType {
  ID: number
  Name: string
}

interface SessionOf<Kind extends StopKind> {
  variant: Kind['variant']
  /** How this kind of screen loads, what it offers, and how its steps run. */
  profile: StopProfile<Kind>
  /** Loaded again after every step. Never changed in place. */
  trip: Kind['trip']
  /** Absent before the start of a trip. */
  stop?: Kind['stop']
  settings: SysSetting
  tenant: TenantSettings
  /**
   * The stop that is left without a further question, as soon as the trip has been loaded after the driver's step. The
   * mark stays until the server has answered a step.
   */
  leavesByItself?: number
  /** After a step of the driver's: loads the trip again, and leaves the stop that is marked for it. */
  reload(): Promise<void>
  /**
   * Goes back to the screen from which the stop was opened. If the user has opened another screen in the meantime, he
   * stays there.
   */
  leave(): void
  /** Shows another stop of the trip in this one's place: the server may name the one to go on with. */
  moveTo(stopID: number): void
  /** Whether the driver is still on this screen. */
  isInSight(): boolean
}

/** Shared by all flows at a stop. */
export type StopSession<Kind extends StopKind = Delivery> = SessionOf<Kind> & Kind['besides']
/** A session at a stop: the argument of all its steps and tasks. */
export type AtStop<Kind extends StopKind = Delivery> = StopSession<Kind> & { stop: Kind['stop'] }

/** One try of a step, on its way through the guards. */
export interface StepRun<Kind extends StopKind = Delivery> {
  /** A guard may turn it into another one. */
  step: Kind['step']
  session: AtStop<Kind>
  /** The stop as the driver saw it when he began: see `ifAsSeen`. */
  seen: AtStop<Kind>
  /** The stand that the step leads to. */
  stand?: Stand
  /** Further fields of the post. */
  fields: object
  /** A departure whose goods have been settled in one go. It names no stand. */
  isQuick?: boolean
}

/** Go on with the next guard, end here, or post the step without a further question. */
export type Verdict = 'next' | 'stop' | 'post'
export type Guard<Kind extends StopKind = Delivery> = (run: StepRun<Kind>) => Verdict | Promise<Verdict>

/** Differences from the usual way of a flow. An option that is left out means the usual way. */
interface StopWays {
  /** The driver is not asked how an order is paid, or to whom; the list of orders stays open until he closes it. */
  money?: 'plain'
  /** The older screen of extra costs leaves it to the driver to name the stop. */
  costs?: 'ofTrip'
}

/** A kind of stop screen. */
export interface StopProfile<Kind extends StopKind = Delivery> {
  /** The parameters of its address that name trip and stop. */
  address: { trip: string; stop: string }
  /** The state from which the stops of the running trip are opened. */
  board: Board
  /** The trip of this id; without one, the trip that runs. */
  load(id: number | undefined, how?: Reading): Promise<Kind['trip'] | undefined>
  /** Takes a loaded trip up. One that is over, or does not run, answers how the driver is led on from here. */
  takeUp(
    trip: Kind['trip'],
    session: Pick<SessionOf<Kind>, 'variant' | 'settings' | 'leave' | 'isInSight'>,
  ): (() => unknown) | undefined
  /** Shows the office's messages about the trip, after the driver has opened the screen or taken a step. */
  announce?(trip: Kind['trip']): void
  /** Further fields of the session, before they are loaded. */
  unknown(): Kind['besides']
  /** The stop of this id, and what follows from it. */
  at(trip: Kind['trip'], id: number): { stop?: Kind['stop'] } & Partial<Kind['besides']>
  /**
   * The driver has done with this stop. Where that turns out after a lost answer, the screen is left as after any
   * departure.
   */
  isBehind?(stop: Kind['stop']): boolean
  /** Loads further facts, for which the screen does not wait. */
  beside?(session: AtStop<Kind>): void
  leave(): void

  guards: Record<Kind['step'], Guard<Kind>[]>
  /** The question before the post. Undefined: nothing is asked. */
  question(session: AtStop<Kind>, step: Kind['step']): { title: string; message: Text } | undefined
  post(run: StepRun<Kind>): Promise<unknown>
  /** The departure that follows by itself when the stop has been marked for it. */
  leaving: Kind['step']

  controls: Record<Kind['place'], ControlPlace<Kind>>
  /** A guard whose task is missing lets the step pass. Controls are only offered if their task is there. */
  tasks: Partial<Kind['tasks']>
  ways?: StopWays
}
