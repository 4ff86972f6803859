import type { DITOGroupProduct, DITOLocation, DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/setting.service'
import type { StopProfile } from './profiles'

/** A trip before its start, the stop that the driver works at, or a stop of a trip that is over. */
export type StopVariant = 'distribution_accept_detail' | 'distribution_running_detail' | 'distribution_ran_detail'

/** Requests to the dispatcher about this stop. */
export interface StopRequests {
  any: boolean
  /** Some are still open. */
  open: boolean
  /** Orders with an open request to take goods back. */
  orderIDs: number[]
}

export interface PaymentType {
  ID: number
  Name: string
}

/** What all flows at a stop share. The trip is fetched anew after every step; nothing of it is changed in place. */
export interface StopSession {
  variant: StopVariant
  /** How the steps of this screen run. */
  profile: StopProfile
  trip: DITOMaster
  /** Absent before the start of a trip. */
  stop?: DITOLocation
  /** The goods lines of the stop. */
  lines: DITOGroupProduct[]
  settings: SysSetting
  tenant: TenantSettings
  requests: StopRequests
  /** The ways to pay, as the server names them. */
  paymentTypes: PaymentType[]
  /** There are photos of the place's QR codes. */
  hasQrCodeImages: boolean
  /** The user follows postal trips, and goes back to them from here. */
  tracksPost: boolean
  /** The stop that is left without a further question, as soon as it has been loaded again. */
  leavesByItself?: number
  /** Loads the trip again. */
  reload(): Promise<void>
  /** Goes back to where the stop was opened from. */
  leave(): void
}

/** A session at a stop: what the steps and the tasks of a stop are given. */
export type AtStop = StopSession & { stop: DITOLocation }
