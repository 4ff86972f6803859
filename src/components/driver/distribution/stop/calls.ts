import { openExternalUrl } from '@/device/links'
import { act } from '@/trips/actions'
import type { AtStop } from '../../trip/stop/stop-session'

/** Calls somebody from a stop. The server is told too, but the call does not wait for that. */
export function callFromStop({ trip, stop }: AtStop, action: 'callCus' | 'callSalesman', number?: string) {
  if (!number) return
  openExternalUrl(`tel:${number}`)
  void act(trip, action, { InputString: number }, { stop, quiet: true, refusal: 'caller' })
}

/** Calls the contact of an order. */
export const onCallGroupCustomer = (session: AtStop, number?: string) => callFromStop(session, 'callSalesman', number)
