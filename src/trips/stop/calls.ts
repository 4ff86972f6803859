import { openExternalUrl } from '@/device/links'
import { act } from '../actions'
import type { AtStop } from './stop-session'

/** Calls the contact of an order. The server notes it beside the call, which does not wait for that. */
export function onCallGroupCustomer({ trip, stop }: AtStop, number?: string) {
  if (!number) return
  openExternalUrl(`tel:${number}`)
  void act(trip, 'callSalesman', { InputString: number }, { stop, quiet: true, refusal: 'caller' })
}
