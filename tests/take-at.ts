/*
 * Runs one step at a stop in a made-up session. `takeAt` lays the given case over the usual one,
 * replaces the position and the server calls of `apiService`, and lets `sayYes` answer the dialogs
 * until the step is over. Questions and posted actions go into the same `met`, so their order can
 * be checked too.
 */
import { vi } from 'vitest'
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { ServerReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import type { TenantSettings } from '@/services/session/setting.service'
import { newWork } from '@/components/driver/trip/orders/order-work'
import type { Stand } from '@/components/driver/trip/stands'
import type { AtStop, StopProfile, StopStep } from '@/components/driver/trip/stop/stop-session'
import { takeStep } from '@/components/driver/trip/stop/take-step'
import { sayYes } from './say-yes'

export interface Given {
  trip?: Partial<DITOMaster>
  /** What others have changed in the trip since the phone loaded it. */
  since?: Partial<DITOMaster>
  stop?: Partial<DITOLocation>
  /** The other stops of the trip. */
  others?: Partial<DITOLocation>[]
  lines?: Partial<DITOGroupProduct>[]
  settings?: SysSetting
  tenant?: TenantSettings
  /** From the phone to the stop. */
  metres?: number
  position?: { Lat: number; Lng: number } | null
  stands?: Partial<Stand>[]
  reply?: ServerReply
  leavesByItself?: boolean
}

const { delivery } = stopKind
const { planned, arrived } = stopStatus
export const yards = [
  { LocationID: 505, Name: 'Bãi xe An Sương', SortOrder: 1 },
  { LocationID: 506, Name: 'Bãi xe Bến Lức', SortOrder: 2 },
]
const usual: Given = {
  others: [{ ID: 9, SortOrder: 9, LocationType: delivery, DITOLocationStatusID: planned }],
  metres: 200,
  position: { Lat: 10.5, Lng: 106.5 },
  stands: yards,
}

/**
 * Later parts win. `trip`, `stop` and `tenant` are merged field by field, the rest is replaced
 * whole: `others: []` removes the usual stop 9, while `metres: 50` leaves the usual position and
 * stands.
 */
export function merged(parts: Given[]): Given {
  const all = (name: 'trip' | 'stop' | 'tenant') => Object.assign({}, ...parts.map(part => part[name]))
  return { ...Object.assign({}, ...parts), trip: all('trip'), stop: all('stop'), tenant: all('tenant') }
}

/**
 * Takes a step at a stop. Every question is answered with yes, or with `button` where there is one; a list with its
 * last row. `met` collects the questions and the posts.
 */
export async function takeAt(profile: StopProfile, met: string[], step: StopStep, given: Given, button?: string) {
  const {
    trip,
    since,
    stop,
    others,
    lines = [],
    settings = {},
    tenant = {},
    metres = -1,
    position,
    stands,
    reply = {},
    leavesByItself,
  } = merged([usual, given])
  vi.spyOn(apiService, 'getGPS').mockReturnValue(position ? { ...position, GPSDate: new Date() } : undefined)
  // Without a position the distance is -1, whatever `metres` says.
  vi.spyOn(apiService, 'checkDistance').mockReturnValue(position ? metres : -1)
  vi.spyOn(apiService, 'call').mockImplementation(async ({ url, data }) => {
    if (url === apiService.url.DOD.App_Stand_List) return stands as never
    // `session` is declared further down, which works because this runs only once the step calls.
    // A list in `since` replaces the trip's whole list.
    if (url === apiService.url.DOD.Distribution_Item) return { ...session.trip, ...since } as never
    const { action } = data as { action?: { ActionType: string; StandID?: number } }
    // Noted whatever `reply` says. Stand 505 is added as ` 505`; a missing or zero stand adds
    // nothing.
    if (action) met.push(`✓ ${action.ActionType}${action.StandID ? ` ${action.StandID}` : ''}`)
    return reply as never
  })
  // Only `locationcome` begins at a planned stop. A status in `stop` still wins, as it is spread
  // later.
  const status = step === 'locationcome' ? planned : arrived
  const here = {
    ID: 1,
    LocationID: 1,
    LocationType: delivery,
    SortOrder: 2,
    DITOLocationStatusID: status,
    ...stop,
  } as DITOLocation
  // `stop` and the first entry of `ListLocation` are the same object, unless `trip` brings its own
  // list.
  const session = {
    profile,
    settings,
    tenant,
    lines,
    stop: here,
    work: newWork(),
    leavesByItself: leavesByItself && here.ID,
    reload: async () => {},
    isInSight: () => true,
    leave: () => met.push('← board'),
    trip: {
      ID: 7,
      Code: 'DI7',
      StatusOfDITOMasterID: 98,
      ListLocation: [here, ...others!],
      ListGroupProduct: lines,
      ...trip,
    },
  } as unknown as AtStop

  await sayYes(takeStep(session, step), text => met.push(text), button)
  // The caller's own `met` keeps the `← board` entries; only the returned copy lacks them.
  return met.filter(entry => entry !== '← board')
}
